// A square picture cut to a circle with a smooth edge.
@name UI/RoundPicture
@queue 3000
@blend alpha
@depthwrite off
@depthtest off
@cull off
@tag RenderType Transparent
uniform sampler2D _MainTex;  // = white
uniform vec4 _Color;         // = 1 1 1 1
@pass
@fragment
void main() {
    color = texture(_MainTex, uv) * _Color * tint;
    float fromRim = 0.5 - length(uv - 0.5);
    color.a *= clamp(fromRim / max(fwidth(fromRim), 0.0001), 0.0, 1.0);
}

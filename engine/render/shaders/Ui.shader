// The interface, and whatever else lies flat on the screen.
@name UI/Default
@queue 3000
@blend alpha
@depthwrite off
@depthtest off
@cull off
@tag RenderType Transparent
uniform sampler2D _MainTex;     // = white
uniform vec4 _Color;            // = 1 1 1 1
@pass
@fragment
void main() {
    vec4 texel = texture(_MainTex, uv);
    if (texel.a < 0.02) discard;  // a mask has the shape of its picture
    color = texel * _Color * tint;
}

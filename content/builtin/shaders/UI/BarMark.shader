// A thin upright mark at the share "_Point" of a bar; none at 0.
@name UI/BarMark
@queue 3000
@blend alpha
@depthwrite off
@depthtest off
@cull off
@tag RenderType Transparent
uniform sampler2D _MainTex;  // = white
uniform vec4 _Color;         // = 1 1 1 1
uniform float _Point;        // = 0
@pass
@fragment
void main() {
    color = texture(_MainTex, uv) * _Color * tint;
    color.a *= step(0.001, _Point) * (1.0 - smoothstep(0.006, 0.010, abs(uv.x - _Point)));
}

// A bar that is filled up to "_FillAmount" and changes colour by "_BlendPercent"; "_Point" sets a mark on it.
@name UI/FillBar
@queue 3000
@blend alpha
@depthwrite off
@depthtest off
@cull off
@tag RenderType Transparent
uniform sampler2D _MainTex;    // = white
uniform vec4 _Color;           // = 1 1 1 1
uniform vec4 _FullColor;       // = 1 0.72 0.18 1
uniform float _FillAmount;     // = 1
uniform float _BlendPercent;   // = 0
@pass
@fragment
void main() {
    color = texture(_MainTex, uv) * tint * mix(_Color, _FullColor, _BlendPercent);
    color.a *= 1.0 - smoothstep(_FillAmount - 0.004, _FillAmount + 0.004, uv.x);
}

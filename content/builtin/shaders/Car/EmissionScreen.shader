// What glows on a car, drawn once more for its glass.
@name Car/EmissionScreen
uniform sampler2D _EmissionTex;  // = black
uniform vec4 _Color;             // = 1 1 1 1
@pass
@fragment
void main() { color = vec4(texture(_EmissionTex, uv).rgb * _Color.rgb, 1.0); }

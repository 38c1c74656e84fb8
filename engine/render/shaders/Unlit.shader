@name Unlit/Texture
uniform sampler2D _MainTex;     // = white
uniform vec4 _Color;            // = 1 1 1 1
@pass
@fragment
void main() { color = vec4((texture(_MainTex, uv) * _Color * tint).rgb, 1.0); }

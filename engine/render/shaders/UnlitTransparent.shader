@name Unlit/Transparent
@queue 3000
@blend alpha
@depthwrite off
@cull off
@tag RenderType Transparent
uniform sampler2D _MainTex;     // = white
uniform vec4 _Color;            // = 1 1 1 1
@pass
@fragment
void main() { color = texture(_MainTex, uv) * _Color * tint; }

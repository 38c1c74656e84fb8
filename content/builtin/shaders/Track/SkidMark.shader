// Rubber on the road; only the vertices' alpha shows.
@name Track/SkidMark
@queue 2460
@blend alpha
@depthwrite off
@depthoffset 3
@cull off
@tag RenderType Transparent
uniform sampler2D _MainTex;  // = white
uniform vec4 _Color;         // = 0.05 0.05 0.06 1
@pass
@fragment
void main() { color = vec4(_Color.rgb, texture(_MainTex, uv).a * tint.a * _Color.a * (1.0 - Fog())); }

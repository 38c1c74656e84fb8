// A dark, soft spot under something that casts no real shadow.
@name Shadow/Blob
@queue 2450
@blend alpha
@depthwrite off
@depthoffset 2
@tag RenderType Transparent
uniform sampler2D _MainTex;     // = soft
uniform vec4 _Color;            // = 0.05 0.06 0.10 0.55
@pass
@fragment
void main() { color = vec4(_Color.rgb, texture(_MainTex, uv).a * _Color.a * tint.a * (1.0 - Fog())); }

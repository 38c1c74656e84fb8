@name Hidden/Copy
@depthtest off
@depthwrite off
@cull off
uniform sampler2D _MainTex;     // = white
@pass
@fragment
void main() { color = texture(_MainTex, uv); }

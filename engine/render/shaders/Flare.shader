@name Screen/Flare
@queue 4000
@blend add
@depthwrite off
@depthtest off
@cull off
@tag RenderType Transparent
uniform sampler2D _MainTex;     // = soft
@pass
@fragment
void main() { color = texture(_MainTex, uv) * tint; }

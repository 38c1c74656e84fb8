// Draws into the shadow map; only depth counts.
@name Shadow/Caster
@depthoffset -2
@pass
@fragment
void main() { color = vec4(1.0); }

// Persons: soft light that reaches round, and a bright rim before dark rooms. The colour stands in the vertices, and the
// gloss in their alpha.
@name Role/Rider
@tag RenderType Opaque
@pass
@fragment
void main() {
    vec3 normal = normalize(worldNormal), eye = normalize(worldPosition - cameraPosition.xyz);
    float facing = max(-dot(eye, normal), 0.0), gloss = tint.a;
    float share = SunShare();
    float sun = clamp((dot(normal, sunDirection.xyz) + 0.3) / 1.3, 0.0, 1.0);
    vec3 light = AmbientLight(normal) + sunColor.rgb * sun * mix(0.2, 1.0, share) * 0.72;
    float rim = pow(1.0 - facing, 3.5) * (0.6 + 0.4 * normal.y);
    float gleam = pow(max(dot(reflect(eye, normal), sunDirection.xyz), 0.0), 6.0 + 60.0 * gloss) * gloss * gloss * share;
    color.rgb = tint.rgb * light + ambientSky.rgb * rim * 0.28 + sunColor.rgb * gleam * 0.6;
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
    color.a = 1.0;
}

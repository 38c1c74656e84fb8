// Everything on a car that has its own colour: tyres, rims, grilles, seats. The colour stands in the vertices, and the gloss
// in their alpha.
@name Car/Trim
@keywords SPOTLIGHT_ON SHLIGHTING_ON SHLIGHTING_OFF GHOST_ON GHOST_OFF CAR_ALPHA_ON CAR_ALPHA_OFF
@tag RenderType Opaque
@tag ExcludeBlurMask Car
uniform samplerCube _Cube;          // = sky
uniform mat4 _ReflectCubeRotate;
uniform float carAlpha;             // = 1
@pass
@fragment
void main() {
    vec3 normal = normalize(worldNormal), eye = normalize(worldPosition - cameraPosition.xyz);
    float facing = max(-dot(eye, normal), 0.0), gloss = tint.a;
    float share = SunShare();
    vec3 mirrored = reflect(eye, normal);
    vec3 around = texture(_Cube, mat3(_ReflectCubeRotate) * mirrored).rgb;
    float glance = gloss * gloss * (0.08 + 0.5 * pow(1.0 - facing, 4.0));
    float gleam = pow(max(dot(mirrored, sunDirection.xyz), 0.0), 10.0 + 90.0 * gloss) * gloss * gloss * share;
    // bright parts are metal and take their light from around
    color.rgb = tint.rgb * (AmbientLight(normal) + SunLight(normal) * share);
    color.rgb = mix(color.rgb, around * (tint.rgb + 0.1), glance + 0.4 * gloss * tint.g) + sunColor.rgb * gleam * 0.7;
    color.a = 1.0;
#ifdef CAR_ALPHA_ON
    color.a = carAlpha;
#endif
#ifdef GHOST_ON
    color.rgb = mix(color.rgb, vec3(0.55, 0.85, 1.0), 0.35 + 0.5 * (1.0 - facing));
    color.a = (0.25 + 0.55 * pow(1.0 - facing, 2.0)) * carAlpha;
#endif
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
}

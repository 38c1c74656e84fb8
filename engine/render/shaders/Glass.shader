// Tinted and clear; the flatter one looks at it, the more it mirrors.
@name Glass
@queue 3000
@blend alpha
@depthwrite off
@tag RenderType Transparent
uniform vec4 _Color;            // = 0.1 0.13 0.16 0.7
uniform samplerCube _Cube;      // = sky
@pass
@fragment
void main() {
    vec3 normal = normalize(worldNormal), eye = normalize(worldPosition - cameraPosition.xyz);
    float glance = 0.08 + 0.7 * pow(1.0 - abs(dot(eye, normal)), 3.0);
    vec3 mirrored = reflect(eye, normal);
    float gleam = pow(max(dot(mirrored, sunDirection.xyz), 0.0), 90.0);
    color.rgb = mix(_Color.rgb * (AmbientLight(normal) + SunLight(normal) * 0.5), texture(_Cube, mirrored).rgb, glance) + sunColor.rgb * gleam;
    color.a = clamp(mix(_Color.a, 1.0, glance) + gleam, 0.0, 1.0);
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
}

// Car windows: dark, and bright with sky where one looks along them.
@name Car/Glass
@queue 3000
@blend alpha
@depthwrite off
@keywords SPOTLIGHT_ON SHLIGHTING_ON SHLIGHTING_OFF GHOST_ON GHOST_OFF CAR_ALPHA_ON CAR_ALPHA_OFF
@tag RenderType Transparent
@tag ExcludeBlurMask Car
uniform vec4 _Color;                   // = 0.07 0.09 0.11 0.698
uniform samplerCube _Cube;             // = sky
uniform mat4 _ReflectCubeRotate;
uniform sampler2D _EmissionScreenTex;  // = black
uniform float carAlpha;                // = 1
@pass
@fragment
void main() {
    vec3 normal = normalize(worldNormal), eye = normalize(worldPosition - cameraPosition.xyz);
    float glance = 0.10 + 0.65 * pow(1.0 - abs(dot(eye, normal)), 3.0);
    vec3 mirrored = reflect(eye, normal);
    float gleam = pow(max(dot(mirrored, sunDirection.xyz), 0.0), 140.0);
    color.rgb = mix(_Color.rgb, texture(_Cube, mat3(_ReflectCubeRotate) * mirrored).rgb, glance) + sunColor.rgb * gleam;
    color.rgb += texture(_EmissionScreenTex, gl_FragCoord.xy * targetSize.zw).rgb;
    color.a = clamp(mix(_Color.a, 1.0, glance) + gleam, 0.0, 1.0);
#ifdef CAR_ALPHA_ON
    color.a *= carAlpha;
#endif
#ifdef GHOST_ON
    color.a *= 0.4 * carAlpha;
#endif
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
}

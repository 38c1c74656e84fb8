// Smooth things that mirror the sky: metal, plastic, water.
@name Glossy
@tag RenderType Opaque
uniform sampler2D _MainTex;     // = white
uniform vec4 _Color;            // = 1 1 1 1
uniform float _Smoothness;      // = 0.6
uniform samplerCube _Cube;      // = sky
@pass
@fragment
void main() {
    vec3 normal = normalize(worldNormal), eye = normalize(worldPosition - cameraPosition.xyz);
    vec4 surface = texture(_MainTex, uv) * _Color * tint;
    float share = SunShare();
    vec3 light = AmbientLight(normal) + SunLight(normal) * share;
    float glance = 0.04 + 0.96 * pow(1.0 - max(-dot(eye, normal), 0.0), 4.0);
    vec3 mirrored = reflect(eye, normal);
    float gleam = pow(max(dot(mirrored, sunDirection.xyz), 0.0), 8.0 + 120.0 * _Smoothness) * _Smoothness * share;
    color.rgb = mix(surface.rgb * light, texture(_Cube, mirrored).rgb, _Smoothness * (0.12 + 0.7 * glance)) + sunColor.rgb * gleam;
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
    color.a = 1.0;
}

// Everything that is solid: ground, buildings, trees. Light is computed per vertex, which suits flat faces and slow machines.
@name World
@keywords SECOND_TEXTURE LIGHT_MAP CUT_OUT UNLIT SPOTLIGHT_ON WETNESS_ON _FLIPX_ON
@tag RenderType Opaque
uniform sampler2D _MainTex;          // = white
uniform vec4 _Color;                 // = 1 1 1 1
uniform sampler2D _DetailTex;        // = white
uniform vec4 _DetailScale;           // = 8 8 0 0
uniform sampler2D _LightMap;         // = white
uniform float _Cutoff;               // = 0.5
uniform float _FlipX;                // = 0
uniform vec4 spotLightWorldPos;      // = 0 0 0 0
uniform vec4 spotLightDirection;     // = 0 0 1 0
uniform vec4 spotLightColor;         // = 1 1 1 1
uniform float spotCutOff;            // = 1
uniform float spotLightRange;        // = 20
uniform float spotLightIntensity;    // = 1
uniform float _WetLevel;             // = 0
uniform sampler2D _ReflectionTex;    // = black
uniform float _RoadBlurFactors;      // = 0
VARYING vec3 ambient, sun;
@pass
@vertex
void main() {
    Place();
#ifdef _FLIPX_ON
    uv.x = mix(uv.x, 1.0 - uv.x, _FlipX);
#endif
#ifdef UNLIT
    ambient = vec3(1.0), sun = vec3(0.0);
#else
    ambient = AmbientLight(worldNormal);
    sun = SunLight(worldNormal);
#endif
}
@fragment
void main() {
    vec4 surface = texture(_MainTex, uv) * _Color * tint;
#ifdef CUT_OUT
    if (surface.a < _Cutoff) discard;
#endif
#ifdef SECOND_TEXTURE
    surface.rgb *= texture(_DetailTex, uv * _DetailScale.xy).rgb * 2.0;
#endif
    vec3 light = ambient + sun * SunShare(worldPosition);
#ifdef LIGHT_MAP
    light *= texture(_LightMap, uv2).rgb * 2.0;
#endif
#ifdef SPOTLIGHT_ON
    vec3 way = worldPosition - spotLightWorldPos.xyz;
    float away = length(way), edge = cos(spotCutOff * 0.5);
    float inside = smoothstep(edge, mix(edge, 1.0, 0.4), dot(way / max(away, 0.01), spotLightDirection.xyz));
    light += spotLightColor.rgb * (spotLightIntensity * inside * max(1.0 - away / spotLightRange, 0.0));
#endif
    color.rgb = surface.rgb * light;
#ifdef WETNESS_ON
    // The mirror's picture is seen where this point lies on the screen.
    vec3 mirrored = texture(_ReflectionTex, gl_FragCoord.xy * targetSize.zw).rgb;
    float glance = pow(1.0 - max(dot(normalize(cameraPosition.xyz - worldPosition), worldNormal), 0.0), 3.0);
    color.rgb = mix(color.rgb * (1.0 - 0.35 * _WetLevel), mirrored, clamp(_WetLevel * (0.15 + 0.6 * glance), 0.0, 1.0));
#endif
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
    color.a = 1.0;
}

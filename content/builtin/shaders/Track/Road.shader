// Roads: lit like the world, and by the player's front light; wet ones mirror. At speed the picture smears along the way.
// They are drawn behind the cars, and before the ground that they hide.
@name Track/Road
@keywords SPOTLIGHT_ON WETNESS_ON LIGHT_MAP
@queue 2010
@tag RenderType Opaque
uniform sampler2D _MainTex;          // = white
uniform vec4 _Color;                 // = 1 1 1 1
uniform sampler2D _LightMap;         // = white
uniform vec4 spotLightWorldPos;      // = 0 0 0 0
uniform vec4 spotLightDirection;     // = 0 0 1 0
uniform vec4 spotLightColor;         // = 1 1 1 1
uniform float spotCutOff;            // = 1
uniform float spotLightRange;        // = 20
uniform float spotLightIntensity;    // = 0
uniform float _WetLevel;             // = 0.6
uniform sampler2D _ReflectionTex;    // = gray
uniform float _RoadBlurFactors;      // = 0
VARYING vec3 own, shaded, sunlit;    // its colour as such, in the shade, and what the sun adds
VARYING float smear;
@pass
@vertex
void main() {
    Place();
    own = _Color.rgb * tint.rgb;
    shaded = own * AmbientLight(worldNormal);
    sunlit = own * SunLight(worldNormal);
#ifndef SHADOWS
    shaded += sunlit;
#endif
    // A coarser picture of the texture looks like one in motion; close to the camera most.
    smear = _RoadBlurFactors * 2.5 * (1.0 - viewDepth / 25.0);
}
@fragment
void main() {
    vec3 lit = shaded;
#ifdef SHADOWS
    lit += sunlit * SunShare();
#endif
#ifdef LIGHT_MAP
    lit *= texture(_LightMap, uv2).rgb * 2.0;
#endif
#ifdef SPOTLIGHT_ON
    vec3 way = worldPosition - spotLightWorldPos.xyz;
    float away = length(way), edge = cos(spotCutOff * 0.5);
    float inside = smoothstep(edge, mix(edge, 1.0, 0.5), dot(way / max(away, 0.01), spotLightDirection.xyz));
    lit += own * spotLightColor.rgb * (spotLightIntensity * inside * max(1.0 - away / spotLightRange, 0.0));
#endif
    color.rgb = texture(_MainTex, uv, max(smear, 0.0)).rgb * lit;
#ifdef WETNESS_ON
    // The mirror's picture is seen where this point lies on the screen.
    vec3 mirrored = texture(_ReflectionTex, gl_FragCoord.xy * targetSize.zw, 1.0).rgb;
    float glance = pow(1.0 - max(dot(normalize(cameraPosition.xyz - worldPosition), normalize(worldNormal)), 0.0), 3.0);
    color.rgb = mix(color.rgb * (1.0 - 0.3 * _WetLevel), mirrored, _WetLevel * (0.18 + 0.6 * glance));
#endif
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
    color.a = 1.0;
}

// Car bodies: two coats of paint, a decal, clear varnish that mirrors the surroundings. The look's colours come with alpha
// 0, so alpha counts for nothing here; only "carAlpha" makes a car transparent.
@name Car/Paint
@keywords SPOTLIGHT_ON SHLIGHTING_ON SHLIGHTING_OFF GHOST_ON GHOST_OFF CAR_ALPHA_ON CAR_ALPHA_OFF
@tag RenderType Opaque
@tag ExcludeBlurMask Car
uniform sampler2D _MainTex;        // = white
uniform vec4 _Color;               // = 1 1 1 1
uniform vec4 _CarPaintColor;       // = 0.82 0.12 0.10 0
uniform vec4 _paintColor2;         // = 0.95 0.35 0.20 0
uniform sampler2D _DecalPaintTex;  // = clear
uniform samplerCube _Cube;         // = sky
uniform mat4 _ReflectCubeRotate;
uniform float _Smoothness;         // = 0.85
uniform float _Metal;              // = 0
uniform float _PaintShare;         // = 1
uniform float Shlighting;          // = 1
uniform float carAlpha;            // = 1
uniform vec4 spotLightWorldPos;    // = 0 0 0 0
uniform vec4 spotLightDirection;   // = 0 0 1 0
uniform vec4 spotLightColor;       // = 1 1 1 1
uniform float spotCutOff;          // = 1
uniform float spotLightRange;      // = 20
uniform float spotLightIntensity;  // = 0
@pass
@fragment
void main() {
    vec3 normal = normalize(worldNormal), eye = normalize(worldPosition - cameraPosition.xyz);
    float facing = max(-dot(eye, normal), 0.0);
    // Flakes show their own colour where the surface turns away.
    vec3 paint = mix(_paintColor2.rgb, _CarPaintColor.rgb, smoothstep(0.15, 0.75, facing));
    vec4 decal = texture(_DecalPaintTex, uv2);
    // Where the picture is see-through it shows itself instead of paint: lamps, grilles, gaps.
    vec4 drawn = texture(_MainTex, uv);
    float painted = _PaintShare * drawn.a;
    vec3 coat = mix(paint, decal.rgb, decal.a);
    vec3 surface = mix(vec3(1.0), coat, painted) * drawn.rgb * _Color.rgb * tint.rgb;

    float share = SunShare();
    vec3 light = AmbientLight(normal) + SunLight(normal) * share;
#ifdef SPOTLIGHT_ON
    vec3 way = worldPosition - spotLightWorldPos.xyz;
    float away = length(way);
    float inside = smoothstep(cos(spotCutOff * 0.5), 1.0, dot(way / max(away, 0.01), spotLightDirection.xyz));
    light += spotLightColor.rgb * (spotLightIntensity * inside * max(1.0 - away / spotLightRange, 0.0));
#endif
    vec3 mirrored = reflect(eye, normal);
    float varnish = _Smoothness * (0.09 + 0.6 * pow(1.0 - facing, 3.5));
    float gleam = pow(max(dot(mirrored, sunDirection.xyz), 0.0), 160.0) * _Smoothness * share;
    vec3 around = texture(_Cube, mat3(_ReflectCubeRotate) * mirrored).rgb;
    float metal = _Metal * painted;
    color.rgb = mix(surface * light, around * mix(vec3(1.0), coat * 0.8 + 0.25, metal), max(varnish, metal * 0.85)) + sunColor.rgb * gleam;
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

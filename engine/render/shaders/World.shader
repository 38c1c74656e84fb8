// Everything that is solid: ground, buildings, trees. Light is computed per vertex, which suits flat faces and slow machines.
@name World
@keywords SECOND_TEXTURE LIGHT_MAP CUT_OUT UNLIT PLAIN
@queue 2020
@tag RenderType Opaque
uniform sampler2D _MainTex;          // = white
uniform vec4 _Color;                 // = 1 1 1 1
uniform sampler2D _DetailTex;        // = gray
uniform vec4 _DetailScale;           // = 8 8 0 0
uniform sampler2D _LightMap;         // = gray
uniform float _Cutoff;               // = 0.5
VARYING vec3 shaded, sunlit;         // its colour in the shade, and what the sun adds
VARYING float opacity;
@pass
@vertex
void main() {
    Place();
    vec3 own = _Color.rgb * tint.rgb;
    opacity = _Color.a * tint.a;
#ifdef UNLIT
    shaded = own, sunlit = vec3(0.0);
#else
    shaded = own * AmbientLight(worldNormal);
    sunlit = own * SunLight(worldNormal);
#endif
#ifndef SHADOWS
    shaded += sunlit;
#endif
}
@fragment
void main() {
    vec3 lit = shaded;
#ifdef SHADOWS
    lit += sunlit * SunShare();
#endif
#ifdef PLAIN
    const vec4 surface = vec4(1.0);
#else
    vec4 surface = texture(_MainTex, uv);
#endif
#ifdef CUT_OUT
    if (surface.a * opacity < _Cutoff) discard;
#endif
    lit *= surface.rgb;
#ifdef SECOND_TEXTURE
    lit *= texture(_DetailTex, uv * _DetailScale.xy).rgb * 2.0;
#endif
#ifdef LIGHT_MAP
    lit *= texture(_LightMap, uv2).rgb * 2.0;
#endif
    color = vec4(mix(lit, fogColor.rgb, Fog()), 1.0);
}

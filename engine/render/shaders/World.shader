// Everything that is solid: ground, buildings, trees. Light is computed per vertex, which suits flat faces and slow machines.
@name World
@keywords SECOND_TEXTURE LIGHT_MAP CUT_OUT UNLIT
@tag RenderType Opaque
uniform sampler2D _MainTex;          // = white
uniform vec4 _Color;                 // = 1 1 1 1
uniform sampler2D _DetailTex;        // = gray
uniform vec4 _DetailScale;           // = 8 8 0 0
uniform sampler2D _LightMap;         // = gray
uniform float _Cutoff;               // = 0.5
VARYING vec3 ambient, sun;
@pass
@vertex
void main() {
    Place();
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
    color = vec4(mix(surface.rgb * light, fogColor.rgb, Fog()), 1.0);
}

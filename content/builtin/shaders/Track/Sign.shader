// Arrow boards and banners; a reversed track turns them round.
@name Track/Sign
@keywords _FLIPX_ON
@cull off
@tag RenderType Opaque
uniform sampler2D _MainTex;  // = white
uniform vec4 _Color;         // = 1 1 1 1
uniform float _FlipX;        // = 0
@pass
@fragment
void main() {
    vec2 at = uv;
#ifdef _FLIPX_ON
    at.x = mix(uv.x, 1.0 - uv.x, _FlipX);
#endif
    vec4 surface = texture(_MainTex, at) * _Color * tint;
    if (surface.a < 0.5) discard;
    vec3 light = AmbientLight(worldNormal) + SunLight(worldNormal) * SunShare();
    color = vec4(mix(surface.rgb * max(light, vec3(0.75)), fogColor.rgb, Fog()), 1.0);
}

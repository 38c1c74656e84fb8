// Polished floors. Their light lies in the vertices' colours; what they mirror is a picture of the room around, taken at
// "_MirrorAt" and moved to where the walls really are. The car in the middle hides a part of it.
@name Garage/Floor
@tag RenderType Opaque
uniform vec4 _Color;       // = 1 1 1 1
uniform samplerCube _Cube; // = sky
uniform vec4 _RoomLow;     // = -5 0 -5 0
uniform vec4 _RoomHigh;    // = 5 4 5 0
uniform vec4 _MirrorAt;    // = 0 1 0 0
uniform float _Polish;     // = 0.5
@pass
@fragment
// The car's shadow, softer than elsewhere: one looks at it for long.
float Shade() {
#ifdef SHADOWS
    if (distance(worldPosition.xz, _MirrorAt.xz) > 4.5) return 0.0;
    vec3 at = (worldToShadow * vec4(worldPosition, 1.0)).xyz - vec3(0.0, 0.0, 0.0015);
    vec2 reach = 2.2 / vec2(textureSize(_ShadowMap, 0));
    float lit = 0.0;
    for (int i = 0; i < 5; ++i) {
        float angle = float(i) * 2.4, away = sqrt((float(i) + 0.5) / 5.0);
        lit += texture(_ShadowMap, at + vec3(cos(angle) * reach.x, sin(angle) * reach.y, 0.0) * away);
    }
    return (1.0 - lit / 5.0) * sunColor.w;
#else
    return 0.0;
#endif
}
void main() {
    vec3 eye = normalize(worldPosition - cameraPosition.xyz), way = vec3(eye.x, max(-eye.y, 0.001), eye.z);
    vec3 reach = (mix(_RoomLow.xyz, _RoomHigh.xyz, step(0.0, way)) - worldPosition) / way;
    vec3 seen = worldPosition + way * min(reach.x, min(reach.y, reach.z)) - _MirrorAt.xyz;
    vec3 mirrored = texture(_Cube, seen, 2.0).rgb;

    // how close the mirrored way comes to a flat ball of a car's size
    const vec3 size = vec3(1.8, 0.85, 1.8);
    vec3 from = (worldPosition - vec3(_MirrorAt.x, 0.55, _MirrorAt.z)) / size, along = normalize(way / size);
    float past = length(from - along * min(dot(from, along), 0.0));
    mirrored *= mix(0.25, 1.0, smoothstep(0.75, 1.15, past));

    float glance = _Polish * (0.1 + 0.9 * pow(1.0 - way.y, 4.0));
    color = vec4(mix(tint.rgb * _Color.rgb * (1.0 - 0.6 * Shade()), mirrored, glance), 1.0);
}

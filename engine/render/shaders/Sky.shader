// A clear sky: deep above, bright at the horizon, a warm glow around the sun. "_Tex" lays a cube map over it.
@name Sky/Gradient
@queue 2900
@depthwrite off
@cull off
@keywords CUBE_MAP
uniform vec4 _TopColor;         // = 0.16 0.42 0.78 1
uniform vec4 _MiddleColor;      // = 0.46 0.70 0.92 1
uniform vec4 _GroundColor;      // = 0.62 0.66 0.68 1
uniform vec4 _FogColor;         // = 0.80 0.88 0.94 1
uniform float _SunSize;         // = 1
uniform samplerCube _Tex;       // = sky
VARYING vec3 direction;
@pass
@vertex
void main() {
    Place();
    gl_Position.z = gl_Position.w;
    // Not through the inverse projection: mirrors bend theirs.
    direction = vec3(gl_Position.xy * cameraRange.zw, -1.0) * mat3(worldToCamera);
}
@fragment
void main() {
    vec3 way = normalize(direction);
#ifdef CUBE_MAP
    color = vec4(mix(texture(_Tex, way).rgb, _FogColor.rgb, clamp(1.0 - abs(way.y) * 8.0, 0.0, 1.0)), 1.0);
#else
    float up = max(way.y, 0.0);
    vec3 sky = mix(_MiddleColor.rgb, _TopColor.rgb, smoothstep(0.06, 0.75, up));
    sky = mix(_FogColor.rgb, sky, smoothstep(0.0, 0.26, up));
    sky = mix(sky, _GroundColor.rgb, smoothstep(0.0, 0.5, -way.y));
    float toSun = max(dot(way, sunDirection.xyz), 0.0);
    float glow = toSun * toSun, halo;
    glow *= glow, glow *= glow, halo = glow * glow * glow;  // to the 8th and 24th power
    halo *= halo, halo *= halo, halo *= halo;               // to the 192nd
    sky += sunColor.rgb * (glow * 0.10 + halo * 0.22 + smoothstep(0.9991, 0.9995, toSun) * _SunSize);
    color = vec4(sky, 1.0);
#endif
}

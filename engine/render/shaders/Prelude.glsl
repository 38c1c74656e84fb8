// What every shader finds: the camera's values, the object's place, light, fog. `VARYING` values go from the vertex to the
// fragment part; what a fragment does not read costs nothing.
layout(std140) uniform Frame {
    mat4 worldToClip, worldToCamera, worldToShadow, clipToWorld;
    vec4 cameraPosition;                // w: 1 for an orthographic camera
    vec4 sunDirection;                  // towards the sun
    vec4 sunColor;                      // w: strength of shadows
    vec4 ambientSky, ambientGround;
    vec4 fogColor;
    vec4 fogRange;                      // start, 1 / length, 0 without fog
    vec4 time;                          // s, s / 20, frame time
    vec4 targetSize;                    // pixels, and 1 / pixels
    vec4 cameraRange;                   // near, far; half the picture's width and height at a depth of 1
};
uniform mat4 objectToWorld;
uniform mat4 normalToWorld;
uniform vec4 lightMapPlace;
uniform vec4 _MainTex_ST;  // = 1 1 0 0

VARYING vec2 uv, uv2;
VARYING vec4 tint;           // vertex colour
VARYING vec3 worldPosition, worldNormal;
VARYING float viewDepth;     // m in front of the camera
VARYING float haze;          // below 0 before the fog begins, above 1 where it hides everything
#ifdef SHADOWS
VARYING vec3 shadowPlace;    // in the shadow map
#endif

// light on a surface: from sky and ground, softly around
vec3 AmbientLight(vec3 normal) {
    return mix(ambientGround.rgb, ambientSky.rgb, normal.y * 0.5 + 0.5);
}
vec3 SunLight(vec3 normal) { return sunColor.rgb * max(dot(normal, sunDirection.xyz), 0.0); }

// share of fog at this depth
float Fog() { return clamp(haze, 0.0, 1.0); }

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec2 vertexUv;
layout(location = 4) in vec2 vertexUv2;
layout(location = 5) in vec4 vertexTangent;

// Puts the vertex where its object stands, or a triangle over the whole target. Call it first.
void Place() {
#ifdef FULL_SCREEN
    uv = vec2(gl_VertexID == 2 ? 2.0 : 0.0, gl_VertexID == 1 ? 2.0 : 0.0);
    uv2 = uv;
    tint = vec4(1.0);
    worldPosition = worldNormal = vec3(0.0);
    viewDepth = haze = 0.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
#else
    vec4 world = objectToWorld * vec4(vertexPosition, 1.0);
    worldPosition = world.xyz;
    worldNormal = normalize(mat3(normalToWorld) * vertexNormal);
    tint = vertexColor;
    uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
    uv2 = vertexUv2 * lightMapPlace.xy + lightMapPlace.zw;
    viewDepth = -dot(vec4(worldToCamera[0].z, worldToCamera[1].z, worldToCamera[2].z, worldToCamera[3].z), world);
    haze = (viewDepth - fogRange.x) * fogRange.y * fogRange.z;
#ifdef SHADOWS
    shadowPlace = (worldToShadow * world).xyz;
#endif
    gl_Position = worldToClip * world;
#endif
}
#else
layout(location = 0) out vec4 color;

#ifdef SHADOWS
uniform sampler2DShadow _ShadowMap;
// 1 in the sun; fades out towards the border of the map
float SunShare() {
    vec3 at = shadowPlace, beyond = abs(at - 0.5);
    float inside = smoothstep(0.0, 0.08, 0.5 - max(beyond.x, max(beyond.y, beyond.z)));
    at.z -= 0.0015;
#ifdef SOFT_SHADOWS
    vec2 reach = 0.8 / vec2(textureSize(_ShadowMap, 0));
    float lit = 0.25 * (texture(_ShadowMap, at + vec3(reach.x, reach.y * 0.4, 0.0)) + texture(_ShadowMap, at - vec3(reach.x, reach.y * 0.4, 0.0)) +
                        texture(_ShadowMap, at + vec3(-reach.x * 0.4, reach.y, 0.0)) + texture(_ShadowMap, at + vec3(reach.x * 0.4, -reach.y, 0.0)));
#else
    float lit = texture(_ShadowMap, at);
#endif
    return 1.0 - (1.0 - lit) * sunColor.w * inside;
}
#else
float SunShare() { return 1.0; }
#endif
#endif

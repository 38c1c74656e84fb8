#include "tools/pack/rooms/RoomLight.h"

#include <embree3/rtcore.h>

#include <cstring>

namespace rooms {

using namespace engine;

namespace {

constexpr int rays = 256, bounceCount = 3;
constexpr float tiny = 0.004f;  ///< m before a surface, where its light is measured
constexpr float near = 0.12f;   ///< m: shadows of what is closer would be finer than the mesh

/// 0 .. 1; the same numbers for every point, so that neighbours differ by their light alone.
float Share(uint32_t seed) {
    seed = (seed ^ 61) ^ (seed >> 16);
    seed *= 9, seed ^= seed >> 4, seed *= 0x27d4eb2d, seed ^= seed >> 15;
    return float(seed >> 8) / float(1 << 24);
}

/// Around the normal, more often the steeper.
Vector3 WayFrom(Vector3 normal, float u, float v) {
    Vector3 side = Cross(std::abs(normal.y) < 0.9f ? Vector3{0, 1, 0} : Vector3{1, 0, 0}, normal).Normalized();
    float radius = std::sqrt(u), angle = 2 * pi * v;
    return side * (radius * std::cos(angle)) + Cross(normal, side) * (radius * std::sin(angle)) +
           normal * std::sqrt(1 - u);
}

template <class Ray>
void Aim(Ray& ray, Vector3 from, Vector3 way, float length) {
    ray.org_x = from.x, ray.org_y = from.y, ray.org_z = from.z;
    ray.dir_x = way.x, ray.dir_y = way.y, ray.dir_z = way.z;
    ray.tnear = 0, ray.tfar = length, ray.mask = ~0u, ray.time = 0, ray.flags = ray.id = 0;
}

}  // namespace

RoomLight::RoomLight() : device(rtcNewDevice("threads=1,set_affinity=0")), scene(rtcNewScene(device)) {}

RoomLight::~RoomLight() {
    rtcReleaseScene(scene);
    rtcReleaseDevice(device);
}

void RoomLight::Add(Vector3 a, Vector3 b, Vector3 c, Vector3 color) {
    for (Vector3 corner : {a, b, c}) corners.push_back(corner);
    normals.push_back(Cross(b - a, c - a).Normalized());
    colors.push_back(color);
}

void RoomLight::Finish() {
    RTCGeometry geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
    void* points = rtcSetNewGeometryBuffer(geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, sizeof(Vector3),
                                           corners.size());
    std::memcpy(points, corners.data(), corners.size() * sizeof(Vector3));
    auto* indices = static_cast<uint32_t*>(rtcSetNewGeometryBuffer(geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3,
                                                                   3 * sizeof(uint32_t), normals.size()));
    for (uint32_t i = 0; i < corners.size(); ++i) indices[i] = i;
    rtcCommitGeometry(geometry);
    rtcAttachGeometry(scene, geometry);
    rtcReleaseGeometry(geometry);
    rtcCommitScene(scene);
}

bool RoomLight::IsFree(Vector3 from, Vector3 way, float length) const {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    RTCRay ray;
    Aim(ray, from, way, length);
    rtcOccluded1(scene, &context, &ray);
    return ray.tfar >= 0;
}

Vector3 RoomLight::Direct(Vector3 point, Vector3 normal, int fineness, uint32_t seed) const {
    Vector3 light;
    for (int i = 0; i < fineness; ++i) {
        // the sun's edge is a little soft, as if the air were not quite clear
        Vector3 jitter{Share(seed + 11 * i) - 0.5f, Share(seed + 11 * i + 1) - 0.5f, Share(seed + 11 * i + 2) - 0.5f};
        Vector3 way = (toSun + jitter * 0.006f).Normalized();
        float facing = Dot(way, normal);
        if (facing > 0 && sun.x > 0 && IsFree(point, way, 1000)) light = light + sun * (facing / float(fineness));
        for (const Lamp& lamp : lamps) {
            float u = (float(i) + Share(seed + 7 * i + 3)) / float(fineness) * 2 - 1,
                  v = Share(seed + 7 * i + 4) * 2 - 1;
            Vector3 to = lamp.middle + lamp.side * u + lamp.front * v - point;
            float distance = to.Length();
            to = to * (1 / distance);
            float strength = Dot(to, normal) * -Dot(to, lamp.down) / (distance * distance + 0.1f);
            if (Dot(to, normal) > 0 && strength > 0 && IsFree(point, to, distance - 0.02f))
                light = light + lamp.light * (strength / float(fineness));
        }
    }
    return light;
}

Vector3 RoomLight::Arriving(Vector3 from, Vector3 way, int bounces, uint32_t seed, bool& isCovered) const {
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    RTCRayHit hit;
    Aim(hit.ray, from, way, 1000);
    hit.hit.geomID = RTC_INVALID_GEOMETRY_ID;
    rtcIntersect1(scene, &context, &hit);
    if (hit.hit.geomID == RTC_INVALID_GEOMETRY_ID) return way.y > 0 ? skyAbove : skyBelow;
    size_t triangle = hit.hit.primID;
    Vector3 normal = normals[triangle];
    bool isInside = Dot(normal, way) > 0;
    isCovered = isInside || hit.ray.tfar < near;
    if (isInside) return {};
    Vector3 point = from + way * hit.ray.tfar + normal * tiny;
    Vector3 light = Direct(point, normal, 1, seed);
    bool ignored = false;
    if (bounces > 1)
        light = light +
                Arriving(point, WayFrom(normal, Share(seed + 5), Share(seed + 6)), bounces - 1, seed + 101, ignored);
    return Scale(light, colors[triangle]);
}

bool RoomLight::At(Vector3 point, Vector3 normal, Vector3& light) const {
    point = point + normal * tiny;
    light = {};
    int freeCount = 0;
    for (int i = 0; i < rays; ++i) {
        float turned = float(i) * 0.61803399f;
        bool isCovered = false;
        Vector3 arriving = Arriving(point, WayFrom(normal, (float(i) + 0.5f) / rays, turned - std::floor(turned)),
                                    bounceCount, uint32_t(i) * 977, isCovered);
        if (isCovered) continue;
        light = light + arriving;
        ++freeCount;
    }
    if (freeCount < rays * 2 / 5) return false;
    light = light * (1 / float(freeCount)) + Direct(point, normal, 12, 5);
    return true;
}

}  // namespace rooms

// Light between surfaces that stand still, followed along its ways from the eye back to lamps, sun and sky.
#pragma once

#include <vector>

#include "engine/base/Math.h"

struct RTCDeviceTy;
struct RTCSceneTy;

namespace rooms {

using engine::Color;
using engine::Vector3;

struct Lamp {
    Vector3 middle, side, front, down;
    Vector3 light;
};  ///< side and front reach from the middle to the edges

class RoomLight {
public:
    std::vector<Lamp> lamps;
    Vector3 toSun{0, 1, 0}, sun, skyAbove, skyBelow;

    RoomLight();
    ~RoomLight();
    RoomLight(const RoomLight&) = delete;
    /// `color` is the share of light that it throws back.
    void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 color);
    void Finish();

    /// What a white surface shows there; false where something covers it. Many threads may ask at once, and equal
    /// questions have equal answers.
    bool At(Vector3 point, Vector3 normal, Vector3& light) const;

private:
    bool IsFree(Vector3 from, Vector3 way, float length) const;
    Vector3 Direct(Vector3 point, Vector3 normal, int fineness, uint32_t seed) const;
    /// `isCovered`: the way ends at once, or inside of something.
    Vector3 Arriving(Vector3 from, Vector3 way, int bounces, uint32_t seed, bool& isCovered) const;

    RTCDeviceTy* device;
    RTCSceneTy* scene;
    std::vector<Vector3> corners, normals, colors;
};

}  // namespace rooms

// One shadow map of the sun around the camera. Only this folder includes it.
#pragma once

namespace engine {

class Device;
struct Bounds;
struct FrameValues;

class SunShadow {
public:
    /// Draws the map for what this camera sees, at most once in a frame.
    static void Update(Device& device, const FrameValues& camera);
    /// Puts this frame's map into the values of a camera; false when there is none.
    static bool Apply(FrameValues& values);
    static bool Reaches(const Bounds& bounds);  ///< something there may lie in a shadow
    static void Stop();
};

}  // namespace engine

// One shadow map of the sun around the camera. Only this folder includes it.
#pragma once

namespace engine {

class Device;
struct FrameValues;

class SunShadow {
public:
    /// Draws the map for what this camera sees, at most once in a frame.
    static void Update(Device& device, const FrameValues& camera);
    /// Puts this frame's map into the values of a camera; false when there is none.
    static bool Apply(FrameValues& values);
    static void Stop();
};

}  // namespace engine

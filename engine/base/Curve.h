// A value that changes over time, drawn through keys: animation clips, particles, camera shakes, tuning values.
#pragma once

#include <initializer_list>
#include <vector>

namespace engine {

struct CurveKey {
    float time = 0, value = 0;
    float inSlope = 0, outSlope = 0;  ///< value per time unit on both sides of the key; infinite ones make a step
    bool operator==(const CurveKey&) const = default;
};

/// Cubic between its keys. Before the first key it has the first value, beyond the last one the last; without keys 0.
class Curve {
public:
    Curve() = default;
    Curve(std::initializer_list<CurveKey> keys);
    static Curve Constant(float value) { return {{0, value}}; }
    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    static Curve Lines(std::vector<CurveKey> points);  ///< straight from point to point
    static Curve Steps(std::vector<CurveKey> points);  ///< holds each value up to the next point
    /// Through the points without overshooting them; level at both ends.
    static Curve Smooth(std::vector<CurveKey> points);

    float Evaluate(float time) const;
    void AddKey(CurveKey key);  ///< sorted in by time; a key at the same time is replaced
    const std::vector<CurveKey>& Keys() const { return keys; }
    bool IsEmpty() const { return keys.empty(); }
    float Length() const { return keys.empty() ? 0 : keys.back().time; }  ///< time of the last key
    bool operator==(const Curve&) const = default;

private:
    std::vector<CurveKey> keys;
};

}  // namespace engine

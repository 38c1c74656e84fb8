/*
 * Builds curves from keys and reads values off them. The builders put their points in through
 * AddKey, which keeps the keys sorted with no two at the same time. Lines and Smooth then work out
 * slopes from neighbouring keys, and Evaluate relies on that order for its search. Steps have no
 * marker but their infinite slopes.
 */
#include "engine/base/Curve.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

Curve::Curve(std::initializer_list<CurveKey> given) {
    for (const CurveKey& key : given) AddKey(key);
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    return endTime > startTime ? Lines({{startTime, startValue}, {endTime, endValue}}) : Constant(endValue);
}

Curve Curve::Lines(std::vector<CurveKey> points) {
    Curve curve;
    for (CurveKey point : points) curve.AddKey({point.time, point.value});
    // Times differ after AddKey, so no division here is by zero. From (0, 0) to (2, 4) both facing
    // slopes become 2.
    for (size_t i = 1; i < curve.keys.size(); ++i) {
        CurveKey &a = curve.keys[i - 1], &b = curve.keys[i];
        a.outSlope = b.inSlope = (b.value - a.value) / (b.time - a.time);
    }
    return curve;
}

Curve Curve::Steps(std::vector<CurveKey> points) {
    constexpr float step = std::numeric_limits<float>::infinity();
    Curve curve;
    for (CurveKey point : points) curve.AddKey({point.time, point.value, step, step});
    return curve;
}

Curve Curve::Smooth(std::vector<CurveKey> points) {
    Curve curve;
    for (CurveKey point : points) curve.AddKey({point.time, point.value});
    // Slopes of 1 and 3 beside a key give 2 * 1 * 3 / 4 = 1.5. The end keys keep slope 0.
    for (size_t i = 1; i + 1 < curve.keys.size(); ++i) {
        const CurveKey &before = curve.keys[i - 1], &after = curve.keys[i + 1];
        CurveKey& key = curve.keys[i];
        float left = (key.value - before.value) / (key.time - before.time);
        float right = (after.value - key.value) / (after.time - key.time);
        // The harmonic mean of both slopes never overshoots; at a peak the curve is level.
        if (left * right > 0) key.inSlope = key.outSlope = 2 * left * right / (left + right);
    }
    return curve;
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    // Negated so that a NaN time also ends here. Past both end checks there is a key on either
    // side, which std::prev(next) and *next need.
    if (!(time > keys.front().time)) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                 [](float sought, const CurveKey& key) { return sought < key.time; });
    const CurveKey &a = *std::prev(next), &b = *next;
    if (!std::isfinite(a.outSlope) || !std::isfinite(b.inSlope)) return a.value;
    // Slopes are per time unit but t runs from 0 to 1, hence the factor `length`.
    float length = b.time - a.time, t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
    return a.value * (2 * t3 - 3 * t2 + 1) + a.outSlope * length * (t3 - 2 * t2 + t) + b.value * (3 * t2 - 2 * t3) +
           b.inSlope * length * (t3 - t2);
}

void Curve::AddKey(CurveKey key) {
    auto at = std::lower_bound(keys.begin(), keys.end(), key.time,
                               [](const CurveKey& other, float time) { return other.time < time; });
    if (at != keys.end() && at->time == key.time) *at = key;
    else keys.insert(at, key);
}

}  // namespace engine

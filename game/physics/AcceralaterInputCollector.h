// Smooths the tilt of the device: the mean of its last three readings, one per rendered frame.
#pragma once

#include <array>

#include "engine/base/Math.h"

class AcceralaterInputCollector {
public:
    bool IsInUse() const;  ///< the device can be tilted, or pretends to
    void RecordNewAccer();
    void Reset();  ///< the last mean stays until the next reading

    bool enableSimAccer = false;  ///< lean by `simAccerAngle` instead of the device, also where there is no sensor
    float simAccerAngle = 0;
    engine::Vector3 avgAccer;  ///< in units of gravity; x is positive when tilted to the right
    float curAccerAngle = 0;   ///< degrees, of the newest reading

private:
    static constexpr int maxCount = 3;
    std::array<engine::Vector3, maxCount> accerList;
    int count = 0, curIndex = 0;
    engine::Vector3 totalAccer;
};

#include "game/physics/AcceralaterInputCollector.h"

#include <cmath>

using namespace engine;

void AcceralaterInputCollector::RecordNewAccer() {
    if (!enableSimAccer) return;  // no device that this runs on can be tilted
    Vector3 sample{std::sin(simAccerAngle * degreesToRadians), 0, 0};
    if (curIndex < count) totalAccer -= accerList[curIndex];
    else ++count;
    accerList[curIndex] = sample;
    totalAccer += sample;
    curIndex = (curIndex + 1) % maxCount;
    avgAccer = totalAccer / float(count);
    curAccerAngle = std::asin(sample.x) * radiansToDegrees;
}

void AcceralaterInputCollector::Reset() {
    count = curIndex = 0;
    totalAccer = {};
}

/*
 * Keeps a running sum over a ring of samples, so a reading replaces one entry instead of adding
 * them all again.
 */
#include "game/physics/AcceralaterInputCollector.h"

#include <cmath>

#include "engine/input/Input.h"

using namespace engine;

bool AcceralaterInputCollector::IsInUse() const { return enableSimAccer || Input::HasAccelerometer(); }

void AcceralaterInputCollector::RecordNewAccer() {
    if (!IsInUse()) return;
    Vector3 sample = Input::Acceleration();
    if (enableSimAccer) sample.x = std::sin(simAccerAngle * degreesToRadians);
    // While the ring fills, curIndex equals count and nothing leaves the sum; afterwards the slot
    // holds the oldest sample.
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

#include "game/physics/CarTuning.h"

bool CarSteering::FindSpeedAngleLevel(const SteeringAngleLevel*& start, const SteeringAngleLevel*& end,
                                      float speedKMH) const {
    start = end = nullptr;
    if (steeringAngleLevels.empty()) return false;
    size_t above = 0;
    while (above < steeringAngleLevels.size() && steeringAngleLevels[above].speedKMH < speedKMH) ++above;
    bool isPastAll = above == steeringAngleLevels.size();
    end = &steeringAngleLevels[isPastAll ? above - 1 : above];
    start = isPastAll || above == 0 ? end : end - 1;
    return true;
}

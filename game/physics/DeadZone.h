// Where cars die: a trigger volume beside or below the road, or something solid that throws them away.
#pragma once

#include "game/core/Game.h"

class DeadZone final : public Component {
public:
    static void Describe(ClassDescription<DeadZone>& about);

    float rebornWaitTime = 1;       ///< s from death to rebirth
    int rebornWayPointID = -1;      ///< -1: where the car would be put back anyway
    float rebornCarSpeedKMH = 0;    ///< 0: at rest
    float explosionForceScale = 1;  ///< of the push that a solid one gives
    float explosionRadius = 4;
};

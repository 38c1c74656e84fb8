#pragma once

#include "game/core/Singleton.h"

/// The newbie race.
class NoobGuideModule final : public Singleton<NoobGuideModule> {
public:
    void EnterNoobGuide() {}                ///< starts it
    int rewardCarType() { return 0; }       ///< the car it gave; reading it forgets it
    void Destroy() {}                       ///< at logout
};

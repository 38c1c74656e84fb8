#pragma once

#include <string>

#include "game/core/Singleton.h"

/// The newbie race.
class NoobGuideModule final : public Singleton<NoobGuideModule> {
public:
    void EnterNoobGuide() {}           ///< starts it
    int rewardCarType() { return 0; }  ///< the car it gave; reading it forgets it
    void Destroy() {}                  ///< at logout

    // trigger areas of the track; lessons are numbers separated by ";"
    void ParseGuides(const std::string& /*guides*/) {}
    void StopGuide_LongOperation(const std::string& /*guides*/) {}
    void SetTurnHint(int /*index*/, bool /*shown*/) {}

    /// A driving button of the race view: 1 left, 2 right, 3 drift, 4 nitro.
    void UpdateUserInput(int /*operationType*/, bool /*isOn*/) {}
};

#pragma once

#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

/// The newbie race.
class NoobGuideModule final : public Singleton<NoobGuideModule> {
public:
    void RegisterNetMsg();                              ///< once, when the tables are there
    static bool IsFinishNoobGuide();                    ///< the player has driven it, as the server says
    void EnterNoobGuide() {}                            ///< starts it
    int rewardCarType() { return 0; }                   ///< the car it gave; reading it forgets it
    void Destroy() { WaitForSeverChangeSign = false; }  ///< at logout

    Delegate<uint32_t> GameStartWaitForSever;  ///< the server has told how far the player is; gives the part's number
    bool WaitForSeverChangeSign = false;       ///< it has, since the login: the garage waits for it
    bool m_beenEnterNoobGuide = false;

    // trigger areas of the track; lessons are numbers separated by ";"
    void ParseGuides(const std::string& /*guides*/) {}
    void StopGuide_LongOperation(const std::string& /*guides*/) {}
    void SetTurnHint(int /*index*/, bool /*shown*/) {}

    /// A driving button of the race view: 1 left, 2 right, 3 drift, 4 nitro.
    void UpdateUserInput(int /*operationType*/, bool /*isOn*/) {}
};

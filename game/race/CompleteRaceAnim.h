#pragma once

#include "game/core/Game.h"

/// What is shown between the finish of a race and its result.
class CompleteRaceAnim final : public Component {
public:
    static Ref<CompleteRaceAnim> Instance() { return nullptr; }  ///< empty while no race ends

    bool m_isPVERecvPrize = false;  ///< the scripts have shown the prize
};

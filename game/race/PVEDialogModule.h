#pragma once

#include "game/core/Singleton.h"

/// What is said before and after a stage.
class PVEDialogModule final : public Singleton<PVEDialogModule> {
public:
    bool HasStartDialog() const { return false; }
    bool m_isReady2Countdown = false;
    bool m_finishBeginDialog = false;
};

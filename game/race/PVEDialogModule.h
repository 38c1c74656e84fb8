#pragma once

#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

/// What is said before and after a stage.
class PVEDialogModule final : public Singleton<PVEDialogModule> {
public:
    bool HasStartDialog() const { return false; }
    void SetLuaCallback(const std::string& /*callback*/) {}  ///< global script function at the end of the next one
    void StartEnd(const Delegate<>& /*callback*/, bool /*isSuccess*/) {}  ///< what is said after the stage
    bool m_isReady2Countdown = false;
    bool m_finishBeginDialog = false;
};

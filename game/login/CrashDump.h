#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"

/// Keeps a report of what went wrong in a run, for the next start to send.
class CrashDump final : public Singleton<CrashDump> {
public:
    static const std::shared_ptr<CrashDump>& Instance() { return instance(); }
    Routine CheckNeedSendDumpBeforeGameStart() { return {}; }
};

#pragma once

#include "engine/scene/Routine.h"

/// Waits that many routines have in common: `co_await CorotineHelper::ObjWaitFor1Sec`.
struct CorotineHelper {
    static constexpr engine::EndOfFrame ObjWaitForEndOfFrame{};
    static inline const engine::Seconds ObjWaitForHalfSec{0.5f}, ObjWaitFor1Sec{1}, ObjWaitFor2Sec{2};
};

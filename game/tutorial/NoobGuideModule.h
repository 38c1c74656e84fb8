#pragma once

#include "game/core/Singleton.h"

/// The newbie race.
class NoobGuideModule final : public Singleton<NoobGuideModule> {
public:
    void Destroy() {}  ///< at logout
};

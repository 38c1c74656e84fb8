#pragma once

#include "game/core/Singleton.h"

/// The step-by-step guide through the menus.
class UIGuideModule final : public Singleton<UIGuideModule> {
public:
    void Destroy() {}  ///< at logout
};

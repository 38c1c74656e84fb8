#pragma once

#include "game/core/Singleton.h"

/// Watches for the click that a guide step asks for.
class UIGuideClick final : public Singleton<UIGuideClick> {
public:
    void FinishGuide() {}  ///< a scene has come: the step that asked for it is done
    void Destroy() {}      ///< at logout
};

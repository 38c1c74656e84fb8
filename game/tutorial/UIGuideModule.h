#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"

namespace engine {
class SceneObject;
}

/// The step-by-step guide through the menus.
class UIGuideModule final : public Singleton<UIGuideModule> {
public:
    int CurState() const { return 0; }                       ///< which guide runs
    Ref<SceneObject> GuidePanel() const { return nullptr; }  ///< its view
    bool isNotFirstGuide() const { return false; }           ///< one has begun since the login
    void AddGuide(int /*first*/, int /*last*/) {}            ///< these guides wait to be shown
    void StartGuide() {}
    void Destroy() {}  ///< at logout

    bool m_isGuiding = false;
    bool m_need2WaitPushWnd = false;  ///< the push window is up
    bool need2WaitSignWnd = false;    ///< the daily sign-in window is up
};

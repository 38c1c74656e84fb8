#pragma once

#include <string>

#include "game/core/Game.h"

/// What the scripts of the automatic test use to press through the views without a player.
class AutoTestManager {
public:
    static void Describe(ClassDescription<AutoTestManager>& about);

    static inline std::string ProcessInfo;         ///< how far it has come, shown on the screen
    static inline bool IsAutoTestRunning = false;  ///< both are set by the scripts

    static Ref<SceneObject> FindNode(Transform* layer,
                                     const std::string& path);  ///< null unless all on the way are active
    static Ref<Transform> ParentPanel(Transform* layer, const std::string& path);  ///< the view that `path` begins with
    static void TriggerNode(SceneObject* go);                                      ///< as if the player pressed it
};

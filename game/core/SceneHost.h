// Work that goes on while scenes come and go.
#pragma once

#include "game/core/MonoSingleton.h"

/// Hosts routines that no scene change ends: `SceneHost::Instance()->StartRoutine(...)`.
class SceneHost final : public MonoSingleton<SceneHost> {
public:
    static void Describe(ClassDescription<SceneHost>&) {}
    static std::string Bundle();  ///< the bundle that the current scene came from
};

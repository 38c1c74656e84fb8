#pragma once

#include <string>

#include "game/core/Game.h"

class Minimap {
public:
    Routine Init(std::string) { co_await NextFrame(); }
    void AddMiniMapPlayer(Transform&, bool) {}
    void AddEndLine(Transform&, float) {}
    void Update() {}
    void OnDestroy() {}
    Ref<Transform> localPlayerTrans;
};

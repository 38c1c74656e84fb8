#pragma once

#include "game/core/Game.h"

class OperateManager final : public Component {
public:
    static void Describe(ClassDescription<OperateManager>&) {}
};

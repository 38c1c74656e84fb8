#pragma once

#include "game/core/Game.h"

class BaseCar;
namespace engine { class Collider; }

class ItemManager final : public Component {
public:
    static void Describe(ClassDescription<ItemManager>&) {}
    void ActiveItem(Collider&, BaseCar&) {}
};

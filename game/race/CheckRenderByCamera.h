#pragma once

#include "game/core/Game.h"

namespace engine {
class Renderer;
}

/// For diagnosis, on any object with a renderer: tells each frame whether a camera sees it.
class CheckRenderByCamera final : public Component {
public:
    static void Describe(ClassDescription<CheckRenderByCamera>& about);
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Renderer> rend;
};

// Gives a scene its sky, fog and ambient light for as long as it is there. One per scene, on any object.
#pragma once

#include "engine/render/Light.h"

namespace engine {

class SceneEnvironment final : public Component {
public:
    static void Describe(ClassDescription<SceneEnvironment>& about);

    Environment environment;  ///< without a sky box of its own it gets the built-in sky, in these colours:
    Color skyTop{0.16f, 0.42f, 0.78f, 1}, skyMiddle{0.46f, 0.70f, 0.92f, 1};
    bool hasSky = true;  ///< off: cameras clear to their colour
    float sunSize = 1;

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace engine

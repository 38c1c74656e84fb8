// What a collider is made of. Colliders share one; the game looks up its own data by name or id.
#pragma once

#include "engine/assets/Assets.h"

namespace engine {

template <class>
class ClassDescription;

class SurfaceMaterial final : public Asset {
public:
    static void Describe(ClassDescription<SurfaceMaterial>& about);
    float friction = 0.6f, bounciness = 0;
};

}  // namespace engine

// What a body touches in one fixed step: one event per other object, with all points.
#pragma once

#include <span>

#include "engine/base/Math.h"

namespace engine {

class Collider;
class RigidBody;
class SceneObject;

struct ContactPoint {
    Vector3 point;
    Vector3 normal;        ///< from the other collider towards this one
    float separation = 0;  ///< negative while they overlap
    Collider* own = nullptr;
    Collider* other = nullptr;
};

class Contact {
public:
    SceneObject* otherObject = nullptr;  ///< of the other's body, or of its collider when it stands still
    RigidBody* otherBody = nullptr;
    std::span<const ContactPoint> points;  ///< none when the contact ended
};

}  // namespace engine

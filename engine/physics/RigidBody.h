// Makes an object and the colliders below it one body.
//
// A body with gravity or a velocity of its own moves by the laws of physics. One without stands where the game places it:
// MoveTo takes effect at once, and the next fixed step pushes the body out of whatever is in the way before any callback
// runs. On its way from the old to the new place it passes no wall and skips no trigger.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Collider;

class RigidBody final : public Component {
public:
    RigidBody();
    ~RigidBody() override;
    static void Describe(ClassDescription<RigidBody>& about);

    // pose
    Vector3 Position() const;
    Quaternion Rotation() const;
    void MoveTo(Vector3 position, Quaternion rotation);
    void JumpTo(Vector3 position, Quaternion rotation);  ///< touches nothing between: resets, rebirths, start grids

    // motion; writing takes effect at once
    Vector3 Velocity() const { return velocity; }
    void SetVelocity(Vector3 value);
    void SetAngularVelocity(Vector3 radiansPerSecond);
    void AddImpulse(Vector3 impulse, Vector3 atPoint);  ///< N s
    void AddTorqueImpulse(Vector3 impulse);
    /// Pushes away from a point over the next fixed step, less with distance; outlives a velocity written before it.
    void AddExplosionForce(float force, Vector3 center, float radius);

    float Mass() const { return mass; }
    void SetMass(float kilograms) { mass = kilograms > 0.001f ? kilograms : 0.001f; }
    Vector3 CenterOfMass() const { return centerOfMass; }
    void SetCenterOfMass(Vector3 local);
    float Drag() const { return drag; }
    void SetDrag(float perSecond) { drag = perSecond; }
    float AngularDrag() const { return angularDrag; }
    void SetAngularDrag(float perSecond) { angularDrag = perSecond; }
    bool UseGravity() const { return useGravity; }
    void SetUseGravity(bool use) { useGravity = use; }
    bool IsKinematic() const { return isKinematic; }
    void SetKinematic(bool kinematic) { isKinematic = kinematic; }  ///< only the game moves it, and nothing stops it

    const std::vector<Collider*>& Colliders() const { return colliders; }

    /// Moves by the laws of physics in the next fixed step.
    bool IsFree() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsWorld;
    friend class FreeBodies;

    float InverseInertia() const;

    float mass = 1, drag = 0, angularDrag = 0.05f;
    Vector3 centerOfMass, velocity, angularVelocity, pendingForce;
    bool useGravity = true, isKinematic = false;
    Vector3 sweepStart;  ///< where the body stood before it was placed
    bool isSwept = false;
    std::vector<Collider*> colliders;
    struct Simulated;  ///< its counterpart in the dynamics library
    std::unique_ptr<Simulated> simulated;
};

}  // namespace engine

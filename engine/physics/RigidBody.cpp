/*
 * Keeps a body's motion state and passes its poses on to the object's place. While enabled, the
 * body is registered with PhysicsWorld, which as a friend can reach the fields filled here. A new
 * pose shows at once, whereas an explosion only adds to a pending force. The setters for poses and
 * velocities drop values that aren't finite, and impulses go through those setters.
 */
#include "engine/physics/RigidBody.h"

#include "engine/classes/Describe.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/SceneObject.h"

namespace engine {

void RigidBody::Describe(ClassDescription<RigidBody>& about) {
    about.ForScripts();
    about.Property("mass", &RigidBody::Mass, &RigidBody::SetMass);
    about.Property("drag", &RigidBody::Drag, &RigidBody::SetDrag);
    about.Property("angularDrag", &RigidBody::AngularDrag, &RigidBody::SetAngularDrag);
    about.Property("centerOfMass", &RigidBody::CenterOfMass, &RigidBody::SetCenterOfMass);
    about.Property("useGravity", &RigidBody::UseGravity, &RigidBody::SetUseGravity);
    about.Property("isKinematic", &RigidBody::IsKinematic, &RigidBody::SetKinematic);
    about.Operation("GetVelocity", &RigidBody::Velocity);
    about.Operation("SetVelocity", &RigidBody::SetVelocity);
    about.Operation("AddImpulse", &RigidBody::AddImpulse);
}

void RigidBody::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void RigidBody::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

Vector3 RigidBody::Position() const { return Place().Position(); }
Quaternion RigidBody::Rotation() const { return Place().Rotation(); }

void RigidBody::MoveTo(Vector3 position, Quaternion rotation) {
    if (!position.IsFinite() || !rotation.IsFinite()) return;
    // Only the first move sets the start: placed from 0 to 1 and then to 3, the body has swept
    // from 0 to 3. Position() must be read before SetPose overwrites it.
    if (!isSwept) sweepStart = Position(), isSwept = true;
    Place().SetPose(position, rotation);
}

void RigidBody::JumpTo(Vector3 position, Quaternion rotation) {
    if (!position.IsFinite() || !rotation.IsFinite()) return;
    // Forgets the way of an earlier MoveTo too, so nothing between the two places counts.
    isSwept = false;
    Place().SetPose(position, rotation);
}

void RigidBody::SetVelocity(Vector3 value) {
    if (value.IsFinite()) velocity = value;
}
void RigidBody::SetAngularVelocity(Vector3 value) {
    if (value.IsFinite()) angularVelocity = value;
}
void RigidBody::SetCenterOfMass(Vector3 local) { centerOfMass = local; }

/// As of a ball of half the body's height would be too light to turn: the box around its colliders decides.
float RigidBody::InverseInertia() const {
    Vector3 size{1, 1, 1};
    for (Collider* collider : colliders)
        if (!collider->isTrigger) size = collider->WorldBox().half * 2;
    // One number serves for all axes. Without a solid collider the size is 1 by 1 by 1: at mass 2
    // that gives 12 / (2 * 3) = 2. The lower limit prevents a division by zero for a box without
    // size.
    return 12 / (mass * std::max(size.SquaredLength(), 0.01f));
}

void RigidBody::AddImpulse(Vector3 impulse, Vector3 atPoint) {
    SetVelocity(velocity + impulse / mass);
    // The arm starts at the centre of mass, turned into the world. An impulse straight through
    // that centre has a cross product of zero and causes no spin.
    Vector3 arm = atPoint - Position() - Rotation() * centerOfMass;
    AddTorqueImpulse(Cross(arm, impulse));
}

void RigidBody::AddTorqueImpulse(Vector3 impulse) { SetAngularVelocity(angularVelocity + impulse * InverseInertia()); }

void RigidBody::AddExplosionForce(float force, Vector3 center, float radius) {
    Vector3 away = Position() + Rotation() * centerOfMass - center;
    float distance = away.Length();
    if (radius > 0 && distance >= radius) return;
    // Falls off evenly: at distance 4 of radius 10, 0.6 of the force is left. A radius of zero or
    // less means no limit and full force everywhere.
    float share = radius > 0 ? 1 - distance / radius : 1;
    // Several explosions add up. At the very centre there is no direction to divide out, so the
    // push goes up.
    pendingForce += (distance > nearZeroLength ? away / distance : Vector3::Up()) * (force * share);
}

}  // namespace engine

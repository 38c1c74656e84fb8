/*
 * Holds the contact, slip and model state of a wheel and computes no forces. Init works out the
 * wheel's place in the car from its object's name, and the radius and centre setters both keep the
 * bottom point in step.
 */
#include "game/physics/WheelCollision.h"

#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

namespace {
int nextInstance = 1;
}  // namespace

WheelCollision::WheelCollision() : instID(nextInstance++) {}

void WheelCollision::Init() {
    const std::string& name = Owner().Name();
    // Case matters, and a letter anywhere in the name counts: "BL" gives 2 + 0 = 2, "FR" gives 0 +
    // 1 = 1.
    isFrontWheel = name.find('B') == std::string::npos;
    isLeftWheel = name.find('L') != std::string::npos;
    wheelIndex = WheelIndex((isFrontWheel ? 0 : 2) + (isLeftWheel ? 0 : 1));
    // The bottom point is not recomputed here, so SetRadius or SetCenter has to follow.
    affectWheelLocalPosition = oriWheelModelPosL = Place().LocalPosition();
}

void WheelCollision::InitWheelFriction() { forwardC.stiffness = sidewayC.stiffness = 0; }

Vector3 WheelCollision::GetWheelCenterPosW() { return wheelState.wheelCenterPosW = Place().Position(); }

void WheelCollision::SetStateData(Vector3 hitPoint, Vector3 hitNormal, int hitLayer, Collider* hitCollider) {
    wheelState.hitPoint = hitPoint;
    wheelState.hitPointNormal = hitNormal;
    wheelState.hitColliderLayer = hitLayer;
    wheelState.hitCollider = hitCollider;
}

void WheelCollision::ResetStateData() {
    forwardSlip = sidewaySlip = 0;
    wheelHitStatus = WheelHitStatus::eInAir;
    wheelState.isOnGround = false;
    wheelState.groundMat = nullptr;
    // Layer -1 and a null collider mean no contact; radius, torques and steering angle survive the
    // reset.
    SetStateData({}, {}, -1, nullptr);
}

void WheelCollision::UpdateWheelTransform() {
    Place().SetLocalPosition(affectWheelLocalPosition);
    Place().SetRotation(affectWheelRotation);
}

void WheelCollision::SetRadius(float radius) {
    wheelState.radius = radius;
    wheelBottomPosL = oriWheelModelPosL - Vector3::Up() * radius;
}

void WheelCollision::SetCenter(Vector3 center) {
    oriWheelModelPosL = center;
    wheelBottomPosL = center - Vector3::Up() * wheelState.radius;
}

void WheelCollision::Describe(ClassDescription<WheelCollision>& about) {
    about.Field("tireWidth", &WheelCollision::tireWidth);
}

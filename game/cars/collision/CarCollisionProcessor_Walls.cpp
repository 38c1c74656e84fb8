// Hits against walls: the car keeps what runs along the wall, loses what runs into it, and bounces off at a flat angle.
#include "engine/physics/RigidBody.h"
#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"
#include "game/cars/BaseCar.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"

Vector3 CarCollisionProcessor::GroundNormal() const {
    const VertHitRay& below = carDync->RayTesterData().vertHit;
    return below.hit ? below.hitInfo.normal.Normalized() : Vector3::Up();
}

void CarCollisionProcessor::EnterCarHitWall(Vector3& currentCarSpeed) {
    ProfileSample sample("CarCollisionProcessor.ProcessCarHitWall");
    CarCollisionCalcData& calc = Calc();
    if (carDync->IsCarHitRollover()) {
        calc.needDamping = false;
        return;
    }
    float deltaSpeed = 0;
    for (const ContactPoint& cp : carHitWalList) {
        RigidBody& body = *carDync->CarRigid();
        Vector3 carDir = body.Rotation() * Vector3::Forward(), groundNormal = GroundNormal(), veloLost;
        if (carDync->DebugData().JumpCalcData.isJumping)
            OnCarHitWallJumping(cp, groundNormal, currentCarSpeed, deltaSpeed, veloLost);
        else OnCarHitWallCommon(cp, carDir, groundNormal, currentCarSpeed, deltaSpeed, veloLost);

        if (calc.needDamping) {  // the first part of the turn happens at once, the physics does the rest
            float angle = Angle(carDir, calc.dstCarDir);
            float share = angle > 0 ? std::min(Tuning().correctRotSpeedFast * Time::FixedStep() / angle, 1.0f) : 1;
            Vector3 turned =
                ProjectOnPlane(Slerp(carDir, calc.dstCarDir, share).Normalized(), groundNormal).Normalized();
            if (turned.SquaredLength() > 0)
                body.JumpTo(body.Position(), Quaternion::LookRotation(turned, groundNormal));
        }
        calc.camShakeAction(deltaSpeed * kmhPerMs, ShakeType::eFull, veloLost);
    }
}

void CarCollisionProcessor::TurnTowards(Vector3 from, Vector3 target, Vector3 normal, Vector3 groundNormal) {
    CarCollisionCalcData& calc = Calc();
    calc.needDamping = true;
    calc.dstCarDir = target;
    calc.currentToDstAngle = Angle(from, target);
    calc.dstToNormalAngle = Angle(target, normal);
    if (Dot(Cross(from, target), groundNormal) < 0) calc.currentToDstAngle = -calc.currentToDstAngle;
}

void CarCollisionProcessor::ReboundFromWall(Vector3 intoWall, float angleToNormal) {
    if (!Tuning().enableReboundOffset) return;
    Calc().offsetSpeed += -intoWall * (Tuning().wallRestitution * std::sin((angleToNormal - 90) * degreesToRadians));
}

/// Only speed above the threshold suffers, and never so much that it falls below.
float CarCollisionProcessor::AttenuateSpeed(float speed) const {
    float threshold = Tuning().startAttenuationKMH / kmhPerMs;
    return speed > threshold ? std::max(speed * (1 - Tuning().speedAttenuation), threshold) : speed;
}

/// Along the wall, as the road leads.
Vector3 CarCollisionProcessor::RoadAlong(Vector3 wallNormal, Vector3 groundNormal) const {
    Vector3 right = Cross(wallNormal, groundNormal).Normalized();
    const Transform* passed = CarSurroundings::LastWayPoint(*carDync).last;
    return passed && Dot(passed->Forward(), right) < 0 ? -right : right;
}

void CarCollisionProcessor::OnCarHitWallCommon(const ContactPoint& cp, Vector3 carDir, Vector3 groundNormal,
                                               Vector3& currentCarSpeed, float& deltaSpeed, Vector3& veloLost) {
    CarCollisionCalcData& calc = Calc();
    Vector3 normal = cp.normal;
    float directionAngle = Angle(carDir, normal), speedAngle = Angle(currentCarSpeed, normal);
    if (directionAngle > 90) {  // faces the wall
        Vector3 mirrored = Reflect(carDir, normal).Normalized();
        bool isHeadOn = Angle(mirrored, normal) < Tuning().minReboundAngle;
        if (calc.IsHeld() || !isHeadOn) {
            Vector3 along = ProjectOnPlane(mirrored, normal).Normalized();
            Vector3 target = calc.IsHeld() ? RoadAlong(normal, groundNormal)
                                           : Slerp(along, mirrored, Tuning().reboundAngleRatio).Normalized();
            TurnTowards(carDir, target, normal, groundNormal);
            calc.hitPointNormal = normal;
            calc.isDriftingBlend = false;
        }
    }
    if (speedAngle <= 90) return;

    float speed = currentCarSpeed.Length();
    Vector3 intoWall = Project(currentCarSpeed, normal), alongWall = currentCarSpeed - intoWall;
    veloLost = intoWall;
    ReboundFromWall(intoWall, speedAngle);
    if (directionAngle < 90 && State().isCarDrifting) {  // slides into it with its side or its tail
        if (Tuning().procTypeOnCarRearHitWall ==
            CarCollision::ProcTypeOnCarRearHitWall::eCarVeloBlendToWallTangentDynamic) {
            alongWall =
                (alongWall.Normalized() + carDir.Normalized()).Normalized() * Project(currentCarSpeed, carDir).Length();
            calc.lockSteeringAndThrottleCountDown = Tuning().lockSteeringAndThrottleTime;
            calc.isDriftingBlend = calc.needDamping = false;
            carDync->SetCarSteeringAngle(0, true);
        } else {
            TurnTowards(carDir, ProjectOnPlane(carDir, normal), normal, groundNormal);
            calc.isDriftingBlend = true;
        }
    }
    float left = AttenuateSpeed(alongWall.Length());
    deltaSpeed = std::max(deltaSpeed, speed - left);
    currentCarSpeed = alongWall.Normalized() * left;
}

void CarCollisionProcessor::OnCarHitWallJumping(const ContactPoint& cp, Vector3 groundNormal, Vector3& currentCarSpeed,
                                                float& deltaSpeed, Vector3& veloLost) {
    float speedAngle = Angle(currentCarSpeed, cp.normal);
    if (speedAngle <= 90) return;
    Vector3 mirrored = Reflect(currentCarSpeed, cp.normal).Normalized();
    Vector3 along = ProjectOnPlane(mirrored, cp.normal).Normalized();
    Vector3 rebound = Slerp(along, mirrored, Tuning().reboundAngleRatio).Normalized();
    Vector3 intoWall = Project(currentCarSpeed, cp.normal);
    veloLost = intoWall;
    ReboundFromWall(intoWall, speedAngle);
    TurnTowards(ProjectOnPlane(currentCarSpeed, groundNormal), ProjectOnPlane(rebound, groundNormal), cp.normal,
                groundNormal);
    Calc().dstCarDir = rebound;
    Calc().dstToNormalAngle = Angle(rebound, cp.normal);
    currentCarSpeed = rebound * AttenuateSpeed(currentCarSpeed.Length() - intoWall.Length());
    deltaSpeed = std::max(deltaSpeed, intoWall.Length());
}

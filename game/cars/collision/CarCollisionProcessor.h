// Turns the physics engine's contacts of one car into the game's own responses: what the car hit, how its velocity and
// heading change, whether it rolls over. The next physics step reads the outcome from the car's shared collision state.
//
// Its bodies lie in three sources: CarCollisionProcessor.cpp (sorting and sequences), _Cars.cpp (other cars and bodies,
// roll-over), _Walls.cpp.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/physics/Contact.h"
#include "game/core/Game.h"

class BaseCar;
class CarDynamicSystem;
struct CarCollision;
struct CarCollisionCalcData;
struct CarStateData;

class CarCollisionProcessor {
public:
    void Init(BaseCar& car, CarDynamicSystem* physics);  ///< binds it to its car and registers the car's colliders
    void Destroy();
    static BaseCar* GetCarScriptByCollider(const Collider* col);  ///< null for a collider that belongs to no car

    void ProcessFixedFrameUpdate();  ///< before the physics step
    void ProcessCollisionEnter(const Contact& collision);
    void ProcessCollisionStay(const Contact& collision);
    void ProcessCollisionExit(const Contact& collision);

    /// What two bodies do after an impulse along the unit direction from B to A; what runs across it stays.
    static void CalcRigCollision(Vector3 srcVeloA, Vector3 srcVeloB, Vector3 vB2A, float massA, float massB,
                                 float reboundRestitution, Vector3& vA, Vector3& vB);

    // What follows a car-to-car hit, whoever found it.
    struct Exchange {
        Vector3 fromOther;  ///< unit direction from the other car to this one
        Vector3 velocity;   ///< this car's afterwards
    };
    Exchange ExchangeVelocity(CarDynamicSystem& other, Vector3 velocity) const;
    /// Cars that the game drives cost the player no more than this share of his speed, and never put him off the line of
    /// his travel; they may turn his way round.
    static Vector3 KeepLine(Vector3 velocity, Vector3 exchanged, float attenuation);
    void AlignAfterCarHit(Vector3 forward, Vector3 velocity);
    void SnapCarToGround(Vector3 forward, Vector3 velocity, bool isBlockedByWall);
    void RefreshCarState(bool changesDirection);
    Vector3 FollowHiddenPose(Vector3 forward);
    Vector3 ContactVelocity() const;
    void SetAutoCarRolling(BaseCar& hitter, Vector3 velocity, int hitLevel, int levelBefore, float rollOverTime);
    void StartSlowMotion(BaseCar& hitter, float timeScale, bool isEnabled);

    /// Driven by the game, so that it may be knocked over.
    static bool CanRollOver(const BaseCar& car);
    static bool IsPlayer(const BaseCar& car);

private:
    using Points = std::vector<ContactPoint>;

    void ClearHitList();
    void ClassificationContactPoints(const Contact& collision, bool& needChangeCarDir);
    bool EnterCarHitDeadCollider(Vector3 currentCarSpeed);
    void EnterCarHitCld(Vector3& currentCarSpeed);

    // timers and roll-over
    void ProcessCollisionTimeUpdate(float dt);
    void ProcessRolloverUpdate(float dt);
    void PutBackAfterRollover();
    void PutBackNpcCar();

    // cars and other bodies
    void EnterCarHitCar(Vector3& currentCarSpeed);
    Vector3 EnterAutoCarHitCar(Vector3 currentCarSpeed);
    void RollOver(const ContactPoint& point, BaseCar& hitter, const Exchange& exchange, Vector3 currentCarSpeed);
    Vector3 EnterPlayerCarHitCar(Vector3 currentCarSpeed);
    void EnterCarHitRig(Vector3& currentCarSpeed);
    void StayAutoCarHitCar(const Contact& collision);
    void StayPlayerCarHitCar(const Contact& collision);

    // walls
    void EnterCarHitWall(Vector3& currentCarSpeed);
    void OnCarHitWallCommon(const ContactPoint& cp, Vector3 carDir, Vector3 groundNormal, Vector3& currentCarSpeed,
                            float& deltaSpeed, Vector3& veloLost);
    void OnCarHitWallJumping(const ContactPoint& cp, Vector3 groundNormal, Vector3& currentCarSpeed, float& deltaSpeed,
                             Vector3& veloLost);
    void TurnTowards(Vector3 from, Vector3 target, Vector3 normal, Vector3 groundNormal);
    void ReboundFromWall(Vector3 intoWall, float angleToNormal);
    Vector3 RoadAlong(Vector3 wallNormal, Vector3 groundNormal) const;
    float AttenuateSpeed(float speed) const;
    Vector3 GroundNormal() const;

    CarStateData& State() const;
    CarCollisionCalcData& Calc() const;
    const CarCollision& Tuning() const;

    static std::unordered_map<const Collider*, Ref<BaseCar>> sColliderColProcMaps;

    Ref<BaseCar> carScript;
    Ref<CarDynamicSystem> carDync;
    // Contacts of the current notification, by what was hit; the lists keep their storage.
    Points carHitCarList, carHitRigList, carHitWalList, carHitCldList, carHitDeadColliderList;
    double leftWallAt = -1;  ///< s of game time
};

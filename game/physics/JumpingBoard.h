// A trigger volume around a ramp that launches cars. Inside it nitro and turbo end, gravity may point elsewhere and the
// car may gain speed; leaving it starts the jump: a spin for a car that drifts, else a roll when it leaves banked and
// high enough.
#pragma once

#include <vector>

#include "game/core/Game.h"
#include "game/physics/CarDataDefine.h"

class CarDynamicSystem;

class JumpingBoard final : public Component {
public:
    using RollType = ::RollType;

    static void Describe(ClassDescription<JumpingBoard>& about);

    void Forget(CarDynamicSystem& car);  ///< it was put somewhere else

    void OnCreate() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void CalcSpeedModify();
    void CalcGravity();
    void SetCarVelocityOnJumpOut(CarDynamicSystem& carDync, bool isLeaveJumpBoard);
    void ProcDriftingJump(CarDynamicSystem& carDync);
    void ProcCommonJump(CarDynamicSystem& carDync);

    float rollingSpeedMin = 10, rollingSpeedMax = 60;  ///< degrees per s
    float rollingSpeedAttenuation = 60;                ///< degrees per s² that the spin out of a drift loses
    float speedAccumPerSecond = 0;                     ///< km/h gained per s on the board
    float speedAccumTotal = 0;  ///< km/h gained at most, and paid out in full on leaving; 0: no limit and no bonus
    Vector3 carColliderLocalPosOnEnterJump{0, 0.4f, 0};
    float maxSpeedKMHOmLeaveJumpBoard = -1;  ///< negative: no cap
    GravityMode gravityMode = GravityMode::eUseWorldGravity;
    Vector3 gravityDir{0, -1, 0};
    float gravitySize = 9.8f;
    Ref<SceneObject> jumpRotObj;  ///< shows the board's directions

private:
    struct Guest {
        Ref<CarDynamicSystem> car;
        float speedKMHOnEnter;
    };
    Guest* FindGuest(const CarDynamicSystem& car);
    void Enter(CarDynamicSystem& car);
    void Leave(CarDynamicSystem& car);
    void ApplyGravity(CarDynamicSystem& car) const;
    void RememberWhereItLeft(CarDynamicSystem& car) const;
    void StartJump(CarDynamicSystem& car, RollType rollType);

    std::vector<Guest> triggerCars;  ///< in order of entry
};

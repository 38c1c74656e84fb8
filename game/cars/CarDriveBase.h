// Where a car's input comes from: the player, an AI driver, the network, a record or traffic. Once per frame a source
// answers what the car should do; it starts from "nothing" each time.
#pragma once

#include <functional>
#include <memory>

#include "game/core/Game.h"

class BaseCar;
class CarDriveController;
namespace ClientMessage {
class SProto_BattlePersonAction;
}

class CarDriveBase {
public:
    virtual ~CarDriveBase() = default;

    virtual void UpdateInput() = 0;  ///< fills the flags for this frame
    virtual void Init(BaseCar& car, CarDriveController& carController);
    virtual void OnRecvPlayerSync(const std::shared_ptr<ClientMessage::SProto_BattlePersonAction>& /*syncData*/) {}
    virtual void StartRace() { carStartRun = true; }
    virtual void Reset();
    virtual void CopyInputStateFrom(const CarDriveBase& other);
    virtual void OnDestroy() {}

    void ResetInputState();  ///< the seven driving flags; gear requests stay
    BaseCar& CarScript() const { return *carScript; }
    static float TimeInterval();  ///< s of this frame, whatever speed the race plays at

    bool hasThrottle = false, hasBrake = false, hasHandBrake = false, hasLeft = false, hasRight = false;
    bool hasNitro = false, hasTurbo = false;
    bool hasShiftUp = false, hasShiftDown = false;
    int lastSendFrame = 0;  ///< race frame of the last state sent to other players
    /// Tells the other players of an online race where the car is. The race's messages fill it in.
    static inline std::function<void(BaseCar&)> sendToOthers;

protected:
    Ref<BaseCar> carScript;
    CarDriveController* carCtrl = nullptr;
    bool carStartRun = false;  ///< the race has begun for this source
};

// Holds a car's input source, chosen from the car's kind, and answers the seven driving flags of this frame.
#pragma once

#include <memory>

#include "game/cars/CarDriveBase.h"

class CarDriveController {
public:
    /// Without a source, as for kinds that nobody drives, every flag is false.
    static std::unique_ptr<CarDriveController> CreateCarController(BaseCar& car);

    void UpdateFrame();
    bool HasLeft() const { return currentDriveObj && currentDriveObj->hasLeft; }
    bool HasRight() const { return currentDriveObj && currentDriveObj->hasRight; }
    bool HasThrottle() const { return currentDriveObj && currentDriveObj->hasThrottle; }
    bool HasBrake() const { return currentDriveObj && currentDriveObj->hasBrake; }
    bool HasHandBrake() const { return currentDriveObj && currentDriveObj->hasHandBrake; }
    bool HasNitro() const { return currentDriveObj && currentDriveObj->hasNitro; }
    bool HasTurbo() const { return currentDriveObj && currentDriveObj->hasTurbo; }

    void StartCarRun();
    void OnRecvPlayerSync(const std::shared_ptr<ClientMessage::SProto_BattlePersonAction>& syncData);
    void OnDestroy();

    bool active = true;            ///< off: the car resets its source every frame
    bool ForceStopOnRoad = false;  ///< the source is not even asked
    std::unique_ptr<CarDriveBase> currentDriveObj;

private:
    Ref<BaseCar> carScript;
};

// The player's own input: keys, buttons and swipes of the race view, and what lessons hold for him.
#pragma once

#include "game/cars/CarDriveBase.h"

class AICarController;

class LocalCarDrive final : public CarDriveBase {
public:
    LocalCarDrive();
    ~LocalCarDrive() override;

    void Init(BaseCar& car, CarDriveController& carController) override;
    void UpdateInput() override;

    // the race view's buttons
    void PressLeftSteer() { pressUILeft = true; }
    void ReleaseLeftSteer() { pressUILeft = false; }
    void PressRightSteer() { pressUIRight = true; }
    void ReleaseRightSteer() { pressUIRight = false; }
    void PressHandBrake() { pressUIHandBrake = true; }
    void ReleaseHandBrake() { pressUIHandBrake = false; }
    void OnSwipeUp() { swipeUp = true; }
    void OnSwipeDown() { swipeDown = true; }
    void ResetUISignals();

    bool isPressLeft() const;
    bool isPressRight() const;
    bool isPressUp() const;
    bool isPressDown() const;

    void OnSendPlayerSync();

    bool shieldLeft = false, shieldRight = false;  ///< the race view holds back one side while both are pressed
    bool pressUILeft = false, pressUIRight = false, pressUIHandBrake = false, pressUIBrake = false;
    bool pressUINitro = false, pressUITurbo = false, swipeUp = false, swipeDown = false;  ///< read once, then cleared

private:
    void ReadHeldInput();
    void ReadPlayer();
    void SendWhatChanged();

    bool KeepPressHandBrake = false, KeepPressBrake = false, KeepPressLeft = false, KeepPressRight = false;
    bool KeepPressNitro = false, KeepPressTurbo = false;
    std::unique_ptr<AICarController> aiCarCtrl;  ///< drives when the car drives itself
};

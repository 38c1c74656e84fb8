#include "game/cars/LocalCarDrive.h"

#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "game/cars/AICarController.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/core/RaceState.h"
#include "game/net/NetMsgService.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/track/LapCollector.h"

LocalCarDrive::LocalCarDrive() = default;
LocalCarDrive::~LocalCarDrive() = default;

void LocalCarDrive::Init(BaseCar& car, CarDriveController& carController) {
    CarDriveBase::Init(car, carController);
    aiCarCtrl = std::make_unique<AICarController>();
    aiCarCtrl->Init(car, carController);
}

bool LocalCarDrive::isPressLeft() const { return Input::IsHeld(Key::A) || Input::IsHeld(Key::Left) || pressUILeft; }
bool LocalCarDrive::isPressRight() const { return Input::IsHeld(Key::D) || Input::IsHeld(Key::Right) || pressUIRight; }
bool LocalCarDrive::isPressUp() const { return Input::IsHeld(Key::W) || Input::IsHeld(Key::Up); }
bool LocalCarDrive::isPressDown() const { return Input::IsHeld(Key::S) || Input::IsHeld(Key::Down) || pressUIBrake; }

void LocalCarDrive::UpdateInput() {
    if (carScript->IsCarMatchOver()) return;
    hasThrottle = carScript->enableAutoAcceralate;
    ReadHeldInput();
    ReadPlayer();
    if (aiCarCtrl && carScript->EnableAutoDrive) {
        aiCarCtrl->ResetInputState();
        aiCarCtrl->UpdateInput();
        CopyInputStateFrom(*aiCarCtrl);
    }
    SendWhatChanged();
}

void LocalCarDrive::ReadHeldInput() {
    const SimInput& held = *carScript->simInput;
    KeepPressHandBrake = held.simPressHandBrake, KeepPressBrake = held.simPressBrake;
    KeepPressLeft = held.simPressLeft, KeepPressRight = held.simPressRight;
    KeepPressNitro = held.simPressNitro, KeepPressTurbo = held.simPressTurbo;
    if (Input::WentDown(Key::K)) KeepPressHandBrake = !KeepPressHandBrake;
    if (Input::WentDown(Key::J)) KeepPressLeft = !KeepPressLeft;
    if (Input::WentDown(Key::L)) KeepPressRight = !KeepPressRight;
    hasHandBrake |= KeepPressHandBrake, hasLeft |= KeepPressLeft, hasRight |= KeepPressRight;
    hasNitro |= KeepPressNitro, hasBrake |= KeepPressBrake, hasTurbo |= KeepPressTurbo;
}

void LocalCarDrive::ReadPlayer() {
    if (isPressLeft() && !shieldLeft) hasLeft = true;
    if (isPressRight() && !shieldRight) hasRight = true;
    if (isPressUp()) hasThrottle = true;
    if (isPressDown() || KeepPressBrake) {  // the brake wins, also over the automatic throttle
        hasThrottle = false;
        hasBrake = true;
    }
    if (Input::IsHeld(Key::Space) || Input::IsHeld(Key::RightShift) || pressUIHandBrake || swipeDown) {
        hasHandBrake = true;
        swipeDown = false;
    }
    if (Input::WentDown(Key::KeypadPlus)) hasShiftUp = true;
    if (Input::WentDown(Key::KeypadMinus)) hasShiftDown = true;
    if (Input::WentDown(Key::RightControl) || Input::WentDown(Key::N) || pressUINitro || swipeUp) {
        hasNitro = true;
        swipeUp = pressUINitro = false;
    }
    if (Input::WentDown(Key::T) || pressUITurbo) {
        hasTurbo = true;
        pressUITurbo = false;
    }
}

void LocalCarDrive::SendWhatChanged() {
    RaceState* race = RaceState::Current();
    if (!race || race->CurrentRaceStatus() == RaceStatus::eRaceOver) return;
    auto& config = *GameConfig::Instance();
    int gap = std::max(config.netSyncOption.netSyncRenderFrameGap, 1);

    if (config.useForceForCalculate) {
        auto model = carScript->CarPhxBehaviour;
        bool hasNews =
            model && (!model->KeyInput().Equal(model->LastKeyInput()) || model->CarPhysicSys().IsOnDrifting());
        if (race->raceFrame % gap == 0 || hasNews) OnSendPlayerSync();
        return;
    }
    const KeyState& last = carScript->GetLastKeyState();
    bool hasNewKeys = last.leftPressed != hasLeft || last.rightPressed != hasRight || last.braked != hasBrake ||
                      last.handBraked != hasHandBrake || last.throttled != hasThrottle || last.nitroed != hasNitro ||
                      last.turboPressed != hasTurbo;
    if (race->raceType == RaceType::eSpeedMulti) {
        if (carScript->GetCarStageData().isInJumpingBoardRange) gap = 1;
        const CarJumpCalcData& jump = carScript->GetJumpData();
        if (hasNewKeys || race->raceFrame % gap == 0 || jump.isJumping != jump.isLastFrameJumping) OnSendPlayerSync();
    } else if (race->raceType == RaceType::ePVERace && hasNewKeys && race->RaceTime() < 10) {
        NetMsgService::SendLogToServer(100, Format("比赛开始10秒内的操作左键：{0} 右键：{1} handBrake：{2} 氮气：{3}",
                                                   hasLeft, hasRight, hasHandBrake, hasNitro));
    }
}

void LocalCarDrive::OnSendPlayerSync() { sendToOthers(*carScript); }

void LocalCarDrive::ResetUISignals() {
    pressUIHandBrake = pressUIBrake = pressUINitro = pressUITurbo = shieldLeft = shieldRight = false;
    pressUILeft = pressUIRight = swipeUp = swipeDown = false;
}

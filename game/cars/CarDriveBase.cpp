/*
 * Holds what input sources share: the binding to car and controller, and the clearing and copying
 * of flags.
 */
#include "game/cars/CarDriveBase.h"

#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"

void CarDriveBase::Init(BaseCar& car, CarDriveController& carController) {
    carScript = &car;
    carCtrl = &carController;
}

// Afterwards the source counts as not started until StartRace is called again.
void CarDriveBase::Reset() {
    ResetInputState();
    carStartRun = false;
}

void CarDriveBase::ResetInputState() {
    hasThrottle = hasBrake = hasHandBrake = hasLeft = hasRight = hasNitro = hasTurbo = false;
}

// Gear requests are copied too, although ResetInputState leaves them alone.
void CarDriveBase::CopyInputStateFrom(const CarDriveBase& other) {
    hasThrottle = other.hasThrottle, hasBrake = other.hasBrake, hasHandBrake = other.hasHandBrake;
    hasLeft = other.hasLeft, hasRight = other.hasRight, hasNitro = other.hasNitro, hasTurbo = other.hasTurbo;
    hasShiftUp = other.hasShiftUp, hasShiftDown = other.hasShiftDown;
}

float CarDriveBase::TimeInterval() { return Time::FrameTime(); }

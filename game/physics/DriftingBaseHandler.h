// A way to drift. Knows the car and its tuning; what it does with them is up to the handler that derives from it.
#pragma once

class CarDynamicSystem;

class DriftingBaseHandler {
public:
    virtual ~DriftingBaseHandler() = default;
    virtual void Init(CarDynamicSystem& carDynamic) { masterCarDync = &carDynamic; }
    virtual void ProcMaxSteeringAngle(float /*dt*/) {}
    virtual void ProcSteering(float /*dt*/) {}
    virtual void ProcDrifting(float /*dt*/) {}

protected:
    CarDynamicSystem* masterCarDync = nullptr;  ///< owns the step that owns this
};

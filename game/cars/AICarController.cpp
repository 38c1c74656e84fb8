#include "game/cars/AICarController.h"

#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarAIStrategy.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "game/track/WaypointGizmos.h"

namespace {
constexpr float alongside = 8;  ///< m ahead or behind within which another car matters

bool Fires(int percent) { return Random::Shared().Range(0, 100) <= percent; }
}  // namespace

void AICarController::Init(BaseCar& car, CarDriveController& carController) {
    CarDriveBase::Init(car, carController);
    if (const LapCollector* laps = car.GetLapCollector())
        laps->SelectRaceJumpboards(selectedJumpboard, waypointSelectJumpboard);
}

void AICarController::OnDestroy() {
    CarDriveBase::OnDestroy();
    selectedJumpboard.clear();
    waypointSelectJumpboard.clear();
}

void AICarController::UpdateInput() { UpdateAIByWaypoint(); }

void AICarController::UpdateAIByWaypoint() {
    if (!aiStrategy) aiStrategy = carScript->aiStrategy ? carScript->aiStrategy : std::make_shared<CarAIStrategy>();
    const WaypointGizmos* cur = carScript->GetCarCurWayPoint();
    if (cur && !cur->roadAssetPointsSet.empty()) UpdateAIRun();
    else UpdateAIRunNormal();
}

// --- steering -------------------------------------------------------------------------------------------------------

bool AICarController::IsVectorRight(Vector3 baseVec, Vector3 targetVec) {
    return baseVec.x * targetVec.z - baseVec.z * targetVec.x < 0;
}

void AICarController::TurnWheelByVector(bool isDrifting, Vector3 velocity, Vector3 carForward, Vector3 target) {
    Vector3 from = isDrifting ? carForward : velocity;
    float side = from.x * target.z - from.z * target.x;
    if (!isDrifting && std::fabs(side) < nearZeroLength) hasLeft = hasRight = false;
    else if (side > 0) hasLeft = true;
    else hasRight = true;
}

void AICarController::KeepAwayFromWall(Vector3 velocity, Vector3 target, bool bLeft) {
    bool movesRight = IsVectorRight(target, velocity);
    if (movesRight && !bLeft) SteerLeft();
    else if (!movesRight && bLeft) SteerRight();
    else (bLeft ? hasLeft : hasRight) = false;
}

AICarController::Neighbours AICarController::FindNeighbours() const {
    const float reach = carScript->GetCarDynamicSystem()->DriveAidData().sidewayProbeLength;
    Neighbours found{reach, reach};
    const RaceState* race = RaceState::Current();
    if (!race) return found;
    const Transform& place = carScript->Place();
    for (const Ref<BaseCar>& car : race->carList) {
        if (!car || car == carScript) continue;
        Vector3 offset = place.PointToLocal(car->Place().Position());
        if (std::fabs(offset.z) >= alongside) continue;
        if (offset.x < 0) found.left = std::min(found.left, -offset.x);
        else if (offset.x > 0) found.right = std::min(found.right, offset.x);
    }
    return found;
}

void AICarController::SelDirByRelationshipBetweenCars() {
    if (hasLeft || hasRight) return;
    Neighbours others = FindNeighbours();
    if (others.left < others.right) hasRight = true;
    else if (others.left > others.right) hasLeft = true;
}

// --- nitro and drift ------------------------------------------------------------------------------------------------

void AICarController::AITriggerNitro(const CarStateData& state) {
    TriggerNitro(state, aiStrategy->NitroPrecent, aiStrategy->NitroSecondPrecent);
}

void AICarController::AITriggerNitroNoRand(const CarStateData& state) { TriggerNitro(state, 100, 100); }

void AICarController::TriggerNitro(const CarStateData& state, int firstPercent, int secondPercent) {
    if (state.isCarEjectingNitro2) return;
    float now = float(Time::GameTime());
    if (state.isCarEjectingNitro) {
        if (now - nitro1StartTime > aiStrategy->NitroSecondTriggerTime && Fires(secondPercent)) hasNitro = true;
    } else if (Fires(firstPercent)) {
        hasNitro = true;
        nitro1StartTime = now;
    }
}

void AICarController::AITriggerDrift() {
    if (Fires(aiStrategy->DriftPrecent)) hasHandBrake = true;
}

// --- the way at forks -----------------------------------------------------------------------------------------------

WaypointGizmos* AICarController::SelectAIRouteNextWaypoint(const WaypointGizmos& cur, WaypointGizmos* next) const {
    if (!cur.hasBranch() || !next) return next;
    bool hasReachedTarget = mTargetIdx == cur.id && next->id != mNextTargetIdx;
    int wanted = hasReachedTarget ? mNextTargetIdx : mTargetIdx;
    if (std::find(cur.nextBranchIds.begin(), cur.nextBranchIds.end(), wanted) == cur.nextBranchIds.end()) return next;
    WaypointGizmos* branch = carScript->GetLapCollector()->GetWaypointGizmos(wanted);
    return branch ? branch : next;
}

WaypointGizmos* AICarController::SelectNextTargetWaypoint(WaypointGizmos* routeNext) {
    if (mNextWaypoint != routeNext) {
        mNextTargetIdx = routeNext->nextId;
        RaceState* race = RaceState::Current();
        LevelManager* level = race ? race->LevelMgr() : nullptr;
        if (routeNext->hasBranch() && level)
            mNextTargetIdx = level->RandBranch(routeNext->nextId, routeNext->nextBranchIds);
    }
    if (mNextTargetIdx == routeNext->id) return routeNext;
    return carScript->GetLapCollector()->GetWaypointGizmos(mNextTargetIdx);
}

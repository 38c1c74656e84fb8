#include "game/cars/CarStatisticInfo.h"

#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/track/LapCollector.h"

void CarStatisticInfo::Describe(ClassDescription<CarStatisticInfo>& about) {
    about.ForScripts();
    // clang-format off
#define COUNT(name) about.Field(#name, &CarStatisticInfo::name);
    COUNT(Ranking) COUNT(RankScore) COUNT(FinishTime) COUNT(FinishSpeedAverage) COUNT(DriftingCount)
    COUNT(NitroLV1EjectingCount) COUNT(NitroLV2EjectingCount) COUNT(TurboEjectiongCount) COUNT(JumpingCount)
    COUNT(TurboNitroLV1EjectingCount) COUNT(NitroLV1TurboEjectingCount) COUNT(NitroLV1TurboNitroLV2EjectingCount)
    COUNT(DriftDriftingCount) COUNT(MaxDistanceOneDrifting) COUNT(MaxTimeOneNitroLV1Ejecting)
    COUNT(MaxTimeOneNitroLV2Ejecting) COUNT(MaxDistanceOneJumping) COUNT(AccumulateDistanceOnDrifting)
    COUNT(AccumulateTimeOnNitroLV1Ejecting) COUNT(AccumulateTimeOnNitroLV2Ejecting) COUNT(AccumulateDistanceOnJumping)
    COUNT(CurrentDriftingDist) COUNT(CurrentJumpingDist) COUNT(CurrentNitroLV1Time) COUNT(CurrentNitroLV2Time)
    COUNT(HitOtherCarRollOverCount) COUNT(HitSceneObjRollOverCount) COUNT(CarDeadCount) COUNT(HitCount) COUNT(CountDown)
    COUNT(TriggerBoostCount)
#undef COUNT
    // clang-format on
}

void CarStatisticInfo::Update(BaseCar& carScript) {
    CarDynamicSystem* physics = carScript.GetCarDynamicSystem();
    if (!physics) return;
    totalSpeed += physics->CarSpeedKMH();
    FinishSpeedAverage = float(totalSpeed / ++addSpeedCount);
    RaceState* race = RaceState::Current();
    if (race && race->ShownSpeed) FinishSpeedAverage = std::floor(std::max(race->ShownSpeed(FinishSpeedAverage), 0.0f));

    Ranking = carScript.Rank();
    RankScore = carScript.RankScore();
    if (carScript.GetLapCollector()) FinishTime = carScript.GetLapCollector()->matchStatus.raceTime;

    float dt = Time::FrameTime(), step = dt * physics->CarSpeed();
    if (race && race->isStartCountDown) CountDown += dt;
    if (physics->IsCarDrifting()) CurrentDriftingDist += step, AccumulateDistanceOnDrifting += step;
    if (carScript.GetJumpData().isJumping) CurrentJumpingDist += step, AccumulateDistanceOnJumping += step;
    int level = physics->CarDataCurrentFrame().carEjectingNitroLevel;
    if (level == 0) CurrentNitroLV1Time += dt, AccumulateTimeOnNitroLV1Ejecting += dt;
    if (level == 1) CurrentNitroLV2Time += dt, AccumulateTimeOnNitroLV2Ejecting += dt;
}

namespace {
void KeepLongest(float& longest, float& current) { longest = std::max(longest, std::exchange(current, 0.0f)); }
}  // namespace

void CarStatisticInfo::EndDrift() { KeepLongest(MaxDistanceOneDrifting, CurrentDriftingDist); }
void CarStatisticInfo::EndJump() { KeepLongest(MaxDistanceOneJumping, CurrentJumpingDist); }
void CarStatisticInfo::EndNitro() {
    KeepLongest(MaxTimeOneNitroLV1Ejecting, CurrentNitroLV1Time);
    KeepLongest(MaxTimeOneNitroLV2Ejecting, CurrentNitroLV2Time);
}

void CarStatisticInfo::OnCarRunningEvent(BaseCar&, CarRunningEventType evtType) {
    using Event = CarRunningEventType;
    switch (evtType) {
        case Event::eEnterDrifting: ++DriftingCount, CurrentDriftingDist = 0; break;
        case Event::eLeaveDrifting: EndDrift(); break;
        case Event::eEnterNitroEjecting: ++NitroLV1EjectingCount, CurrentNitroLV1Time = 0; break;
        case Event::eEnterNitroEjectingLv2:
            KeepLongest(MaxTimeOneNitroLV1Ejecting, CurrentNitroLV1Time);
            CurrentNitroLV2Time = 0;
            ++NitroLV2EjectingCount;
            break;
        case Event::eLeaveNitroEjecting: EndNitro(); break;
        case Event::eEnterJumping: ++JumpingCount, CurrentJumpingDist = 0; break;
        case Event::eLeaveJumping: EndJump(); break;
        case Event::eCarDead: EndDrift(), EndNitro(), EndJump(), ++CarDeadCount; break;
        case Event::eEnterTurbo: ++TurboEjectiongCount; break;
        case Event::eTriggerTurboNitroLV1: ++TurboNitroLV1EjectingCount; break;
        case Event::eTriggerNitroLV1Turbo: ++NitroLV1TurboEjectingCount; break;
        case Event::eTriggerNitroLV1TurboNitroLV2: ++NitroLV1TurboNitroLV2EjectingCount; break;
        default: break;
    }
}

/// The average speed stays until the next frame counts it anew.
void CarStatisticInfo::Reset() {
    float average = FinishSpeedAverage;
    *this = {};
    Ranking = -1;
    FinishSpeedAverage = average;
}

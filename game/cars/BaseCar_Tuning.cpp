// Fills a car's tuning from its table row, or from the properties that the battle server sends. Both carry the same 78
// whole numbers in the same order; all but the counts are thousandths.
#include "game/cars/BaseCar.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/player/RacePlayerManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

// Two entry points, one for the table row and one for network data, wrap their numbers in a
// function from property number to stored integer, so that the same fill functions serve both.
// Properties turns a stored integer into a float or a bounded count, and the fill functions copy
// fixed property numbers into the parts of the physics. The speed curve and the nitro are
// initialised only after their own values have been written.
constexpr int mostLevels = 64;  ///< counts come from outside; no real car has more than a handful

/// Gives property 1 .. 78 of a car, as stored.
using Source = std::function<int(int)>;

// Keeps only a reference, so the Source must outlive it; both callers hold theirs in a local
// variable. Indexing scales, so a stored 2500 reads as 2.5, while counts have to go through Count
// or source to stay whole.
struct Properties {
    const Source& source;
    // Bounded only from above: a negative count passes through and makes the loops run zero times.
    int Count(int id) const { return std::min(source(id), mostLevels); }
    float operator[](int id) const { return float(source(id)) / 1000; }
};

// Level i takes three properties from 3 + 3 * i on, so level 2 reads 9, 10 and 11, and level 5
// ends at 20. A further level would read into the nitro values that start at 21, so it keeps its
// defaults.
void FillCarPhysicSpeedLevel(CarSpeedCurve::SpeedLevel& level, const Properties& car, int i) {
    if (i < 0 || i > 5) return;
    level.accerTimeLength = car[3 + 3 * i];
    level.startSpeedKMH = car[4 + 3 * i];
    level.topSpeedKMH = car[5 + 3 * i];
}

void FillCarSteeringLevel(CarSteering::SteeringAngleLevel& level, const Properties& car, int i) {
    // Three levels of four properties fill 34 to 45; index 3 would start at 46, which is the drag
    // scale.
    if (i < 0 || i > 2) return;
    level.maxSteeringAngle = car[34 + 4 * i];
    level.speedKMH = car[35 + 4 * i];
    level.steeringSpeed = car[36 + 4 * i];
    level.steeringReleaseSpeed = car[37 + 4 * i];
}

void FillNitro(CarDynamicSystem& physics, const Properties& car) {
    CarNitro& nitro = physics.NitroData();
    nitro.nitroBottle.nitroVolumeSize = car[21];
    nitro.nitroBottle.nitroCollectPerSecondOnJumping = car[67];
    // Property 22 only decides between one level and two: the first exists even for 0, and a count
    // of 5 still gives two.
    std::vector<CarNitro::EjectLevel> levels(car.source(22) > 0 ? 2 : 1);
    levels[0].topSpeedKMH = car[23];
    levels[0].timeToTopSpeed = car[24];
    levels[0].nitroConsumePerSecond = car[25];
    levels[0].minVulumeSizeOnTriggerEjection = car[26];
    if (levels.size() > 1) {
        levels[1].topSpeedKMH = car[27];
        levels[1].timeToTopSpeed = car[28];
        levels[1].nitroConsumePerSecond = car[29];
        levels[1].takeOffVulumeSizeOnTriggerEjection = car[30];
        levels[1].minVulumeSizeOnTriggerEjection = car[31];
    }
    nitro.nitroEjectLevels = std::move(levels);
    nitro.nitrlCollectionOnDrifting.maxNitroCollectPerSecond = car[68];
    nitro.nitrlCollectionOnDrifting.minNitroCollectPerSecond = car[69];
    nitro.nitrlCollectionOnDrifting.maxSpeedKMHDiff = car[70];
    physics.InitNitro();
}

void FillSteering(CarDynamicSystem& physics, const Properties& car) {
    CarSteering& steering = physics.SteeringData();
    steering.maxSpeedKMHOnSteeringMax = car[32];
    // Without this, a second fill would append its levels behind those of the first.
    steering.steeringAngleLevels.clear();
    for (int i = 0; i < car.Count(33); ++i) FillCarSteeringLevel(steering.steeringAngleLevels.emplace_back(), car, i);
}

void FillDrift(CarFakeDriftExt& drift, const Properties& car) {
    drift.carForwardRotSpeedAccerCtrlCommon = drift.carForwardRotSpeedKeyCtrlCommon = car[48];
    drift.carForwardRotSpeedAccerCtrlFast = drift.carForwardRotSpeedKeyCtrlFast = car[49];
    drift.carForwardRotSpeedDampingOnRelease = car[50];
    drift.maxSteeringAngleOnReleaseHandbrake = car[53];
    drift.maxSteeringAngleOnPressHandbrake = car[54];
    drift.steeringReleaseSpeed = car[55];
    drift.steeringPullOutSpeed = car[56];
    drift.steeringPullInSpeed = car[57];
    drift.fastSpeedDownDamping = car[58];
    drift.speedDownDampingDuringDrifting = car[59];
    drift.speedUpDampingDuringDrifting = car[60];
    drift.minEnterDriftingSpeedKMH = car[61];
    drift.finalDriftingSpeedKMHOnSteeringMin = car[62];
    drift.finalDriftingSpeedKMHOnSteeringMax = car[63];
    drift.steerResetTimeOnRelease = car[64];
    drift.completeDriftingDetectTime = car[65];
    // These two switches come from no property; they are turned on for every car filled here.
    drift.enableFastSpeedDown = drift.useDifferentSteeringSpeed = true;
}

void FillTurbo(CarTurbo& turbo, const Properties& car) {
    turbo.topSpeedKMHIncrement = car[71];
    turbo.accerKMH = car[72];
    turbo.maxDurationTime = car[73];
    turbo.maxStandbyTime = car[74];
    turbo.maxVolume = car[75];
    turbo.maxCollectSpeed = car[76];
    turbo.minCollectSpeed = car[77];
    turbo.driftingThresholdAngle = car[78];
}

void FillSpeedLevels(CarDynamicSystem& physics, const Properties& car) {
    auto& levels = physics.SpeedCurveData().speedLevels;
    levels.clear();
    for (int i = 0; i < car.Count(1); ++i) FillCarPhysicSpeedLevel(levels.emplace_back(), car, i);
    physics.InitCarSpeedCurve();
}

void FillCommon(CarDynamicSystem& physics, const Properties& car) {
    physics.SpeedCurveData().dragForceScaleOnSteering = car[46];
    physics.StructureData().speedDampingOnSteering = car[47];
    FillNitro(physics, car);
    FillSteering(physics, car);
    FillDrift(physics.FakeDriftExtData(), car);
    physics.ModelPoseAdjustmentData().horzRotateSpeed = car[66];
    FillTurbo(physics.TurboData(), car);
}

}  // namespace

void BaseCar::InitCarPhysicData() {
    CarDynamicSystem* physics = GetCarDynamicSystem();
    const carDynamicData* row = ExcelData::Instance()->carDynamicDataDic.Find(CarId);
    if (!readDataFromPatch || !row || !physics) return;
    Source column = [row](int id) {
        return row->IntAt(id);
    };  // the columns after the id stand in the properties' order
    Properties car{column};
    physics->SpeedCurveData().gearShiftTime = car[2];
    FillSpeedLevels(*physics, car);
    FillCommon(*physics, car);
    // Properties 51 and 52 are taken from the table alone; network data leaves these two fields as
    // they are.
    physics->FakeDriftExtData().carForwardRotSpeedDampingPullOutOnPress = car[51];
    physics->FakeDriftExtData().carForwardRotSpeedDampingPullInOnPress = car[52];
}

void BaseCar::SetCarDataFromNetwork(std::shared_ptr<NetPlayerInfo> npi) {
    // Stored before the check, so a null pointer also replaces the earlier info.
    CarNetInfo = npi;
    CarDynamicSystem* physics = GetCarDynamicSystem();
    if (!npi || !physics) return;
    Source property = [&npi](int id) { return npi->GetCarProperty(id); };
    Properties car{property};
    physics->SpeedCurveData().gearShiftTime = car[2];
    // A count of 0 keeps the present speed levels and skips the curve's initialisation, while the
    // other values are still replaced.
    if (car.source(1) > 0) FillSpeedLevels(*physics, car);
    FillCommon(*physics, car);
}

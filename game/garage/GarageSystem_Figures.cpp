// What a car can do, as the garage shows it: four figures and a total score, the same for what its parts add, and a curve
// of acceleration over speed. Tables hold thousandths.
#include <algorithm>
#include <cmath>

#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/SplineMaths.h"
#include "game/player/PropStorageModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

// Turns table rows into the figures and scores kept in each CarProp. From picks the car's row or
// the part's by bOrigin, the four ResetData methods each make a figure and a score of it, and
// AllFigures gathers them. The result goes to carDataOrigin for the bare car; for fitted parts it
// is summed into carDataRefit. ResetCarDataSecondLevelPerform takes another path: it adds the
// parts' columns to the car's first and then derives the curve, steering and boost. Every way to
// the fitted parts leads through FittedParts, which scales them to their level before they are
// read.
float V(int column) { return float(column) / 1000; }
/// To the nearest whole number, halves to the even one.
float Round(float value) { return float(std::nearbyint(double(value))); }

/// Reads columns that cars and parts share from whichever row is asked for; a missing one counts as zeros.
template <class Read>
auto From(const carDynamicData* car, const carRefitPropData* part, bool bOrigin, Read read) {
    // The empty rows stand in for a null pointer, so callers need no check of their own.
    static const carDynamicData noCar;
    static const carRefitPropData noPart;
    // bOrigin alone decides: with false the car is ignored even if it was given. `read` is
    // compiled for both row types, so each column it uses must exist in both under the same name,
    // and it must return the same type for both.
    return bOrigin ? read(car ? *car : noCar) : read(part ? *part : noPart);
}

const carDynamicData* RowOf(const std::shared_ptr<CarProp>& car) {
    // Null for a missing car as well as for a type without a row. A row that was found therefore
    // proves that the car exists, and callers test only the row.
    return car ? ExcelData::Instance()->carDynamicDataDic.Find(car->carType) : nullptr;
}

/// The fitted parts of a car that the storage knows, each scaled to its level.
std::vector<std::shared_ptr<PropItemInfo>> FittedParts(const CarProp& car, const CarRefitModule& refit) {
    std::vector<std::shared_ptr<PropItemInfo>> parts;
    for (uint32_t slot = 0; slot < CarRefitModule::SizeOfPart; ++slot) {
        const uint32_t* eid = car.carEquipDic.Find(slot);
        // A slot that is absent and one that holds 0 both count as empty.
        auto item = eid && *eid ? PropStorageModule::instance()->GetItemInfo(*eid) : nullptr;
        if (!item || !item->refitData) continue;
        // The scaled values land in the item's own refitData, which is what the callers read
        // afterwards. Skipping this step would leave them with values that do not match the part's
        // level.
        refit.CalcRefitPropUpgradeFields(*item->refitData, CarRefitModule::GetLvRefitFieldChangeRatio(int(item->lv)));
        parts.push_back(item);
    }
    return parts;
}

/// 250 when `value` is what it should be.
float Closeness(float value, float ideal) { return (ideal - std::fabs(ideal - value)) * 250 / ideal; }

/// The figures in the order of CarProp::carDataOrigin.
std::array<float, 5> AllFigures(const carDynamicData& car, const carRefitPropData* part, bool bOrigin) {
    std::array<float, 5> figures{};
    // Each call writes its figure into its own place and returns its score. The last place takes
    // the sum of the four scores, not of the figures.
    float score = GarageSystem::ResetDataSpeedMax(car, part, bOrigin, figures[0]);
    score += GarageSystem::ResetDataAcc(car, part, bOrigin, figures[1]);
    score += GarageSystem::ResetDataSteer(car, part, bOrigin, figures[2]);
    score += GarageSystem::ResetDataJet(car, part, bOrigin, figures[3]);
    figures[4] = score;
    return figures;
}

}  // namespace

// --- of one car -----------------------------------------------------------------------------------------------------

void GarageSystem::ResetAllCarsDataPerformance() {
    // The three calls write different fields of the car, and none reads what another stored there.
    // When other parts are fitted, the last two have to run again, since they read carEquipDic;
    // the first depends on the table only.
    for (auto& car : carAllPropList) {
        ResetCarDataOrigin(car->carType);
        ResetCarDataRefit(car->carType);
        ResetCarDataSecondLevelPerform(car->carType);
    }
}

void GarageSystem::ResetCarDataOrigin(int carType) {
    auto car = GetCarPropByType(carType);
    // Without a row the earlier figures stay.
    if (const carDynamicData* row = RowOf(car)) car->carDataOrigin = AllFigures(*row, nullptr, true);
}

bool GarageSystem::ResetCarDataRefit(int carType) {
    auto car = GetCarPropByType(carType);
    if (!car) return false;
    // The sums are gathered apart and then replace the old ones, so calling this again does not
    // pile them up. A car without parts gets zeros.
    std::array<float, 5> sums{};
    for (auto& item : FittedParts(*car, *CarRefitModule::instance())) {
        CarRefitPropInfo part;
        part.propItemInfo = item;
        ResetOneUpgradRefitData(carType, part);
        // Same order as in AllFigures, with the score last. Each part's values were rounded before
        // they are added here.
        const float gains[] = {part.speedAdd, part.accAdd, part.steerAdd, part.jetAdd, part.performanceAdd};
        for (size_t i = 0; i < sums.size(); ++i) sums[i] += gains[i];
    }
    car->carDataRefit = sums;
    return true;
}

void GarageSystem::ResetOneUpgradRefitData(int carType, CarRefitPropInfo& refitPropInfo) {
    std::vector<float> gains;
    const PropItemInfo* item = refitPropInfo.propItemInfo.get();
    // On failure the fields of refitPropInfo keep what they held.
    if (!item || !GetDataOneRefit(carType, item->refitData.get(), gains)) return;
    refitPropInfo.speedAdd = gains[0], refitPropInfo.accAdd = gains[1], refitPropInfo.steerAdd = gains[2];
    refitPropInfo.jetAdd = gains[3], refitPropInfo.performanceAdd = gains[4];
}

bool GarageSystem::GetDataOneRefit(int carType, const carRefitPropData* refitData, std::vector<float>& outAttrs) {
    const carDynamicData* row = RowOf(GetCarPropByType(carType));
    if (!refitData || !row) return false;
    // The values come from the part, yet the car's row is still needed: its m_speedLevelCount
    // tells which of the part's top speeds counts.
    auto figures = AllFigures(*row, refitData, false);
    outAttrs.assign(figures.begin(), figures.end());
    return true;
}

void GarageSystem::ResetCarDataSecondLevelPerform(int carType) {
    auto car = GetCarPropByType(carType);
    const carDynamicData* row = RowOf(car);
    if (!row) return;
    // The names equal the flags of GetSpeedConfigList, which start at 1, so lists[0] stays empty.
    enum { top = 1, start, time };
    std::vector<float> lists[] = {{}, {}, {}, {}};
    for (int list : {top, start, time}) lists[list] = GetSpeedConfigList(row, nullptr, list, true);
    float steer = V(row->m_SteeringSpeedLV3), angle = V(row->m_MaxSteeringAngleLV3),
          pull = V(row->m_CarForwardRotSpeedDampingPullOutOnPress), nitro2 = V(row->m_topSpeedKmhNitroLV2);
    // GetSpeedConfigList gives six entries per list. The clamp keeps the indexing below within
    // them, whatever the table says.
    int levels = std::clamp(row->m_speedLevelCount, 0, 6);

    for (auto& item : FittedParts(*car, *CarRefitModule::instance())) {
        const carRefitPropData& part = *item->refitData;
        for (int list : {top, start, time}) {
            auto gains = GetSpeedConfigList(nullptr, &part, list, false);
            for (int level = 0; level < levels; ++level) lists[list][level] += gains[level];
        }
        steer += V(part.m_SteeringSpeedLV3), angle += V(part.m_MaxSteeringAngleLV3);
        pull += V(part.m_CarForwardRotSpeedDampingPullOutOnPress), nitro2 += V(part.m_topSpeedKmhNitroLV2);
    }

    CarPropSecndLevelPerformData& data = car->secondLvPerformData;
    GetSpeedToAccList(levels, lists[top], lists[start], lists[time], data.vToAList);
    // Top speed is that of the bare car, whereas the curve, the normal steering, the pull and
    // nitro2 include the fitted parts.
    data.speedMax = CalculateParamV(row->m_speedLevelCount, row, nullptr, true);
    data.possibleSpeedMax = data.speedMax + GetCarPossibleAddSpeedMax(carType);
    data.normalSteer = steer, data.normalSteerAngle = angle;
    data.driftSteer = pull, data.driftSteerAngle = V(row->m_carForwardRotSpeedFast);
    // A fraction above the top speed: with 20 and 230 against 200 km/h it is 250 / 200 - 1 = 0.25.
    // A top speed of 0 gives 0 instead of a division by zero.
    data.boostPercent = data.speedMax > 0 ? (V(row->m_TurboTopSpeedKMHIncrement) + nitro2) / data.speedMax - 1 : 0;
}

float GarageSystem::GetCarPossibleAddSpeedMax(int carType) {
    auto car = GetCarPropByType(carType);
    const carDynamicData* row = RowOf(car);
    if (!row) return 0;
    // Every part is reckoned at the highest level, whatever level the player's own has.
    float ratio = CarRefitModule::GetLvRefitFieldChangeRatio(CarRefitModule::MaxRefitLv()), sum = 0;
    carRefitPropData scaled;
    for (auto& [id, part] : ExcelData::Instance()->carRefitPropDataDic) {
        if (part.m_type != car->carData->m_carBrandId) continue;
        // Only the id is handed over, and the scaled columns are read from this local row, so the
        // table itself is not written to.
        scaled.m_id = id;
        CarRefitModule::instance()->CalcRefitPropUpgradeFields(scaled, ratio);
        sum += CalculateParamV(row->m_speedLevelCount, nullptr, &scaled, false);
    }
    return sum;
}

// --- the four figures -----------------------------------------------------------------------------------------------

float GarageSystem::ResetDataSpeedMax(const carDynamicData& car, const carRefitPropData* part, bool bOrigin,
                                      float& attrOut) {
    float top = CalculateParamV(car.m_speedLevelCount, &car, part, bOrigin);
    auto nitro = From(&car, part, bOrigin, [](auto& row) {
        return Vector2{V(row.m_topSpeedKmhNitroLV1) * 15 / 243, V(row.m_topSpeedKmhNitroLV2) * 15 / 263};
    });
    // At 233 km/h with nitro speeds of 243 and 263 a car gets 80 + 15 + 15 = 110, shown as 1100. A
    // part with the same columns would get 1000, as its top speed weighs 70.
    attrOut = Round((top * (bOrigin ? 80 : 70) / 233 + nitro.x + nitro.y) * 10);
    // The score is piecewise: 186 km/h gives 5 * 565 / 3 + 4932.67, rounded to 5874, and 159 gives
    // 593. Below 156 a car gets nothing, while a part that adds 3 km/h gets 565.
    if (top >= 181) return Round((top - 181) * 565 / 3 + 4932.67f);
    if (top >= 156) return Round((top - 156) * 847 * 7 / 30);
    return bOrigin ? 0 : Round(top * 565 / 3);
}

float GarageSystem::ResetDataAcc(const carDynamicData& car, const carRefitPropData* part, bool bOrigin,
                                 float& attrOut) {
    float mean = CalculateParamA(GetSpeedConfigList(&car, part, 1, bOrigin), GetSpeedConfigList(&car, part, 2, bOrigin),
                                 GetSpeedConfigList(&car, part, 3, bOrigin), car.m_speedLevelCount);
    // Both columns are thousandths, so the factor cancels out. The division is one of whole
    // numbers: 250000 / 2100 gives 119. A time below 1 gives 0, which also avoids dividing by
    // zero.
    auto quotient = [](int speed, int time) { return time >= 1 ? float(speed / time) : 0; };
    auto nitro = From(&car, part, bOrigin, [&](auto& row) {
        return Vector2{quotient(row.m_topSpeedKmhNitroLV1, row.m_timeToTopSpeedNitroLV1),
                       quotient(row.m_topSpeedKmhNitroLV2, row.m_timeToTopSpeedNitroLV2)};
    });
    attrOut = Round((mean * 50 / 50 + nitro.x * 15 / 125 + nitro.y * 15 / 150) * 10);
    constexpr float good = 117;
    // Up to 117 the score grows in proportion and reaches 1000; beyond that each unit adds 5/3, so
    // 120 gives 1005. A negative mean counts as 0. Nitro adds to it only by what exceeds 117.
    float score = mean > good ? (mean - good) * 5 / 3 + 1000 : mean >= 0 ? mean * 1000 / good : 0;
    if (nitro.x > good) score += (nitro.x - good) / 3;
    if (nitro.y > good) score += (nitro.y - good) * 5 / 3;
    return Round(score);
}

float GarageSystem::ResetDataSteer(const carDynamicData& car, const carRefitPropData* part, bool bOrigin,
                                   float& attrOut) {
    struct Steering {
        float angle, speed, pull, fastDamping, driftDamping, driftSpeed;
    };
    // The values fill Steering by position, so their order must follow its fields.
    auto its = From(&car, part, bOrigin, [](auto& row) {
        return Steering{V(row.m_MaxSteeringAngleLV3),
                        V(row.m_SteeringSpeedLV3),
                        V(row.m_CarForwardRotSpeedDampingPullOutOnPress),
                        V(row.m_FastSpeedDownDamping),
                        V(row.m_speedDownDampingDuringDrifting),
                        V(row.m_finalDriftingSpeedKMHOnSteeringMax)};
    });
    // An angle of 2, a speed of 20 and a pull of 150 give 40 + 10 + 50 = 100, shown as 1000.
    attrOut = Round((its.angle * 40 * 0.5f + its.speed * 10 / 20 + its.pull * 50 / 150) * 10);

    // These three are read from the car only. For a part they stay 0, and Closeness of 0 is 0, so
    // they add nothing to its score.
    float turn = 0, release = 0, releasedAngle = 0;
    if (bOrigin) {  // whole degrees
        // Fractions are dropped at each division: 121500 and 120900 become 121 and 120, and their
        // mean becomes 120. A part's values keep their fractions.
        turn = float((car.m_carForwardRotSpeedCommon / 1000 + car.m_carForwardRotSpeedFast / 1000) / 2);
        release = float(car.m_carForwardRotSpeedDampingOnRelease / 1000);
        releasedAngle = float(car.m_MaxSteeringAngleOnReleaseHandbrake / 1000);
        for (float* value : {&its.fastDamping, &its.driftDamping, &its.driftSpeed}) *value = std::trunc(*value);
    }
    // Eight terms of at most 250 each, so a car that meets all ideals gets 2000 here. A speed of
    // 30 against 20 gives (20 - 10) * 250 / 20 = 125, the same as 10 would; beyond twice the ideal
    // a term turns negative.
    float score = (2 - std::fabs(2 - its.angle)) * 250 * 0.5f + Closeness(its.speed, 20) + Closeness(turn, 120) +
                  Closeness(release, 240) + Closeness(releasedAngle, 60) + Closeness(its.fastDamping, 240) +
                  Closeness(its.driftDamping, 120) + Closeness(its.driftSpeed, 80);
    // A pull of 100 adds 10 * 43 + 2067.33 = 2497.33, and a part's pull of 3 adds 129.
    if (its.pull >= 90) score += (its.pull - 90) * 129 / 3 + 2067.33f;
    else if (its.pull >= 60) score += (its.pull - 60) * 316 * 7 / 30;
    else score += its.pull * 129 / 3;
    return Round(score);
}

float GarageSystem::ResetDataJet(const carDynamicData& car, const carRefitPropData* part, bool bOrigin,
                                 float& attrOut) {
    struct Nitro {
        float collected, volume, turbo, top1, top2;
    };
    auto its = From(&car, part, bOrigin, [](auto& row) {
        return Nitro{(V(row.m_MaxNitroCollectPerSecond) + V(row.m_MinNitroCollectPerSecond)) * 0.5f,
                     V(row.m_nitroVolumeSize), V(row.m_TurboAccerKMH), V(row.m_topSpeedKmhNitroLV1),
                     V(row.m_topSpeedKmhNitroLV2)};
    });
    float volume = its.volume * 40 / 1.2f;
    // A part's nitro speeds are gains, so they are scored as they stand. A car's are scored
    // further down by how far they exceed its normal top speed.
    if (!bOrigin) {
        attrOut = Round((its.collected * 30 / 0.175f + volume + its.turbo * 40 / 300) * 10);
        return Round(its.collected * 20 * 2000 / 3 + its.top1 * 317 / 3 + its.top2 * 63 / 3 + its.turbo / 3);
    }
    attrOut = Round((its.collected * 40 / 0.175f + volume + its.turbo * 10 / 300) * 10);
    float top = CalculateParamV(car.m_speedLevelCount, &car, nullptr, true);
    // With 0.15 collected, a top speed of 200, nitro speeds of 230 and 250 and a turbo of 300,
    // this is 0 + 3170 + 1050 + 100 = 4320. A nitro speed below the normal top speed lowers the
    // score.
    return Round((its.collected - 0.15f) * (its.top1 - top) * 317 / 3 + (its.top1 - top) * 317 / 3 +
                 (its.top2 - top) * 63 / 3 + its.turbo / 3);
}

// --- speed levels ---------------------------------------------------------------------------------------------------

std::vector<float> GarageSystem::GetSpeedConfigList(const carDynamicData* car, const carRefitPropData* part, int flag,
                                                    bool bOrigin) {
    // The lists have six entries however many levels the car has, so callers must limit themselves
    // to its level count. An unknown flag gives an empty list.
    return From(car, part, bOrigin, [flag](auto& row) -> std::vector<float> {
        switch (flag) {
            case 1:
                return {V(row.m_topSpeedKmhLV1), V(row.m_topSpeedKmhLV2), V(row.m_topSpeedKmhLV3),
                        V(row.m_topSpeedKmhLV4), V(row.m_topSpeedKmhLV5), V(row.m_topSpeedKmhLV6)};
            case 2:
                return {V(row.m_startSpeedKmhLV1), V(row.m_startSpeedKmhLV2), V(row.m_startSpeedKmhLV3),
                        V(row.m_startSpeedKmhLV4), V(row.m_startSpeedKmhLV5), V(row.m_startSpeedKmhLV6)};
            case 3:
                return {V(row.m_accerTimeLengthLV1), V(row.m_accerTimeLengthLV2), V(row.m_accerTimeLengthLV3),
                        V(row.m_accerTimeLengthLV4), V(row.m_accerTimeLengthLV5), V(row.m_accerTimeLengthLV6)};
            default: return {};
        }
    });
}

float GarageSystem::CalculateParamV(int speedLevelCount, const carDynamicData* car, const carRefitPropData* part,
                                    bool bOrigin) {
    // A count outside 1 to 6 falls back to the first level, which keeps the index within the six
    // entries.
    bool isLevel = speedLevelCount >= 1 && speedLevelCount <= 6;
    return GetSpeedConfigList(car, part, 1, bOrigin)[isLevel ? speedLevelCount - 1 : 0];
}

float GarageSystem::CalculateParamA(const std::vector<float>& topSpeedKmhLV, const std::vector<float>& startSpeedKmhLV,
                                    const std::vector<float>& accerTimeLengthLV, int speedLevelCount) {
    // Guards the division at the end, and the cast to size_t against a negative count.
    if (speedLevelCount < 1) return 0;
    float sum = 0;
    size_t levels =
        std::min({size_t(speedLevelCount), topSpeedKmhLV.size(), startSpeedKmhLV.size(), accerTimeLengthLV.size()});
    for (size_t i = 0; i < levels; ++i)
        if (accerTimeLengthLV[i] > 0) sum += (topSpeedKmhLV[i] - startSpeedKmhLV[i]) / accerTimeLengthLV[i];
    // Divides by the full count, so a level without a time counts as no acceleration: 0 to 100
    // km/h in 2 s and one such level give 50 / 2 = 25.
    return sum / float(speedLevelCount);
}

/// A level without a time has no place on the curve.
void GarageSystem::GetSpeedToAccList(int speedLevelCount, const std::vector<float>& topSpeedKmhLV,
                                     const std::vector<float>& startSpeedKmhLV,
                                     const std::vector<float>& accerTimeLengthLV, std::vector<Vector2>& vToAPointList) {
    struct Level {
        float start, top, slope;
    };
    std::vector<Level> levels;
    // A negative count is raised to 0 first; as size_t it would be huge and let all entries in.
    size_t count = std::min(
        {size_t(std::max(0, speedLevelCount)), topSpeedKmhLV.size(), startSpeedKmhLV.size(), accerTimeLengthLV.size()});
    for (size_t i = 0; i < count; ++i)
        if (float time = accerTimeLengthLV[i]; time > 0)
            levels.push_back({startSpeedKmhLV[i], topSpeedKmhLV[i], (topSpeedKmhLV[i] - startSpeedKmhLV[i]) / time});

    // Cleared before the check, so without usable levels the caller gets an empty list and not the
    // old curve.
    vToAPointList.clear();
    if (levels.empty()) return;
    vToAPointList.push_back({levels[0].start, levels[0].slope});
    for (size_t i = 1; i < levels.size(); ++i) {
        // The change of level runs from the start speed of this level to the top speed of the one
        // before, and from the old slope to the new.
        float x0 = levels[i].start, x1 = levels[i - 1].top, y0 = levels[i - 1].slope, y1 = levels[i].slope;
        // x0 is then where the previous change ended. Starting halfway leaves a stretch between
        // the two: from 100 to 140 km/h the change begins at 120. `i` counts only levels that have
        // a time.
        if (i >= 3 && x0 == levels[i - 2].top) x0 += (x1 - x0) * 0.5f;
        // Despite its name this is two thirds of the way: from 120 to 150 it is 20, which puts the
        // inner control points at 140 and 130. They keep the heights of their ends, so the curve
        // leaves and arrives level.
        float third = ((x1 - x0) + (x1 - x0)) / 3;
        for (float t = 0; t <= 1; t += 0.1f)  // ten points: adding up tenths passes 1
            vToAPointList.push_back(
                SplineMaths::CalculateBezierPoint(t, {x0, y0}, {x0 + third, y0}, {x1 - third, y1}, {x1, y1}));
    }
    // Closes the curve at the last level's top speed. With a single level it is just two points of
    // equal height.
    vToAPointList.push_back({levels.back().top, levels.back().slope});
}

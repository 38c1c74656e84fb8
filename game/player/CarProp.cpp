/*
 * Exposes a car's record to scripts and works out when its ownership ends. EndOfExpiry turns the
 * server's kind and time into an end in UTC seconds, and IsOutTime compares such an end with the
 * current clock.
 */
#include "game/player/CarProp.h"

#include "engine/classes/Describe.h"
#include "game/core/TimeManager.h"
#include "game/tables/TableRows.h"

void CarPropSecndLevelPerformData::Describe(ClassDescription<CarPropSecndLevelPerformData>& about) {
    using Data = CarPropSecndLevelPerformData;
    about.ForScripts();
    about.State("speedMax", &Data::speedMax);
    about.State("possibleSpeedMax", &Data::possibleSpeedMax);
    about.State("boostPercent", &Data::boostPercent);
    about.State("normalSteer", &Data::normalSteer);
    about.State("normalSteerAngle", &Data::normalSteerAngle);
    about.State("driftSteer", &Data::driftSteer);
    about.State("driftSteerAngle", &Data::driftSteerAngle);
    about.State("vToAList", &Data::vToAList);
}

void CarProp::Describe(ClassDescription<CarProp>& about) {
    about.ForScripts();
    about.State("idCar", &CarProp::idCar);
    about.State("carType", &CarProp::carType);
    about.State("isUsed", &CarProp::isUsed);
    // The same field under a second spelling, so scripts may use either name.
    about.State("IsUsed", &CarProp::isUsed);
    about.State("carState", &CarProp::carState);
    about.State("locked", &CarProp::locked);
    about.State("isRefit", &CarProp::isRefit);
    about.State("expiryType", &CarProp::expiryType);
    about.State("expiryTime", &CarProp::expiryTime);
    about.State("expiryFreshTime", &CarProp::expiryFreshTime);
    about.State("endTime", &CarProp::endTime);
    about.Property("isOutTime", &CarProp::IsOutTime);
    about.Property("carData", [](const CarProp& car) { return car.carData; });
    about.State("carDataOrigin", &CarProp::carDataOrigin);
    about.State("carDataRefit", &CarProp::carDataRefit);
    about.State("secondLvPerformData", &CarProp::secondLvPerformData);
    about.State("serverCarPropDic", &CarProp::serverCarPropDic);
    about.State("carEquipDic", &CarProp::carEquipDic);
    about.State("carPreInstallEquipDic", &CarProp::carPreInstallEquipDic);
    about.State("paintInfoProp", &CarProp::paintInfoProp);
    about.Operation("GetCarPrefab", &CarProp::GetCarPrefab);
    about.Operation("GetDataOrigin", &CarProp::GetDataOrigin);
    about.Operation("GetDataRefit", &CarProp::GetDataRefit);
}

// Gives an empty name while no table row is attached.
std::string CarProp::GetCarPrefab() const { return carData ? carData->m_carPrefab : ""; }

// NormalGain and FixedTime take `time` as a moment, OnlineGain as a duration from now. At now =
// 1000, a FixedTime of 1500 returns 1500 and one of 900 returns 0 with the kind kept, which marks
// it as ended; an OnlineGain of 500 returns 1500, and a later call with the same input gives a
// later end. A time of 0 turns the kind into Forever.
uint32_t EndOfExpiry(PropItemExpiryType& kind, uint32_t time) {
    using enum PropItemExpiryType;
    uint32_t now = uint32_t(TimeManager::ConvertUtcDateTimeSecond(DateTime::UtcNow()));
    if (time != 0 && (kind == NormalGain || kind == FixedTime)) return now < time ? time : 0;
    if (time != 0 && kind == OnlineGain) return now + time;
    kind = Forever;
    return 0;
}

// The kind is tested first because an end of 0 is ambiguous: Forever never runs out, while for
// other kinds 0 lies in the past and counts as ended. The end second itself is already out, as in
// EndOfExpiry.
bool CarProp::IsOutTime() const {
    return expiryType != PropItemExpiryType::Forever &&
           int64_t(TimeManager::ConvertUtcDateTimeSecond(DateTime::UtcNow())) >= int64_t(endTime);
}

// One car of the car table, owned or not: what the garage, the race and the shops know of it.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "game/core/Game.h"

struct carData;

/// How long something is the player's.
enum class PropItemExpiryType { Forever = 0, NormalGain = 1, OnlineGain = 2, FixedTime = 3 };

/// UTC s since 1970; 0 when it has ended or never does, and then `kind` says which. `time` is as the server sends it.
uint32_t EndOfExpiry(PropItemExpiryType& kind, uint32_t time);

/// Keys of CarProp::paintInfoProp.
enum Enum_CarPaint_Prop {
    CARPAINT_PROP_MATERIAL,
    CARPAINT_PROP_COLOR,
    CARPAINT_PROP_TEXTURE,
    CARPAINT_PROP_GLASS,
    CARPAINT_PROP_COVER,
    CARPAINT_PROP_SPOLIER,
    CARPAINT_PROP_WHEEL,
    CARPAINT_PROP_MAX_ID,
};

/// What the garage tells of a car beyond its four figures. Steering in degrees and degrees per s, speeds in km/h.
struct CarPropSecndLevelPerformData {
    static void Describe(ClassDescription<CarPropSecndLevelPerformData>& about);
    float speedMax = 0, possibleSpeedMax = 0, boostPercent = 0;
    float normalSteer = 0, normalSteerAngle = 0, driftSteer = 0, driftSteerAngle = 0;
    std::vector<Vector2> vToAList;  ///< km/h, km/h per s
};

struct CarProp {
    static void Describe(ClassDescription<CarProp>& about);
    std::string GetCarPrefab() const;  ///< the model's name
    bool IsOutTime() const;
    float GetDataOrigin(int nIndex) const { return nIndex >= 0 && nIndex < 5 ? carDataOrigin[nIndex] : 0; }
    float GetDataRefit(int nIndex) const { return nIndex >= 0 && nIndex < 5 ? carDataRefit[nIndex] : 0; }

    std::string idCar;  ///< the server's id; empty: not the player's
    int carType = 0;    ///< row of the car table
    bool isUsed = false;
    int carState = 0;
    bool locked = true;
    bool isRefit = false;
    PropItemExpiryType expiryType = PropItemExpiryType::Forever;
    uint32_t expiryTime = 0, expiryFreshTime = 0;  ///< as the server sent them
    uint32_t endTime = 0;                          ///< UTC s since 1970; 0: none
    const ::carData* carData = nullptr;
    std::array<float, 5> carDataOrigin{}, carDataRefit{};  ///< speed, acceleration, handling, nitro, score
    CarPropSecndLevelPerformData secondLvPerformData;
    OrderedMap<std::string, OrderedMap<int, int>> serverCarPropDic;
    OrderedMap<uint32_t, uint32_t> carEquipDic;  ///< part slot -> fitted item
    std::array<OrderedMap<uint32_t, uint32_t>, 3> carPreInstallEquipDic;
    OrderedMap<int, uint32_t> paintInfoProp;  ///< slot -> chosen entry
};

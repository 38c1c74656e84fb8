// The player's garage. This part of it is the list of cars: all of the car table, those that can be used, and the one that
// the player drives.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Singleton.h"
#include "game/garage/CarProp.h"

class GarageSystem final : public Singleton<GarageSystem> {
public:
    using Cars = std::vector<std::shared_ptr<CarProp>>;
    static void Describe(ClassDescription<GarageSystem>& about);

    // the lists
    void InitCarList();
    static const Cars& SortCarPropList();  ///< owned ones first, by level and score, the driven one before all
    const Cars* CarPropList() const;       ///< null until they were ordered once
    static void CarPropListCopyTocarCanUsePropList();
    Cars& GetAllCanUseCarPropList() { return carCanUsePropList; }
    Cars& GetNewGainCars() { return carNewGainPropList; }
    Cars LevelCount(int level) const;
    Cars LockedCarLevelCount(int level) const;

    // finding a car; null, "" or 0 when there is none
    static std::shared_ptr<CarProp> GetCarProp(const std::string& id);
    static std::shared_ptr<CarProp> GetCarPropByType(int type);
    std::string GetCarIDByCarType(int type) const;
    static int GetCarTypeByCarID(const std::string& id);
    std::string GetCarPrefab(int type) const;
    bool JudgeIsHaveByCarType(int type) const;
    float LockedFightPower(int /*type*/) const { return 0; }

    // the driven car and the shown one
    static Ref<SceneObject> CurCar() { return nullptr; }  ///< on show in the garage
    static inline int CarType = 0;
    static inline std::string CarID;
    static inline int CurShowCarIndex = 0;
    static void SetDrivingCar(int _carType) { CarType = _carType; }
    static int CarGarageType();
    static std::string CarGarageID();

    static void UpdateCarPropExpiryTime(const OrderedMap<int, int>& carPropDic, CarProp& carProp);
    static void UpdateCarPropTime(CarProp& carProp);

    // paint
    int GetSinglePart(int index) const;  ///< of the driven car
    uint32_t GetCarPaintValue(int carType, int part) const;

    static inline Cars carAllPropList, carCanUsePropList, carNewGainPropList;

private:
    static std::shared_ptr<CarProp> ShownCar();
    static inline std::unique_ptr<Cars> savingCarPropList;
};

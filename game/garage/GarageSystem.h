// The player's garage: the list of all cars of the car table, those that can be used, the one that the player drives, and
// the one on show. The neighbours of the shown car are kept loaded, so that switching takes no time.
//
// Its bodies lie in two sources: GarageSystem.cpp (the lists) and GarageSystem_Shown.cpp (the car on show).
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/garage/CarProp.h"

namespace engine {
struct PointerData;
}
struct CarRefitPropInfo;

class GarageSystem final : public Singleton<GarageSystem> {
public:
    using Cars = std::vector<std::shared_ptr<CarProp>>;
    static void Describe(ClassDescription<GarageSystem>& about);

    // the lists
    void InitCarList();
    void ClearGarageData();                ///< at logout; all cars of the table stay listed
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
    std::string GetCarPrefab(int type) const;  ///< the model's name; the type as text without such a car
    bool JudgeIsHaveByCarType(int type) const;
    float LockedFightPower(int /*type*/) const { return 0; }

    // the driven car and the shown one
    static inline int CarType = 0;
    static inline std::string CarID;
    static inline int CurShowCarIndex = 0;
    static void SetDrivingCar(int _carType) { CarType = _carType; }
    static int CarGarageType();
    static std::string CarGarageID();

    static void UpdateCarPropExpiryTime(const OrderedMap<int, int>& carPropDic, CarProp& carProp);
    static void UpdateCarPropTime(CarProp& carProp);

    // the garage's focus effect, as the graphics options switch it
    static bool DepthFieldEnable() { return depthFieldEnable; }
    static void SetDepthFieldEnable(bool isOn);

    // the car on show; `Initialize` ends when it and its neighbours are there
    Routine Initialize();
    static Routine LoadGarageCar(int _carType, Delegate<Ref<SceneObject>> callBack);
    static Ref<SceneObject> CurShowCar() { return curShowCar; }
    static Ref<SceneObject> CurCar() { return curShowCar; }
    void ShowNextCar();
    void ShowLastCar();
    void ShowCar(int nType);
    void ShowGarageSelectCar();                    ///< loads the shown one and its neighbours anew
    static void ShowGainCarFinished(int carType);  ///< the player has seen the new car
    void OnGarageCarLoaded(Ref<SceneObject> car);
    void OnGarageNextCarLoaded(Ref<SceneObject> nextCar) { KeepNeighbour(next, nextCar); }
    void OnGarageLastCarLoaded(Ref<SceneObject> lastCar) { KeepNeighbour(previous, lastCar); }
    void CacheCars(int nIndex, Ref<SceneObject> car);
    bool IsCurCarLoading() const;
    bool IsCacheCarsLoaded() const;
    int GetNextUnLockCarIndex(int nIndex) const;  ///< around the end of the list
    int GetPreUnLockCarIndex(int nIndex) const;
    static int GetCarTypeByShowIndex(int showIndex);
    static void OnCarClick(PointerData& data);
    void Clear();  ///< leaving the garage

    // figures
    static void ResetOneUpgradRefitData(int /*carType*/, CarRefitPropInfo& /*refitPropInfo*/) {}  ///< what a part gives

    // the look of the car on show
    int GetSkinPart(int index) const;  ///< as the player has it; the car's own where he never chose
    void SetCurCarOutlook();           ///< takes off what was only tried on
    void OnSkinCarLoad();              ///< the driven car's look; one that isn't complete becomes all 0
    void GetOnSkinCarLoad(Ref<SceneObject> /*car*/) { OnSkinCarLoad(); }

    // paint
    int GetSinglePart(int index) const;  ///< of the driven car
    uint32_t GetCarPaintValue(int carType, int part) const;
    int GetUnLockInfo(int carPart, int index) const;  ///< 1: the player may use it; -1: not yet
    int GetUnlockLength(int carPart) const;
    int GetMultipleUnlockInfo(int carPart, int matId, int clrId) const;  ///< the same for a colour of a material
    int GetMultipleUnlockLength(int carPart, int matId) const;           ///< materials for a negative one
    int GetPaintLockId(int partId, int id, int id2) const;

    bool NeedShowSignUI = false;  ///< the next visit begins with the daily sign-in

    static inline int CurSignState = 0, CurDateSign = 0;  ///< the day of the sign-in, and the days taken as bits

    // paint that the player has earned, by car type; one list for each part (CarProp::paintInfoProp)
    using Flags = std::vector<uint32_t>;                                           ///< 1: unlocked
    using UnlockedViews = std::array<Flags, CARPAINT_PROP_MAX_ID>;                 ///< by entry
    using UnlockedColours = std::array<std::vector<Flags>, CARPAINT_PROP_MAX_ID>;  ///< by material, then colour
    OrderedMap<int, UnlockedViews> unLockInfo;
    OrderedMap<int, UnlockedColours> unLockInfo_multiple;

    static inline Cars carAllPropList, carCanUsePropList, carNewGainPropList;
    static inline int unLockedCarCount = 0;

private:
    enum Slot { previous, shown, next };

    static std::shared_ptr<CarProp> ShownCar();
    void LoadInto(Slot slot, int index);
    void KeepNeighbour(Slot slot, const Ref<SceneObject>& car);
    void Step(Slot towards, Slot away, int index, int beyond);
    static void Free(Slot slot);
    static void PutOnShow(const Ref<SceneObject>& car);

    static inline Ref<SceneObject> curShowCar;
    static inline std::array<Ref<SceneObject>, 3> cacheCars;  ///< by Slot
    static inline std::array<bool, 3> carsLoading{};
    static inline std::array<RoutineHandle, 3> loads;
    static inline std::unique_ptr<Cars> savingCarPropList;
    static inline bool depthFieldEnable = false;
};

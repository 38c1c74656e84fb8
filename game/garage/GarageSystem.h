// The player's garage: the list of all cars of the car table, those that can be used, the one that the player drives, and
// the one on show. The neighbours of the shown car are kept loaded, so that switching takes no time.
//
// Its bodies lie in these sources: GarageSystem.cpp (the lists), _Shown.cpp (the car on show), _Figures.cpp (what a car can
// do), _Views.cpp (paint, sign-in and what scripts ask for their views) and _Fields.cpp.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/Text.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/player/PlayerCars.h"

namespace engine {
class Dropdown;
class InputField;
class ScriptValue;
struct PointerData;
}  // namespace engine
class BaseCar;
struct CarRefitPropInfo;
struct carDynamicData;
struct carRefitPropData;

class GarageSystem final : public Singleton<GarageSystem>, public PlayerCars {
public:
    static void Describe(ClassDescription<GarageSystem>& about);

    // the lists
    void InitCarList();
    void ClearGarageData();                ///< at logout; all cars of the table stay listed
    void GenerateCarList();                ///< the unlocked and the usable ones, in the table's order
    static const Cars& SortCarPropList();  ///< owned ones first, by level and score, the driven one before all
    const std::optional<Cars>& CarPropList() const;  ///< none until they were ordered once
    static void CarPropListCopyTocarCanUsePropList();
    Cars& GetAllCanUseCarPropList() { return carCanUsePropList; }
    Cars& GetNewGainCars() { return carNewGainPropList; }
    Cars LevelCount(int level) const;
    Cars LockedCarLevelCount(int level) const;

    std::string GetCarIDByCarType(int type) const;  ///< "" without such a car
    bool JudgeIsHaveByCarType(int type) const;
    float LockedFightPower(int /*type*/) const { return 0; }

    // the driven car and the shown one
    static inline int CurShowCarIndex = 0;
    static void SetDrivingCar(int _carType) { CarType = _carType; }
    static int CarGarageType();
    static std::string CarGarageID();
    static void CarListBaseShowReq();       ///< asks the server for the list anew
    static inline bool hasCarList = false;  ///< the server has told, since the login, which cars are the player's

    static void UpdateCarPropExpiryTime(const OrderedMap<int, int>& carPropDic, CarProp& carProp);
    static void UpdateCarPropTime(CarProp& carProp);

    // a visit: `Initialize` ends when the driven car and its neighbours are there
    Routine Initialize();
    static Routine LoadGarageCar(int _carType, Delegate<Ref<SceneObject>> callBack);
    void ShowHarvestCar();       ///< back to the hall, where the driven car stands
    Routine GarageReturnHall();  ///< the same as a routine: behind a black curtain
    static void OnGarageReturnHall();
    void Clear();  ///< leaving the garage

    // the car on show
    static Ref<SceneObject> CurShowCar() { return curShowCar; }
    static Ref<SceneObject> CurCar() { return curShowCar; }
    static void SetCurCar(Ref<SceneObject> car);  ///< for scripts; what stood there stays as it is
    void ShowNextCar();
    void ShowLastCar();
    void ShowCar(int nType);
    void ShowGarageSelectCar();                    ///< loads the shown one and its neighbours anew
    void GetDriveBtn();                            ///< the player wants to drive the shown one
    static void ShowGainCarFinished(int carType);  ///< the player has seen the new car
    void OnGarageCarLoaded(Ref<SceneObject> car);
    void OnGarageNextCarLoaded(Ref<SceneObject> nextCar) { KeepNeighbour(next, nextCar); }
    void OnGarageLastCarLoaded(Ref<SceneObject> lastCar) { KeepNeighbour(previous, lastCar); }
    void CacheCars(int nIndex, Ref<SceneObject> car);
    void FindShownCar();  ///< the list was ordered anew: it has another place there, and other neighbours
    bool IsCurCarLoading() const;
    static std::vector<bool> CarsLoading();  ///< the one before it, itself, the next one
    bool IsCacheCarsLoaded() const;
    int GetNextUnLockCarIndex(int nIndex) const;  ///< around the end of the list
    int GetPreUnLockCarIndex(int nIndex) const;
    static int GetCarTypeByShowIndex(int showIndex);
    static void OnCarClick(PointerData& data);

    // figures: shown ones are ten times what was computed; scores add up to the car's total
    static void ResetAllCarsDataPerformance();
    static void ResetCarDataOrigin(int carType);
    static bool ResetCarDataRefit(int carType);  ///< false without such a car
    static void ResetCarDataSecondLevelPerform(int carType);
    static void ResetOneUpgradRefitData(int carType, CarRefitPropInfo& refitPropInfo);  ///< what a part gives
    /// Four figures and the sum of their scores. False, and the list as it was, for a car without figures.
    static bool GetDataOneRefit(int carType, const carRefitPropData* refitData, std::vector<float>& outAttrs);
    // Each gives its score and writes the figure. With `bOrigin` they are those of the car, else of the part.
    static float ResetDataSpeedMax(const carDynamicData& car, const carRefitPropData* part, bool bOrigin,
                                   float& attrOut);
    static float ResetDataAcc(const carDynamicData& car, const carRefitPropData* part, bool bOrigin, float& attrOut);
    static float ResetDataSteer(const carDynamicData& car, const carRefitPropData* part, bool bOrigin, float& attrOut);
    static float ResetDataJet(const carDynamicData& car, const carRefitPropData* part, bool bOrigin, float& attrOut);
    /// By speed level: 1 top speeds and 2 starting speeds in km/h, 3 times in s.
    static std::vector<float> GetSpeedConfigList(const carDynamicData* car, const carRefitPropData* part, int flag,
                                                 bool bOrigin);
    static float CalculateParamV(int speedLevelCount, const carDynamicData* car, const carRefitPropData* part,
                                 bool bOrigin);  ///< km/h in the highest level
    static float CalculateParamA(const std::vector<float>& topSpeedKmhLV, const std::vector<float>& startSpeedKmhLV,
                                 const std::vector<float>& accerTimeLengthLV, int speedLevelCount);  ///< km/h per s
    static void GetSpeedToAccList(int speedLevelCount, const std::vector<float>& topSpeedKmhLV,
                                  const std::vector<float>& startSpeedKmhLV,
                                  const std::vector<float>& accerTimeLengthLV, std::vector<Vector2>& vToAPointList);
    static float GetCarPossibleAddSpeedMax(int carType);  ///< km/h, by all parts there are

    // the look of the car on show
    int GetSkinPart(int index) const;  ///< as the player has it; the car's own where he never chose
    void SetCurCarOutlook();           ///< takes off what was only tried on
    void OnSkinCarLoad();              ///< the driven car's look; one that isn't complete becomes all 0
    void GetOnSkinCarLoad(Ref<SceneObject> /*car*/) { OnSkinCarLoad(); }

    // paint; what is unlocked counts for the car on show. Modules are the keys of CarProp::paintInfoProp
    uint32_t GetCarPaintValue(int carType, int part) const;
    uint32_t GetPersonPropValue(Enum_CarPaint_Prop prop) const { return uint32_t(GetSinglePart(prop)); }
    int GetUnLockInfo(int carPart, int index) const;  ///< 1: the player may use it; -1: not yet
    int GetUnlockLength(int carPart) const;
    int GetMultipleUnlockInfo(int carPart, int matId, int clrId) const;  ///< the same for a colour of a material
    int GetMultipleUnlockLength(int carPart, int matId) const;           ///< materials for a negative one
    int GetPaintLockId(int partId, int id, int id2) const;

    // daily sign-in
    bool NeedShowSignUI = true;                           ///< it opens by itself once in each login
    static inline int CurSignState = 0, CurDateSign = 0;  ///< the day, from 1 to 7, and the days taken as bits
    static bool NeedAutoShowSignRewardUI();               ///< today's reward waits
    void ShowSignRewardUI(bool bAuto);
    static void ShowTipsOnSign();  ///< shows today's reward, which is taken from then on

    // for views
    static bool DepthFieldEnable() { return depthFieldEnable; }
    static void SetDepthFieldEnable(bool isOn);
    static void UpdateDropdownView(Dropdown& dropdownItem, const ScriptValue& cmdList_Config, InputField& _text);
    static void SetGridLayoutGroupSpaceing(SceneObject* _go, int width, int height);  ///< the size of its cells

    /// "name&1=5&2=7", with texts in quotes: how the server's scripts are asked for something.
    template <class T>
    static std::string AssembleLuaScriptParams(const std::string& fncName, const std::vector<T>& Params) {
        std::string call = fncName;
        for (size_t i = 0; i < Params.size(); ++i) {
            std::string value = ToText(Params[i]);
            call += "&" + ToText(uint64_t(i + 1)) + "=" + (std::is_same_v<T, std::string> ? "'" + value + "'" : value);
        }
        return call;
    }

    // paint that the player has earned, by car type; one list for each part (CarProp::paintInfoProp)
    using Flags = std::vector<uint32_t>;                                           ///< 1: unlocked
    using UnlockedViews = std::array<Flags, CARPAINT_PROP_MAX_ID>;                 ///< by entry
    using UnlockedColours = std::array<std::vector<Flags>, CARPAINT_PROP_MAX_ID>;  ///< by material, then colour
    OrderedMap<int, UnlockedViews> unLockInfo;
    OrderedMap<int, UnlockedColours> unLockInfo_multiple;

    int LockCarType = 0;  ///< for scripts, like the next
    Ref<SceneObject> LockCar;

    Cars carUnLockPropList;
    static inline int unLockedCarCount = 0;

private:
    enum Slot { previous, shown, next };

    static std::shared_ptr<CarProp> ShownCar();
    static Ref<BaseCar> ShownEntity();
    static Routine Load(Slot slot, std::shared_ptr<CarProp> car, Delegate<Ref<SceneObject>> done);
    void LoadInto(Slot slot, int index);
    void KeepNeighbour(Slot slot, const Ref<SceneObject>& car);
    void Step(Slot towards, Slot away, int index, int beyond);
    static bool StaysOnShow(int carType);
    static void Free(Slot slot);
    static void DropAll();
    static void PutOnShow(const Ref<SceneObject>& car);

    static inline Ref<SceneObject> curShowCar;
    static inline std::array<Ref<SceneObject>, 3> cacheCars;  ///< by Slot
    static inline std::array<bool, 3> carsLoading{};
    static inline std::array<int, 3> requests{};  ///< number of the last one; what earlier ones bring is too late
    static inline std::array<RoutineHandle, 3> loads;
    static inline RoutineHandle wayBack;  ///< GarageReturnHall
    static inline std::optional<Cars> savingCarPropList;
    static inline bool depthFieldEnable = false;
};

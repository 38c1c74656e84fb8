#include "game/garage/GarageSystem.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/core/TimeManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

std::string CarProp::GetCarPrefab() const { return carData ? carData->m_carPrefab : ""; }

uint32_t EndOfExpiry(PropItemExpiryType& kind, uint32_t time) {
    using enum PropItemExpiryType;
    uint32_t now = uint32_t(TimeManager::ConvertUtcDateTimeSecond(DateTime::UtcNow()));
    if (time != 0 && (kind == NormalGain || kind == FixedTime)) return now < time ? time : 0;
    if (time != 0 && kind == OnlineGain) return now + time;
    kind = Forever;
    return 0;
}

bool CarProp::IsOutTime() const {
    return expiryType != PropItemExpiryType::Forever &&
           int64_t(TimeManager::ConvertUtcDateTimeSecond(DateTime::UtcNow())) >= int64_t(endTime);
}

void CarProp::Describe(ClassDescription<CarProp>& about) {
    about.ForScripts();
    about.State("idCar", &CarProp::idCar);
    about.State("carType", &CarProp::carType);
    about.State("IsUsed", &CarProp::isUsed);
    about.State("carState", &CarProp::carState);
    about.State("locked", &CarProp::locked);
    about.State("isRefit", &CarProp::isRefit);
    about.State("expiryType", &CarProp::expiryType);
    about.State("expiryTime", &CarProp::expiryTime);
    about.State("endTime", &CarProp::endTime);
    about.Property("isOutTime", &CarProp::IsOutTime);
    about.Operation("GetCarPrefab", &CarProp::GetCarPrefab);
    about.Operation("GetDataOrigin", &CarProp::GetDataOrigin);
    about.Operation("GetDataRefit", &CarProp::GetDataRefit);
}

void GarageSystem::Describe(ClassDescription<GarageSystem>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("InitCarList", &GarageSystem::InitCarList);
    about.Operation("ClearGarageData", &GarageSystem::ClearGarageData);
    about.State("NeedShowSignUI", &GarageSystem::NeedShowSignUI);
    about.StaticOperation("GetCarPropByType", &GarageSystem::GetCarPropByType);
    about.StaticOperation("GetCarProp", &GarageSystem::GetCarProp);
    about.Operation("GetCarIDByCarType", &GarageSystem::GetCarIDByCarType);
    about.StaticOperation("GetCarTypeByCarID", &GarageSystem::GetCarTypeByCarID);
    about.Operation("JudgeIsHaveByCarType", &GarageSystem::JudgeIsHaveByCarType);
    about.StaticOperation("SetDrivingCar", &GarageSystem::SetDrivingCar);
    about.Operation("GetAllCanUseCarPropList", [](GarageSystem& garage) { return garage.GetAllCanUseCarPropList(); });
    about.Operation("GetSinglePart", &GarageSystem::GetSinglePart);
    about.Operation("GetUnLockInfo", &GarageSystem::GetUnLockInfo);
    about.Operation("GetMultipleUnlockInfo", &GarageSystem::GetMultipleUnlockInfo);
    about.Operation("GetPaintLockId", &GarageSystem::GetPaintLockId);
    about.Operation("GetSkinPart", &GarageSystem::GetSkinPart);
    about.Operation("SetCurCarOutlook", &GarageSystem::SetCurCarOutlook);
    about.Operation("OnSkinCarLoad", &GarageSystem::OnSkinCarLoad);
    about.Operation("GetOnSkinCarLoad", &GarageSystem::GetOnSkinCarLoad);
    about.StaticVariable("CarType", &GarageSystem::CarType);
    about.StaticVariable("CurShowCarIndex", &GarageSystem::CurShowCarIndex);
    about.StaticProperty("CarGarageType", &GarageSystem::CarGarageType);
    about.StaticProperty("CurCar", &GarageSystem::CurCar);
    about.Operation("ShowNextCar", &GarageSystem::ShowNextCar);
    about.Operation("ShowLastCar", &GarageSystem::ShowLastCar);
    about.Operation("ShowCar", &GarageSystem::ShowCar);
    about.Operation("ShowGarageSelectCar", &GarageSystem::ShowGarageSelectCar);
    about.StaticOperation("ShowGainCarFinished", &GarageSystem::ShowGainCarFinished);
    about.Operation("IsCurCarLoading", &GarageSystem::IsCurCarLoading);
    about.StaticOperation("GetCarTypeByShowIndex", &GarageSystem::GetCarTypeByShowIndex);
}

// --- the lists ------------------------------------------------------------------------------------------------------

void GarageSystem::InitCarList() {
    carAllPropList.clear();
    for (auto& [id, row] : ExcelData::Instance()->carDataDic) {
        auto car = std::make_shared<CarProp>();
        car->carType = id;
        car->carData = &row;
        carAllPropList.push_back(car);
        if (row.m_isUsable) carCanUsePropList.push_back(car);  // the others are those of rivals
    }
}

void GarageSystem::ClearGarageData() {
    carCanUsePropList.clear();
    carNewGainPropList.clear();
    InitCarList();
}

const GarageSystem::Cars& GarageSystem::SortCarPropList() {
    savingCarPropList = std::make_unique<Cars>();
    for (bool isOwned : {true, false})
        for (int level = 1; level <= 5; ++level) {
            Cars group;
            for (auto& car : carCanUsePropList)
                if (car->carData->m_carLevel == level && !car->idCar.empty() == isOwned) group.push_back(car);
            std::stable_sort(group.begin(), group.end(),
                             [](auto& a, auto& b) { return a->GetDataOrigin(4) > b->GetDataOrigin(4); });
            savingCarPropList->insert(savingCarPropList->end(), group.begin(), group.end());
        }
    std::stable_partition(savingCarPropList->begin(), savingCarPropList->end(),
                          [](auto& car) { return !car->idCar.empty() && car->idCar == CarID; });
    return *savingCarPropList;
}

const GarageSystem::Cars* GarageSystem::CarPropList() const {
    if (!savingCarPropList) Log::Error("存储车辆属性数据有异常");
    return savingCarPropList.get();
}

void GarageSystem::CarPropListCopyTocarCanUsePropList() {
    carCanUsePropList = SortCarPropList();
    for (size_t i = 0; i < carCanUsePropList.size(); ++i)
        if (carCanUsePropList[i]->carType == CarType) CurShowCarIndex = int(i);
}

GarageSystem::Cars GarageSystem::LevelCount(int level) const {
    Cars cars;
    if (const Cars* all = CarPropList())
        std::copy_if(all->begin(), all->end(), std::back_inserter(cars),
                     [&](auto& car) { return car->carData->m_carLevel == level; });
    return cars;
}

GarageSystem::Cars GarageSystem::LockedCarLevelCount(int level) const {
    Cars cars = LevelCount(level);
    std::erase_if(cars, [](auto& car) { return !car->idCar.empty(); });
    return cars;
}

// --- finding --------------------------------------------------------------------------------------------------------

std::shared_ptr<CarProp> GarageSystem::GetCarProp(const std::string& id) {
    for (auto& car : carAllPropList)
        if (car->idCar == id) return car;
    return nullptr;
}

std::shared_ptr<CarProp> GarageSystem::GetCarPropByType(int type) {
    for (auto& car : carAllPropList)
        if (car->carType == type) return car;
    return nullptr;
}

std::string GarageSystem::GetCarIDByCarType(int type) const {
    auto car = GetCarPropByType(type);
    return car ? car->idCar : "";
}

int GarageSystem::GetCarTypeByCarID(const std::string& id) {
    auto car = GetCarProp(id);
    return car ? car->carType : 0;
}

std::string GarageSystem::GetCarPrefab(int type) const {
    auto car = GetCarPropByType(type);
    return car ? car->GetCarPrefab() : ToText(type);
}

bool GarageSystem::JudgeIsHaveByCarType(int type) const {
    return std::any_of(carCanUsePropList.begin(), carCanUsePropList.end(),
                       [&](auto& car) { return car->carType == type && !car->locked; });
}

std::shared_ptr<CarProp> GarageSystem::ShownCar() {
    return CurShowCarIndex >= 0 && CurShowCarIndex < int(carCanUsePropList.size()) ? carCanUsePropList[CurShowCarIndex]
                                                                                   : nullptr;
}
int GarageSystem::CarGarageType() {
    auto car = ShownCar();
    return car ? car->carType : 0;
}
std::string GarageSystem::CarGarageID() {
    auto car = ShownCar();
    return car ? car->idCar : "";
}

// --- what the server says of a car ----------------------------------------------------------------------------------

void GarageSystem::UpdateCarPropExpiryTime(const OrderedMap<int, int>& carPropDic, CarProp& carProp) {
    constexpr int expiryType = 80, expiryTime = 81, refreshTime = 82;
    if (const int* value = carPropDic.Find(expiryType)) carProp.expiryType = PropItemExpiryType(*value);
    if (const int* value = carPropDic.Find(expiryTime)) carProp.expiryTime = uint32_t(*value);
    if (const int* value = carPropDic.Find(refreshTime)) carProp.expiryFreshTime = uint32_t(*value);
    UpdateCarPropTime(carProp);
}

void GarageSystem::UpdateCarPropTime(CarProp& carProp) {
    carProp.endTime = EndOfExpiry(carProp.expiryType, carProp.expiryTime);
}

int GarageSystem::GetSinglePart(int index) const {
    auto car = GameConfig::Instance()->UseNetWork ? GetCarProp(CarID) : nullptr;
    const uint32_t* value = car ? car->paintInfoProp.Find(index) : nullptr;
    return value ? int(*value) : 0;
}

uint32_t GarageSystem::GetCarPaintValue(int carType, int part) const {
    auto car = GetCarPropByType(carType);
    const uint32_t* value = car ? car->paintInfoProp.Find(part) : nullptr;
    return value ? *value : 0;
}

void GarageSystem::SetDepthFieldEnable(bool isOn) {
    depthFieldEnable = isOn;
    Ref<SceneObject> camera = SceneObject::Find("Main Camera");
    if (Ref<DepthOfField> effect = camera ? camera->GetComponent<DepthOfField>() : nullptr) effect->SetEnabled(isOn);
}

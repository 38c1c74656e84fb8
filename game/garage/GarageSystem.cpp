#include "game/garage/GarageSystem.h"

#include <algorithm>

#include "game/core/GameConfig.h"
#include "game/net/Requests.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "messages/garage.pb.h"
#include "messages/ids.pb.h"

namespace {
/// Without a server everything can be driven.
bool IsOffline() { return GameConfig::Instance() && !GameConfig::Instance()->UseNetWork; }
}  // namespace

// --- the lists ------------------------------------------------------------------------------------------------------

void GarageSystem::InitCarList() {
    carAllPropList.clear();
    carCanUsePropList.clear();
    for (auto& [id, row] : ExcelData::Instance()->carDataDic) {
        auto car = std::make_shared<CarProp>();
        car->carType = id;
        car->carData = &row;
        carAllPropList.push_back(car);
        if (IsOffline() || row.m_isUsable) carCanUsePropList.push_back(car);  // those of rivals have no level and go
    }
}

void GarageSystem::ClearGarageData() {
    carNewGainPropList.clear();
    carUnLockPropList.clear();
    unLockInfo.Clear();
    unLockInfo_multiple.Clear();
    hasCarList = false;
    InitCarList();
}

void GarageSystem::GenerateCarList() {
    carUnLockPropList.clear();
    carCanUsePropList.clear();
    for (auto& car : carAllPropList) {
        if (!car->locked) carUnLockPropList.push_back(car);
        if (IsOffline() || car->carData->m_isUsable) carCanUsePropList.push_back(car);
    }
}

const GarageSystem::Cars& GarageSystem::SortCarPropList() {
    savingCarPropList.emplace();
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

const std::optional<GarageSystem::Cars>& GarageSystem::CarPropList() const {
    if (!savingCarPropList) Log::Error("存储车辆属性数据有异常");
    return savingCarPropList;
}

void GarageSystem::CarPropListCopyTocarCanUsePropList() {
    carCanUsePropList = SortCarPropList();
    for (size_t i = 0; i < carCanUsePropList.size(); ++i)
        if (carCanUsePropList[i]->carType == CarType) CurShowCarIndex = int(i);
}

GarageSystem::Cars GarageSystem::LevelCount(int level) const {
    Cars cars;
    if (auto& all = CarPropList())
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

std::string GarageSystem::GetCarIDByCarType(int type) const {
    auto car = GetCarPropByType(type);
    return car ? car->idCar : "";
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

void GarageSystem::CarListBaseShowReq() {
    SendRequest(ClientMessage::MSG_ACTION_CARLIST_BASESHOW_REQ, ClientMessage::MsgAction_CarListBaseShow_Req());
}

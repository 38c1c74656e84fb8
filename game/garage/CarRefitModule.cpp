#include "game/garage/CarRefitModule.h"

#include <algorithm>
#include <tuple>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/garage/GarageSystem.h"
#include "game/player/PlayerInfo.h"
#include "game/player/PropStorageModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "messages/goods.pb.h"

namespace {

using Item = std::shared_ptr<PropItemInfo>;

PropStorageModule& Storage() { return *PropStorageModule::instance(); }

/// Items of a type, the best ones first.
PropStorageModule::Items ItemsOf(PropType type) {
    auto list = Storage().GetPropListByType(int(type), Prop_Sort_Type::QUALITY_DES);
    return list ? *list : PropStorageModule::Items();
}

bool IsPart(const Item& item) {
    return item && item->itemData && item->refitData &&
           ExcelData::Instance()->carRefitPropDataDic.Contains(item->refitData->m_id);
}

uint32_t EntityIn(const OrderedMap<uint32_t, uint32_t>& equipment, int part) {
    const uint32_t* eid = equipment.Find(uint32_t(part));
    return eid ? *eid : 0;
}

struct FittedElsewhere {
    Item item;
    std::string carId;
};

std::vector<FittedElsewhere> PartsOfOtherCars(int carType) {
    std::vector<FittedElsewhere> found;
    for (auto& car : GarageSystem::instance()->GetAllCanUseCarPropList()) {
        if (car->carType == carType) continue;
        for (int part = 0; part < CarRefitModule::SizeOfPart; ++part)
            if (Item item = Storage().GetItemInfo(EntityIn(car->carEquipDic, part)); IsPart(item))
                found.push_back({item, car->idCar});
    }
    return found;
}

}  // namespace

// --- life -----------------------------------------------------------------------------------------------------------

void CarRefitModule::InitCarRefitModule() {
    RegisterEvent();
    Reset();
}

void CarRefitModule::RegisterEvent() {
    Storage().RegistEntityUpdateEvent({this, &CarRefitModule::UpdateOwnedRefitPropList});
}

void CarRefitModule::UnRegistEvent() {
    Storage().UnRegistEntityUpdateEvent({this, &CarRefitModule::UpdateOwnedRefitPropList});
}

void CarRefitModule::UpdateOwnedRefitPropList(Item item, Prop_Operate_Package operation) {
    if (!item || !item->itemData || item->itemData->m_type != int(PropType::CarRefit)) return;
    if (operation == Prop_Operate_Package::DELETE) item->count = 0;
    Reset();
}

// --- taking in what has changed -------------------------------------------------------------------------------------

void CarRefitModule::Reset() {
    ResetCurrentCarInfo();
    ResetRefitDatas();
    ResetRefitedData();
    ResetRefitPreInstallData();
}

void CarRefitModule::ResetCurrentCarInfo() {
    auto car = GarageSystem::GetCarPropByType(GarageSystem::CarGarageType());
    currentCarInfo = car ? car : std::make_shared<CarProp>();
    partStateCfgList.clear();
    auto* row = ExcelData::Instance()->carRefitPartStateDataDic.Find(currentCarInfo->carType);
    if (!row) return Log::Info("没有为车辆配置改装部位，carType is:" + ToText(currentCarInfo->carType));
    for (int part = 1; part <= SizeOfPart; ++part) partStateCfgList.push_back(row->IntAt(part));
}

void CarRefitModule::ResetRefitDatas() {
    refitItemDatas.Clear();
    auto owned = ItemsOf(PropType::CarRefit);
    auto elsewhere = PartsOfOtherCars(currentCarInfo->carType);
    for (int part = 0; part < SizeOfPart; ++part) {
        Entries& list = refitItemDatas[part];
        if (!currentCarInfo->carData) continue;
        for (auto& [id, row] : ExcelData::Instance()->carRefitPropDataDic) {
            if (row.m_type != currentCarInfo->carData->m_carType || row.m_place != part + 1) continue;
            if (row.m_quality < currentCarInfo->carData->m_carLevel) continue;
            for (auto& item : owned)
                if (item->id == uint32_t(id)) AddEquipItemToList(item, false, "", list);
            for (auto& [item, carId] : elsewhere)
                if (item->id == uint32_t(id)) AddEquipItemToList(item, true, carId, list);
        }
        Sort(list);
    }
}

void CarRefitModule::ResetRefitedData() {
    if (!refitedItemDatas) refitedItemDatas = std::make_shared<Slots>();
    for (int part = 0; part < SizeOfPart; ++part) {
        Entry& slot = (*refitedItemDatas)[part];
        slot = FittedEntry(GetPropEidBy_Part(part));
        if (!slot) continue;
        ScaleToLevel(*slot->propItemInfo);
        GarageSystem::ResetOneUpgradRefitData(currentCarInfo->carType, *slot);
    }
}

void CarRefitModule::ResetRefitPreInstallData() {
    for (int group = 0; group < SizeOfPreInstall; ++group) {
        preInstallItemDatas[group] = nullptr;
        auto slots = std::make_shared<Slots>();
        for (int part = 0; part < SizeOfPart; ++part) {
            uint32_t eid = GetPreInstallPropEidBy_GroupIdxAndPart(group, part);
            if (eid == 0) continue;
            preInstallItemDatas[group] = slots;
            Entry& slot = (*slots)[part];
            slot = FittedEntry(eid);
            if (slot) GarageSystem::ResetOneUpgradRefitData(currentCarInfo->carType, *slot);
        }
    }
}

CarRefitModule::Entry CarRefitModule::FittedEntry(uint32_t eid) const {
    Item item = eid ? Storage().GetItemInfo(eid) : nullptr;
    if (!IsPart(item)) return nullptr;
    auto entry = std::make_shared<CarRefitPropInfo>();
    entry->propItemInfo = item;
    entry->isUsed = true;
    entry->carId = currentCarInfo->idCar;
    return entry;
}

void CarRefitModule::AddEquipItemToList(const Item& item, bool isUsed, const std::string& carId, Entries& list) const {
    if (item->count > 0 && item->refitData) ScaleToLevel(*item);
    for (uint32_t i = 0; i < item->count; ++i) {
        auto entry = std::make_shared<CarRefitPropInfo>();
        entry->propItemInfo = item;
        entry->isUsed = isUsed;
        entry->carId = carId;
        if (item->refitData) GarageSystem::ResetOneUpgradRefitData(currentCarInfo->carType, *entry);
        list.push_back(std::move(entry));
    }
}

// --- the car's slots ------------------------------------------------------------------------------------------------

uint32_t CarRefitModule::GetPropEidBy_Part(int part) const { return EntityIn(currentCarInfo->carEquipDic, part); }

uint32_t CarRefitModule::GetPreInstallPropEidBy_GroupIdxAndPart(int group, int part) const {
    return group >= 0 && group < SizeOfPreInstall ? EntityIn(currentCarInfo->carPreInstallEquipDic[group], part) : 0;
}

void CarRefitModule::SetPreInstallPropEid(int group, int part, uint32_t eid) {
    if (group < 0 || group >= SizeOfPreInstall || part < 0 || part >= SizeOfPart) return;
    currentCarInfo->carPreInstallEquipDic[group].Set(uint32_t(part), eid);
}

CarRefitModule::Entry CarRefitModule::GetPropInfoByPart(int part) const {
    return refitedItemDatas && part >= 0 && part < SizeOfPart ? (*refitedItemDatas)[part] : nullptr;
}

CarRefitModule::Entry CarRefitModule::GetPropInforByIndex(int part, int index) const {
    const Entries* list = refitItemDatas.Find(part);
    return list && index >= 0 && index < int(list->size()) ? (*list)[index] : nullptr;
}

int CarRefitModule::GetPartState(int part) const {
    if (part < 0 || part >= int(partStateCfgList.size()) || partStateCfgList[part] == -1) return -1;
    int wanted = partStateCfgList[part];
    if (wanted > int(PlayerInfo::GetPersonPropValue(ClientMessage::EN_PERSON_PROP_LEVEL))) return wanted;
    return GetPropEidBy_Part(part) != 0 ? -2 : 0;
}

void CarRefitModule::SavePreInstallRifitInfo(int group) {
    if (group < 0 || group >= SizeOfPreInstall || !refitedItemDatas) return;
    preInstallItemDatas[group] = refitedItemDatas;
    for (int part = 0; part < SizeOfPart; ++part)
        if (Entry entry = (*refitedItemDatas)[part])
            currentCarInfo->carPreInstallEquipDic[group].Set(uint32_t(part), entry->propItemInfo->pdbid);
}

// --- what can be fed to a part --------------------------------------------------------------------------------------

void CarRefitModule::ResetRefitUpgradeMatList(int upgradePropPdbId, bool useUpgradeMat, bool useRefitProp) {
    refitUpgradeMatList.clear();
    if (useUpgradeMat)
        for (auto& item : ItemsOf(PropType::Materials)) AddEquipItemToList(item, false, "", refitUpgradeMatList);
    if (useRefitProp)
        for (auto& item : ItemsOf(PropType::CarRefit)) AddEquipItemToList(item, false, "", refitUpgradeMatList);
    auto last = std::find_if(refitUpgradeMatList.rbegin(), refitUpgradeMatList.rend(), [&](const Entry& entry) {
        return upgradePropPdbId >= 0 && entry->propItemInfo->pdbid == uint32_t(upgradePropPdbId);
    });
    if (last != refitUpgradeMatList.rend()) refitUpgradeMatList.erase(std::next(last).base());
    SortRefitUpgradeMatList();
}

/// The chosen gain first, then quality, level and row; quality runs against the others.
void CarRefitModule::Sort(Entries& list) const {
    auto gain = [this](const CarRefitPropInfo& entry) {
        switch (sortType) {
            case 0: return entry.speedAdd;
            case 1: return entry.accAdd;
            case 2: return entry.jetAdd;
            case 3: return entry.steerAdd;
            default: return 0.0f;
        }
    };
    auto key = [&gain](const Entry& entry) {
        const PropItemInfo& item = *entry->propItemInfo;
        int quality = item.itemData ? item.itemData->m_quality : 0;  // scripts make entries without a row
        return std::tuple(gain(*entry), -quality, item.lv, item.id);
    };
    std::stable_sort(list.begin(), list.end(),
                     [&](const Entry& a, const Entry& b) { return reverse ? key(a) < key(b) : key(a) > key(b); });
}

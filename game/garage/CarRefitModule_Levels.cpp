#include <algorithm>
#include <utility>

#include "engine/classes/Describe.h"
#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageSystem.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

int CarRefitModule::MaxRefitLv() { return int(ExcelData::Instance()->refitPropUpgradeDataDic.Count()); }

float CarRefitModule::GetLvRefitFieldChangeRatio(int lv) {
    auto* row = ExcelData::Instance()->refitPropUpgradeDataDic.Find(lv);
    return row ? row->m_ratio : 1;
}

/// The first row's own experience isn't read: everything below the second one is level 1.
int CarRefitModule::GetPropLv(int exp) {
    int level = 1, start = 0;
    bool isFirst = true;
    for (auto& [id, row] : ExcelData::Instance()->refitPropUpgradeDataDic) {
        if (std::exchange(isFirst, false)) continue;
        if (start <= exp && exp < row.m_exp) return level;
        level = id, start = row.m_exp;
    }
    return level;
}

void CarRefitModule::CalcRefitPropUpgradeFields(carRefitPropData& copy, float ratio) const {
    const carRefitPropData* row = ExcelData::Instance()->carRefitPropDataDic.Find(copy.m_id);
    if (!row) return Log::Error("there is no part " + std::to_string(copy.m_id));
    copy = *row;
    auto isKept = [this](const TableColumn& column) {
        return std::find(upgradeWithoutFieldNames.begin(), upgradeWithoutFieldNames.end(),
                         std::string("m_") + column.name) != upgradeWithoutFieldNames.end();
    };
    for (const TableColumn& column : copy.Columns()) {
        if (isKept(column)) continue;
        if (column.type == ColumnType::Int) {
            int32_t& value = copy.Field<int32_t>(column);
            value = int32_t(std::clamp(float(value) * ratio, -2e9f, 2e9f));
        } else if (column.type == ColumnType::Float) {
            copy.Field<float>(column) *= ratio;
        }
    }
}

void CarRefitModule::ScaleToLevel(PropItemInfo& item) const {
    CalcRefitPropUpgradeFields(*item.refitData, GetLvRefitFieldChangeRatio(int(item.lv)));
}

CarRefitModule::Entry CarRefitModule::CalcOneUpgradeCopyRefitData(const Entry& entry, int lv) const {
    if (!entry || !entry->propItemInfo || !entry->propItemInfo->refitData) return nullptr;
    auto preview = std::make_shared<CarRefitPropInfo>(*entry);
    preview->propItemInfo = std::make_shared<PropItemInfo>(*entry->propItemInfo);
    PropItemInfo& item = *preview->propItemInfo;
    item.refitData = std::make_shared<carRefitPropData>(*item.refitData);
    item.lv = uint32_t(lv);
    ScaleToLevel(item);
    GarageSystem::ResetOneUpgradRefitData(currentCarInfo->carType, *preview);
    return preview;
}

void CarRefitModule::CopyValue(const Value& origin, const Value& target) {
    auto *from = origin.As<Record>(), *to = target.As<Record>();
    if (!from || !to || from->IsGone() || to->IsGone()) return;
    for (const ClassInfo* type = from->type; type; type = type->base)
        for (auto& field : type->fields) {
            const FieldInfo* same = to->type->FindField(field->name);
            if (same && !same->isReadOnly && !same->isStatic)
                same->Set(to->object.get(), field->Get(from->object.get(), origin), nullptr);
        }
}

void CarRefitPropInfo::Describe(ClassDescription<CarRefitPropInfo>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.State("propItemInfo", &CarRefitPropInfo::propItemInfo);
    about.Needed();
    about.State("isUsed", &CarRefitPropInfo::isUsed);
    about.State("carId", &CarRefitPropInfo::carId);
    about.State("speedAdd", &CarRefitPropInfo::speedAdd);
    about.State("accAdd", &CarRefitPropInfo::accAdd);
    about.State("steerAdd", &CarRefitPropInfo::steerAdd);
    about.State("jetAdd", &CarRefitPropInfo::jetAdd);
    about.State("performanceAdd", &CarRefitPropInfo::performanceAdd);
}

void CarRefitModule::Describe(ClassDescription<CarRefitModule>& about) {
    about.ForScripts();
    about.StaticProperty("SizeOfPart", [] { return SizeOfPart; });
    about.StaticProperty("SizeOfPreInstall", [] { return SizeOfPreInstall; });
    about.Operation("InitCarRefitModule", &CarRefitModule::InitCarRefitModule);
    about.Operation("Reset", &CarRefitModule::Reset);
    about.Operation("Destroy", &CarRefitModule::Destroy);
    about.Operation("RegisterEvent", &CarRefitModule::RegisterEvent);
    about.Operation("UnRegistEvent", &CarRefitModule::UnRegistEvent);
    about.Operation("UpdateOwnedRefitPropList", &CarRefitModule::UpdateOwnedRefitPropList);
    about.Operation("ResetCurrentCarInfo", &CarRefitModule::ResetCurrentCarInfo);
    about.Operation("ResetRefitDatas", &CarRefitModule::ResetRefitDatas);
    about.Operation("SavePreInstallRifitInfo", &CarRefitModule::SavePreInstallRifitInfo);
    about.Operation("ResetRefitUpgradeMatList", &CarRefitModule::ResetRefitUpgradeMatList);
    about.Operation("SortRefitUpgradeMatList", &CarRefitModule::SortRefitUpgradeMatList);
    about.Operation("GetPropEidBy_Part", &CarRefitModule::GetPropEidBy_Part);
    about.Operation("GetPreInstallPropEidBy_GroupIdxAndPart", &CarRefitModule::GetPreInstallPropEidBy_GroupIdxAndPart);
    about.Operation("SetPreInstallPropEid", &CarRefitModule::SetPreInstallPropEid);
    about.Operation("GetPropInfoByPart", &CarRefitModule::GetPropInfoByPart);
    about.Operation("GetPropInforByIndex", &CarRefitModule::GetPropInforByIndex);
    about.Operation("GetPartState", &CarRefitModule::GetPartState);
    about.StaticProperty("MaxRefitLv", &CarRefitModule::MaxRefitLv);
    about.StaticOperation("GetPropLv", &CarRefitModule::GetPropLv);
    about.StaticOperation("GetLvRefitFieldChangeRatio", &CarRefitModule::GetLvRefitFieldChangeRatio);
    about.Operation("CalcRefitPropUpgradeFields",
                    [](CarRefitModule& module, std::shared_ptr<carRefitPropData> copy, float ratio) {
                        if (copy) module.CalcRefitPropUpgradeFields(*copy, ratio);
                    });
    about.Operation("CalcOneUpgradeCopyRefitData", &CarRefitModule::CalcOneUpgradeCopyRefitData);
    about.StaticOperation("CopyValue", &CarRefitModule::CopyValue);
    about.State("sortType", &CarRefitModule::sortType);
    about.State("reverse", &CarRefitModule::reverse);
    about.State("IsShowUsedItems", &CarRefitModule::IsShowUsedItems);
    about.State("refitItemDatas", &CarRefitModule::refitItemDatas);
    about.State("refitUpgradeMatList", &CarRefitModule::refitUpgradeMatList);
    auto entries = [](const std::shared_ptr<Slots>& slots) {  // an empty set has none
        return slots ? Entries(slots->begin(), slots->end()) : Entries();
    };
    about.Property("refitedItemDatas", [entries](CarRefitModule& module) { return entries(module.refitedItemDatas); });
    about.Property("preInstallItemDatas", [entries](CarRefitModule& module) {
        std::vector<Entries> sets;
        for (auto& set : module.preInstallItemDatas) sets.push_back(entries(set));
        return sets;
    });
    about.State("currentCarInfo", &CarRefitModule::currentCarInfo);
    about.Needed();
}

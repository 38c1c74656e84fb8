// Paint that the player may use, the daily sign-in, and small things for the garage's views.
#include "engine/classes/Describe.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/garage/GarageSystem.h"
#include "game/player/PropItemInfo.h"
#include "game/race/RaceMode.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/ui/TipsOnGetItems.h"
#include "game/ui/UIManager.h"

// --- paint ----------------------------------------------------------------------------------------------------------

namespace {

/// The look counts its parts like paint modules, but with the colour as a part of its own behind the material.
int LookPart(int module) { return module > 0 ? module + 1 : 0; }
bool IsModule(int module) { return module >= 0 && module < CARPAINT_PROP_MAX_ID; }
bool IsUnlocked(const GarageSystem::Flags& flags, int index) {
    return index >= 0 && index < int(flags.size()) && flags[index] != 0;
}

}  // namespace

uint32_t GarageSystem::GetCarPaintValue(int carType, int part) const {
    auto car = GetCarPropByType(carType);
    const uint32_t* value = car ? car->paintInfoProp.Find(part) : nullptr;
    return value ? *value : 0;
}

int GarageSystem::GetUnLockInfo(int carPart, int index) const {
    const UnlockedViews* views = unLockInfo.Find(CarGarageType());
    if (views && IsModule(carPart) && IsUnlocked((*views)[carPart], index)) return 1;
    Ref<BaseCar> car = ShownEntity();
    if (!car) return -1;
    int part = LookPart(carPart);
    bool isFree = index == car->GetCarDefault(part) || (index == 0 && part == 2) ||
                  car->GetCarShowSystem()->GetSingleCondition(part, index, 0) < 0;
    return isFree ? 1 : -1;
}

int GarageSystem::GetUnlockLength(int carPart) const {
    const UnlockedViews* views = unLockInfo.Find(CarGarageType());
    return views && IsModule(carPart) ? int((*views)[carPart].size()) : 0;
}

int GarageSystem::GetMultipleUnlockInfo(int carPart, int matId, int clrId) const {
    const UnlockedColours* colours = unLockInfo_multiple.Find(CarGarageType());
    if (colours && IsModule(carPart) && matId >= 0 && matId < int((*colours)[carPart].size()) &&
        IsUnlocked((*colours)[carPart][matId], clrId))
        return 1;
    Ref<BaseCar> car = ShownEntity();
    if (!car) return -1;
    int part = LookPart(carPart);
    bool isFree = (matId == car->GetCarDefault(part) && clrId == car->GetCarDefault(1)) ||
                  car->GetCarShowSystem()->GetSingleCondition(part, matId, clrId) < 0;
    return isFree ? 1 : -1;
}

int GarageSystem::GetMultipleUnlockLength(int carPart, int matId) const {
    const UnlockedColours* colours = unLockInfo_multiple.Find(CarGarageType());
    if (!colours || !IsModule(carPart) || matId >= int((*colours)[carPart].size())) return 0;
    return int(matId < 0 ? (*colours)[carPart].size() : (*colours)[carPart][matId].size());
}

int GarageSystem::GetPaintLockId(int partId, int id, int id2) const {
    Ref<BaseCar> car = ShownEntity();
    return car ? car->GetCarShowSystem()->GetPaintLockId(partId, id, id2) : 0;
}

// --- daily sign-in --------------------------------------------------------------------------------------------------

namespace {
int BitOfToday() { return int(1u << ((uint32_t(GarageSystem::CurSignState) - 1) & 31)); }
}  // namespace

bool GarageSystem::NeedAutoShowSignRewardUI() { return !(CurDateSign & BitOfToday()); }

void GarageSystem::ShowSignRewardUI(bool bAuto) {
    if (RaceMode::instance()->RaceController() || (bAuto && !NeedShowSignUI) || CurSignState < 1 || CurSignState > 7)
        return;
    UIManager::instance()->ShowUINoAsync("SignRewardPanel", "ui/signrewardpanel", GameLayer::MASK, true);
    NeedShowSignUI = false;
}

void GarageSystem::ShowTipsOnSign() {
    const dailyLoginData* today = ExcelData::Instance()->dailyLoginDataDic.Find(CurSignState);
    const propItemData* reward = today ? ExcelData::Instance()->propItemDataDic.Find(today->m_itemid) : nullptr;
    if (!reward) return;
    CurDateSign |= BitOfToday();
    bool isCar = reward->m_type == int(PropType::Car) && reward->m_subType == 0;
    if (isCar && carNewGainPropList.empty()) return;  // he had it, and the server names what came in its place
    auto presentCar = [isCar] {
        if (!isCar) return;
        UIManager& views = *UIManager::instance();
        views.ShowUI("GainCarPanel", "ui/gaincar", GameLayer::PANEL, true,
                     [before = views.GetCurPanelName()](SceneObject*) {
                         UIManager::instance()->HideUI("SignRewardPanel");
                         UIManager::instance()->HideUI(before);
                     });
    };
    TipsOnGetItems::ShowTips({{today->m_itemname, reward->m_icon, today->m_itemnumcl}}, presentCar);
}

// --- for views ------------------------------------------------------------------------------------------------------

void GarageSystem::SetDepthFieldEnable(bool isOn) {
    depthFieldEnable = isOn;
    Ref<SceneObject> camera = SceneObject::Find("Main Camera");
    if (Ref<DepthOfField> effect = camera ? camera->GetComponent<DepthOfField>() : nullptr) effect->SetEnabled(isOn);
}

void GarageSystem::UpdateDropdownView(Dropdown& dropdownItem, const ScriptValue& cmdList_Config, InputField& _text) {
    std::vector<std::string> options;
    for (size_t i = 1; i <= cmdList_Config.Length(); ++i)
        options.push_back(Convert<std::string>::From(cmdList_Config.Get(int(i)), nullptr));
    dropdownItem.SetOptions(options);
    if (options.empty()) return;
    _text.SetText(options[std::clamp(dropdownItem.Value(), 0, int(options.size()) - 1)]);
    if (dropdownItem.captionText) dropdownItem.captionText->SetText(options.front());
}

void GarageSystem::SetGridLayoutGroupSpaceing(SceneObject* _go, int width, int height) {
    Ref<GridLayoutGroup> grid = _go ? _go->GetComponent<GridLayoutGroup>() : nullptr;
    if (grid && _go->Place().IsRect()) grid->cellSize = {float(width), float(height)};
}

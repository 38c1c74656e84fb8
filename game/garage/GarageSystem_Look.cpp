// What the car on show wears. The model also shows what the player only tries on; what he has is in CarProp::paintInfoProp.
#include "engine/scene/SceneObject.h"
#include "game/appearance/CarShowSystem.h"
#include "game/cars/BaseCar.h"
#include "game/garage/GarageSystem.h"

namespace {

using Look = std::array<int, CARPAINT_PROP_MAX_ID>;

void PutOn(BaseCar& car, const Look& look) {
    car.SetCarOutlook(look[0], look[1], look[2], look[3], look[4], look[5], look[6]);
}

Ref<BaseCar> EntityOf(const Ref<SceneObject>& car) { return car ? car->GetComponent<BaseCar>() : nullptr; }

/// The look counts its parts like paint modules, but with the colour as a part of its own behind the material.
int LookPart(int module) { return module > 0 ? module + 1 : 0; }
bool IsModule(int module) { return module >= 0 && module < CARPAINT_PROP_MAX_ID; }
bool IsUnlocked(const GarageSystem::Flags& flags, int index) {
    return index >= 0 && index < int(flags.size()) && flags[index] != 0;
}

}  // namespace

int GarageSystem::GetSkinPart(int index) const {
    auto car = ShownCar();
    if (!car) return 0;
    if (const uint32_t* stored = car->paintInfoProp.Find(index)) return int(*stored);
    Ref<BaseCar> model = EntityOf(curShowCar);
    return model ? model->GetCarDefault(index) : 0;
}

void GarageSystem::SetCurCarOutlook() {
    auto car = ShownCar();
    Ref<BaseCar> model = EntityOf(curShowCar);
    if (!car || !model) return;
    bool isComplete = car->paintInfoProp.Count() >= CARPAINT_PROP_MAX_ID;
    Look look;
    for (int slot = 0; slot < CARPAINT_PROP_MAX_ID; ++slot)
        look[slot] = isComplete ? int(car->paintInfoProp[slot]) : model->GetCarDefault(slot);
    PutOn(*model, look);
}

void GarageSystem::OnSkinCarLoad() {
    auto car = GetCarProp(CarID);
    Ref<BaseCar> model = EntityOf(curShowCar);
    if (!car || !model) return;
    if (car->paintInfoProp.Count() < CARPAINT_PROP_MAX_ID)
        for (int slot = 0; slot < CARPAINT_PROP_MAX_ID; ++slot) car->paintInfoProp.Set(slot, 0);
    Look look;
    for (int slot = 0; slot < CARPAINT_PROP_MAX_ID; ++slot) look[slot] = int(car->paintInfoProp[slot]);
    PutOn(*model, look);
}

int GarageSystem::GetUnLockInfo(int carPart, int index) const {
    const UnlockedViews* views = unLockInfo.Find(CarGarageType());
    if (views && IsModule(carPart) && IsUnlocked((*views)[carPart], index)) return 1;
    Ref<BaseCar> car = EntityOf(curShowCar);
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
    Ref<BaseCar> car = EntityOf(curShowCar);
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
    Ref<BaseCar> car = EntityOf(curShowCar);
    return car ? car->GetCarShowSystem()->GetPaintLockId(partId, id, id2) : 0;
}

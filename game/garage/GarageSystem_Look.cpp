// What the car on show wears. The model also shows what the player only tries on; what he has is in CarProp::paintInfoProp.
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/garage/GarageSystem.h"

namespace {

using Look = std::array<int, CARPAINT_PROP_MAX_ID>;

void PutOn(BaseCar& car, const Look& look) {
    car.SetCarOutlook(look[0], look[1], look[2], look[3], look[4], look[5], look[6]);
}

}  // namespace

int GarageSystem::GetSkinPart(int index) const {
    auto car = ShownCar();
    if (!car) return 0;
    if (const uint32_t* stored = car->paintInfoProp.Find(index)) return int(*stored);
    Ref<BaseCar> model = ShownEntity();
    return model ? model->GetCarDefault(index) : 0;
}

void GarageSystem::SetCurCarOutlook() {
    auto car = ShownCar();
    Ref<BaseCar> model = ShownEntity();
    if (!car || !model) return;
    bool isComplete = car->paintInfoProp.Count() >= CARPAINT_PROP_MAX_ID;
    Look look;
    for (int slot = 0; slot < CARPAINT_PROP_MAX_ID; ++slot)
        look[slot] = isComplete ? int(car->paintInfoProp[slot]) : model->GetCarDefault(slot);
    PutOn(*model, look);
}

void GarageSystem::OnSkinCarLoad() {
    auto car = GetCarProp(CarID);
    Ref<BaseCar> model = ShownEntity();
    if (!car || !model) return;
    if (car->paintInfoProp.Count() < CARPAINT_PROP_MAX_ID)
        for (int slot = 0; slot < CARPAINT_PROP_MAX_ID; ++slot) car->paintInfoProp.Set(slot, 0);
    Look look;
    for (int slot = 0; slot < CARPAINT_PROP_MAX_ID; ++slot) look[slot] = int(car->paintInfoProp[slot]);
    PutOn(*model, look);
}

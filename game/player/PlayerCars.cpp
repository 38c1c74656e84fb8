/*
 * Finds cars by going through carAllPropList from the front, so of two cars that share an id or a
 * type the earlier one is returned.
 */
#include "game/player/PlayerCars.h"

#include "engine/base/Text.h"
#include "game/core/GameConfig.h"

std::shared_ptr<CarProp> PlayerCars::GetCarProp(const std::string& id) {
    for (auto& car : carAllPropList)
        if (car->idCar == id) return car;
    return nullptr;
}

std::shared_ptr<CarProp> PlayerCars::GetCarPropByType(int type) {
    for (auto& car : carAllPropList)
        if (car->carType == type) return car;
    return nullptr;
}

int PlayerCars::GetCarTypeByCarID(const std::string& id) {
    auto car = GetCarProp(id);
    return car ? car->carType : 0;
}

std::string PlayerCars::GetCarPrefab(int type) {
    auto car = GetCarPropByType(type);
    return car ? car->GetCarPrefab() : ToText(type);
}

// Without the network, the driven car or the key the result is 0, which a caller can't tell from a
// stored 0.
int PlayerCars::GetSinglePart(int index) {
    auto car = GameConfig::Instance()->UseNetWork ? GetCarProp(CarID) : nullptr;
    const uint32_t* value = car ? car->paintInfoProp.Find(index) : nullptr;
    return value ? int(*value) : 0;
}

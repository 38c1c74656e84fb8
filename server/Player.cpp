/*
 * Searches a player's cars by id or type and returns pointers into the player's own list, so a
 * change through one changes the player.
 */
#include "server/Player.h"

#include <algorithm>

namespace {

template <class Test>
OwnedCar* FirstCar(CarsRecord& cars, Test test) {
    auto found = std::find_if(cars.owned.begin(), cars.owned.end(), test);
    return found == cars.owned.end() ? nullptr : &*found;
}

}  // namespace

OwnedCar* Player::FindCar(const std::string& id) {
    return FirstCar(cars, [&id](const OwnedCar& car) { return car.id == id; });
}

OwnedCar* Player::CarOfType(uint32_t type) {
    return FirstCar(cars, [type](const OwnedCar& car) { return car.type == type; });
}

const OwnedCar& Player::CarInUse() const {
    for (const OwnedCar& car : cars.owned)
        if (car.id == cars.inUse) return car;
    // When inUse names none of them, the first car stands in; the list must not be empty.
    return cars.owned.front();
}

// Which cars there are, which of them are the player's, and which one he drives. The garage keeps these lists
// (game/garage/GarageSystem.h); everybody else only reads them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/player/CarProp.h"

class PlayerCars {
public:
    using Cars = std::vector<std::shared_ptr<CarProp>>;

    // finding a car; null, "" or 0 when there is none
    static std::shared_ptr<CarProp> GetCarProp(const std::string& id);
    static std::shared_ptr<CarProp> GetCarPropByType(int type);
    static int GetCarTypeByCarID(const std::string& id);
    static std::string GetCarPrefab(int type);  ///< the model's name; the type as text without such a car

    /// Of the driven car's paint; `index` is a key of CarProp::paintInfoProp.
    static int GetSinglePart(int index);

    static inline int CarType = 0;  ///< the driven car, like the next
    static inline std::string CarID;
    static inline Cars carAllPropList, carCanUsePropList, carNewGainPropList;
};

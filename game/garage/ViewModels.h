// Cars and riders that views show, each a new object for the caller, and the photos of cars in the garage's lists. Scripts
// find these operations on LuaGameInterface.
#pragma once

#include <memory>

#include "engine/classes/Value.h"
#include "game/core/Game.h"

struct CarProp;
struct RoomMemberData;
struct RoomMember_Car;

class ViewModels {
public:
    using Function = std::shared_ptr<ScriptValue>;

    static void CreateRoomCar(std::shared_ptr<RoomMember_Car> roomCar, int index,
                              Function callback);  ///< callback(car or nil, index)
    static void CreateRoomRole(std::shared_ptr<RoomMemberData> roomMember, int index, Function callback);
    static void CreateRole(int roleId, int skinId, int index, Function callback);         ///< callback(rider, index)
    static void CreateCarByCarProp(std::shared_ptr<CarProp> carProp, Function callback);  ///< callback(car)
    /// Takes the car's photo; callback(car type). The caller starts it.
    static Routine CreateGarageCar(std::shared_ptr<CarProp> carProp, Function callback);
    static void CreateCarCallback(std::shared_ptr<CarProp> carProp, SceneObject* car, Function callback);
};

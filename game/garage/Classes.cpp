#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GarageSystem.h"

void RegisterGarageClasses() {
    RegisterEnum<PropItemExpiryType>("PropItemExpiryType", {
                                                               {"Forever", PropItemExpiryType::Forever},
                                                               {"NormalGain", PropItemExpiryType::NormalGain},
                                                               {"OnlineGain", PropItemExpiryType::OnlineGain},
                                                               {"FixedTime", PropItemExpiryType::FixedTime},
                                                           });
    RegisterClass<CarProp>("CarProp");
    RegisterClass<GarageSystem>("GarageSystem");
    RegisterClass<GarageMode>("GarageMode");
}

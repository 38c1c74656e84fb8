#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GaragePaintView.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/GarageView.h"
#include "game/garage/RoleAniCtrl.h"
#include "game/garage/RoleManager.h"
#include "game/garage/ShotPhoto.h"
#include "game/garage/SplineMaths.h"

void RegisterGarageClasses() {
    RegisterClass<CarRefitPropInfo>("CarRefitPropInfo");
    RegisterClass<CarRefitModule>("CarRefitModule");
    RegisterClass<RoleAttributeInfo>("RoleAttributeInfo");
    RegisterClass<RoleSkinInfo>("RoleSkinInfo");
    RegisterClass<RoleStoryInfo>("RoleStoryInfo");
    RegisterClass<RoleInfo>("RoleInfo");
    RegisterClass<RoleAniCtrl>("RoleAniCtrl");
    RegisterClass<RoleInfoTopView>("RoleInfoTopView");
    RegisterClass<RoleManager>("RoleManager");
    RegisterClass<GarageSystem>("GarageSystem");
    RegisterClass<GarageMode>("GarageMode");
    RegisterClass<GarageView>("GarageView");
    RegisterClass<GaragePaintView>("GaragePaintView");
    RegisterClass<SplineMaths>("SplineMaths");
    RegisterClass<ShotPhoto>("ShotPhoto");
}

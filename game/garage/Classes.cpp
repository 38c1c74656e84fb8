#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GaragePaintView.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/GarageView.h"
#include "game/garage/PropStorageModule.h"
#include "game/garage/RoleAniCtrl.h"
#include "game/garage/RoleManager.h"
#include "game/garage/SplineMaths.h"

void RegisterGarageClasses() {
    RegisterEnum<PropItemExpiryType>("PropItemExpiryType", {
                                                               {"Forever", PropItemExpiryType::Forever},
                                                               {"NormalGain", PropItemExpiryType::NormalGain},
                                                               {"OnlineGain", PropItemExpiryType::OnlineGain},
                                                               {"FixedTime", PropItemExpiryType::FixedTime},
                                                           });
    RegisterEnum<PropType>("PropType", {{"None", PropType::None},
                                        {"CarRefit", PropType::CarRefit},
                                        {"Consumables", PropType::Consumables},
                                        {"Gift", PropType::Gift},
                                        {"Materials", PropType::Materials},
                                        {"Car", PropType::Car}});
    RegisterEnum<Prop_Sort_Type>("Prop_Sort_Type", {{"UNKNOWN", Prop_Sort_Type::UNKNOWN},
                                                    {"QUALITY_INC", Prop_Sort_Type::QUALITY_INC},
                                                    {"QUALITY_DES", Prop_Sort_Type::QUALITY_DES},
                                                    {"PROP_TYPE", Prop_Sort_Type::PROP_TYPE},
                                                    {"GAIN_TIME", Prop_Sort_Type::GAIN_TIME}});
    RegisterEnum<Prop_Operate_Package>("Prop_Operate_Package", {{"UNKNOWN", Prop_Operate_Package::UNKNOWN},
                                                                {"ADD", Prop_Operate_Package::ADD},
                                                                {"UPDATE", Prop_Operate_Package::UPDATE},
                                                                {"DELETE", Prop_Operate_Package::DELETE}});
    RegisterClass<PropHrefInfo>("PropHrefInfo");
    RegisterClass<PropItemInfo>("PropItemInfo");
    RegisterClass<PropStorageModule>("PropStorageModule");
    RegisterClass<CarRefitPropInfo>("CarRefitPropInfo");
    RegisterClass<CarRefitModule>("CarRefitModule");
    RegisterClass<RoleAttributeInfo>("RoleAttributeInfo");
    RegisterClass<RoleSkinInfo>("RoleSkinInfo");
    RegisterClass<RoleStoryInfo>("RoleStoryInfo");
    RegisterClass<RoleInfo>("RoleInfo");
    RegisterClass<RoleAniCtrl>("RoleAniCtrl");
    RegisterClass<RoleInfoTopView>("RoleInfoTopView");
    RegisterClass<RoleManager>("RoleManager");
    RegisterClass<CarPropSecndLevelPerformData>("CarPropSecndLevelPerformData");
    RegisterClass<CarProp>("CarProp");
    RegisterClass<GarageSystem>("GarageSystem");
    RegisterClass<GarageMode>("GarageMode");
    RegisterClass<GarageView>("GarageView");
    RegisterClass<GaragePaintView>("GaragePaintView");
    RegisterClass<SplineMaths>("SplineMaths");
}

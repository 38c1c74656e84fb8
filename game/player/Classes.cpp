/*
 * Makes the player's enums and classes known by name to the engine's class registry, all in one
 * call. An enum comes with a hand-written table that pairs its names with their values. For a
 * class only the name is given here; its members are told by the class's own Describe, as in
 * PlayerInfo.cpp and PropStorageModule.cpp. The names are plain strings, so renaming something in
 * C++ leaves the registered name as it was.
 */
#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/player/PlayerInfo.h"
#include "game/player/PropStorageModule.h"
#include "game/player/RacePlayerManager.h"

void RegisterPlayerClasses() {
    // An enumerator added in C++ stays without a name until a pair for it is added to its table;
    // the compiler doesn't check these lists for gaps.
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
    // UNKNOWN is -1 and so lies outside the real orders, 0 to 3.
    RegisterEnum<Prop_Sort_Type>("Prop_Sort_Type", {{"UNKNOWN", Prop_Sort_Type::UNKNOWN},
                                                    {"QUALITY_INC", Prop_Sort_Type::QUALITY_INC},
                                                    {"QUALITY_DES", Prop_Sort_Type::QUALITY_DES},
                                                    {"PROP_TYPE", Prop_Sort_Type::PROP_TYPE},
                                                    {"GAIN_TIME", Prop_Sort_Type::GAIN_TIME}});
    RegisterEnum<Prop_Operate_Package>("Prop_Operate_Package", {{"UNKNOWN", Prop_Operate_Package::UNKNOWN},
                                                                {"ADD", Prop_Operate_Package::ADD},
                                                                {"UPDATE", Prop_Operate_Package::UPDATE},
                                                                {"DELETE", Prop_Operate_Package::DELETE}});
    // The one name here that differs from its C++ type; a lookup by name needs this longer string.
    RegisterClass<PersonClientPart>("MsgStruct_PersonClientPart_Context");
    RegisterClass<MatchRecordPlayerData>("MatchRecordPlayerData");
    RegisterClass<MatchRecordData>("MatchRecordData");
    RegisterClass<PlayerSelfData>("PlayerSelfData");
    RegisterClass<PlayerInfo>("PlayerInfo");
    RegisterClass<CarPropSecndLevelPerformData>("CarPropSecndLevelPerformData");
    RegisterClass<CarProp>("CarProp");
    RegisterClass<PropHrefInfo>("PropHrefInfo");
    RegisterClass<PropItemInfo>("PropItemInfo");
    RegisterClass<PropStorageModule>("PropStorageModule");
    RegisterClass<ResultData>("ResultData");
    RegisterClass<BattleResult>("BattleResult");
}

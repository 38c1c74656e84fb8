/*
 * Gives the engine's class registry the names of the shop, campaign and lobby types, so that they
 * can be found by text. RegisterShopClasses is the entry point; it calls RegisterLobby, which is
 * local to these lines, for the room, match and track types. Enums are passed with a list of name
 * and value pairs, classes with a name alone. Nothing is kept here: what a class offers under its
 * name is told by its own Describe, as in DealerModule and PVPCreatMapManager.
 */
#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/shop/AccessChannel.h"
#include "game/shop/AccessItemsModule.h"
#include "game/shop/BankModule.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/DealerModule.h"
#include "game/shop/PVPCreatMapManager.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/shop/PVPMatch.h"
#include "game/shop/PierModule.h"
#include "game/shop/PierRecordMgr.h"
#include "game/shop/SaleView.h"
#include "game/shop/SellConditionModule.h"
#include "game/shop/ShopModule.h"

namespace {

// Split off from RegisterShopClasses, its only caller, to hold the types of rooms, matches and
// tracks together. A lobby type added here needs no further call elsewhere.
void RegisterLobby() {
    // C++ cannot list its enumerators by itself, so the pairs are written by hand. An enumerator
    // added to the header stays unknown by name until it gets a pair here. The texts copy the
    // spelling in the code, "typeUnknow" included, and whoever looks a value up must spell it the
    // same way.
    RegisterEnum<RoomType>("RoomType", {{"typeUnknow", RoomType::typeUnknow},
                                        {"typeSystem", RoomType::typeSystem},
                                        {"typeIndividual", RoomType::typeIndividual},
                                        {"typeMaxid", RoomType::typeMaxid}});
    RegisterEnum<RoomGoBack>("RoomGoBack", {{"initial", RoomGoBack::initial},
                                            {"enterTheRoom", RoomGoBack::enterTheRoom},
                                            {"exitTheRoom", RoomGoBack::exitTheRoom}});
    // CarMode and MapMode both have a roomSelect. The two do not clash, because a value is listed
    // under the name of its own enum.
    RegisterEnum<CarMode>(
        "CarMode",
        {{"roomSelect", CarMode::roomSelect}, {"mainSelect", CarMode::mainSelect}, {"pveSelect", CarMode::pveSelect}});
    RegisterEnum<MapMode>("MapMode", {{"lobbySelect", MapMode::lobbySelect}, {"roomSelect", MapMode::roomSelect}});
    // The text before the dot is the name of the class that the type belongs to for its users,
    // though in C++ Room is used here without a qualifier. The dotted text is the registered name,
    // so changing the C++ name alone leaves lookups as they were.
    RegisterClass<Room>("PVPHallRoomMate.Room");
    RegisterClass<RoomMember_Player>("PVPHallRoomMate.RoomMember_Player");
    RegisterClass<RoomMember_Car>("PVPHallRoomMate.RoomMember_Car");
    RegisterClass<RoomMember>("PVPHallRoomMate.RoomMember");
    RegisterClass<RaceRoom>("PVPHallRoomMate.RaceRoom");
    RegisterClass<QueryRoomData>("PVPHallRoomMate.QueryRoomData");
    RegisterClass<RoomMemberData>("PVPHallRoomMate.RoomMemberData");
    RegisterClass<RoomMemberExit>("PVPHallRoomMate.RoomMemberExit");
    RegisterClass<CriteriaGroup>("PVPHallRoomMate.CriteriaGroup");
    RegisterClass<PVPHallRoomMate>("PVPHallRoomMate");
    // The helper types of a match take the prefix PVPMatch in the same way, while PVPMatch itself
    // is registered without one.
    RegisterClass<PVPMatchQueue>("PVPMatch.PVPMatchQueue");
    RegisterClass<PVPMemberInfo>("PVPMatch.PVPMemberInfo");
    RegisterClass<MatchConfirmFail>("PVPMatch.MatchConfirmFail");
    RegisterClass<PVPMatch>("PVPMatch");
    RegisterClass<AutodromeInfo>("AutodromeInfo");
    RegisterClass<PVPCreatMapManager>("PVPCreatMapManager");
}

}  // namespace

void RegisterShopClasses() {
    // EnumRaceMode and PVECompleteState both begin with eNone; as with the lobby's enums, the
    // enum's name keeps them apart.
    RegisterEnum<EnumRaceMode>(
        "EnumRaceMode", {{"eNone", EnumRaceMode::eNone}, {"ePVP", EnumRaceMode::ePVP}, {"ePVE", EnumRaceMode::ePVE}});
    RegisterEnum<PVECompleteState>("PVECompleteState", {
                                                           {"eNone", PVECompleteState::eNone},
                                                           {"ePVEStart", PVECompleteState::ePVEStart},
                                                           {"ePVESuccess", PVECompleteState::ePVESuccess},
                                                           {"ePVEFail", PVECompleteState::ePVEFail},
                                                           {"ePVEFinish", PVECompleteState::ePVEFinish},
                                                           {"ePVEEnd", PVECompleteState::ePVEEnd},
                                                       });
    RegisterClass<AccessChannel>("AccessChannel");
    RegisterClass<AccessItemsModule>("AccessItemsModule");
    RegisterClass<ChapterInfo>("ChapterInfo");
    RegisterClass<StageInfo>("StageInfo");
    RegisterClass<ChapterManager>("ChapterManager");
    RegisterLobby();

    RegisterEnum<ConditionType>("ConditionType", {{"Level", ConditionType::Level},
                                                  {"Gold", ConditionType::Gold},
                                                  {"Coupon", ConditionType::Coupon},
                                                  {"Free", ConditionType::Free}});
    RegisterClass<AccessChannel>("AccessChannel");
    RegisterClass<ShopModule>("ShopModule");
    // The conditions are registered one by one beside BaseCondition, since registering a base says
    // nothing of the types built on it.
    RegisterClass<BaseCondition>("BaseCondition");
    RegisterClass<LevelCondition>("LevelCondition");
    RegisterClass<GoldCondition>("GoldCondition");
    RegisterClass<CouponCondition>("CouponCondition");
    RegisterClass<FreeCondition>("FreeCondition");
    RegisterClass<ConditionData>("ConditionData");
    RegisterClass<SellConditionModule>("SellConditionModule");
    RegisterClass<DealerCommodity>("DealerCommodity");
    RegisterClass<DealerShelfData>("DealerShelfData");
    RegisterClass<DealerModule>("DealerModule");
    RegisterClass<BankCommodity>("BankCommodity");
    RegisterClass<BankShelf>("BankShelf");
    RegisterClass<BankModule>("BankModule");
    RegisterClass<ProbabilityData>("ProbabilityData");
    RegisterClass<ProbabilityInfo>("ProbabilityInfo");
    RegisterClass<PierCommodity>("PierCommodity");
    RegisterClass<PierContainer>("PierContainer");
    RegisterClass<PierShelfData>("PierShelfData");
    RegisterClass<PierModule>("PierModule");
    RegisterClass<PierRecordMgr>("PierRecordMgr");
    RegisterClass<SaleView>("SaleView");
}

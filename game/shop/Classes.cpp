#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/shop/AccessChannel.h"
#include "game/shop/BankModule.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/DealerModule.h"
#include "game/shop/PierModule.h"
#include "game/shop/PierRecordMgr.h"
#include "game/shop/SaleView.h"
#include "game/shop/SellConditionModule.h"
#include "game/shop/ShopModule.h"

void RegisterShopClasses() {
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
    RegisterClass<ChapterInfo>("ChapterInfo");
    RegisterClass<StageInfo>("StageInfo");
    RegisterClass<ChapterManager>("ChapterManager");

    RegisterEnum<ConditionType>("ConditionType", {{"Level", ConditionType::Level},
                                                  {"Gold", ConditionType::Gold},
                                                  {"Coupon", ConditionType::Coupon},
                                                  {"Free", ConditionType::Free}});
    RegisterClass<AccessChannel>("AccessChannel");
    RegisterClass<ShopModule>("ShopModule");
    RegisterClass<BaseCondition>("BaseCondition");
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

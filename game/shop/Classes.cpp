#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/shop/AccessChannel.h"
#include "game/shop/AccessItemsModule.h"
#include "game/shop/ChapterManager.h"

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
    RegisterClass<AccessChannel>("AccessChannel");
    RegisterClass<AccessItemsModule>("AccessItemsModule");
    RegisterClass<ChapterInfo>("ChapterInfo");
    RegisterClass<StageInfo>("StageInfo");
    RegisterClass<ChapterManager>("ChapterManager");
}

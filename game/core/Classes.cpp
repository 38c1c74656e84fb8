#include "engine/classes/Describe.h"
#include "game/core/AssetManager.h"
#include "game/core/CommonFuntion.h"
#include "game/core/DateTime.h"
#include "game/core/Delay.h"
#include "game/core/DirtyTextFilter.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/core/GameLog.h"
#include "game/core/GameMode.h"
#include "game/core/Logger.h"
#include "game/core/ProfileCollector.h"
#include "game/core/SceneHost.h"
#include "game/core/TimeManager.h"

void Delay::Describe(ClassDescription<Delay>& about) {
    about.Field("delayTime", &Delay::delayTime);
    about.Operation("DelayFunc", &Delay::DelayFunc);
}

void RegisterCoreClasses() {
    RegisterEnum<CarCarCollisionFeature>(
        "GameConfig.CarCarCollisionFeature",
        {{"eUsePhyXCollisionDetect", CarCarCollisionFeature::eUsePhyXCollisionDetect},
         {"eUseCustomCollisionDetect", CarCarCollisionFeature::eUseCustomCollisionDetect}});
    RegisterEnum<LogType>("Logger.LogType",
                          {{"Default", LogType::Default}, {"Warning", LogType::Warning}, {"Error", LogType::Error}});
    RegisterEnum<EnumUserLog>("EnumUserLog", {{"ClickLogin", EnumUserLog::ClickLogin},
                                              {"LoadToMainPanel", EnumUserLog::LoadToMainPanel},
                                              {"ClickNoobGuide", EnumUserLog::ClickNoobGuide},
                                              {"ClickPoltGame", EnumUserLog::ClickPoltGame},
                                              {"ClickMulPatGame", EnumUserLog::ClickMulPatGame},
                                              {"ClickCar", EnumUserLog::ClickCar},
                                              {"ClickMall", EnumUserLog::ClickMall},
                                              {"ClickGarage", EnumUserLog::ClickGarage}});
    RegisterClass<NetSyncOption>("GameConfig.NetSyncOption");
    RegisterClass<RecordOption>("GameConfig.RecordOption");
    RegisterClass<GameConfig>("GameConfig");
    RegisterClass<GameMode>("GameMode");
    RegisterClass<SceneHost>("SceneHost");
    RegisterClass<GameLog>("GameLog");
    RegisterClass<LoggerPanel>("LoggerPanel");
    RegisterClass<Logger>("Logger");
    RegisterClass<ProfileCollector>("ProfileCollector");
    RegisterClass<DateTime>("DateTime");
    RegisterClass<TimeManager>("TimeManager");
    RegisterClass<AssetManager>("AssetManager");
    RegisterClass<DirtyTextFilter>("DirtyTextFilter");
    RegisterClass<CommonFuntion>("CommonFuntion");
    RegisterClass<Delay>("Delay");
}

#include "engine/classes/Describe.h"
#include "game/core/AssetManager.h"
#include "game/core/CommonFuntion.h"
#include "game/core/DateTime.h"
#include "game/core/Delay.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/Logger.h"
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
    RegisterClass<LogInfo>("Logger.LogInfo");
    RegisterEnum<LogType>("Logger.LogType",
                          {{"Default", LogType::Default}, {"Warning", LogType::Warning}, {"Error", LogType::Error}});
    RegisterClass<NetSyncOption>("GameConfig.NetSyncOption");
    RegisterClass<RecordOption>("GameConfig.RecordOption");
    RegisterClass<GameConfig>("GameConfig");
    RegisterClass<GameMode>("GameMode");
    RegisterClass<SceneHost>("SceneHost");
    RegisterClass<Logger>("Logger");
    RegisterClass<DateTime>("DateTime");
    RegisterClass<TimeManager>("TimeManager");
    RegisterClass<AssetManager>("AssetManager");
    RegisterClass<CommonFuntion>("CommonFuntion");
    RegisterClass<Delay>("Delay");
}

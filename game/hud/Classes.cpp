#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/hud/ButtonAnimation.h"
#include "game/hud/ButtonCtrl.h"
#include "game/hud/GameResultView.h"
#include "game/hud/GhostTrainResultPanel.h"
#include "game/hud/PVPResultView.h"
#include "game/hud/RecordRaceView.h"
#include "game/hud/SettingSystem.h"
#include "game/hud/SingleRaceView.h"

void RegisterHudClasses() {
    RegisterClass<SpeedMapPair>("SingleRaceView.SpeedMapPair");
    RegisterClass<GhostTrainResultPanel>("GhostTrainResultPanel");
    RegisterClass<ButtonCtrl>("ButtonCtrl");
    RegisterClass<ButtonAnimation>("ButtonAnimation");
    RegisterClass<SingleRaceView>("SingleRaceView");
    RegisterClass<GameResultView>("GameResultView");
    RegisterClass<PVPResultView>("PVPResultView");
    RegisterClass<RecordRaceView>("RecordRaceView");
    RegisterClass<SettingSystem>("SettingSystem");
}

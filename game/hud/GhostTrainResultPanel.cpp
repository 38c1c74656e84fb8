/*
 * Compares the player's time with the best ghost's after a ghost race and offers another try or
 * the garage. Init runs once, looks up the view's objects and hides both outcome images and the
 * retry button; RefreshResults then runs every frame, reads the times from the race controller and
 * turns on what fits the outcome. GhostSpawnInfoManager::mapId picks the track for the title as
 * well as for RaceAgain, so it must still hold the map just driven.
 */
#include "game/hud/GhostTrainResultPanel.h"

#include "engine/classes/Describe.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/core/GlobalStrings.h"
#include "game/core/SceneChange.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/race/GhostSpawnInfoManager.h"
#include "game/race/GhostTrainRace.h"
#include "game/race/RaceMode.h"
#include "game/shop/PVPCreatMapManager.h"
#include "game/tables/TableRows.h"
#include "game/track/LapCollector.h"
#include "game/ui/UIManager.h"

using hud::Find;
using hud::Show;

namespace {
// Leaves one colour and one size tag open for the figure that follows; END_SCORE_STR closes both,
// so the three parts must be joined in this order.
constexpr const char* MY_SCORE_STR = "<color=#95B5DBFF><size=32>我的成绩 </size></color><color=#E9B93DFF><size=40>";
constexpr const char* GHOST_SCORE_STR = "<color=#95B5DBFF><size=32>影子成绩 </size></color><color=#FFFFFFFF><size=32>";
constexpr const char* END_SCORE_STR = "</size></color>";
}  // namespace

void GhostTrainResultPanel::Describe(ClassDescription<GhostTrainResultPanel>& about) {
    about.ForScripts();
    about.StaticVariable("CurrentMapID", &GhostSpawnInfoManager::mapId);
    about.Operation("Init", &GhostTrainResultPanel::Init);
    about.Operation("RefreshResults", &GhostTrainResultPanel::RefreshResults);
    about.Operation("RaceAgain", &GhostTrainResultPanel::RaceAgain);
    about.Operation("ReturnGarage", &GhostTrainResultPanel::ReturnGarage);
}

void GhostTrainResultPanel::Init() {
    // Scripts may call Init as well, and a second run would hide an outcome already shown.
    if (std::exchange(hasInit, true)) return;
    trnImgSuccess = Find(Owner(), "SuccessPanel/Img_Success");
    trnImgFailure = Find(Owner(), "SuccessPanel/Img_Failure");
    txtSceneName = Find<Text>(Owner(), "SuccessPanel/Img_SceneName/Txt_SceneName");
    txtMyScore = Find<Text>(Owner(), "SuccessPanel/Img_MyScore/Txt_MyScore");
    txtGhostScore = Find<Text>(Owner(), "SuccessPanel/Img_GhostScore/Txt_GhostScore");
    btnGameAgain = Find(Owner(), "SuccessPanel/Btn_GameAgain");
    for (auto& part : {trnImgSuccess, trnImgFailure, btnGameAgain}) Show(part, false);
}

void GhostTrainResultPanel::RefreshResults() {
    auto race = std::dynamic_pointer_cast<GhostTrainRace>(RaceMode::instance()->RaceController());
    // In another kind of race, or none, the cast gives null and the panel stays as it was.
    if (!race) return;
    auto write = [](const Ref<Text>& text, const std::string& shown) {
        if (text) text->SetText(shown);
    };
    const AutodromeMapData* map = PVPCreatMapManager::instance()->GetAutodromeInfo(GhostSpawnInfoManager::mapId);
    LapCollector* laps = race->localCarScript ? race->localCarScript->GetLapCollector() : nullptr;
    float ghostTime = race->MinGhostRaceTime(), ownTime = laps ? laps->matchStatus.raceTime : 0;
    write(txtSceneName, "影子挑战-" + (map ? map->m_mapname : ""));
    bool hasArrived = !laps || laps->matchStatus.lapCount >= LapCollector::totalLaps;  // else the ghost ended the race
    write(txtMyScore, MY_SCORE_STR + (hasArrived ? SingleRaceView::GetTimeString(ownTime) : "未完成") + END_SCORE_STR);
    write(txtGhostScore, GHOST_SCORE_STR + SingleRaceView::GetTimeString(ghostTime) + END_SCORE_STR);
    // The smaller time wins and a tie is a loss: 60 s against a ghost's 60 s shows the failure
    // image and the retry button.
    bool hasWon = ghostTime > ownTime;
    Show(hasWon ? trnImgSuccess : trnImgFailure, true);
    Show(btnGameAgain, !hasWon);
}

void GhostTrainResultPanel::RaceAgain() {
    const AutodromeMapData* map = PVPCreatMapManager::instance()->GetAutodromeInfo(GhostSpawnInfoManager::mapId);
    // Without the map's row there is no scene to load, so the race type is left alone too.
    if (!map) return;
    RaceMode::instance()->CurRaceType = RaceType::eGhostTrainRace;
    SceneChange::LoadScene(map->m_scenename);
}

void GhostTrainResultPanel::ReturnGarage() {
    UIManager::instance()->DestroyUI(Owner().Name());
    SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
    RaceMode::instance()->RequestQuitRace();
}

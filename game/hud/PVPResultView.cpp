/*
 * Lists the racers live while others still drive, then shows the server's figures once they
 * arrive. In a race of type eSpeedMulti, OnCreate subscribes to two events. The end of the match
 * leads through ShowCountdown to the rows in m_cars, which OnFrame keeps in order of rank; the
 * battle result leads through ShowStatDetail to OnPVPResultRes. That method works out the best of
 * each figure before it fills the rows of m_rank, since SetRank compares against them.
 */
#include "game/hud/PVPResultView.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/hud/GameResultView.h"
#include "game/hud/HudObjects.h"
#include "game/player/PlayerInfo.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/CompleteRaceAnim.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/TaskModule.h"
#include "game/render/Minimap.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/ui/UIManager.h"

using hud::Find;
using hud::Show;

void PVPResultView::Describe(ClassDescription<PVPResultView>& about) {
    about.ForScripts();
// The registered name is the member's own name, so renaming a member also changes the name under
// which its value is looked up.
#define FIELD(name) about.Field(#name, &PVPResultView::name)
    FIELD(m_panelCountdown), FIELD(m_panelStatDetail), FIELD(m_players), FIELD(m_playerLocal), FIELD(m_playerNet),
        FIELD(m_miniMap);
    FIELD(m_rank), FIELD(m_textStat), FIELD(m_textDetail), FIELD(m_detailArrow), FIELD(m_uniqueWinnerAnim);
#undef FIELD
    about.Operation("StatOrDetail", &PVPResultView::StatOrDetail);
    about.Operation("ReturnGarage", &PVPResultView::ReturnGarage);
    about.StaticOperation("Millisecond2String", &PVPResultView::Millisecond2String);
}

void PVPResultView::OnCreate() {
    // Set before the race is checked, so that Instance() finds the view in other kinds of race
    // too, where it takes no events.
    m_instance = this;
    auto race = RaceMode::instance()->RaceController();
    if (!race || race->raceType != RaceType::eSpeedMulti) return;
    race->evtMatchOver.Add(this, &PVPResultView::OnMatchOver);
    RacePlayerManager::instance()->evtBattleResult.Add(this, &PVPResultView::OnBattleResult);
}

void PVPResultView::OnDestroyed() {
    if (m_miniMapTex) m_miniMapTex->Destroy();
    // A newer view may have put itself here already; its reference must survive the end of this
    // one.
    if (m_instance == Ref<PVPResultView>(this)) m_instance = nullptr;
}

void PVPResultView::ReturnGarage() {
    UIManager::instance()->DestroyUI(Owner().Name());
    GameResultView::GoToGarage();
    // Set before the delegate fires, so that a listener which reads the flag finds it true.
    isReturnGarage = true;
    evtReturnGarage();
    RaceMode::instance()->RequestQuitRace();
}

void PVPResultView::OnMatchOver() {
    Owner().SetActive(true);
    ShowCountdown(RaceMode::instance()->RaceController()->rankCarList);
    Ref<CompleteRaceAnim> announcement = CompleteRaceAnim::Instance();
    if (!announcement) return;
    // Scaled to nothing rather than switched off: the view stays active, so its rows keep
    // following the ranks until the announcement calls Reveal. Without an announcement the method
    // has already returned and the view is visible at once.
    Owner().Place().SetLocalScale({0, 0, 0});
    announcement->RegAnimCallback({this, &PVPResultView::Reveal}, CompleteRaceType::All);
}

void PVPResultView::Reveal() { Owner().Place().SetLocalScale({1, 1, 1}); }

void PVPResultView::OnBattleResult(const std::vector<BattleResult>& results) {
    Owner().SetActive(true);
    ShowStatDetail();
    OnPVPResultRes(results);
}

// --- while others still drive ---------------------------------------------------------------------------------------

void PVPResultView::ShowCountdown(std::vector<Ref<BaseCar>> cars) {
    Show(m_panelCountdown, true);
    Show(m_panelStatDetail, false);
    // Rows of an earlier call are destroyed first; clearing the list alone would leave them on the
    // panel beside the new ones.
    for (Racer& racer : m_cars)
        if (racer.row) racer.row->Destroy();
    m_cars.clear();
    for (const Ref<BaseCar>& car : cars) AddRacer(car);
    SetMiniMap();
}

static void ShowHead(const Ref<SceneObject>& image) {
    // Looks up entry 1 for everybody, so all racers get the same head picture. If the entry is
    // missing, the picture already in place stays.
    const iconHeadData* head = ExcelData::Instance()->iconHeadDataDic.Find(1);
    if (image && head) UIManager::SetUIImage(image.Get(), "ui/headicon", head->m_iconHeadName);
}

void PVPResultView::AddRacer(const Ref<BaseCar>& car) {
    // A null car picks the net template here, but the next line turns it away before a row is
    // made.
    const Ref<SceneObject>& original = car && car->IsLocalCar ? m_playerLocal : m_playerNet;
    if (!car || !original || !m_players) return;
    Ref<SceneObject> row = SceneObject::Instantiate(*original, &m_players->Place());
    row->SetActive(true);
    row->Place().SetLocalScale({1, 1, 1});
    ShowHead(Find(*row, "imgHead/HeadIcon"));
    if (auto name = Find<Text>(*row, "text")) name->SetText(car->PlayerName);
    Show(Find(*row, "Finish"), car->IsCarMatchOver());
    m_cars.push_back({car, row});
}

void PVPResultView::SetMiniMap() {
    auto race = RaceMode::instance()->RaceController();
    Ref<Camera> camera = race && race->MiniMap() ? race->MiniMap()->GetCamera() : nullptr;
    // Without a minimap camera the picture is hidden, as nothing would draw into it.
    Show(m_miniMap, bool(camera));
    if (!m_miniMap || !camera) return;
    // Made once and used again on later calls; OnDestroyed frees it.
    if (!m_miniMapTex) m_miniMapTex = std::make_shared<RenderTexture>(512, 512);
    camera->SetEnabled(true);
    camera->targetTexture = m_miniMapTex;
    m_miniMap->SetTexture(m_miniMapTex);
}

void PVPResultView::OnFrame() {
    // Ranks are refreshed just while the countdown panel is active, so this work stops once the
    // figures replace it.
    if (m_panelCountdown && m_panelCountdown->IsActive()) UpdatePlayer();
}

void PVPResultView::UpdatePlayer() {
    if (auto race = RaceMode::instance()->RaceController()) race->RefreshRaceRank();
    for (Racer& racer : m_cars) {
        if (!racer.car || !racer.row) continue;
        // Ranks count from 1 and siblings from 0: the car in third place goes to sibling index 2.
        // The list's order on screen thus comes from the scene, while m_cars keeps its own.
        racer.row->Place().SetSiblingIndex(racer.car->Rank() - 1);
        Show(Find(*racer.row, "Finish"), racer.car->IsCarMatchOver());
    }
}

// --- the server's result --------------------------------------------------------------------------------------------

void PVPResultView::ShowStatDetail() {
    Show(m_panelCountdown, false);
    Show(m_panelStatDetail, true);
}

// Takes the results by value, because it sorts them and the caller's list must keep its order.
void PVPResultView::OnPVPResultRes(std::vector<BattleResult> results) {
    for (size_t i = 0; i < m_rank.size(); ++i) Show(m_rank[i], i < results.size());
    // StatOrDetail flips the flag, so false here makes it open the first page, whichever page was
    // shown before.
    m_isStat = false;
    StatOrDetail();
    OptimalRank(results);
    // Works by unsigned wraparound: 0 - 1 becomes the largest value, so rankings 2, 0, 1 end up as
    // 1, 2, 0. The sort is stable, so several unfinished racers keep the order in which they came.
    std::stable_sort(results.begin(), results.end(),
                     [](auto& a, auto& b) { return a.Ranking - 1 < b.Ranking - 1; });  // 0, not finished, comes last
    for (size_t i = 0; i < results.size() && i < m_rank.size(); ++i)
        if (m_rank[i]) SetRank(*m_rank[i], results[i]);
    if (!results.empty()) SetTop(results[0]);
    // A time of 0 means not finished. As the results are sorted by now, a second entry without a
    // time means that the winner alone arrived; a single result does not count.
    Show(m_uniqueWinnerAnim, results.size() >= 2 && results[1].UseTickCount == 0);
}

void PVPResultView::StatOrDetail() {
    // The old flag tells which page comes next: if the Stat page was shown, Detail follows. Rows
    // that are hidden are switched as well, so they agree with the others when shown.
    bool isDetail = m_isStat;
    m_isStat = !m_isStat;
    Show(m_textStat, !isDetail);
    Show(m_textDetail, isDetail);
    Show(m_detailArrow, isDetail);
    for (const Ref<SceneObject>& row : m_rank) {
        if (!row) continue;
        Show(Find(*row, "Stat"), !isDetail);
        Show(Find(*row, "Detail"), isDetail);
    }
}

void PVPResultView::OptimalRank(const std::vector<BattleResult>& results) {
    best = {};
    // Fewer collisions are better, so this one figure starts at the largest value and is lowered,
    // while the others are raised. With collisions of 3, 1 and 4 the best is 1.
    best.CollisionNum = ~0u;
    for (const BattleResult& result : results) {
        best.CollisionNum = std::min(best.CollisionNum, result.CollisionNum);
        for (auto figure : {&BattleResult::DriftNum, &BattleResult::JettionNum, &BattleResult::NitrogenNum,
                            &BattleResult::TurboNum, &BattleResult::TwiceNitrogenNum, &BattleResult::AverageSpeed})
            best.*figure = std::max(best.*figure, result.*figure);
    }
}

void PVPResultView::SetRank(SceneObject& row, const BattleResult& result) const {
    auto racer = RacePlayerManager::instance()->GetPlayerByPDBID(result.pdbid);
    Ref<BaseCar> car = RacePlayerManager::instance()->GetPlayerCarByPDBID(result.pdbid);
    // Both the player's entry and the car are needed, for level and sex come from the first and
    // the name from the second. If either is missing, the row keeps its former texts.
    if (!racer || !car) {
        Log::Error((racer ? "【找不到指定dbid的车辆" : "【找不到指定dbid的玩家") + result.pdbid + "】");
        return;
    }
    auto write = [&](const char* cell, const std::string& shown) {
        if (auto text = Find<Text>(row, cell)) text->SetText(shown);
    };
    ShowHead(Find(row, "mask/head"));
    write("frame/level", ToText(racer->m_level));
    if (auto sex = Find<RawImage>(row, "sex"))
        sex->SetTexture(Assets::Load<Texture>("ui/singlerace", racer->m_sex == 0 ? "sp_result_21" : "sp_result_22"));
    write("sex/name", car->PlayerName);
    write("Stat/time", Millisecond2String(result.UseTickCount));

    static constexpr Color bestColor{1, 185 / 255.0f, 0, 1};
    // Writes one cell and colours it by comparison with the best. A tie marks each racer who
    // reached the figure, and the others are set to white, so a mark left from earlier results
    // goes away.
    auto figure = [&](const char* cell, uint32_t BattleResult::*number, const char* unit = "") {
        write(cell, ToText(result.*number) + unit);
        if (auto text = Find<Text>(row, cell))
            text->SetColor(result.*number == best.*number ? bestColor : Color{1, 1, 1, 1});
    };
    figure("Stat/drift", &BattleResult::DriftNum);
    figure("Stat/nitro", &BattleResult::JettionNum);
    figure("Stat/collide", &BattleResult::CollisionNum);
    figure("Detail/nitro", &BattleResult::NitrogenNum);
    figure("Detail/turbine", &BattleResult::TurboNum);
    figure("Detail/snitro", &BattleResult::TwiceNitrogenNum);
    figure("Detail/drift", &BattleResult::DriftNum);
    figure("Detail/collide", &BattleResult::CollisionNum);
    figure("Detail/speed", &BattleResult::AverageSpeed, "km");
    bool isOwn = result.pdbid == PlayerInfo::PDBID();
    Show(Find(row, "Stat/light"), isOwn);
    Show(Find(row, "Detail/light"), isOwn);
}

// Fills the title with the map and the winner's name and car. Everything is looked up before the
// first text is set, so a missing racer, car or map leaves the title as it was.
void PVPResultView::SetTop(const BattleResult& winner) const {
    RacePlayerManager& players = *RacePlayerManager::instance();
    Ref<BaseCar> car = players.GetPlayerCarByPDBID(winner.pdbid);
    auto racer = players.GetPlayerByPDBID(winner.pdbid);
    const carData* row = car ? ExcelData::Instance()->carDataDic.Find(car->CarId) : nullptr;
    if (!racer || !row) {
        Log::Error("【找不到指定dbid驾驶车辆" + winner.pdbid + "】");
        return;
    }
    uint32_t mapId = players.GetBattleServerInfo().MapID;
    const AutodromeMapData* map = ExcelData::Instance()->AutodromeMapDataDic.Find(int(mapId));
    if (!map) {
        Log::Error("【找不到指定id的地图" + ToText(mapId) + "！】");
        return;
    }
    if (auto text = Find<Text>(Owner(), "StatDetailPanel/title/TypeMap")) text->SetText("多人竞速-" + map->m_mapname);
    if (auto text = Find<Text>(Owner(), "StatDetailPanel/title/Board"))
        text->SetText(Phrasebook::Say("%1获得了第一名，Ta的座驾是“%2”", {racer->playerName, row->m_carName}));
}

std::string PVPResultView::Millisecond2String(uint32_t milsec) {
    // The server's 0 stands for a race not finished and must not appear as a time.
    return milsec == 0 ? "未完成" : TaskModule::ResultTime(milsec);
}

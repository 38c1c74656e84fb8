#include "game/tutorial/NoobGuideModule.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/core/GlobalStrings.h"
#include "game/core/Logger.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/net/NetMsgService.h"
#include "game/player/PlayerInfo.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/ShadowRaceModle.h"
#include "game/services/ModuleCommon.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideView.h"
#include "game/tutorial/OperationPanel.h"
#include "game/ui/TipsOnGetItems.h"
#include "game/ui/UIManager.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"

using namespace ClientMessage;

namespace {

constexpr int newbieStage = 18001;  ///< also the row of its prize
constexpr int rewardCar = 10009;

enum GuideType { operation = 1, dialog, task, success };
enum OperationInput { press = 1, hold };
enum PausePriority { always, lesson, slowMotion };

/// Pieces that are no numbers are left out.
std::vector<int> IntList(const std::string& text) {
    std::vector<int> numbers;
    for (const std::string& piece : Split(text, ';'))
        if (auto number = ParseInt(piece)) numbers.push_back(int(*number));
    return numbers;
}

const guideData* FindGuide(int id) { return ExcelData::Instance()->guideDataDic.Find(id); }

void LoadGarage() { SceneChange::LoadScene(DravikSceneConfig::GARAGE_02); }

Routine LoadGarageLater(float seconds) {
    co_await Seconds(seconds);
    LoadGarage();
}

}  // namespace

// --- with the server ------------------------------------------------------------------------------------------------

void NoobGuideModule::RegisterNetMsg() {
    GameStartWaitForSever.Add([](uint32_t) { instance()->WaitForSeverChangeSign = true; });
    NetMsgService::instance()->RegisterHandler(MSG_GAMER_DROP_PRIZE_RES, {this, &NoobGuideModule::OnReceiveAward});
}

bool NoobGuideModule::IsFinishNoobGuide() {
    const PersonClientPart* progress = PlayerInfo::GetPart_Client();
    return progress && progress->finishflag > 0;
}

void NoobGuideModule::ReportProgress(int property, uint64_t value) {
    ModuleCommon::MsgCommon_Zone_RunLuaScript_Req(
        GarageSystem::AssembleLuaScriptParams<uint64_t>("RequestSetClientProp", {uint64_t(property), value}));
}

void NoobGuideModule::Destroy() {
    WaitForSeverChangeSign = false;
    m_loadGarage.Stop();  // it was the last player's
}

/// The prize itself has come with other messages. This one shows it, and the garage waits until it was seen.
void NoobGuideModule::OnReceiveAward(const NetMsgPtr&) {
    if (!m_loadGarage.IsRunning()) return;  // a prize for something else
    const lootData* loot = ExcelData::Instance()->lootDataDic.Find(newbieStage);
    auto item = ParseInt(loot ? loot->m_LootGlobalPool.substr(0, loot->m_LootGlobalPool.find('#')) : "");
    const propItemData* row = item ? ExcelData::Instance()->propItemDataDic.Find(int(*item)) : nullptr;
    if (!row) {
        if (item) Log::Error("新手引导的奖励ID:" + ToText(*item) + "有问题，仔细检测");
        return Log::Error("新手引导的奖励ID有问题，仔细检测");
    }
    auto car = GarageSystem::GetCarPropByType(rewardCar);
    auto& gained = GarageSystem::carNewGainPropList;
    if (car && std::find(gained.begin(), gained.end(), car) == gained.end()) gained.push_back(car);
    m_rewardCarType = rewardCar;
    m_loadGarage.Stop();
    TipsOnGetItems::ShowTips({{row->m_name, row->m_icon, 1}}, LoadGarage);
}

// --- the way through it ---------------------------------------------------------------------------------------------

void NoobGuideModule::EnterNoobGuide() {
    run = {};
    ReportProgress(CLIENT_PROP_STEP, 0);
    RaceMode& mode = *RaceMode::instance();
    mode.CurRaceType = RaceType::eNoobGuideRace;
    mode.CurStageInfo = ChapterManager::GetStageInfo(newbieStage);
    if (mode.CurStageInfo && mode.CurStageInfo->autodromeMapData)
        return SceneChange::LoadScene(mode.CurStageInfo->autodromeMapData->m_scenename);
    Log::Error("【找不到指定的新手引导场景！】");
    LoadGarage();
}

Ref<NoobGuideView> NoobGuideModule::NoobGuidePanel() {
    if (m_noobGuidePanel) return m_noobGuidePanel;
    Ref<SceneObject> view = UIManager::instance()->GetUI("NoobGuideView");
    if (view) m_noobGuidePanel = view->GetComponent<NoobGuideView>();
    if (view && !m_noobGuidePanel) Logger::Logs("找不到虚拟面板的脚本", LogType::Error);
    return m_noobGuidePanel;
}

void NoobGuideModule::InitUI(Ref<SceneObject> singleRace) {
    run.m_singleRace = singleRace;
    Ref<NoobGuideView> view = NoobGuidePanel();
    if (!view) return;  // the drive goes through by itself
    singleRace->SetActive(false);
    SetPause(0, lesson, true);
    view->SetGuideType(NoobGuideView::chooseOperation);
}

void NoobGuideModule::OnOperation() {
    Ref<NoobGuideView> view = NoobGuidePanel();
    if (run.m_curOnOperation.empty() || !view) return Log::Info("【未选择操作方式！】");
    bool isDouble = run.m_curOnOperation == "Operation_Double";
    if (isDouble) run.m_operationPanel = std::make_shared<OperationPanel_Double>();
    else run.m_operationPanel = std::make_shared<OperationPanel_Single>();
    run.m_operationPanel->Init(run.m_singleRace, view);
    run.m_curOnOperation.clear();
    view->HideGuidePanel();
    ReportProgress(CLIENT_PROP_MODE, isDouble ? 0 : 2);
    ReportProgress(CLIENT_PROP_STEP, 1);
    SetPause(1, lesson, true);
    ParseGuides(run.m_preGuide);
}

void NoobGuideModule::SetPrePostGuide(const std::string& pre, const std::string& post) {
    run.m_preGuide = pre;
    run.m_postGuide = post;
    if (std::vector<int> ids = IntList(post); !ids.empty()) run.m_lastGuide = ids.back();
}

void NoobGuideModule::PostGuide() {
    run.isRaceOver = true;
    if (IntList(run.m_postGuide).empty()) FinishNoobGuide();
    else ParseGuides(run.m_postGuide);
}

void NoobGuideModule::FinishNoobGuide() {
    SetPause(0, always, true);  // nobody steers any more
    for (int turn : {1, 2, 3}) SetTurnHint(turn, false);
    if (Ref<NoobGuideView> view = NoobGuidePanel()) view->SetGuideType(NoobGuideView::chooseCamera);
    else FinishSetCamera();
}

void NoobGuideModule::FinishSetCamera() {
    Preferences::SetInt("DEFAULT_ANGLEBG", run.m_curCamera == "Camera_A" ? 1 : 0);
    if (Ref<NoobGuideView> view = NoobGuidePanel()) {
        view->HideGuidePanel();
        ReportProgress(CLIENT_PROP_STEP, view->m_netLogStep);
    }
    if (IsFinishNoobGuide()) return LoadGarage();
    ModuleCommon::MsgCommon_Zone_RunLuaScript_Req("RequestFinishNoodGuide");
    auto player = PlayerInfo::GetPlayerInfoFromDic();
    if (player && player->m_clientPart) player->m_clientPart->finishflag = 1;
    m_loadGarage = SceneHost::Instance()->StartRoutine(LoadGarageLater(5));
}

// --- lessons --------------------------------------------------------------------------------------------------------

void NoobGuideModule::ParseGuides(const std::string& guides) {
    std::vector<int> ids = IntList(guides);
    if (Ref<NoobGuideView> view = NoobGuidePanel()) view->m_isOperating = false;
    run.m_guides = ids;
    run.m_curParse = 0;
    if (!ids.empty()) ParseGuide(ids.front());
}

void NoobGuideModule::ParseNextGuide() {
    if (++run.m_curParse < int(run.m_guides.size())) ParseGuide(run.m_guides[run.m_curParse]);
}

void NoobGuideModule::ParseGuide(int guide) {
    const guideData* row = FindGuide(guide);
    if (!row) {
        Log::Warning("【找不到指定的引导" + ToText(guide) + "！】");
        if (run.isRaceOver) FinishNoobGuide();  // nothing else would lead on
        return;
    }
    run.m_curGuide = guide;
    switch (row->m_guideType) {
        case operation: ParseOperations(*row); break;
        case dialog:
        case task: SetTypeText(*row); break;
        case success: SetPause(row->m_ctrlTime, slowMotion, true); break;
        default: FinishGuide(); break;  // the view may still have a panel for it
    }
    if (Ref<NoobGuideView> view = NoobGuidePanel()) view->SetGuideType(row->m_guideType);
}

void NoobGuideModule::ParseOperations(const guideData& row) {
    run.m_shortOperations.clear();
    run.m_longOperations.clear();
    std::vector<int> types = IntList(row.m_operationType), inputs = IntList(row.m_operationInput);
    for (size_t i = 0; i < types.size(); ++i) {
        if (i >= inputs.size()) {
            Log::Warning("【新手引导 >>  操作方式和操作类型数量不匹配！】");
            break;
        }
        bool isKnown = types[i] >= 1 && types[i] <= 4 && (inputs[i] == press || inputs[i] == hold);
        if (isKnown) (inputs[i] == press ? run.m_shortOperations : run.m_longOperations).push_back(types[i]);
        else Log::Warning("【新手引导 >>  操作方式配置错误！】");
    }
    if (!run.m_operationPanel) return;
    for (int type : types) run.m_operationPanel->ShowUI(type);
    run.m_operationPanel->SetOperationHint_Text(types, IntList(row.m_hintID));
}

void NoobGuideModule::SetTypeText(const guideData& row) {
    std::vector<int> ids = IntList(row.m_hintID);
    const stringGuideData* text = ids.size() == 1 ? ExcelData::Instance()->stringGuideDataDic.Find(ids[0]) : nullptr;
    if (ids.size() != 1) Log::Error("【对话框文本配置错误！】");
    else if (!text) Log::Error("【找不到指定ID文本" + ToText(ids[0]) + "！】");
    if (Ref<NoobGuideView> view = NoobGuidePanel())
        view->SetTypeText("NoobGuide_Dialog/Dialog/Content", text ? Phrasebook::Say(text->m_CN) : "");
}

void NoobGuideModule::UpdateOperations(NoobGuideView& view) {
    if (run.m_longOperations.empty() && run.m_shortOperations.empty()) {
        if (run.m_operationPanel) run.m_operationPanel->HideOperationHint();
        SetPause(1, lesson, true);
        view.m_isOperating = false;
        return ParseNextGuide();
    }
    int missing = 0;  // the first one; one hint at a time
    for (int type : run.m_longOperations)
        if (!missing && !view.IsFinishOperation(type)) missing = type;
    for (int type : std::vector(run.m_shortOperations)) {
        if (!view.IsFinishOperation(type)) {
            if (!missing) missing = type;
            continue;
        }
        std::erase(run.m_shortOperations, type);
        view.FinishTask(type);
    }
    SetPause(missing ? 0 : 1, lesson, true);
    if (!run.m_operationPanel) return;
    if (missing) run.m_operationPanel->SetOperationHint_Eff(missing);
    else run.m_operationPanel->HideOperationHint();
}

void NoobGuideModule::StopGuide_LongOperation(const std::string& guide) {
    std::vector<int> ids = IntList(guide);
    const guideData* row = ids.size() == 1 ? FindGuide(ids[0]) : nullptr;
    if (!row) return Log::Error("【找不到指定的引导！】");
    if (row->m_guideType != operation) Log::Error("【停止触发器配置的非长按操作引导】");
    std::vector<int> types = IntList(row->m_operationType), inputs = IntList(row->m_operationInput);
    size_t count = std::min(types.size(), inputs.size());
    for (size_t i = 0; i < count; ++i)
        if (inputs[i] == hold) std::erase(run.m_longOperations, types[i]);
    if (Ref<NoobGuideView> view = NoobGuidePanel(); view && count > 0) view->FinishTask(types[count - 1]);
}

void NoobGuideModule::FinishGuide() {
    SetPause(1, always, true);
    if (Ref<NoobGuideView> view = NoobGuidePanel()) view->HideGuidePanel();
    if (run.m_curGuide == run.m_lastGuide) FinishNoobGuide();
    else ParseNextGuide();
}

void NoobGuideModule::SetPause(float timeValue, int priority, bool needStopAudio) {
    if (priority != always && run.m_curPausePriority > priority) return;
    run.m_curPausePriority = priority;
    auto race = RaceMode::instance()->RaceController();
    if (!race) return;
    race->SetRacePlaySpeedScale(timeValue);
    if (needStopAudio && race->localCarScript && race->localCarScript->GetCarEffectController())
        race->localCarScript->GetCarEffectController()->SetAudioPause(timeValue == 0);
}

void NoobGuideModule::SetTurnHint(int turn, bool isShow) {
    if (run.m_operationPanel) run.m_operationPanel->SetTurnHint(turn, isShow);
}

void NoobGuideModule::UpdateUserInput(int operationType, bool isOn) {
    if (m_noobGuidePanel) m_noobGuidePanel->UpdateUserInput(operationType, isOn);
}

bool NoobGuideModule::LoadingRecord(const std::string& recordName) { return ShadowRaceModle::CopyRecord(recordName); }

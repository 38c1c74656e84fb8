#include "game/login/LoadingSceneMode.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/GlobalStrings.h"
#include "game/core/Logger.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageMode.h"
#include "game/login/LoadingMode.h"
#include "game/net/NetMsgService.h"
#include "game/net/NetReconnectHandler.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/TaskModule.h"
#include "game/services/HardwareInfo.h"
#include "game/services/ProfileCollector.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/UIGuideClick.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char* loadingBundle = "ui/loading";
bool IsGarage(const std::string& scene) { return scene == DravikSceneConfig::GARAGE_02; }
void LogStep(const std::string& text) { ProfileCollector::instance()->WriteLogOnStepLoading(text); }
void TellServer(const std::string& text) { NetMsgService::SendLogToServer(10, text); }

const std::vector<std::string>& TipsOf(const std::string& scene) {
    static const std::vector<std::string> none;
    auto tips = LoadingMode::loadingTipsList.Find(scene);
    return tips ? *tips : none;
}

}  // namespace

void LoadingSceneMode::Describe(ClassDescription<LoadingSceneMode>& about) {
    about.Base<GameMode>();
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.StaticProperty("SceneLoaded", [] { return bSceneLoaded; });
    about.StaticVariable("curLoadScene", &SceneChange::curLoadScene);
    about.StaticOperation("LoadScene", &LoadingSceneMode::LoadScene);
    about.Operation("LoadSceneInteral", &LoadingSceneMode::LoadSceneInteral);
    about.StaticOperation("SetLoadingText", &LoadingSceneMode::SetLoadingText);
    DescribeSteps<LoadingSceneMode>(about);
    about.Operation("ChangeLoadingSceneTips", &LoadingSceneMode::ChangeLoadingSceneTips);
    about.Operation("GetSceneLoadingProgress", &LoadingSceneMode::GetSceneLoadingProgress);
}

// --- the change -----------------------------------------------------------------------------------------------------

void LoadingSceneMode::LoadScene(const std::string& sceneName) {
    if (GameConfig::Instance()->UseNetWork && NetReconnectHandler::instance()->IsAtLogin())
        return Log::Info("nobody is logged in who could go to " + sceneName);
    bSceneLoaded = Scenes::Active().Name() == sceneName;
    if (!bSceneLoaded) SceneChange::curLoadScene = sceneName;
    if (GameMode::Current() != instance()) GameMode::SetCurrent(instance());
}

void LoadingSceneMode::Enter() {
    SceneChange::isRunning = true;
    if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->Vexholm_CloseFrame();
    bool isRace = !IsGarage(SceneChange::curLoadScene);
    if (isRace) {
        TellServer("开始进入比赛场景！");
        RaceBase::raceLoadingTime = float(Time::RealTime());
    }
    ProfileCollector::instance()->WriteLogOnStartLoading(
        (isRace ? " - 准备进入比赛场景(" : " - 准备进入车库场景(") + SceneChange::curLoadScene + ")",
        SceneChange::curLoadScene);
    UIManager::instance()->DestroyAllUI();
    Assets::UnloadAll();
    Scenes::Loaded().Add(Delegate<Scene&>(this, &LoadingSceneMode::OnSceneLoaded));
    Log::Info("LoadingSceneMode enter!");
    LogStep(isRace ? " - 销毁车库ui以及资源" : " - 销毁单局ui以及资源");
    LoadSceneInteral();
}

void LoadingSceneMode::Exist() {
    SceneChange::isRunning = false;
    Scenes::Loaded().Remove(Delegate<Scene&>(this, &LoadingSceneMode::OnSceneLoaded));
    change.Stop();  // who is led back to the login in the middle of it may soon begin another one
    async.reset();
    Assets::Unload(loadingBundle);
}

void LoadingSceneMode::LoadSceneInteral() {
    const ChapterManager& campaign = *ChapterManager::instance();
    bool isStage =
        campaign.CurRaceMode == EnumRaceMode::ePVE && campaign.PVECompleteState == PVECompleteState::ePVEStart;
    if (isStage && !IsGarage(SceneChange::curLoadScene))
        ShowPVELoadingView();  // not when a stage is left in the middle
    else ShowLoadingView();

    if (!UIManager::instance()->GetUI("TaparPanel"))
        UIManager::instance()->ShowUINoAsync("TaparPanel", loadingBundle, GameLayer::PANEL, false);
    LogStep(" - 完成Loading界面加载以及初始化");
    if (bSceneLoaded) {
        if (txtProgress) txtProgress->SetText("加载中...100%");
        change = SceneHost::Instance()->StartRoutine(EnterActiveScene());
    } else {
        change = SceneHost::Instance()->StartRoutine(ReplaceScene());
    }
}

Routine LoadingSceneMode::EnterActiveScene() {
    TakeStepTime();
    co_await NextFrame();
    OnSceneLoaded(Scenes::Active());
}

Routine LoadingSceneMode::ReplaceScene() {
    std::string oldBundle = SceneHost::Bundle();
    for (auto& root : Scenes::Active().Roots())
        if (root) root->DestroyAtOnce();
    Assets::Unload(oldBundle);
    LogStep(" - 释放上一个场景的顶层物体以及资源");
    co_await Scenes::Unload();
    LogStep(" - 完成上一个场景的卸载");

    TakeStepTime();
    async = Scenes::Load(SceneChange::curLoadScene);
    if (!async && !IsGarage(SceneChange::curLoadScene)) {  // the loading view would stand for ever
        Log::TellPlayer("there is no scene " + SceneChange::curLoadScene + ": back to the garage");
        SceneChange::curLoadScene = DravikSceneConfig::GARAGE_02;
        async = Scenes::Load(SceneChange::curLoadScene);
    }
    if (!async) {
        Log::Error("there is no scene " + SceneChange::curLoadScene);
        co_return;
    }
    async->isActivationAllowed = false;
    while (async->Progress() < 0.9f) co_await NextFrame();
    async->isActivationAllowed = true;
    async.reset();
    bSceneLoaded = true;
}

void LoadingSceneMode::OnSceneLoaded(Scene& scene) {
    const std::string& name = scene.Name();
    if (IsGarage(name)) {
        LogStep(" - 完成加载车库场景(" + SceneChange::curLoadScene + ")");
        GameMode::SetCurrent(GarageMode::instance());
    } else if (name != "GameMain" && name != "Loader") {
        EnterRace(name);
    }
    UIGuideClick::instance()->FinishGuide();
}

void LoadingSceneMode::EnterRace(const std::string& scene) {
    if (Ref<SceneObject> effects = SceneObject::Find("FX"))
        effects->SetActive(HardwareInfo::instance()->IsHighConfig());
    std::string text = "加载场景" + scene + " use time:" + ToText(TakeStepTime()) + "ms";
    Logger::Logs(text, LogType::Default);
    TellServer(text);
    LogStep(" - 完成加载单局场景(" + SceneChange::curLoadScene + ")");
    GameMode::SetCurrent(RaceMode::instance());
}

int LoadingSceneMode::TakeStepTime() {
    int now = int(Time::MomentNow() * 1000);
    return now - std::exchange(timeDeltaInRaceInit, now);
}

// --- the view -------------------------------------------------------------------------------------------------------

void LoadingSceneMode::ShowLoadingView() {
    UIManager::instance()->ShowUINoAsync("Loading", loadingBundle, GameLayer::MASK, true);
    Ref<SceneObject> view = UIManager::instance()->GetUI("Loading");
    if (!view) return;
    int picture = 1 + Time::FrameCount() % 4;
    if (Ref<SceneObject> background = UIManager::FindChild(view.Get(), "BG"))
        UIManager::SetUIImage(background.Get(), "ui/texture/loading", "loading" + ToText(picture));
    txtProgress = UIManager::FindChild<Text>(view.Get(), "TextLoading");
    txtTips = UIManager::FindChild<Text>(view.Get(), "TextTip");
    if (Ref<Slider> progress = UIManager::FindChild<Slider>(view.Get(), "LoadingProgress")) {
        progress->Owner().SetActive(true);
        progress->SetValue(0);
    }
    BeginTips();
}

void LoadingSceneMode::ShowPVELoadingView() {
    UIManager::instance()->ShowUINoAsync("PVELoading", loadingBundle, GameLayer::MASK, true);
    Ref<SceneObject> view = UIManager::instance()->GetUI("PVELoading");
    auto stage = ChapterManager::GetStageInfo(ChapterManager::CurrentStage);
    txtProgress = nullptr;
    txtTips = view ? UIManager::FindChild<Text>(view.Get(), "TextTip") : nullptr;
    BeginTips();
    if (!view || !stage) return;
    if (Ref<SceneObject> background = UIManager::FindChild(view.Get(), "BG"))
        UIManager::SetUIImage(background.Get(), "ui/texture/loading", "map");
    auto words = Split(stage->StageData().m_LevelName, ' ');
    words.resize(2);
    UIManager::SetChildUIText(view.Get(), "Txt_StageName",
                              "<color=#77d2fd>" + words[0] + "</color> <color=#ffffff>" + words[1] + "</color>");
    const bool stars[] = {stage->task1Star, stage->task2Star, stage->task3Star};
    for (int task = 0; task < 3; ++task) {
        Ref<SceneObject> line = UIManager::FindChild(view.Get(), "Task" + ToText(task + 1));
        if (!line) continue;
        if (auto star = UIManager::FindChild(line.Get(), "Img_StarFlash")) star->SetActive(stars[task]);
        if (task < int(stage->taskData.size()))
            UIManager::SetChildUIText(
                line.Get(), "Txt_Desc" + ToText(task + 1),
                TaskModule::StrReplace(stage->taskData[task]->m_TaskDesc, task, stage->StageId()));
    }
}

void LoadingSceneMode::SetLoadingText(const std::string& text) {
    int time = TakeStepTime();
    Ref<Text> label = instance()->txtProgress;
    if (!label) return;
    std::string step = label->GetText() + " use time:" + ToText(time) + "ms";
    Logger::Logs(step, LogType::Default);
    TellServer(step);
    label->SetText(text);
}

float LoadingSceneMode::GetSceneLoadingProgress() const { return async ? async->Progress() : 0; }

/// With one at once: most tracks are there before the next would be due.
void LoadingSceneMode::BeginTips() {
    curId = Time::FrameCount();
    curTime = 0;
    ChangeLoadingSceneTips();
}

void LoadingSceneMode::ChangeLoadingSceneTips() {
    curTime -= float(Time::RealTime() - std::exchange(lastUpdateRealTime, Time::RealTime()));
    // Asked for each time: who loads one scene may be sent to another meanwhile.
    const std::vector<std::string>& tips = TipsOf(SceneChange::curLoadScene);
    if (curTime > 0 || !txtTips || tips.empty()) return;
    int count = int(tips.size()), shown = curId % count, next = Time::FrameCount() % count;
    if (next == shown) next = (next + 1) % count;
    txtTips->SetText(tips[size_t(shown)]);
    curTime = LoadingMode::tipsChangeIntervalTime;
    curId = next;
}

void LoadingUpdate::OnCreate() {
    txtProgress = UIManager::FindChild<Text>(&Owner(), "TextLoading");
    sliderProgress = UIManager::FindChild<Slider>(&Owner(), "LoadingProgress");
    if (!sliderProgress) return;
    sliderProgress->Owner().SetActive(true);
    sliderProgress->SetValue(0);
}

void LoadingUpdate::OnFrame() {
    auto mode = GameMode::Current();
    if (mode == LoadingSceneMode::instance()) {
        LoadingSceneMode::instance()->ChangeLoadingSceneTips();
        float progress = LoadingSceneMode::SceneLoaded() ? 1 : LoadingSceneMode::instance()->GetSceneLoadingProgress();
        if (txtProgress) txtProgress->SetText("加载中..." + ToText(int(progress * 100)) + "%");
        if (sliderProgress) sliderProgress->SetValue(progress * 0.5f);  // the other half is the race's
    } else if (mode == RaceMode::instance() && sliderProgress) {
        sliderProgress->SetValue(std::min(sliderProgress->Value() + 0.05f, 1.0f));
    }
}

void PVELoadingUpdate::Describe(ClassDescription<PVELoadingUpdate>& about) {
    about.Operation("SetSliderValue", &PVELoadingUpdate::SetSliderValue);
}

void PVELoadingUpdate::OnCreate() {
    txtTips = UIManager::FindChild<Text>(&Owner(), "TextTip");
    sliderProgress = UIManager::FindChild<Slider>(&Owner(), "LoadingProgress");
    if (sliderProgress) sliderProgress->Owner().SetActive(true);
    SetSliderValue(0);
}

void PVELoadingUpdate::SetSliderValue(float value) {
    if (sliderProgress) sliderProgress->SetValue(value);
}

void PVELoadingUpdate::OnFrame() {
    auto mode = GameMode::Current();
    if (mode == LoadingSceneMode::instance()) {
        LoadingSceneMode::instance()->ChangeLoadingSceneTips();
        bool isLoaded = LoadingSceneMode::SceneLoaded();
        SetSliderValue(isLoaded ? 0.5f : LoadingSceneMode::instance()->GetSceneLoadingProgress() * 0.5f);
    } else if (mode == RaceMode::instance() && sliderProgress) {
        SetSliderValue(std::min(sliderProgress->Value() + 0.05f, 1.0f));
    }
}

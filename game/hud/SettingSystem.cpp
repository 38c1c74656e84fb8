#include "game/hud/SettingSystem.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/GlobalStrings.h"
#include "game/core/SceneChange.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/FrameManager.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/services/ModuleCommon.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/ui/UIDepth.h"
#include "game/ui/UILanguageText.h"
#include "game/ui/UIManager.h"

using AudioSounds::AudioCommon;

namespace {

constexpr const char* COLLIDELENS = "DEFAULT_COLLIDELENS";
constexpr const char* ANGLEBG = "DEFAULT_ANGLEBG";
constexpr const char* operateGroup = "Operate";
constexpr const char* OPERATE = "DEFAULT_OPERATE";

struct Volume {
    const char *group, *key;
    void (*set)(float volume);
    bool isMusic;  ///< what plays now must hear of it
};
const Volume volumes[] = {
    {"MasterVolume", "DEFAULT_MASTERVOLUME", AudioCommon::SetTotalVolume, true},
    {"SoundEffect", "DEFAULT_SOUNDEFFECT", AudioCommon::SetSoundVolume, false},
    {"Engine", "DEFAULT_ENGINE", AudioCommon::SetEngineVolume, false},
    {"BackMusic", "DEFAULT_BACKMUSIC", AudioCommon::SetMusicVolume, true},
};

void SetCameraView(int option) {
    auto& race = RaceMode::instance()->RaceController();
    if (race && race->traceCamera) race->traceCamera->publicParam.currentCameraIndex = option + 1;
}
void SetCollisionCamera(int option) { GameConfig::Instance()->enableCollisionCamera = option == 0; }
void JustStore(int) {}

struct Option {
    const char *group, *key;
    int otherwise;
    void (*choose)(int option);
    bool storesOff = false;  ///< keeps the one touched last, switched on or off
};
const Option options[] = {
    {"CollideLens", COLLIDELENS, 1, SetCollisionCamera},
    {"AngleBG", ANGLEBG, 0, SetCameraView},
    {"LensBG", "DEFAULT_LENSBG", 0, JustStore},
    {"MapIndicate", "DEFAULT_MAPINDICATE", 0, JustStore},
    {"MiniMap", "DEFAULT_MINIMAP", 0, JustStore},
    {"MapLocal", "DEFAULT_MAPLOCAL", 0, JustStore},
    {"GmailNotifier", "DEFAULT_GMAILNOTIFIER", 0, JustStore, true},
    {"ActivityNotice", "DEFAULT_ACTIVITYNOTICE", 0, JustStore, true},
    {"PhysicalNotice", "DEFAULT_PHYSICALNOTICE", 0, JustStore, true},
};

/// Groups whose switches have found no use.
constexpr const char* silent[] = {"Touch3D", "PictureConfiguration", "MotionBlur", "RealTimeShadow", "RearviewMirror"};

template <class Entry, size_t count>
const Entry* FindGroup(const Entry (&entries)[count], const std::string& group) {
    for (const Entry& entry : entries)
        if (entry.group == group) return &entry;
    return nullptr;
}

void ApplyMusicVolume() {
    if (auto& race = RaceMode::instance()->RaceController()) race->PlayBgm(true);
    else UIManager::instance()->PlayUiBgmMusic("", true);
}

/// The toggles right below an object, or below its children under that name.
std::vector<Ref<Toggle>> TogglesOf(SceneObject* parent, const char* childName = nullptr) {
    std::vector<Ref<Toggle>> toggles;
    if (!parent) return toggles;
    for (Transform* child : parent->Place().Children()) {
        Ref<SceneObject> holder = childName ? child->Find(childName) : Ref<SceneObject>(&child->Owner());
        if (Ref<Toggle> toggle = holder ? holder->GetComponent<Toggle>() : nullptr) toggles.push_back(toggle);
    }
    return toggles;
}

/// A child that is shown while its toggle is on.
void ShowWith(const Ref<Toggle>& toggle, const char* childName) {
    auto show = [toggle, childName](bool isOn) {
        if (Ref<SceneObject> child = toggle->Place().Find(childName)) child->SetActive(isOn);
    };
    show(toggle->IsOn());
    toggle->onValueChanged.Add(Delegate<bool>(show));
}

void SwitchOn(const std::vector<Ref<Toggle>>& toggles, int index) {
    if (index >= 0 && size_t(index) < toggles.size()) toggles[size_t(index)]->SetIsOn(true);
}

}  // namespace

void SettingSystem::Describe(ClassDescription<SettingSystem>& about) {
    about.ForScripts();
    about.StaticOperation("RestoreSoundValue", &SettingSystem::RestoreSoundValue);
    about.Operation("SaveSettingValueOnQuit", &SettingSystem::SaveSettingValueOnQuit);
    about.Operation("LeaveGame", &SettingSystem::LeaveGame);
    about.Operation("SettingBackToLogin", &SettingSystem::SettingBackToLogin);
    about.Operation("UnregistGame", &SettingSystem::UnregistGame);
    about.Operation("InitTestStandaloneCfg", &SettingSystem::InitTestStandaloneCfg);
    for (const char* name : {"_DEFAULT_ANGLEBG", "_DEFAULT_LENSBG", "_DEFAULT_MAPINDICATE", "_DEFAULT_MINIMAP",
                             "_DEFAULT_MAPLOCAL", "_DEFAULT_PICTURECONFIGURATION", "_DEFAULT_OPERATE"})
        about.StaticProperty(name, [name] { return std::string(name + 1); });
    about.StaticOperation("GetCameraIdx", &SettingSystem::GetCameraIdx);
    about.StaticOperation("GetInputPanelType", &SettingSystem::GetInputPanelType);
    about.Field("exit", &SettingSystem::exit);
    about.Field("help", &SettingSystem::help);
    about.Field("goCenter", &SettingSystem::goCenter);
    about.Field("backToLogin", &SettingSystem::backToLogin);
    about.Field("returnGame", &SettingSystem::returnGame);
    about.Field("leaveGame", &SettingSystem::leaveGame);
    about.Field("restart", &SettingSystem::restart);
    about.Field("sliders", &SettingSystem::sliders);
    about.Field("switches", &SettingSystem::switches);
    about.Field("operate", &SettingSystem::operate);
    about.Field("picture", &SettingSystem::picture);
    about.Field("subBGsControl", &SettingSystem::subBGsControl);
    about.Field("AllShowPanelList", &SettingSystem::AllShowPanelList);
    about.Field("SubPanelNameList", &SettingSystem::SubPanelNameList);
    about.Field("AtGamePanelIdxList", &SettingSystem::AtGamePanelIdxList);
    about.Field("NoAtGamePanelIdxList", &SettingSystem::NoAtGamePanelIdxList);
}

// --- what is stored -------------------------------------------------------------------------------------------------

void SettingSystem::RestoreSoundValue() {
    for (const Volume& volume : volumes) volume.set(Preferences::GetFloat(volume.key, 1));
    SetCollisionCamera(Preferences::GetInt(COLLIDELENS, 1));
}

int SettingSystem::GetCameraIdx() { return Preferences::GetInt(ANGLEBG) + 1; }
int SettingSystem::GetInputPanelType() { return Preferences::GetInt(OPERATE, 2); }

// --- opening and closing --------------------------------------------------------------------------------------------

void SettingSystem::OnEnabled() {
    UIManager::ShowUIScale(&Owner(), 0.3f);
    if (UIManager::instance()->GetCurPanelName() != "ChapterPanel") return;
    UIDepth& depth = Owner().GetOrAddComponent<UIDepth>();  // the campaign's map lies high
    depth.sortingOrder = 101;
    depth.isUI = depth.Interactable = true;
    depth.ResetSortingOrder();
}

void SettingSystem::OnStart() {
    if (exit) exit->onClick.Add(this, &SettingSystem::SaveSettingValueOnQuit);
    if (RaceMode::instance()->RaceController()) {
        for (auto& button : {returnGame, restart})
            if (button) button->onClick.Add(this, &SettingSystem::SaveSettingValueOnQuit);
        if (leaveGame) leaveGame->onClick.Add(this, &SettingSystem::LeaveGame);
    }
    const GameConfig& config = *GameConfig::Instance();
    auto bind = [this](const Ref<Button>& button, void (SettingSystem::*action)(), bool isShown) {
        if (!button) return;
        button->onClick.Add(this, action);
        button->Owner().SetActive(isShown);
    };
    bind(help, &SettingSystem::SettingHelp, config.isUseSDK);
    bind(goCenter, &SettingSystem::SettingGoCenter, config.isShowGoCenter && config.isUseSDK);
    bind(backToLogin, &SettingSystem::SettingBackToLogin, config.isShowLogout && config.UseNetWork);
    for (auto& group : sliders) InitSlider(group.Get());
    for (auto& group : switches) InitSwitch(group.Get());
    InitOperate();
    InitPictures();
    InitTabs();
}

void SettingSystem::SaveSettingValueOnQuit() {
    UIManager::HideUIScale(&Owner(), 0.3f);
    EffectSettingModule::instance()->ApplyEffectsOnClose();
    SwitchOn(TogglesOf(subBGsControl.Get()), 0);
}

void SettingSystem::LeaveGame() {
    UIManager& views = *UIManager::instance();
    views.ClearnCurMusicName();
    PVPHallRoomMate::instance()->RoomTypeIn = RoomType::typeSystem;
    PVPHallRoomMate::instance()->RoomGo = RoomGoBack::initial;
    views.DestroyUI(Owner().Name());
    views.DestroyUI("GameResult");
    SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
    RaceMode::instance()->RequestQuitRace();
    RaceMode::instance()->AbnormalLeaveGame = true;
    RaceType type = RaceMode::instance()->CurRaceType;
    if (type >= RaceType::eMultiRace && type <= RaceType::eItemMulti) PVPHallRoomMate::instance()->RequestExitRoom();
}

void SettingSystem::SettingHelp() {
    if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->EnterServiceQuestion();
}
void SettingSystem::SettingGoCenter() {
    if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->Vexholm_GoCenter();
}

void SettingSystem::SettingBackToLogin() {
    Log::Info("SettingSystem.SettingBackToLogin");
    GameConfig::Instance()->isGoBackLogin = true;
    UnregistGame();
}

void SettingSystem::UnregistGame() {
    Log::Info("SettingSystem.UnregistGame");
    if (auto publisher = Vexholm_SDK_Entry::InUse()) {
        Log::Info("发起sdk账号注销");
        return publisher->Vexholm_Logout();  // its answer leads back
    }
    ModuleCommon::MsgCommon_ExitGame_Req(ModuleCommon::ExitGameType::BACKTOLOGIN);
    SceneChange::BackToLogin();
}

void SettingSystem::InitTestStandaloneCfg() {
    const std::pair<const char*, bool GameConfig::*> effects[] = {
        {"TestPanel/ToggleMotionBlur", &GameConfig::forceDisableBlurPostFX},
        {"TestPanel/ToggleRearMirror", &GameConfig::forceDisableRearViewMirror},
        {"TestPanel/ToggleWeather", &GameConfig::forceDisableWeather}};
    for (auto& [path, isDisabled] : effects) {
        Ref<SceneObject> object = Place().Find(path);
        Ref<Toggle> toggle = object ? object->GetComponent<Toggle>() : nullptr;
        if (!toggle) continue;
        toggle->SetIsOn(!(*GameConfig::Instance().*isDisabled));
        toggle->onValueChanged.Add([isDisabled](bool isOn) { *GameConfig::Instance().*isDisabled = !isOn; });
    }
}

// --- volumes --------------------------------------------------------------------------------------------------------

void SettingSystem::InitSlider(SceneObject* group) {
    Ref<SceneObject> holder = group ? group->Place().Find("console/Slider") : nullptr;
    Ref<Slider> slider = holder ? holder->GetComponent<Slider>() : nullptr;
    const Volume* volume = group ? FindGroup(volumes, group->Name()) : nullptr;
    if (!slider) return;
    if (volume) slider->SetValue(Preferences::GetFloat(volume->key, 1));
    ShowPercent(*group, slider->Value());
    if (!volume) return;
    slider->onValueChanged.Add(Delegate<float>([this, group = Ref<SceneObject>(group), volume](float value) {
        volume->set(value);
        Preferences::SetFloat(volume->key, value);
        ShowPercent(*group, value);
        if (volume->isMusic) ApplyMusicVolume();
    }));
}

void SettingSystem::ShowPercent(SceneObject& group, float value) const {
    Ref<SceneObject> percent = group.Place().Find("percent");
    if (Ref<Text> text = percent ? percent->GetComponent<Text>() : nullptr)
        text->SetText(std::to_string(int(value * 100)) + "%");
}

// --- options --------------------------------------------------------------------------------------------------------

void SettingSystem::InitSwitch(SceneObject* group) {
    if (!group) return;
    std::vector<Ref<Toggle>> toggles = TogglesOf(group, "speed1");
    const Option* option = FindGroup(options, group->Name());
    if (option) SwitchOn(toggles, Preferences::GetInt(option->key, option->otherwise));
    for (size_t i = 0; i < toggles.size(); ++i)  // only now: opening the panel changes nothing
        toggles[i]->onValueChanged.Add(
            Delegate<bool>([name = group->Name(), i](bool isOn) { OnSwitch(name, int(i), isOn); }));
}

void SettingSystem::OnSwitch(const std::string& group, int option, bool isOn) {
    const Option* known = FindGroup(options, group);
    if (!known) {
        bool isSilent = std::find(std::begin(silent), std::end(silent), group) != std::end(silent);
        return isSilent ? void() : Log::Error("当前设置的名字不存在:" + group);
    }
    if (isOn || known->storesOff) {
        Preferences::SetInt(known->key, option);
        known->choose(option);
        evtOptionChosen(group, option);
    }
    if (known->choose == SetCollisionCamera)
        Log::Info("碰撞镜头:" + ToText(GameConfig::Instance()->enableCollisionCamera));
}

void SettingSystem::InitOperate() {
    std::vector<Ref<Toggle>> toggles = TogglesOf(operate.Get());
    SwitchOn(toggles, GetInputPanelType());
    for (size_t i = 0; i < toggles.size(); ++i) {
        ShowWith(toggles[i], "Images");
        toggles[i]->onValueChanged.Add(Delegate<bool>([i](bool isOn) {
            if (!isOn) return;
            Preferences::SetInt(OPERATE, int(i));
            evtOptionChosen(operateGroup, int(i));
        }));
    }
}

// --- picture quality ------------------------------------------------------------------------------------------------

void SettingSystem::InitPictures() {
    if (!picture) return;
    std::vector<Ref<Toggle>> toggles = TogglesOf(picture.Get());
    auto showCurrent = [toggles] {
        int quality =
            EffectSettingModule::GetPictureConfigurationToIdx(EffectSettingModule::CurrentPictureConfiguration());
        if (size_t(quality) >= toggles.size()) return Log::Error("画质默认数值:defaultIdx:" + std::to_string(quality));
        SwitchOn(toggles, quality);
    };
    for (size_t i = 0; i < toggles.size(); ++i) {
        ShowWith(toggles[i], "HighlightImage");
        toggles[i]->onValueChanged.Add(Delegate<bool>([i](bool isOn) {
            if (isOn) EffectSettingModule::instance()->SetPictureConfiguration(int(i));
        }));
    }
    showCurrent();
    Ref<SceneObject> automatic = picture->Place().Find("AutomaticCheckBtn");
    Ref<Button> button = automatic ? automatic->GetComponent<Button>() : nullptr;
    if (!button) return Log::Error("自动检测的按钮不存在,所以没有注册事件,你查找的按钮名字AutomaticCheckBtn,不存在");
    button->onClick.Add(Delegate<>([showCurrent, count = toggles.size()] {
        FrameManager::instance()->AutomationCheck();
        int quality =
            EffectSettingModule::GetPictureConfigurationToIdx(EffectSettingModule::CurrentPictureConfiguration());
        if (size_t(quality) >= count)
            return Log::Error("你传递toggleIdx:" + std::to_string(quality) + "超出索引值,自行检测");
        showCurrent();
    }));
}

// --- pages ----------------------------------------------------------------------------------------------------------

void SettingSystem::InitTabs() {
    if (!subBGsControl) return;
    bool isInRace = bool(RaceMode::instance()->RaceController());
    const std::vector<int>& shown = isInRace ? AtGamePanelIdxList : NoAtGamePanelIdxList;
    std::vector<Ref<SceneObject>> pages;
    std::vector<std::string> names;
    AddDataToOther(AllShowPanelList, shown, pages);
    AddDataToOther(SubPanelNameList, shown, names);
    if (isInRace)
        for (auto& page : AllShowPanelList)
            if (page) page->SetActive(false);

    std::vector<Ref<Toggle>> tabs = TogglesOf(subBGsControl.Get());
    for (size_t i = 0; i < tabs.size(); ++i) {
        tabs[i]->Owner().SetActive(i < pages.size());
        if (i >= pages.size()) continue;
        if (Ref<UILanguageText> title = tabs[i]->Owner().GetComponentInWholeTree<UILanguageText>();
            title && i < names.size())
            title->ChangeLanguageText(title->Text = names[i]);
        tabs[i]->SetIsOn(false);
        ShowWith(tabs[i], "CheckedImage");
        tabs[i]->onValueChanged.Add(Delegate<bool>([page = pages[i]](bool isOn) {
            if (page) page->SetActive(isOn);
        }));
    }
    SwitchOn(tabs, 0);
}

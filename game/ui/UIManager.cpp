#include "game/ui/UIManager.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/core/AssetManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/RaceState.h"
#include "game/tables/TableRows.h"
#include "game/ui/AwardMgr.h"
#include "game/ui/LuaBehaviour.h"
#include "game/ui/MessageBox.h"
#include "game/ui/RTTManager.h"

using namespace AudioSounds;

namespace {
constexpr int uiMusic = 1;  ///< kind of row in the sound table
}

UIManager::UIManager() : rttManager(std::make_shared<RTTManager>()) {}
UIManager::~UIManager() = default;

// --- opening --------------------------------------------------------------------------------------------------------

void UIManager::ShowUINoAsync(const std::string& AssetName, const std::string& AssetBundleName, GameLayer layer,
                              bool bShow) {
    if (ShowUIInCached(AssetName, AssetBundleName, layer, bShow) || !loadingAssets.insert(AssetName).second) return;
    auto asset = AssetManager::LoadAsset<Template>(AssetBundleName, AssetName);
    loadingAssets.erase(AssetName);
    if (asset) OnTemplateLoaded(AssetName, AssetBundleName, layer, bShow, *asset);
}

void UIManager::ShowUI(const std::string& AssetName, const std::string& AssetBundleName, GameLayer layer, bool bShow,
                       AsyncLoadedCallBack callBack) {
    ShowUIAsync(AssetName, AssetBundleName, layer, bShow, std::move(callBack));
}

void UIManager::ShowUIAsync(const std::string& AssetName, const std::string& AssetBundleName, GameLayer layer,
                            bool bShow, AsyncLoadedCallBack callBack) {
    if (Ref<SceneObject> open = ShowUIInCached(AssetName, AssetBundleName, layer, bShow)) return callBack(open.Get());
    if (!loadingAssets.insert(AssetName).second) return;
    auto open = [=, scene = sceneNumber](const std::string&, std::shared_ptr<Template> asset) {
        UIManager& views = *instance();          // a script may have ended the one that was asked
        if (scene != views.sceneNumber) return;  // it would lie over the next scene
        views.loadingAssets.erase(AssetName);
        if (asset) callBack(views.OnTemplateLoaded(AssetName, AssetBundleName, layer, bShow, *asset).Get());
    };
    AssetManager::LoadAssetAsync<Template>(AssetBundleName, AssetName, open);
}

Ref<SceneObject> UIManager::OnTemplateLoaded(const std::string& name, const std::string& bundle, GameLayer layer,
                                             bool bShow, const Template& asset) {
    // Under its layer from the start, so that what runs at its creation sees the real place and size.
    Ref<SceneObject> parent = GetLayer(layer);
    Ref<SceneObject> view = asset.Instantiate(parent ? &parent->Place() : nullptr);
    view->SetName(name);
    ShowUI(view.Get(), bundle, layer, bShow);
    loadedAsset.insert(bundle);
    if (Ref<LuaBehaviour> strange = view->GetComponent<LuaBehaviour>()) {
        SceneObject::DestroyAtOnce(*strange);
        Log::Error("do not manual add LuaBehaviour in " + name);
    }
    view->AddComponent<LuaBehaviour>();
    return view;
}

void UIManager::ShowUI(SceneObject* mainUI, const std::string& assetBundleName, GameLayer layer, bool bShow) {
    uiObjects.Set(mainUI->Name(), mainUI);
    PushUI(mainUI, assetBundleName, layer, bShow);
}

Ref<SceneObject> UIManager::ShowUIInCached(const std::string& AssetName, const std::string& assetBundleName,
                                           GameLayer layer, bool bShow) {
    if (Ref<SceneObject> closing = GetUI(AssetName)) Tweens::Complete(closing->Place());  // it opens anew
    Ref<SceneObject> open = GetUI(AssetName);
    if (open) PushUI(open.Get(), assetBundleName, layer, bShow);
    return open;
}

void UIManager::PushUI(SceneObject* mainUI, const std::string& assetBundleName, GameLayer layer, bool bShow) {
    AddChild(mainUI, layer);
    if (layer == GameLayer::PANEL && bShow) {
        curPanelName = mainUI->Name();
        UpdatePanelOrder({curPanelName, assetBundleName, GameLayer::PANEL});
    }
    mainUI->SetActive(bShow);
}

void UIManager::InteractiveHint(const std::string& str) {
    ShowUINoAsync("InteractiveHintPanel", "ui/hint", GameLayer::MASK, true);
    Ref<SceneObject> hint = SceneObject::Find("InteractiveHintPanel");
    if (!hint) return;
    hint->Place().MoveToLast();
    SetChildUIText(hint.Get(), "Txt_Hint", str);
}

// --- open views -----------------------------------------------------------------------------------------------------

Ref<SceneObject> UIManager::GetUI(const std::string& resName) const {
    const Ref<SceneObject>* open = uiObjects.Find(resName);
    return open ? *open : nullptr;
}

Ref<SceneObject> UIManager::GetUIPanel(const std::string& panelName) {
    HideUI(panelName);
    return GetUI(panelName);
}

void UIManager::HideUI(const std::string& resName) {
    if (Ref<SceneObject> open = GetUI(resName)) open->SetActive(false);
}

void UIManager::CancelHideUI(const std::string& resName) {
    if (Ref<SceneObject> open = GetUI(resName)) open->SetActive(true);
}

void UIManager::DestroyUI(const std::string& resName) {
    Ref<SceneObject> open = GetUI(resName);
    if (open) open->SetActive(false);
    uiObjects.Remove(resName);
    if (open) open->Destroy();
}

void UIManager::DestroyAllUI() {
    auto open = std::move(uiObjects);
    uiObjects.Clear();
    for (auto& [name, view] : open)
        if (view) view->DestroyAtOnce();
    UIDisplayPanels.clear();
    loadingAssets.clear();
    ++sceneNumber;
    MessageBox::Reset();
    AwardMgr::instance()->ClearMoudleData();  // its view may not have opened yet
    for (const std::string& bundle : loadedAsset) AssetManager::UnLoadAssetBundle(bundle);
    loadedAsset.clear();
}

// --- full-screen panels ---------------------------------------------------------------------------------------------

void UIManager::UpdatePanelOrder(UIRes uiRes) {
    auto found = std::find_if(UIDisplayPanels.begin(), UIDisplayPanels.end(),
                              [&](const UIRes& panel) { return panel.assetName == uiRes.assetName; });
    if (found != UIDisplayPanels.end()) {
        if (found + 1 == UIDisplayPanels.end()) return;
        UIDisplayPanels.erase(found);
    }
    UIDisplayPanels.push_back(std::move(uiRes));
}

void UIManager::BackToLastPanel(const std::string& defaultUI, const std::string& defaultUIAsset) {
    if (UIDisplayPanels.empty()) return;
    DestroyUI(UIDisplayPanels.back().assetName);
    UIDisplayPanels.pop_back();
    UIRes next = UIDisplayPanels.empty() ? UIRes{defaultUI, defaultUIAsset, GameLayer::PANEL} : UIDisplayPanels.back();
    ShowUIAsync(next.assetName, next.assetBundleName, next.layer, true, {});
}

// --- music ----------------------------------------------------------------------------------------------------------

Routine UIManager::InitUiBgmMusic() {
    if (mMusicBgmUi.IsValid()) {
        mMusicBgmUi.StopAtOnce();
        mMusicBgmUi.Release();
    }
    AudioCommon::LoadBankAssetBundle(EnumAudioBank::Bank_UI_Panel, true);  // the first press is heard as well
    // With its samples, so that the hall's song begins with the hall.
    co_await AudioCommon::LoadBankAssetBundleCoroutine(EnumAudioBank::Bank_BGM_UI, true);
    if (IsBgmUILoaded()) mMusicBgmUi = Audio::Create(AudioData::GetEventName(int(EnumAudioEvent::Event_BGM_UI)));
    else Log::Warning("The music of the views is missing; they stay silent.");
}

bool UIManager::IsBgmUILoaded() { return AudioCommon::IsLoadedBanck(EnumAudioBank::Bank_BGM_UI); }

void UIManager::PlayUiBgmMusic(std::string strPanelName, bool bSetVolum) {
    if (!mMusicBgmUi.IsValid() || RaceState::Current()) return;
    if (bSetVolum) strPanelName = strCurMusicName;
    else if (strPanelName == strCurMusicName) return;
    const soundData* row = nullptr;
    if (!AudioCommon::FindSoundCfgData(strPanelName, uiMusic, row)) return;
    // Neighbouring views share a song, which plays on.
    if (!bSetVolum && (row->m_soundValue != curSong || !mMusicBgmUi.IsPlaying())) {
        curSong = row->m_soundValue;
        mMusicBgmUi.SetParameter("UI_BGM_Select", float(curSong));
        mMusicBgmUi.Start();
    }
    mMusicBgmUi.SetVolume(AudioCommon::MusicVolume());
    strCurMusicName = strPanelName;
}

void UIManager::StopUiBgmMusic() {
    mMusicBgmUi.FadeOut();
    strCurMusicName.clear();
    curSong = noSong;
}

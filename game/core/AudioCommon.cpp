#include "game/core/AudioCommon.h"

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundEmitter.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace AudioSounds {

namespace {

/// The loaded banks, each with the text it was made from.
OrderedMap<std::string, std::shared_ptr<TextAsset>> bankToAssetText;

bool IsLoaded(const std::string& name) {
    if (!bankToAssetText.Contains(name)) return false;
    if (!Audio::HasBank(name)) bankToAssetText.Remove(name);  // the engine was started anew since
    return bankToAssetText.Contains(name);
}

float soundVolume = 1, musicVolume = 1, engineVolume = 1, totalVolume = 1;

std::string NameOf(EnumAudioBank bank) { return AudioData::GetBankName(int(bank)); }

void OnBankArrived(const std::string& name, bool loadSample, const std::shared_ptr<TextAsset>& asset,
                   const OnLoadBankAssetBundleCallBack& callBack) {
    if (!asset) return;
    // Somebody else's load may have been faster. Loading the bank again would silence what already plays from it.
    bool isFirst = !IsLoaded(name);
    if (isFirst && !Audio::LoadBank(name, asset->bytes, loadSample)) return;
    if (!isFirst && loadSample) Audio::PrepareBank(name);
    callBack();
    if (isFirst) bankToAssetText.Set(name, asset);
    Assets::Unload(AudioCommon::TranslateBankNameToAssetBundleName(name));
}

}  // namespace

namespace {
/// 1 before the configuration is there.
float Coefficient(float GameConfig::*which) { return GameConfig::Instance() ? (*GameConfig::Instance()).*which : 1; }
}  // namespace

float AudioCommon::SoundVolume() {
    return soundVolume * totalVolume * Coefficient(&GameConfig::soundVolumeCoefficient);
}
float AudioCommon::MusicVolume() {
    return musicVolume * totalVolume * Coefficient(&GameConfig::musicVolumeCoefficient);
}
float AudioCommon::EngineVolume() {
    return engineVolume * totalVolume * Coefficient(&GameConfig::engineVolumeCoefficient);
}
float AudioCommon::TotalVolume() { return totalVolume * Coefficient(&GameConfig::totalVolumeCoefficient); }
void AudioCommon::SetSoundVolume(float volume) { soundVolume = volume; }
void AudioCommon::SetMusicVolume(float volume) { musicVolume = volume; }
void AudioCommon::SetEngineVolume(float volume) { engineVolume = volume; }
void AudioCommon::SetTotalVolume(float volume) { totalVolume = volume; }

Routine AudioCommon::Init() {
    co_await LoadBankAssetBundleCoroutine(EnumAudioBank::Bank_Master_Bank_Strings, false);
    co_await LoadBankAssetBundleCoroutine(EnumAudioBank::Bank_Master_Bank, false);
}

void AudioCommon::LoadBankAssetBundle(EnumAudioBank eIndex, bool loadSample, OnLoadBankAssetBundleCallBack callBack) {
    LoadBankAssetBundle(NameOf(eIndex), loadSample, std::move(callBack));
}

void AudioCommon::LoadBankAssetBundle(std::string sBankName, bool loadSample, OnLoadBankAssetBundleCallBack callBack) {
    if (!IsValidBank(sBankName)) return;
    if (IsLoaded(sBankName)) {
        if (loadSample) Audio::PrepareBank(sBankName);
        return callBack();
    }
    Assets::LoadLater<TextAsset>(
        TranslateBankNameToAssetBundleName(sBankName), sBankName,
        [=](std::shared_ptr<TextAsset> asset) { OnBankArrived(sBankName, loadSample, asset, callBack); });
}

Routine AudioCommon::LoadBankAssetBundleCoroutine(EnumAudioBank eIndex, bool loadSample) {
    // A bank that can't be loaded must not hold up the start of the game: it is silent, not stuck.
    std::string name = NameOf(eIndex);
    if (!IsValidBank(name) || IsLoadedBanck(eIndex)) co_return;
    auto done = Assets::LoadLater<TextAsset>(
        TranslateBankNameToAssetBundleName(name), name,
        [=](std::shared_ptr<TextAsset> asset) { OnBankArrived(name, loadSample, asset, {}); });
    if (done) co_await done;
}

void AudioCommon::UnLoadBankAssetBundle(EnumAudioBank eIndex) { UnLoadBankAssetBundle(NameOf(eIndex)); }

void AudioCommon::UnLoadBankAssetBundle(const std::string& sBankName) {
    if (!bankToAssetText.Remove(sBankName)) return;
    if (!Audio::IsShuttingDown()) Audio::UnloadBank(sBankName);
}

bool AudioCommon::IsLoadedBanck(EnumAudioBank eBanck) { return IsLoaded(NameOf(eBanck)); }
int AudioCommon::BankToAssetTextSize() { return int(bankToAssetText.Count()); }
bool AudioCommon::IsValidBank(const std::string& sBank) { return AudioData::HasBank(sBank); }
std::string AudioCommon::TranslateBankNameToAssetBundleName(const std::string& sBankName) {
    return "sound/" + ToLower(sBankName);
}

/// What makes no sound has an empty one, and asks in every frame.
bool AudioCommon::IsValidEvent(const std::string& sEvent) { return !sEvent.empty() && AudioData::HasEvent(sEvent); }

bool AudioCommon::FindSoundCfgData(const std::string& sName, int type, const soundData*& retData) {
    retData = nullptr;
    for (auto& [id, row] : ExcelData::Instance()->soundDataDic)
        if (row.m_hostName == sName && row.m_soundType == type) {
            retData = &row;
            return true;
        }
    return false;
}

bool AudioCommon::PlaySoundOnObj(SceneObject* object) {
    if (!object) return false;
    Ref<SoundEmitter> emitter = object->GetComponent<SoundEmitter>();
    if (!emitter || !IsValidEvent(emitter->EventPath())) return true;
    emitter->SetVolume(MusicVolume());
    emitter->Play();
    return true;
}

}  // namespace AudioSounds

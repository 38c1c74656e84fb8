// The game's side of sound: volumes as the player set them, and the sound banks, loaded once and shared by all who
// asked.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/Routine.h"
#include "game/core/AudioData.h"
#include "game/core/Game.h"

namespace engine {
class SceneObject;
}
struct soundData;

namespace AudioSounds {

using OnLoadBankAssetBundleCallBack = Delegate<>;

class AudioCommon {
public:
    // volumes: what is read is what to play at, what is written is the player's setting
    static float SoundVolume();
    static float MusicVolume();
    static float EngineVolume();
    static float TotalVolume();
    static void SetSoundVolume(float volume);
    static void SetMusicVolume(float volume);
    static void SetEngineVolume(float volume);
    static void SetTotalVolume(float volume);

    // banks
    static Routine Init();  ///< the two master banks; waits for them
    /// `callBack` runs when the bank is there, at once if it already is; never for an unknown or missing one.
    static void LoadBankAssetBundle(EnumAudioBank eIndex, bool loadSample, OnLoadBankAssetBundleCallBack callBack = {});
    static void LoadBankAssetBundle(std::string sBankName, bool loadSample,
                                    OnLoadBankAssetBundleCallBack callBack = {});
    static Routine LoadBankAssetBundleCoroutine(EnumAudioBank eIndex, bool loadSample);
    static void UnLoadBankAssetBundle(EnumAudioBank eIndex);  ///< for all who share it
    static void UnLoadBankAssetBundle(const std::string& sBankName);
    static bool IsLoadedBanck(EnumAudioBank eBanck);
    static int BankToAssetTextSize();
    static bool IsValidBank(const std::string& sBank);
    static std::string TranslateBankNameToAssetBundleName(const std::string& sBankName);

    // events
    static bool IsValidEvent(const std::string& sEvent);
    /// The first row of the sound table for that view and kind; null and false without one.
    static bool FindSoundCfgData(const std::string& sName, int type, const soundData*& retData);
    static bool PlaySoundOnObj(SceneObject* object);  ///< its emitter, at the music volume; false without an object
};

}  // namespace AudioSounds

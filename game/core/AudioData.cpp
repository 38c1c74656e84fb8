#include "game/core/AudioData.h"

#include <iterator>
#include <unordered_set>

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace AudioSounds {

namespace {

const char* const mEventNames[] = {
    "event:/Interact_Active02",
    "event:/Common_Landing",
    "event:/Noob_Type",
    "event:/Common_Engine",
    "event:/Panel_Confirm",
    "event:/Indicator_Fail",
    "event:/Weather_thunderHeavy",
    "event:/Weather_thunderLight",
    "event:/Temp_Nitro_Loop",
    "event:/10003_Engine",
    "event:/Panel_Select",
    "event:/Common_Drift",
    "event:/Common_Impact",
    "event:/Interact_Active03",
    "event:/Indicator_Dash",
    "event:/Common_Nitro02",
    "event:/Common_Exhaust",
    "event:/Common_Nitro01",
    "event:/Weather_rainHeavy",
    "event:/Indicator_Dot",
    "event:/Temp_VO_Left",
    "event:/Panel_Deny",
    "event:/Temp_Nitro_Off",
    "event:/Temp_VO_LeftShift",
    "event:/Panel_Open",
    "event:/BGM_Scene",
    "event:/Temp_VO_Nitro",
    "event:/Weather_snowHeavy",
    "event:/Panel_Close",
    "event:/Weather_rainLight",
    "event:/Temp_VO_RightShift",
    "event:/Interact_Active01",
    "event:/Temp_VO_Right",
    "event:/Common_Turbo",
    "event:/Indicator_VO",
    "event:/Temp_Nitro_On",
    "event:/Round_Open",
    "event:/Panel_Start",
    "event:/BGM_UI",
};
const char* const mBusNames[] = {"bus:/", "bus:/Reverb"};
const char* const mBankNames[] = {
    "Master_Bank.strings", "Master_Bank", "Weather",         "BGM_Scene",  "BGM_UI", "UI_Race", "UI_Panel",
    "Object_Scene",        "Car_10003",   "Object_Interact", "Car_Common",
};
const char* const mBankAssetBudleNames[] = {
    "sound/master_bank.strings",
    "sound/master_bank",
    "sound/weather",
    "sound/bgm_scene",
    "sound/bgm_ui",
    "sound/ui_race",
    "sound/ui_panel",
    "sound/object_scene",
    "sound/car_10003",
    "sound/object_interact",
    "sound/car_common",
};
static_assert(std::size(mEventNames) == size_t(EnumAudioEvent::Event_Size_Max));
static_assert(std::size(mBankNames) == size_t(EnumAudioBank::Bank_Size_Max));
static_assert(std::size(mBankAssetBudleNames) == size_t(EnumAudioBank::Bank_Size_Max));

template <size_t count>
std::string Entry(const char* const (&names)[count], int index, const char* operation) {
    if (index >= 0 && size_t(index) < count) return names[index];
    engine::Log::Error(std::string("Audio ") + operation + " error index : " + engine::ToText(index));
    return "";
}

/// Asked in every frame.
using Names = std::unordered_set<std::string_view>;

}  // namespace

std::string AudioData::GetEventName(int index) { return Entry(mEventNames, index, "GetEventName"); }
std::string AudioData::GetBusName(int index) { return Entry(mBusNames, index, "GetBusName"); }
std::string AudioData::GetBankName(int index) { return Entry(mBankNames, index, "GetBankName"); }
std::string AudioData::GetAssetBundleName(int index) {
    return Entry(mBankAssetBudleNames, index, "GetAssetBundleName");
}

bool AudioData::HasEvent(const std::string& path) {
    static const Names names(std::begin(mEventNames), std::end(mEventNames));
    return names.contains(path) || engine::Audio::HasEvent(path);
}
bool AudioData::HasBank(const std::string& name) {
    static const Names names(std::begin(mBankNames), std::end(mBankNames));
    return names.contains(name) || engine::Assets::HasBundle("sound/" + engine::ToLower(name));
}

}  // namespace AudioSounds

// Names of the game's sound events, buses and banks, in the order of their enumerations: those that the code asks for. The
// content may hold more, such as the sounds of a car of its own.
#pragma once

#include <string>

namespace AudioSounds {

enum class EnumAudioEvent {
    Event_Interact_Active02,
    Event_Common_Landing,
    Event_Noob_Type,
    Event_Common_Engine,
    Event_Panel_Confirm,
    Event_Indicator_Fail,
    Event_Weather_thunderHeavy,
    Event_Weather_thunderLight,
    Event_Temp_Nitro_Loop,
    Event_10003_Engine,
    Event_Panel_Select,
    Event_Common_Drift,
    Event_Common_Impact,
    Event_Interact_Active03,
    Event_Indicator_Dash,
    Event_Common_Nitro02,
    Event_Common_Exhaust,
    Event_Common_Nitro01,
    Event_Weather_rainHeavy,
    Event_Indicator_Dot,
    Event_Temp_VO_Left,
    Event_Panel_Deny,
    Event_Temp_Nitro_Off,
    Event_Temp_VO_LeftShift,
    Event_Panel_Open,
    Event_BGM_Scene,
    Event_Temp_VO_Nitro,
    Event_Weather_snowHeavy,
    Event_Panel_Close,
    Event_Weather_rainLight,
    Event_Temp_VO_RightShift,
    Event_Interact_Active01,
    Event_Temp_VO_Right,
    Event_Common_Turbo,
    Event_Indicator_VO,
    Event_Temp_Nitro_On,
    Event_Round_Open,
    Event_Panel_Start,
    Event_BGM_UI,
    Event_Size_Max
};
enum class EnumAudioBus { Bus_, Bus_Reverb, Bus_Size_Max };
enum class EnumAudioBank {
    Bank_Master_Bank_Strings,
    Bank_Master_Bank,
    Bank_Weather,
    Bank_BGM_Scene,
    Bank_BGM_UI,
    Bank_UI_Race,
    Bank_UI_Panel,
    Bank_Object_Scene,
    Bank_Car_10003,
    Bank_Object_Interact,
    Bank_Car_Common,
    Bank_Size_Max
};

class AudioData {
public:
    /// An index outside the list gives one log line and "".
    static std::string GetEventName(int index);
    static std::string GetBusName(int index);
    static std::string GetBankName(int index);
    static std::string GetAssetBundleName(int index);

    static bool HasEvent(const std::string& path);  ///< one of the list, or of a loaded bank
    static bool HasBank(const std::string& name);   ///< one of the list, or of the content
};

}  // namespace AudioSounds

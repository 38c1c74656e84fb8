#pragma once

#include <string>

#include "game/core/MonoSingleton.h"

/// What players do, for the statistics on the server.
enum class EnumUserLog {
    ClickLogin = 1,
    LoadToMainPanel,
    ClickNoobGuide,
    ClickPoltGame,
    ClickMulPatGame,
    ClickCar,
    ClickMall,
    ClickGarage
};

class GameLog final : public MonoSingleton<GameLog> {
public:
    static void Describe(ClassDescription<GameLog>& about);

    static int SerialNumber() { return serialNumber++; }
    static std::string Time();  ///< now, with the hours of a 12-hour clock
    void SendLogToServer(int _serialNumber, EnumUserLog _enumType, const std::string& _behaviortime);

private:
    static inline int serialNumber = 0;
};

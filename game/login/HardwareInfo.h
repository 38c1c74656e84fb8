#pragma once

#include <cstdint>
#include <string>

#include "game/core/Singleton.h"

/// What the game runs on. Readings that the machine doesn't give are -1.
class HardwareInfo final : public Singleton<HardwareInfo> {
public:
    void InitInfoTxt() {}
    const std::string& GetHardwearInfo() const { return report; }
    int64_t GetAvailMemory() const { return -1; }  ///< MB
    float GetUseMemory() const { return -1; }      ///< MB
    bool IsHighConfig() const { return true; }     ///< strong enough for every effect
    int GetBatteryLevel() const { return -1; }     ///< %

private:
    std::string report;
};

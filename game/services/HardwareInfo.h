#pragma once

#include <cstdint>
#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

/// What the game runs on. Readings that the machine doesn't give are -1.
class HardwareInfo final : public Singleton<HardwareInfo> {
public:
    static void Describe(ClassDescription<HardwareInfo>& about);

    void InitInfoTxt();  ///< builds the report and grades the device
    const std::string& GetHardwearInfo() const { return hardwareInfo; }
    const std::string& GetHardwearInfoHTML() const { return hardwareInfoHTML; }
    std::string GetDeviceInfo() const;  ///< model and system
    std::string GetIdentify() const;    ///< the same in every run
    std::string GetCPUType() const;
    int64_t GetAvailMemory() const;  ///< MB
    float GetUseMemory() const;      ///< MB
    int GetBatteryLevel() const;     ///< %

    static bool IsHighConfig() { return isHighConfig; }
    static void SetIsHighConfig(bool value) { isHighConfig = value; }
    void CheckConfigHighLevel();
    void DoGUI();  ///< inside somebody's OnGui

private:
    std::string hardwareInfo, hardwareInfoHTML;
    bool bShowInfo = false;
    static inline bool isHighConfig = true;
};

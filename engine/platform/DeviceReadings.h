// What the program runs on.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace engine {

enum class Network { None = 0, Carrier = 1, Local = 2 };

/// Fixed for a run.
struct DeviceFacts {
    std::string model, name, kind, operatingSystem;
    std::string processor;      ///< "x86_64", "aarch64"
    std::string processorName;  ///< as its maker calls it
    int processorCount = 1;
    int processorMHz = 0;  ///< 0 when unknown
    int memoryMB = 0;
    std::string identifier;  ///< the same in every run, another one for another application

    // graphics; empty and 0 in runs without
    std::string graphicsName, graphicsVendor, graphicsVersion;
    int graphicsId = 0, graphicsVendorId = 0;  ///< as its maker numbers it; 0 when unknown
    int graphicsMemoryMB = 0;
    int shaderLevel = 0;  ///< 330 for version 3.30
    int largestTexture = 0, renderTargets = 0;
};

/// Replaceable, so that a test can state the device it wants.
class DeviceReadings {
public:
    virtual ~DeviceReadings() = default;
    static DeviceReadings& Current();
    static void Replace(std::shared_ptr<DeviceReadings> readings);  ///< null brings the real ones back

    virtual const DeviceFacts& Facts();
    virtual int64_t AvailableMemory();  ///< bytes, -1 when it can't be told
    virtual int64_t UsedMemory();       ///< bytes this program uses, -1 when it can't be told
    virtual int BatteryPercent();       ///< -1 without a battery
    virtual Network Reachability();

private:
    DeviceFacts facts;
    bool hasFacts = false;
};

}  // namespace engine

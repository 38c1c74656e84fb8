#include "game/services/HardwareInfo.h"

#include <vector>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/DeviceReadings.h"
#include "engine/ui/Gui.h"

namespace {

constexpr int64_t bytesPerMB = 1048576;
constexpr const char* title = "设备与系统信息";

const DeviceFacts& Facts() { return DeviceReadings::Current().Facts(); }

/// In the order of the report. What every machine with our graphics can do is written out.
std::vector<std::string> ReportLines(const HardwareInfo& device) {
    const DeviceFacts& facts = Facts();
    const std::pair<const char*, std::string> lines[] = {
        {"设备模型", facts.model},
        {"设备名称", facts.name},
        {"设备类型（PC电脑，掌上型）", facts.kind},
        {"cpu频率", ToText(facts.processorMHz)},
        {"cpu类型", device.GetCPUType()},
        {"处理器数量", ToText(facts.processorCount)},
        {"系统内存大小MB", ToText(facts.memoryMB)},
        {"操作系统", facts.operatingSystem},
        {"设备唯一标识符", facts.identifier},
        {"显卡ID", ToText(facts.graphicsId)},
        {"显卡名称", facts.graphicsName},
        {"显卡类型", "OpenGLCore"},
        {"显卡供应商", facts.graphicsVendor},
        {"显卡供应唯一ID", ToText(facts.graphicsVendorId)},
        {"显卡版本号", facts.graphicsVersion},
        {"显存大小MB", ToText(facts.graphicsMemoryMB)},
        {"显卡是否支持多线程渲染", ToText(false)},
        {"支持的渲染目标数量", ToText(facts.renderTargets)},
        {"设备可用内存", ToText(device.GetAvailMemory())},
        {"图形支持多线程：", ToText(false)},
        {"图形shader级别", ToText(facts.shaderLevel)},
        {"最大贴图尺寸", ToText(facts.largestTexture)},
        {"npot支持数量", "Full"},
        {"支持2D数组贴图", ToText(true)},
        {"支持3D贴图", ToText(true)},
        {"支持渲染成Cubemap", ToText(true)},
        {"支持阴影", ToText(true)},
        {"支持稀少贴图", ToText(false)},
        {"支持震动", ToText(false)},
        {"支持逆向缓存", ToText(false)},
    };
    std::vector<std::string> texts;
    for (auto& [label, value] : lines) texts.push_back(std::string(label) + ":" + value);
    return texts;
}

/// What scripts call these lines.
// clang-format off
constexpr const char* lineNames[] = {
    "strModel", "strName", "strType", "strFrequency", "strCpuType",
    "strCpuCount", "strMemery", "strSystem", "strIdentify", "strGraphicsCardId",
    "strGraphicsCardName", "strGraphicsType", "strGraphicsSupport", "strGraphicsSupportId", "strGraphicsVersion",
    "strGraphicsMemery", "strThreadSupport", "strThreadNum", "strCurLeftMemery", "strName1",
    "strName3", "strName4", "strName5", "strName6", "strName7",
    "strName9", "strName10", "strName11", "strName14", "strName15",
};
// clang-format on

}  // namespace

void HardwareInfo::Describe(ClassDescription<HardwareInfo>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &HardwareInfo::instance);
    about.StaticProperty("IsHighConfig", &HardwareInfo::IsHighConfig, &HardwareInfo::SetIsHighConfig);
    about.Operation("InitInfoTxt", &HardwareInfo::InitInfoTxt);
    about.Operation("CheckConfigHighLevel", &HardwareInfo::CheckConfigHighLevel);
    about.Operation("GetHardwearInfo", &HardwareInfo::GetHardwearInfo);
    about.Operation("GetHardwearInfoHTML", &HardwareInfo::GetHardwearInfoHTML);
    about.Operation("GetDeviceInfo", &HardwareInfo::GetDeviceInfo);
    about.Operation("GetIdentify", &HardwareInfo::GetIdentify);
    about.Operation("GetCPUType", &HardwareInfo::GetCPUType);
    about.Operation("GetAvailMemory", &HardwareInfo::GetAvailMemory);
    about.Operation("GetUseMemory", &HardwareInfo::GetUseMemory);
    about.Operation("GetBatteryLevel", &HardwareInfo::GetBatteryLevel);
    about.Operation("DoGUI", &HardwareInfo::DoGUI);
    about.State("bShowInfo", &HardwareInfo::bShowInfo);
    about.Property("strTitle", [](HardwareInfo&) { return title; });
    for (size_t line = 0; line < std::size(lineNames); ++line)
        about.Property(lineNames[line], [line](HardwareInfo& device) { return ReportLines(device).at(line); });
    about.StaticOperation("GetMessage", [](const std::vector<std::string>& str) {
        return str.size() == 2 ? std::optional(str[0] + ":" + str[1]) : std::nullopt;
    });
}

void HardwareInfo::InitInfoTxt() {
    CheckConfigHighLevel();
    for (const std::string& line : ReportLines(*this)) {
        hardwareInfo += line + "\n";
        hardwareInfoHTML += line + "<p>\n</p>";
    }
}

/// Without a reading of its memory the graphics card counts as good enough: desktop drivers often give none.
void HardwareInfo::CheckConfigHighLevel() {
    const DeviceFacts& facts = Facts();
    isHighConfig = facts.memoryMB >= 1024 && (facts.graphicsMemoryMB >= 512 || facts.graphicsMemoryMB == 0);
}

std::string HardwareInfo::GetDeviceInfo() const {
    return "设备模型:" + Facts().model + " 操作系统:" + Facts().operatingSystem;
}

std::string HardwareInfo::GetIdentify() const {
    const std::string& identifier = Facts().identifier;
    Log::Info("获取设备唯一标识符：" + identifier + "，长度为：" + ToText(int(identifier.size())));
    return identifier;
}

std::string HardwareInfo::GetCPUType() const { return Facts().processorName; }

int64_t HardwareInfo::GetAvailMemory() const {
    int64_t bytes = DeviceReadings::Current().AvailableMemory();
    return bytes < 0 ? -1 : bytes / bytesPerMB;
}

float HardwareInfo::GetUseMemory() const {
    int64_t bytes = DeviceReadings::Current().UsedMemory();
    return bytes < 0 ? -1 : float(bytes) / bytesPerMB;
}

int HardwareInfo::GetBatteryLevel() const { return DeviceReadings::Current().BatteryPercent(); }

void HardwareInfo::DoGUI() {
    bShowInfo = Gui::Toggle(bShowInfo, "显示设备信息");
    if (!bShowInfo) return;
    Gui::Label(title);
    for (const std::string& line : ReportLines(*this)) Gui::Label(line);
}

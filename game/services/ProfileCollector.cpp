#include "game/services/ProfileCollector.h"

#include <malloc.h>

#include <fstream>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Files.h"
#include "engine/scene/Time.h"
#include "game/core/DateTime.h"
#include "game/core/GameConfig.h"
#include "game/core/PathUtil.h"
#include "game/core/RaceState.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/FrameManager.h"
#include "game/services/HardwareInfo.h"

void ProfileCollector::Describe(ClassDescription<ProfileCollector>& about) {
    about.ForScripts();
    about.StaticProperty("Instance", &ProfileCollector::Instance);
    about.Operation("WriteLog", &ProfileCollector::WriteLog);
}

namespace {

constexpr float MB_SIZE = 1048576;

std::string QualityText() {
    switch (EffectSettingModule::CurrentPictureConfiguration()) {
        case HighMiddleLowPlace::eHighPlace: return " - 高配";
        case HighMiddleLowPlace::eMiddlePlace: return " - 中配";
        case HighMiddleLowPlace::eLowPlace: return " - 低配";
        default: return "";
    }
}

}  // namespace

void ProfileCollector::Start() {
    std::string folder = PathUtil::GetPersistentDataPath();
    fullPath = folder + "/ProfileData.txt";
    isFileExist = Files::MakeFolder(folder) && Files::Write(fullPath, "");
    if (!isFileExist) return Log::Error("directory is not exist");
    WriteLog(DateTime::Now().Format("yyyyMMdd_HHmmss"));
    WriteLog("设备信息：\n");
    WriteLog(HardwareInfo::instance()->GetHardwearInfo());
    WriteLog(Format("锁帧帧数 = {0}\n", GameConfig::Instance()->targetFrameRate));
    WriteLog("\n");
}

void ProfileCollector::Update() { UpdateFPS(); }

void ProfileCollector::WriteLog(const std::string& info) {
    if (!isFileExist || !Log::Spend(info.size())) return;
    std::ofstream file(fullPath, std::ios::app);
    file << info << '\n';
    if (file.flush()) return;
    isFileExist = false;  // a full disk would only fail again and again
    Log::Error("The profiling log could not be written and ends here: " + fullPath);
}

// --- loadings -------------------------------------------------------------------------------------------------------

void ProfileCollector::WriteLogOnStartLoading(const std::string& info, const std::string& targteSceneName) {
    sceneName = targteSceneName;
    CollectMemory();
    auto& device = *HardwareInfo::instance();
    std::string line =
        Fixed(Time::MomentNow(), 3) + QualityText() + " - [开始加载 = \"" + sceneName + "\"]" + MemoryText();
    line += Format("[当前电量 = {0}%][可用内存 = {1}mb][占用内存 = {2}mb]", device.GetBatteryLevel(),
                   device.GetAvailMemory(), device.GetUseMemory());
    WriteLog(line + RaceText());
    startLoadingTime = lastTagTime = Time::MomentNow();
    WriteLog(Fixed(startLoadingTime, 3) + info);
}

void ProfileCollector::WriteLogOnStepLoading(const std::string& info) { WriteLog(StepText(info) + "ms)"); }

void ProfileCollector::WriteLogOnStopLoading(const std::string& info) {
    std::string line = StepText(info) + "ms) - 总耗时(" + Fixed(Time::MomentNow() - startLoadingTime, 3) + "s)";
    CollectMemory();
    WriteLog(line + MemoryText() + "\n");
    canCollectFps = true;
}

std::string ProfileCollector::StepText(const std::string& info) {
    double now = Time::MomentNow(), step = now - lastTagTime;
    lastTagTime = now;
    return Fixed(now, 3) + info + " - 耗时(" + ToText(int(step * 1000));
}

void ProfileCollector::CollectMemory() {
    struct mallinfo2 heap = mallinfo2();
    memMonoHeap = memTotalReserved = float(heap.arena + heap.hblkhd) / MB_SIZE;
    memMonoUsed = float(heap.uordblks + heap.hblkhd) / MB_SIZE;
    memUnusedReserved = float(heap.fordblks) / MB_SIZE;
}

std::string ProfileCollector::MemoryText() const {
    return Format(" [Mono堆大小 = {0}mb] [Mono已使用 = {1}mb] [总分配量 = {2}mb] [可使用量 = {3}mb]",
                  Fixed(memMonoHeap, 2), Fixed(memMonoUsed, 2), Fixed(memTotalReserved, 2),
                  Fixed(memUnusedReserved, 2));
}

std::string ProfileCollector::RaceText() const {
    if (maxFps == -1) return "";
    std::string text =
        Format(" [统计帧数 = {0}] [统计时间 = {1}s] [最小帧率 = {2}] [最高帧率 = {3}] [平均帧率 = {4}", totalFrameCount,
               Fixed(totalTime, 2), Fixed(minFps, 2), Fixed(maxFps, 2), Fixed(avgFps, 2));
    if (lower10Count > 0 || lower24Count > 0)
        text += Format("] [低于10FPS的数量 = {0}] [低于24FPS的数量 = {1}", lower10Count, lower24Count);
    return text + "]";
}

// --- frame rates ----------------------------------------------------------------------------------------------------

void ProfileCollector::UpdateFPS() {
    RaceState* race = RaceState::Current();
    if (!race || race->CurrentRaceStatus() <= RaceStatus::eStartCountDown || !canCollectFps) return ResetFPS();
    float frameTime = Time::UnscaledFrameTime();
    if (frameTime <= 0) return;
    fps = 1 / frameTime;
    maxFps = maxFps == -1 ? fps : std::max(maxFps, fps);
    minFps = minFps == -1 ? fps : std::min(minFps, fps);
    totalFPS += fps;
    ++totalFrameCount;
    totalTime += frameTime;
    avgFps = totalFPS / totalFrameCount;
    FrameManager::instance()->RecordData(avgFps);
    lower10Count += fps < 10;
    lower24Count += fps < 24;
}

void ProfileCollector::ResetFPS() {
    maxFps = minFps = avgFps = -1;
    totalTime = totalFPS = 0;
    totalFrameCount = lower10Count = lower24Count = 0;
}

void LoggerPanel::OnStart() { ProfileCollector::Instance()->Start(); }
void LoggerPanel::OnFrame() { ProfileCollector::Instance()->Update(); }

#include "game/cars/NetSyncInfo.h"

#include <array>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/RemotePlayerCarController.h"
#include "game/core/RaceState.h"
#include "game/services/ProfileCollector.h"

namespace {
constexpr float sectionTimeLength = 0.05f;  ///< s
constexpr int sectionMilliseconds = 50, sections = 21;
constexpr int reasons = int(NetSyncInfo::ForceSyncImmediateType::eMAX);
const char* const STRS_SYNC_TYPE[reasons] = {"车辆逻辑状态差异强同步次数", "车辆死亡状态差异强同步次数",
                                             "车辆悬空状态差异强同步次数", "车辆碰撞状态差异强同步次数",
                                             "车辆距离误差过大强同步次数"};

std::array<int, reasons> forceSyncImmediateCounts{};
std::vector<std::pair<Ref<BaseCar>, std::shared_ptr<NetSyncInfo>>> remoteCarNetSyncInfos;

std::string Milliseconds(float seconds) { return ToText(int(seconds * 1000)); }
}  // namespace

int NetSyncInfo::NetSyncCountTotal = 0;
int NetSyncInfo::NetSyncObsoleteCount = 0;

void NetSyncInfo::ResetCollectionInfo() {
    NetSyncCountTotal = NetSyncObsoleteCount = 0;
    forceSyncImmediateCounts = {};
    remoteCarNetSyncInfos.clear();
    RaceState* race = RaceState::Current();
    if (!race) return;
    for (const Ref<BaseCar>& car : race->carList)
        if (auto* source = car ? dynamic_cast<RemotePlayerCarController*>(car->GetCarDrive()) : nullptr)
            remoteCarNetSyncInfos.emplace_back(car, source->NetInfo());
}

void NetSyncInfo::AddForceSyncTypeCount(ForceSyncImmediateType type) { ++forceSyncImmediateCounts[int(type)]; }

void NetSyncInfo::Report() {
    if (remoteCarNetSyncInfos.empty()) return;
    std::string summary = Format("网络同步总次数 = {0}, 丢包个数 = {1}", NetSyncCountTotal, NetSyncObsoleteCount);
    for (int reason = 0; reason < reasons; ++reason)
        if (int count = forceSyncImmediateCounts[reason])
            summary += Format("\n{0} = {1}", STRS_SYNC_TYPE[reason], count);
    std::string cars;
    for (auto& [car, info] : remoteCarNetSyncInfos)
        if (car) cars += "玩家(" + car->Owner().Name() + ")网络延迟信息 - " + info->OutPutNetDelayInfo();
    Log::Warning(summary);
    Log::Warning(cars);

    std::string now = Fixed(Time::GameTime(), 3);
    ProfileCollector& file = *ProfileCollector::instance();
    file.WriteLog(now + " - 单局结束，网络延迟信息统计：");
    file.WriteLog(now + " - " + summary);
    file.WriteLog(now + " - " + cars);
}

void NetSyncInfo::Reset() {
    minDelayTime = maxDelayTime = avgDelayTime = totalDelayTime = 0;
    totalCount = 0;
    delayLvInfos.clear();
    for (int i = 0; i < sections; ++i)
        delayLvInfos.push_back({Format("{0}\t~ {1}\t", i * sectionMilliseconds, (i + 1) * sectionMilliseconds)});
    delayLvInfos.push_back({" > " + ToText(sections * sectionMilliseconds)});
}

void NetSyncInfo::CollectDelayInfo(float delayTime) {
    minDelayTime = totalCount ? std::min(minDelayTime, delayTime) : delayTime;
    maxDelayTime = std::max(maxDelayTime, delayTime);
    ++totalCount;
    totalDelayTime += delayTime;
    avgDelayTime = totalDelayTime / float(totalCount);
    float section = std::min(delayTime / sectionTimeLength, float(sections));
    ++delayLvInfos.at(size_t(section)).count;
}

std::string NetSyncInfo::OutPutNetDelayInfo() const {
    std::string text = Format("最小延时 = {0}ms, 最大延时 = {1}ms, 平均延时 = {2}ms\n", Milliseconds(minDelayTime),
                              Milliseconds(maxDelayTime), Milliseconds(avgDelayTime));
    for (const DelayLevelInfo& level : delayLvInfos)
        if (level.count > 0) text += level.tag + "毫秒内延迟次数 = " + ToText(level.count) + "\n";
    return text;
}

#include "game/race/TaskModule.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/tables/TaskTypes.h"

void TaskModule::Describe(ClassDescription<TaskModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("TaskShow", &TaskModule::TaskShow);
    about.Operation("TaskState", &TaskModule::TaskState);
#define GOAL(name) about.Operation(#name, &TaskModule::name)
    GOAL(TaskRanking), GOAL(TaskFinishTime), GOAL(TaskDriftTimes), GOAL(TaskNitrogenInjectionTimes);
    GOAL(TaskSecondaryNitrogenInjectionTimes), GOAL(TaskLeapTimes), GOAL(TaskDriftDistance);
    GOAL(TaskCurrentNitroLV1Time), GOAL(TaskCurrentNitroLV2Time), GOAL(TaskLeapOnceDistance);
    GOAL(TaskDriftTotalDistance), GOAL(TaskNitrogenInjectionTotalTime);
    GOAL(TaskSecondaryNitrogenInjectionTotalTime), GOAL(TaskLeapTotalDistance), GOAL(TaskHitOtherCarRollOverCount);
    GOAL(TaskCarDeadCount), GOAL(TaskHitCount), GOAL(TaskCountDown), GOAL(TaskTurboEjectiongCount);
    GOAL(TaskTriggerBoostCount);
#undef GOAL
    about.Operation("ResetBool", &TaskModule::ResetBool);
    about.StaticOperation("CurStageInfo", &TaskModule::CurStageInfo);
    about.StaticOperation("StrReplace", &TaskModule::StrReplace);
    about.StaticOperation("TimeShow", &TaskModule::TimeShow);
    about.StaticOperation("ResultTime", &TaskModule::ResultTime);
    about.StaticVariable("FailTimeShowFlag", &TaskModule::FailTimeShowFlag);
    about.StaticVariable("FailTime", &TaskModule::FailTime);
}

std::shared_ptr<StageInfo> TaskModule::CurStageInfo() {
    return ChapterManager::GetStageInfo(ChapterManager::CurrentStage);
}

namespace {
const taskData* TaskOf(const std::shared_ptr<StageInfo>& stage, int index) {
    return stage && index >= 0 && index < int(stage->taskData.size()) ? stage->taskData[index] : nullptr;
}
}  // namespace

float TaskModule::Goal(int index) {
    const taskData* task = TaskOf(CurStageInfo(), index);
    return task ? float(task->m_TaskObjectiveValue01) : NAN;
}

bool TaskModule::TaskCurrentNitroLV1Time(float seconds, int index) {
    return isLV1TimeTrue = isLV1TimeTrue || seconds >= Goal(index);
}
bool TaskModule::TaskCurrentNitroLV2Time(float seconds, int index) {
    return isLV2TimeTrue = isLV2TimeTrue || seconds >= Goal(index);
}

bool TaskModule::TaskShow(int index) {
    const taskData* task = TaskOf(CurStageInfo(), index);
    return task && TaskState(task->m_TaskObjectiveCategory03, index);
}

bool TaskModule::TaskState(int state, int index) {
    auto race = RaceMode::instance()->RaceController();
    Ref<BaseCar> car = race && race->carObject ? race->carObject->GetComponent<BaseCar>() : nullptr;
    if (!car) return false;
    const CarStatisticInfo& done = *car->CarRacingStatisticInfo();
    switch (TaskCategory03(state)) {
        case TaskCategory03::Ranking: return TaskRanking(car->Rank(), index);
        case TaskCategory03::FinishTime: return TaskFinishTime(done.FinishTime, index);
        case TaskCategory03::DriftTimes: return TaskDriftTimes(done.DriftingCount, index);
        case TaskCategory03::NitrogenInjectionTimes:
            return TaskNitrogenInjectionTimes(done.NitroLV1EjectingCount, index);
        case TaskCategory03::SecondaryNitrogenInjectionTimes:
            return TaskSecondaryNitrogenInjectionTimes(done.NitroLV2EjectingCount, index);
        case TaskCategory03::LeapTimes: return TaskLeapTimes(done.JumpingCount, index);
        case TaskCategory03::DriftDistance:
            return TaskDriftDistance(std::max(done.CurrentDriftingDist, done.MaxDistanceOneDrifting), index);
        case TaskCategory03::CurrentNitroLV1Time: return TaskCurrentNitroLV1Time(done.CurrentNitroLV1Time, index);
        case TaskCategory03::CurrentNitroLV2Time: return TaskCurrentNitroLV2Time(done.CurrentNitroLV2Time, index);
        case TaskCategory03::LeapOnceDistance:
            return TaskLeapOnceDistance(std::max(done.CurrentJumpingDist, done.MaxDistanceOneJumping), index);
        case TaskCategory03::DriftTotalDistance:
            return TaskDriftTotalDistance(done.AccumulateDistanceOnDrifting, index);
        case TaskCategory03::NitrogenInjectionTotalTime:
            return TaskNitrogenInjectionTotalTime(done.AccumulateTimeOnNitroLV1Ejecting, index);
        case TaskCategory03::SecondaryNitrogenInjectionTotalTime:
            return TaskSecondaryNitrogenInjectionTotalTime(done.AccumulateTimeOnNitroLV2Ejecting, index);
        case TaskCategory03::LeapTotalDistance: return TaskLeapTotalDistance(done.AccumulateDistanceOnJumping, index);
        case TaskCategory03::HitOtherCarRollOverCount:
            return TaskHitOtherCarRollOverCount(float(done.HitOtherCarRollOverCount), index);
        case TaskCategory03::CarDeadCount: return TaskCarDeadCount(float(done.CarDeadCount), index);
        case TaskCategory03::HitCount: return TaskHitCount(float(done.HitCount), index);
        case TaskCategory03::CountDown: return TaskCountDown(done.CountDown, index);
        case TaskCategory03::TurboEjectiongCount:
            return TaskTurboEjectiongCount(float(done.TurboEjectiongCount), index);
        case TaskCategory03::TriggerBoostCount: return TaskTriggerBoostCount(float(done.TriggerBoostCount), index);
        default: return false;
    }
}

// --- texts ----------------------------------------------------------------------------------------------------------

std::string TaskModule::StrReplace(const std::string& Str, int index, int stageId) {
    const taskData* task = TaskOf(ChapterManager::GetStageInfo(stageId), index);
    if (!task) return Str;
    std::string goal = ToText(task->m_TaskObjectiveValue01);
    std::string text = ReplaceAll(ReplaceAll(Phrasebook::Say(Str), "{n1}", ""), "{n}", goal);
    if (TaskCategory03(task->m_TaskObjectiveCategory03) == TaskCategory03::FinishTime)
        text = ReplaceAll(text, goal, TimeShow(task->m_TaskObjectiveValue01));
    text = ReplaceAll(ReplaceAll(text, "（", "("), "）", ")");
    // A remark goes with its brackets, up to the last closing one before the next remark.
    for (size_t open = text.find('('); open != std::string::npos;) {
        size_t next = text.find('(', open + 1), close = text.rfind(')', next);
        bool isRemark = close != std::string::npos && close > open;
        if (isRemark) text.erase(open, close - open + 1);
        open = text.find('(', isRemark ? open : open + 1);
    }
    return text;
}

std::string TaskModule::TimeShow(int time) { return time < 60 ? ToText(time) : ResultTime(uint32_t(time) * 1000); }

std::string TaskModule::ResultTime(uint32_t utime) {
    auto two = [](uint32_t number) { return PadLeft(ToText(number), 2); };
    return two(utime / 60000) + ":" + two(utime % 60000 / 1000) + ":" + two(utime % 1000 / 10);
}

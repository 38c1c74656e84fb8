#include "game/race/TaskModule.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/TableRows.h"
#include "game/tables/TaskTypes.h"

void TaskModule::Describe(ClassDescription<TaskModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("TaskShow", &TaskModule::TaskShow);
    about.Operation("TaskState", &TaskModule::TaskState);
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

bool TaskModule::TaskShow(int index) {
    const taskData* task = TaskOf(CurStageInfo(), index);
    return task && TaskState(task->m_TaskObjectiveCategory03, index);
}

bool TaskModule::TaskState(int state, int index) {
    const taskData* task = TaskOf(CurStageInfo(), index);
    auto race = RaceMode::instance()->RaceController();
    Ref<BaseCar> car = race && race->carObject ? race->carObject->GetComponent<BaseCar>() : nullptr;
    if (!task || !car) return false;
    const CarStatisticInfo& done = *car->CarRacingStatisticInfo();
    float goal = float(task->m_TaskObjectiveValue01);
    switch (TaskCategory03(state)) {
        case TaskCategory03::Ranking: return float(car->Rank()) <= goal;
        case TaskCategory03::FinishTime: return done.FinishTime <= goal;
        case TaskCategory03::DriftTimes: return float(done.DriftingCount) >= goal;
        case TaskCategory03::NitrogenInjectionTimes: return float(done.NitroLV1EjectingCount) >= goal;
        case TaskCategory03::SecondaryNitrogenInjectionTimes: return float(done.NitroLV2EjectingCount) >= goal;
        case TaskCategory03::LeapTimes: return float(done.JumpingCount) >= goal;
        case TaskCategory03::DriftDistance:
            return done.CurrentDriftingDist >= goal || done.MaxDistanceOneDrifting >= goal;
        case TaskCategory03::CurrentNitroLV1Time:
            return isLV1TimeTrue = isLV1TimeTrue || done.CurrentNitroLV1Time >= goal;
        case TaskCategory03::CurrentNitroLV2Time:
            return isLV2TimeTrue = isLV2TimeTrue || done.CurrentNitroLV2Time >= goal;
        case TaskCategory03::LeapOnceDistance:
            return done.CurrentJumpingDist >= goal || done.MaxDistanceOneJumping >= goal;
        case TaskCategory03::DriftTotalDistance: return done.AccumulateDistanceOnDrifting >= goal;
        case TaskCategory03::NitrogenInjectionTotalTime: return done.AccumulateTimeOnNitroLV1Ejecting >= goal;
        case TaskCategory03::SecondaryNitrogenInjectionTotalTime: return done.AccumulateTimeOnNitroLV2Ejecting >= goal;
        case TaskCategory03::LeapTotalDistance: return done.AccumulateDistanceOnJumping >= goal;
        case TaskCategory03::HitOtherCarRollOverCount: return float(done.HitOtherCarRollOverCount) >= goal;
        case TaskCategory03::CarDeadCount: return float(done.CarDeadCount) < goal;
        case TaskCategory03::HitCount: return float(done.HitCount) < goal;
        case TaskCategory03::CountDown: return done.CountDown < goal;
        case TaskCategory03::TurboEjectiongCount: return float(done.TurboEjectiongCount) >= goal;
        case TaskCategory03::TriggerBoostCount: return float(done.TriggerBoostCount) >= goal;
        default: return false;
    }
}

// --- texts ----------------------------------------------------------------------------------------------------------

std::string TaskModule::StrReplace(const std::string& Str, int index, int stageId) {
    const taskData* task = TaskOf(ChapterManager::GetStageInfo(stageId), index);
    if (!task) return Str;
    std::string goal = ToText(task->m_TaskObjectiveValue01);
    std::string text = ReplaceAll(ReplaceAll(Str, "{n1}", ""), "{n}", goal);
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

std::string TaskModule::TimeShow(int time) {
    if (time < 60) return ToText(time);
    return PadLeft(ToText(time / 60), 2) + ":" + PadLeft(ToText(time % 60), 2) + ":00";
}

std::string TaskModule::ResultTime(uint32_t utime) {
    auto two = [](uint32_t number) { return PadLeft(ToText(number), 2); };
    return two(utime / 60000) + ":" + two(utime % 60000 / 1000) + ":" + two(utime % 1000 / 10);
}

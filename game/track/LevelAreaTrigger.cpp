#include "game/track/LevelAreaTrigger.h"

#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/race/RaceBase.h"
#include "game/track/ItemBase.h"
#include "game/track/LapCollector.h"
#include "game/track/NpcLogic.h"

using Cond = TriggerEvent::Cond_Type;
using Host = TriggerEvent::Host_Type;
using Type = TriggerEvent::Event_TYPE;

void LevelAreaTrigger::Describe(ClassDescription<LevelAreaTrigger>& about) {
    about.Field("triggerEvents", &LevelAreaTrigger::triggerEvents);
}

void LevelAreaTrigger::InitTriggerArea() {
    for (TriggerEvent& e : triggerEvents) {
        e.triggeredCount = 0;
        if (!e.ctrlObjInfoList.empty())
            continue;  // a second race on the same track: what counts is how the level was made
        for (auto& object : e.ctrlObjList)
            if (object) e.ctrlObjInfoList.emplace_back(object);
    }
}

void LevelAreaTrigger::ResetTriggerArea() {
    hostStayTime.clear();
    for (TriggerEvent& e : triggerEvents) {
        e.triggeredCount = 0;
        for (auto& object : e.ctrlObjInfoList) object.ResetState();
    }
}

bool LevelAreaTrigger::hasOperate() const {
    return std::any_of(triggerEvents.begin(), triggerEvents.end(),
                       [](const TriggerEvent& e) { return e.mAreaTriggerType == Type::ActiveOperateIndicate; });
}

// --- who may do what ------------------------------------------------------------------------------------------------

BaseCar* LevelAreaTrigger::GetBaseCar(const Collider& collider) const {
    return collider.Owner().GetComponentInParents<BaseCar>().Get();
}

namespace {
/// Replayed cars count as what they replay; cars of other players and ghosts are nobody's host.
Host HostOf(const BaseCar& car) {
    switch (car.carType) {
        case CAR_TYPE::Local:
        case CAR_TYPE::LocalRecordCar: return Host::LocalPlayer;
        case CAR_TYPE::AIRacer:
        case CAR_TYPE::AIRecordCar: return Host::AIPlayer;
        case CAR_TYPE::NpcCar:
        case CAR_TYPE::NpcRecordCar: return Host::AINPC;
        default: return Host::All;
    }
}
}  // namespace

bool LevelAreaTrigger::IsHostAllowed(const TriggerEvent& e, BaseCar& car) const {
    Host host = HostOf(car);
    if (e.host != Host::All && e.host != host) return false;
    bool isOtherCar = host != Host::LocalPlayer && e.hostBaseCar && car.Place().Parent() != &e.hostBaseCar->Place();
    if (isOtherCar) return false;
    return e.lap == 0 || (car.GetLapCollector() && car.GetLapCollector()->matchStatus.lapCount == e.lap);
}

bool LevelAreaTrigger::CheckConditions(TriggerEvent& e, Cond c, Collider& other) {
    if ((e.totalTriggerCount != 0 && e.triggeredCount >= e.totalTriggerCount) || c != e.cond) return false;
    triggerObj = GetBaseCar(other);
    if (!triggerObj || !IsHostAllowed(e, *triggerObj)) return false;
    if (e.cond != Cond::Stay) return true;
    float& stayTime = hostStayTime[other.Owner().InstanceId()];
    if (stayTime >= float(e.condValue)) return true;
    stayTime += Time::FixedStep() * 1000;
    return false;
}

void LevelAreaTrigger::OnTriggerEnter(Collider& other) {
    if (other.Owner().Layer() != GameConfig::LayerCar) return;
    for (TriggerEvent& e : triggerEvents)
        if (CheckConditions(e, Cond::Enter, other)) ActiveTriggerEvent(e);
    hostStayTime[other.Owner().InstanceId()] = 0;
}

void LevelAreaTrigger::OnTriggerStay(Collider& other) {
    if (other.Owner().Layer() != GameConfig::LayerCar) return;
    for (TriggerEvent& e : triggerEvents) {
        if (!CheckConditions(e, Cond::Stay, other)) continue;
        ActiveTriggerEvent(e);
        hostStayTime[other.Owner().InstanceId()] = 0;
    }
}

void LevelAreaTrigger::OnTriggerExit(Collider& other) {
    if (other.Owner().Layer() != GameConfig::LayerCar) return;
    for (TriggerEvent& e : triggerEvents)
        if (CheckConditions(e, Cond::Exit, other)) ActiveTriggerEvent(e);
}

// --- what happens ---------------------------------------------------------------------------------------------------

void LevelAreaTrigger::ActiveTriggerEvent(TriggerEvent& e) {
    RaceBase* race = RaceBase::Current();
    bool isForView =
        e.mAreaTriggerType == Type::ActiveOperateIndicate || e.mAreaTriggerType == Type::UnActiveOperateIndicate;
    bool isSeen = isForView && race && race->evtOperateIndicate;  // the view may not be there yet
    if (e.ctrlObjInfoList.empty() && e.needCtrlObj() && !isSeen) return;
    auto forItems = [&](auto action) {
        for (auto& object : e.ctrlObjInfoList)
            if (ItemBase* item = object.Item()) action(*item);
    };
    auto setActive = [&](bool active) {
        for (auto& object : e.ctrlObjInfoList)
            if (object.obj) object.obj->SetActive(active);
    };
    auto setPaused = [&](bool paused) {
        for (auto& object : e.ctrlObjInfoList)
            if (NpcLogic* npc = object.NpcCar()) npc->isPause = paused;
    };
    bool isLesson = race && race->raceType == RaceType::eNoobGuideRace;
    switch (e.mAreaTriggerType) {
        case Type::EnterActive:
            forItems([](ItemBase& item) { item.EnterActive(static_cast<SceneObject*>(nullptr)); });
            break;
        case Type::EnterReady: forItems([](ItemBase& item) { item.EnterReady(); }); break;
        case Type::EnterDone: forItems([](ItemBase& item) { item.EnterDone(); }); break;
        case Type::ReadyOrDone: forItems([](ItemBase& item) { item.DoneReadyChange(); }); break;
        case Type::OpenLight:
        case Type::CloseLight:
            if (race) race->EnableAcceptSpotLight(e.mAreaTriggerType == Type::OpenLight);
            break;
        case Type::ActiveCtrlList: setActive(true); break;
        case Type::UnActiveCtrlList: setActive(false); break;
        case Type::ActiveOperateIndicate:
        case Type::UnActiveOperateIndicate:
            if (race) race->evtOperateIndicate(e.mAreaTriggerType == Type::ActiveOperateIndicate);
            break;
        case Type::StartNPCCar: setPaused(false); break;
        case Type::StopNPCCar: setPaused(true); break;
        case Type::HitStartOperate:
        case Type::HitStopOperate:
        case Type::StartDuidePost:
        case Type::StopDuidePost:
            if (isLesson) teach(e);
            break;
    }
    ++e.triggeredCount;
}

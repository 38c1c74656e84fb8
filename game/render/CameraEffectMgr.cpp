#include "game/render/CameraEffectMgr.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/BuffStateSystem.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/render/CameraRadialBlur.h"
#include "game/render/CameraTransformEffects.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

template <class Row>
auto FindIn(const OrderedMap<int32_t, Row>& table) {
    return [&table](int id) -> const BaseProtocol* { return table.Find(id); };
}

/// The numbers of a ";"-list; what is no number is left out.
std::vector<int> ReadIds(const std::string& text) {
    std::vector<int> ids;
    for (const std::string& part : Split(text, ';'))
        if (auto id = ParseInt(part)) ids.push_back(int(*id));
    return ids;
}
std::vector<float> ReadTimes(const std::string& text) {
    std::vector<float> times;
    for (const std::string& part : Split(text, ';'))
        if (auto time = ParseNumber(part)) times.push_back(float(*time));
    return times;
}

template <class Row>
std::vector<const Row*> ReadRows(const std::string& ids, const OrderedMap<int32_t, Row>& table) {
    std::vector<const Row*> rows;
    for (int id : ReadIds(ids))
        if (const Row* row = table.Find(id)) rows.push_back(row);
    return rows;
}

CameraEffectMgr* OfCurrentRace() {
    RaceState* race = RaceState::Current();
    return race && race->traceCameraObj ? race->traceCameraObj->GetComponent<CameraEffectMgr>().Get() : nullptr;
}

}  // namespace

CameraEffectMgr::CameraEffectMgr() = default;
CameraEffectMgr::~CameraEffectMgr() = default;

void CameraEffectMgr::Describe(ClassDescription<CameraEffectMgr>&) {}

// --- reading the tables ---------------------------------------------------------------------------------------------

void CameraEffectMgr::OnCreate() { smoothCamera = GetComponent<SmoothFollowCamera>(); }

void CameraEffectMgr::InitData() {
    if (hasInit) return;
    SetUpKinds();
    for (auto& [id, row] : ExcelData::Instance()->cameraEffectDataDic) ParseRow(row);
    if (smoothCamera) smoothCamera->SetCameraGroupCount(cameraGroupCount);
    hasInit = true;
}

void CameraEffectMgr::SetUpKinds() {
    auto set = [this](CAMERA_TYPE type, IUserOnRenderImage* effect, auto findRow) {
        kinds[size_t(type)] = {effect, findRow};
    };
    auto add = [&](CAMERA_TYPE type, std::unique_ptr<IUserOnRenderImage> effect, auto findRow) {
        set(type, ownEffects.emplace_back(std::move(effect)).get(), findRow);
    };
    const ExcelData& tables = *ExcelData::Instance();
    SmoothFollowCamera* camera = smoothCamera.Get();
    add(CAMERA_TYPE::CAMERA_DEFLECT, std::make_unique<CameraDeflectEffect>(camera),
        FindIn(tables.cameraDeflectDataDic));
    add(CAMERA_TYPE::CAMERA_DISTANCE, std::make_unique<CameraDistEffect>(camera), FindIn(tables.cameraDistDataDic));
    add(CAMERA_TYPE::CAMERA_FOV, std::make_unique<CameraFOVEffect>(camera), FindIn(tables.cameraFOVDataDic));
    add(CAMERA_TYPE::CAMERA_RUNNING_SHAKE, std::make_unique<CameraRandTimeShakeEffect>(camera),
        FindIn(tables.cameraShakeDataDic));
    add(CAMERA_TYPE::CAMERA_NITROGEN_SHAKE, std::make_unique<CameraShakeEffect>(camera),
        FindIn(tables.cameraShakeDataDic));
    CameraRadialBlur* blur = GetComponent<CameraRadialBlur>().Get();
    if (blur) blur->Inactive();
    set(CAMERA_TYPE::CAMERA_DYNAMIC_MOTION, blur, FindIn(tables.cameraMotionBlurDataDic));
}

void CameraEffectMgr::ParseRow(const cameraEffectData& row) {
    cameraGroupCount = std::max(cameraGroupCount, row.m_cameraGroup);
    const ExcelData& tables = *ExcelData::Instance();
    CameraExcelDataParsed parsed;
    parsed.effectData = &row;
    parsed.startStatus = ReadRows(row.m_triggerStartStatu, tables.cameraTriggerStatuDataDic);
    parsed.startConditions = ReadRows(row.m_triggerStartCond, tables.cameraTriggerCondDataDic);
    parsed.startRanges = ReadRows(row.m_triggerStartRange, tables.cameraTriggerRangeDataDic);
    parsed.endStatus = ReadRows(row.m_triggerEndStatu, tables.cameraTriggerStatuDataDic);
    parsed.endConditions = ReadRows(row.m_triggerEndCond, tables.cameraTriggerCondDataDic);
    std::vector<float> times = ReadTimes(row.m_effectTime);
    for (int cameraId : ReadIds(row.m_effectId))
        parsed.stages.push_back({cameraId, parsed.stages.size() < times.size() ? times[parsed.stages.size()] : 0});
    if (parsed.HasStartGroup() || parsed.HasEndGroup()) triggerGroupSet.push_back(std::move(parsed));
}

const BaseProtocol* CameraEffectMgr::GetCameraExcelData(CAMERA_TYPE cameraType, int cameraId) const {
    if (size_t(cameraType) >= kinds.size() || !kinds[size_t(cameraType)].findRow) return nullptr;
    return kinds[size_t(cameraType)].findRow(cameraId);
}

// --- the frame ------------------------------------------------------------------------------------------------------

void CameraEffectMgr::UpdateCameraEffect(BaseCar& carScript, CarDynamicSystem& physics, SmoothFollowCamera& camera) {
    smoothCamera = &camera;
    if (!carDync) carDync = &physics;
    CheckTiggerPerFrame(carScript);
    for (size_t i = cameraActivedList.size(); i-- > 0;) {
        IUserOnRenderImage* effect = cameraActivedList[i].userRender;
        if (IsLifeOver(cameraActivedList[i])) {
            effect->Inactive();
            cameraActivedList.erase(cameraActivedList.begin() + ptrdiff_t(i));
        } else {
            effect->OnUpdate(false, *this, *carDync);
        }
    }
}

void CameraEffectMgr::CheckTiggerPerFrame(const BaseCar& car) {
    if (!IsEnabled() || !hasInit) return;
    cameraAddList.clear();
    cameraDeleteList.clear();
    for (const CameraExcelDataParsed& parsed : triggerGroupSet) {
        if (parsed.effectData->m_cameraGroup != smoothCamera->CurrentCameraIdx()) continue;
        if (IsStartPassed(parsed, car))
            if (auto effect = CreatCameraEffect(parsed); effect && MakeRoomFor(*effect, cameraAddList, false))
                cameraAddList.push_back(*effect);
        if (IsEndPassed(parsed, car)) cameraDeleteList.push_back(&parsed);
    }
    for (const CameraExcelDataParsed* parsed : cameraDeleteList) EndCameraEffect(*parsed, cameraAddList, false);
    for (const CameraExcelDataParsed* parsed : cameraDeleteList) EndCameraEffect(*parsed, cameraActivedList, true);
    for (const CameraEffect& effect : cameraAddList) {
        if (!MakeRoomFor(effect, cameraActivedList, true)) continue;
        cameraActivedList.push_back(effect);
        effect.userRender->OnActive(effect.cameraRealEffectData);
        effect.userRender->OnUpdate(true, *this, *carDync);
    }
}

// --- triggers -------------------------------------------------------------------------------------------------------

bool CameraEffectMgr::IsStartPassed(const CameraExcelDataParsed& parsed, const BaseCar& car) const {
    if (!parsed.HasStartGroup()) return false;
    for (auto* row : parsed.startStatus)
        if (!IsStatusPassed(*row, car)) return false;
    for (auto* row : parsed.startConditions) {
        auto value = TestedValue(CONDITION_TYPE(row->m_condType), *carDync, &car, row->m_condValue);
        if (!value || !CheckConditionOperationPassed(*row, *value)) return false;
    }
    for (auto* row : parsed.startRanges) {
        auto value = TestedValue(CONDITION_TYPE(row->m_rangeCondType), *carDync, &car, row->m_rangeCondValue);
        if (!value || !CheckConditionOperationPassed(*row, *value)) return false;
    }
    return true;
}

bool CameraEffectMgr::IsEndPassed(const CameraExcelDataParsed& parsed, const BaseCar& car) const {
    if (!parsed.HasEndGroup()) return false;
    for (auto* row : parsed.endStatus)
        if (!IsStatusPassed(*row, car)) return false;
    for (auto* row : parsed.endConditions) {
        auto value = TestedValue(CONDITION_TYPE(row->m_condType), *carDync, &car, row->m_condValue);
        if (!value || !CheckConditionOperationPassed(*row, *value)) return false;
    }
    return true;
}

bool CameraEffectMgr::IsStatusPassed(const cameraTriggerStatuData& row, const BaseCar& car) const {
    const CarStateData& state = carDync->CarDataCurrentFrame();
    bool holds = false;
    switch (CAR_STATUS(row.m_statusType)) {
        case CAR_STATUS::DRIVE:
            holds = !state.isCarDrifting && !state.isCarEjectingNitro && !state.isCarEjectingNitro2 &&
                    !state.isCarOnCollision;
            break;
        case CAR_STATUS::TURN_AROUND: holds = state.carSteering > 0; break;
        case CAR_STATUS::DRIFTING: holds = state.isCarDrifting; break;
        case CAR_STATUS::NITROGEN: holds = state.isCarEjectingNitro; break;
        case CAR_STATUS::NITROGEN2: holds = state.isCarEjectingNitro2; break;
        case CAR_STATUS::FLY: holds = state.carRunningState == CarRunningState::eInAir; break;
        case CAR_STATUS::COLLISION: holds = state.isCarOnCollision; break;
        case CAR_STATUS::BUFF: {
            auto buff = car.buffStateSystem ? car.buffStateSystem->FindBuff(row.m_statusValue) : nullptr;
            holds = buff && !buff->IsDone();
            break;
        }
        case CAR_STATUS::TURBO: holds = state.isCarTurboActive; break;
        default: return false;
    }
    return holds == row.m_statusEnter;
}

std::optional<float> CameraEffectMgr::TestedValue(CONDITION_TYPE type, const CarDynamicSystem& physics,
                                                  const BaseCar* car, int buffId) const {
    auto runningTime = [this](CarRunningEventType event) {
        float time = GetRunningTime(event);
        return time == 0 ? std::nullopt : std::optional(time);
    };
    switch (type) {
        case CONDITION_TYPE::CONDITION_DRIVE: return physics.CarSpeedKMH();
        case CONDITION_TYPE::CONDITION_TURN_ROUND_SPEED: return physics.CurrentCarSteering();
        case CONDITION_TYPE::CONDITION_DRIFTING_TIME: return runningTime(CarRunningEventType::eEnterDrifting);
        case CONDITION_TYPE::CONDITION_NITROGEN_TIME: return runningTime(CarRunningEventType::eEnterNitroEjecting);
        case CONDITION_TYPE::CONDITION_NITROGEN2_TIME: return runningTime(CarRunningEventType::eEnterNitroEjectingLv2);
        case CONDITION_TYPE::CONDITION_FLY_TIME: return runningTime(CarRunningEventType::eEnterJumping);
        case CONDITION_TYPE::CONDITION_SPEED_LEVEL: return float(physics.CarDataCurrentFrame().speedLevel);
        case CONDITION_TYPE::CONDITION_BUFF_TIME: {
            auto buff = car && car->buffStateSystem ? car->buffStateSystem->FindBuff(buffId) : nullptr;
            return buff && !buff->IsDone() ? std::optional(buff->pastTime()) : std::nullopt;
        }
        default: return std::nullopt;
    }
}

bool CameraEffectMgr::CheckConditionOperationPassed(const cameraTriggerCondData& conditionData, float conditionValue) {
    float operand = conditionData.m_condOperationValue;
    switch (conditionData.m_condOperation) {
        case 1: return conditionValue > operand;
        case 2: return conditionValue >= operand;
        case 3: return conditionValue <= operand;
        case 4: return conditionValue < operand;
        case 6: return conditionValue != operand;
        default: return false;
    }
}

bool CameraEffectMgr::CheckConditionOperationPassed(const cameraTriggerRangeData& conditionData, float conditionValue) {
    return conditionData.m_rangeValueMin <= conditionValue && conditionValue <= conditionData.m_rangeValueMax;
}

void CameraEffectMgr::SetRunningTypeStartTime(CarRunningEventType runningType, float startTime) {
    runningTypeStartTime[runningType] = startTime;
}

float CameraEffectMgr::GetRunningTime(CarRunningEventType runningType) const {
    auto found = runningTypeStartTime.find(runningType);
    return found == runningTypeStartTime.end() || found->second == 0 ? 0 : float(Time::RealTime()) - found->second;
}

float CameraEffectMgr::GetRangeModePercent(const cameraTriggerRangeData& rangeData,
                                           const CarDynamicSystem& physics) const {
    float span = rangeData.m_rangeValueMax - rangeData.m_rangeValueMin;
    if (span <= 0) return 1;
    auto value = TestedValue(CONDITION_TYPE(rangeData.m_rangeCondType), physics, nullptr, 0);
    return value ? Clamp01((*value - rangeData.m_rangeValueMin) / span) : 0;
}

// --- the running effects --------------------------------------------------------------------------------------------

std::optional<CameraEffect> CameraEffectMgr::CreatCameraEffect(const CameraExcelDataParsed& parsed) const {
    CAMERA_TYPE type = CAMERA_TYPE(parsed.effectData->m_effectType);
    if (size_t(type) >= kinds.size() || disabledCameraSet.contains(type)) return std::nullopt;
    CameraEffect effect;
    effect.parsed = &parsed;
    effect.userRender = kinds[size_t(type)].userRender;
    effect.viewCameraId = smoothCamera->CurrentCameraIdx();
    if (!effect.userRender || parsed.stages.empty()) return std::nullopt;
    effect.cameraRealEffectData = {parsed.stages[0].cameraId,
                                   parsed.startRanges.empty() ? nullptr : parsed.startRanges.back(),
                                   GetCameraExcelData(type, parsed.stages[0].cameraId)};
    if (!effect.cameraRealEffectData.cameraData) return std::nullopt;
    return effect;
}

/// Removes what the new effect replaces. False, with the list as it was, when a more important one stands in its way.
bool CameraEffectMgr::MakeRoomFor(const CameraEffect& effect, EffectList& list, bool needActive) const {
    const cameraEffectData& row = *effect.parsed->effectData;
    auto isOfOtherView = [&](const CameraEffect& other) { return other.viewCameraId != effect.viewCameraId; };
    auto isRival = [&](const CameraEffect& other) {
        const cameraEffectData& otherRow = *other.parsed->effectData;
        return otherRow.m_effectType == row.m_effectType || otherRow.m_effectSlot == row.m_effectSlot;
    };
    for (const CameraEffect& other : list) {
        if (isOfOtherView(other)) continue;
        if (other.parsed == effect.parsed) return false;
        if (isRival(other) && other.parsed->effectData->m_effectpriority < row.m_effectpriority) return false;
    }
    for (size_t i = list.size(); i-- > 0;) {
        if (!isOfOtherView(list[i]) && !isRival(list[i])) continue;
        if (needActive) list[i].userRender->Inactive();
        list.erase(list.begin() + ptrdiff_t(i));
    }
    return true;
}

void CameraEffectMgr::EndCameraEffect(const CameraExcelDataParsed& parsed, EffectList& list, bool needActive) {
    for (size_t i = list.size(); i-- > 0;) {
        if (list[i].parsed != &parsed) continue;
        if (needActive) list[i].userRender->Inactive();
        list.erase(list.begin() + ptrdiff_t(i));
        return;
    }
}

/// Takes it one frame further, into its next stage if that is due.
bool CameraEffectMgr::IsLifeOver(CameraEffect& effect) const {
    const auto& stages = effect.parsed->stages;
    float lifeTime = stages[effect.curLevel].lifeTime;
    if (lifeTime <= 0) return false;
    effect.lifeTime += Time::FrameTime();
    if (effect.lifeTime <= lifeTime) return false;
    effect.lifeTime = 0;
    if (++effect.curLevel >= stages.size() || stages[effect.curLevel].cameraId < 0) return true;
    CAMERA_TYPE type = CAMERA_TYPE(effect.parsed->effectData->m_effectType);
    effect.cameraRealEffectData.cameraData = GetCameraExcelData(type, stages[effect.curLevel].cameraId);
    effect.userRender->OnActive(effect.cameraRealEffectData);
    return false;
}

// --- ending effects from outside ------------------------------------------------------------------------------------

void CameraEffectMgr::ResetCameraEffects() {
    if (CameraEffectMgr* current = OfCurrentRace()) current->ResetActivedCameraEffects();
}

void CameraEffectMgr::ResetActivedCameraEffects() {
    for (CameraEffect& effect : cameraActivedList) effect.userRender->Inactive();
    cameraActivedList.clear();
}

void CameraEffectMgr::DeleteCameraEffectByType(CAMERA_TYPE cameraType) {
    std::erase_if(cameraActivedList, [&](CameraEffect& effect) {
        if (CAMERA_TYPE(effect.parsed->effectData->m_effectType) != cameraType) return false;
        effect.userRender->Inactive();
        return true;
    });
}

void CameraEffectMgr::EnableCameraType(CAMERA_TYPE cameraType, bool enabled) {
    if (enabled) {
        disabledCameraSet.erase(cameraType);
    } else if (disabledCameraSet.insert(cameraType).second) {
        if (CameraEffectMgr* current = OfCurrentRace()) current->DeleteCameraEffectByType(cameraType);
    }
}

void CameraEffectMgr::OnDestroyed() { ResetActivedCameraEffects(); }

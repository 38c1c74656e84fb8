#include "game/race/RaceBase.h"

#include "engine/assets/Assets.h"
#include "engine/audio/SoundEmitter.h"
#include "engine/classes/Describe.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/NetSyncInfo.h"
#include "game/cars/RecordModel.h"
#include "game/cars/looks/CarEmissionManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"
#include "game/net/NetMsgService.h"
#include "game/race/PVEDialogModule.h"
#include "game/race/RaceMode.h"
#include "game/render/Minimap.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/render/WeatherModule.h"
#include "game/shop/ChapterManager.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "game/track/WayPointManager.h"

using namespace AudioSounds;

float RaceBase::raceLoadingTime = 0;

RaceBase::RaceBase() : RaceState(RaceType::eSingleRace) {}
RaceBase::~RaceBase() = default;

void RaceBase::Describe(ClassDescription<RaceBase>& about) {
    about.ForScripts();
    about.Property("CurrentRaceStatus", &RaceBase::CurrentRaceStatus, &RaceBase::SetCurrentRaceStatus);
    about.Property("RaceTime", &RaceBase::RaceTime, &RaceBase::SetRaceTime);
    about.Property("RacePlaySpeedScale", &RaceBase::RacePlaySpeedScale, &RaceBase::SetRacePlaySpeedScale);
    about.Property("LevelMgr", &RaceBase::LevelMgr);
    about.Property("WayPointMgr", &RaceBase::WayPointMgr);
    about.State("raceType", &RaceBase::raceType);
    about.State("carList", &RaceBase::carList);
    about.State("rankCarList", &RaceBase::rankCarList);
    about.State("carObject", &RaceBase::carObject);
    about.State("localCarScript", &RaceBase::localCarScript);
    about.State("isPlaying", &RaceBase::isPlaying);
    about.State("isMatchOver", &RaceBase::isMatchOver);
    about.State("evtStartRacing", &RaceBase::evtStartRacing);
    about.State("evtMatchOver", &RaceBase::evtMatchOver);
    about.Operation("IsNetworkControlRace", &RaceBase::IsNetworkControlRace);
    about.Operation("PauseRace", &RaceBase::PauseRace);
    about.Operation("ResumeRace", &RaceBase::ResumeRace);
    about.Operation("RestartRace", &RaceBase::RestartRace);
}

WayPointManager* RaceState::WayPointMgr() const { return wpm.Get(); }
LevelManager* RaceState::LevelMgr() const { return levelMgr.Get(); }

// --- states ---------------------------------------------------------------------------------------------------------

void RaceBase::SetCurrentRaceStatus(RaceStatus status) {
    if (raceStatus == status) return;
    raceStatus = status;
    OnRaceStatusChange(status);
}

void RaceBase::OnRaceStatusChange(RaceStatus status) {
    switch (status) {
        case RaceStatus::eAwake: OnRaceAwake(); break;
        case RaceStatus::ePrepareForStart: OnRacePrepareForStart(); break;
        case RaceStatus::eStartCountDown: OnRaceStartCountDown(); break;
        case RaceStatus::eRacingContinue:
            OnRaceRacingContinue();
            if (traceCamera) traceCamera->PlayDOFAnimation();
            break;
        case RaceStatus::eRaceOver: OnRaceOver(); break;
        case RaceStatus::eNone:
        case RaceStatus::eRaceStartAnimation: break;
    }
}

bool RaceBase::IsNetworkControlRace() const {
    if (!GameConfig::Instance()->UseNetWork) return false;
    switch (raceType) {
        case RaceType::eTestRace:
        case RaceType::eRecordRace:
        case RaceType::eSingleRace:
        case RaceType::ePVERace:
        case RaceType::eNoobGuideRace:
        case RaceType::eGhostTrainRace:
        case RaceType::eAutoTestGhostRace: return false;
        default: return true;
    }
}

void RaceBase::Update() {
    switch (raceStatus) {
        case RaceStatus::eAwake: RaceAwakeUpdate(); break;
        case RaceStatus::ePrepareForStart: PrepareForStartUpdate(); break;
        case RaceStatus::eStartCountDown: StartCountDownUpdate(); break;
        case RaceStatus::eRacingContinue: RacingContinueUpdate(); break;
        case RaceStatus::eRaceOver: RaceOverUpdate(); break;
        case RaceStatus::eNone:
        case RaceStatus::eRaceStartAnimation: break;
    }
    UpdateSpotLight();
    UpdateRoadBlurMotionFactors();
    WeatherModule::instance()->Update();
}

void RaceBase::OnInitCompleted() { SetCurrentRaceStatus(RaceStatus::ePrepareForStart); }
void RaceBase::OnRacePrepareForStart() {
    start.Stop();  // a restart may come while the last start still counts down
    start = Run(StartRace());
}

void RaceBase::OnRaceStartCountDown() {
    CountDown = startCountDownTimeLength;
    SetCarOnPrepareOrCountDown(false);
    if (carObject) carObject->GetComponent<BaseCar>()->OpenExhaust(true);
    evtStartCountDown();
}

void RaceBase::StartCountDownUpdate() {
    PVEDialogModule& dialog = *PVEDialogModule::instance();
    if (RaceMode::instance()->CurRaceType == RaceType::ePVERace && !dialog.m_finishBeginDialog &&
        dialog.HasStartDialog())
        return;
    CountDown -= Time::FrameTime();
    if (CountDown <= 0) {
        if (!IsNetworkControlRace()) SetCurrentRaceStatus(RaceStatus::eRacingContinue);
        return;
    }
    int second = int(std::ceil(CountDown));
    if (second == CountDownInt) return;
    CountDownInt = second;
    if (carObject) carObject->GetComponent<BaseCar>()->OpenExhaust(true);
}

void RaceBase::OnRaceRacingContinue() {
    if (carObject) carObject->GetComponent<BaseCar>()->OpenExhaust(false);
    StartCarEngine();
    PlayBgm(false);
    raceFrame = 0;
    RecordModel& recorder = *RecordModel::instance();
    auto& stage = RaceMode::instance()->CurStageInfo;
    if (RaceMode::instance()->CurRaceType != RaceType::eRecordRace || recorder.recordTestData)
        recorder.StartRecord(stage ? stage->StageId() : -1);
}

void RaceBase::StartCarEngine() {
    raceTime = 0;
    SetCarOnPrepareOrCountDown(true);
    for (auto& car : std::vector(carList)) {
        if (!car) continue;
        if (car->GetCarDriveController()) car->GetCarDriveController()->StartCarRun();
        if (LapCollector* laps = car->GetLapCollector())
            laps->OnStartRace([this](BaseCar& finished) { OnCarRaceOver(finished); });
    }
    isPlaying = true;
    NetMsgService::SendLogToServer(2, "车辆在比赛中正式启动！！！");
    evtStartRacing();
}

void RaceBase::RacingContinueUpdate() {
    if (isPlaying) {
        raceTime += Time::FrameTime();
        ++raceFrame;
    }
    RefreshRaceRank();
}

void RaceBase::OnCarRaceOver(BaseCar& carScript) { carScript.OnRaceOver(); }

void RaceBase::OnRaceOver() {
    isMatchOver = true;
    evtMatchOver();
    SetCarOnRaceOver(true);
    if (!localCarScript || !localCarScript->IsRecord()) RecordModel::instance()->StopRecord(true);
    NetSyncInfo::Report();
}

void RaceBase::RaceOverUpdate() {
    for (auto& car : carList)
        if (car && !car->IsRecordCar()) RollOut(*car);
}

/// To a halt before the first corner.
void RaceBase::RollOut(BaseCar& car) {
    constexpr float slowing = 0.6f;  // share of the speed that goes in a second
    car.SetCarVelocity(car.GetCarVelocity() * std::max(0.0f, 1 - slowing * Time::FrameTime()));
}

// --- all cars at once -----------------------------------------------------------------------------------------------

void RaceBase::SetCarOnPrepareOrCountDown(bool enableComps) {
    for (auto& car : carList)
        if (car) car->SetCarOnPrepareOrCountDown(enableComps);
}
void RaceBase::SetCarEnable(bool enabled) {
    for (auto& car : carList)
        if (car) car->SetCarEnable(enabled);
}
void RaceBase::SetCarOnRestartRace() {
    for (auto& car : carList)
        if (car) car->SetCarOnRestartRace();
}
void RaceBase::SetCarOnRaceOver(bool forceStop) {
    for (auto& car : carList)
        if (car && (forceStop || car->IsCarMatchOver())) car->OnRaceOver();
}
void RaceBase::ResetCarWeatherParticles() {
    for (auto& car : carList)
        if (car) car->CloseAllWeatherParticles();
}

// --- again, and away ------------------------------------------------------------------------------------------------

void RaceBase::RestartRace() {
    raceLoadingTime = float(Time::RealTime());
    SetCurrentRaceStatus(RaceStatus::eNone);
    PrepareCarsForStart();
    SetCarOnRestartRace();  // statistics, laps and nitro of the last attempt
    for (auto& car : std::vector(carList))
        if (car) car->Update();
    isPlaying = false;
    if (RaceMode::instance()->CurRaceType != RaceType::ePVERace) SetCurrentRaceStatus(RaceStatus::ePrepareForStart);
}

RoutineHandle RaceBase::Run(Routine routine) {
    std::erase_if(routines, [](auto& earlier) { return !earlier.IsRunning(); });
    return routines.emplace_back(SceneHost::Instance()->StartRoutine(std::move(routine)));
}

void RaceBase::Reset() {
    for (RoutineHandle& routine : std::exchange(routines, {}))
        routine.Stop();  // the race may be left while it is built
    for (auto& car : carList) {
        if (!car) continue;
        std::string bundle = "car/" + car->CarPrefab;
        car->Owner().Destroy();
        Assets::Unload(bundle);
    }
    carList.clear();
    rankCarList.clear();
    if (levelMgr) levelMgr->Clear();
    if (carObject) carObject->Destroy();
    carObject = nullptr;
    localCarScript = nullptr;
    if (miniMap) miniMap->OnDestroy();
    miniMap.reset();
    endPointFxObj = nullptr;
    if (traceCameraObj)
        if (Ref<SoundEmitter> music = traceCameraObj->GetComponent<SoundEmitter>();
            music && AudioCommon::IsValidEvent(music->EventPath()))
            music->Stop();
    if (traceCamera) traceCamera->EnableCamera(false);
    traceCameraObj = nullptr;
    traceCamera = nullptr;
    wpm = nullptr;
    levelMgr = nullptr;
    isPlaying = isPause = initCompleted = false;
    SetCurrentRaceStatus(RaceStatus::eNone);
    Kaiju = nullptr;
    raceTime = 0;
    raceFrame = 0;
    for (auto& material : lstAcceptSpotLightMaterial) material->SetKeyword("SPOTLIGHT_ON", false);
    CarEmissionManager::instance()->Clear();
    lstAcceptSpotLightMaterial.clear(), lstWetRoadMaterial.clear(), lstRoadMaterial.clear();
}

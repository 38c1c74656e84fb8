#include "game/cars/BaseCar.h"

#include "engine/base/Text.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/EventTrigger.h"
#include "game/cars/BuffStateSystem.h"
#include "game/cars/CarAIStrategy.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarOperateFeedbackSystem.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/cars/LocalCarDrive.h"
#include "game/cars/RecordModel.h"
#include "game/cars/collision/CarCarCollision.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/CarGlassReflection.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/player/RacePlayerManager.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/render/WeatherModule.h"
#include "game/track/LapCollector.h"

using namespace AudioSounds;

BaseCar::BaseCar()
    : simInput(std::make_shared<SimInput>()),
      deadAndReborn(std::make_shared<DeadAndReborn>()),
      buffStateSystem(std::make_shared<BuffStateSystem>()),
      carShowSys(std::make_shared<CarShowSystem>()),
      carStatisticInfo(std::make_shared<CarStatisticInfo>()),
      carOperateFeedbackSystem(std::make_unique<CarOperateFeedbackSystem>()) {}

BaseCar::~BaseCar() = default;

// --- the frame ------------------------------------------------------------------------------------------------------

void BaseCar::Update() {
    RaceState* race = RaceState::Current();
    if (!race || !race->isPlaying) {
        if (carDync) carDync->ForceCarRigidStop();
        return;
    }
    if (race->IsPause()) return;

    ProfileSample sample("BaseCar.Update");
    float dt = Time::FrameTime() * race->RacePlaySpeedScale();
    if (bIsRaceCar) UpdateRaceCar(*race, dt);
    else if (IsNpc()) UpdateNpcCar(dt);

    UpdateCarShadow();
    UpdateCarEvents();
    if (IsLocalCar && cameraEffMgr) cameraEffMgr->UpdateCameraEffect(*this, *carDync, *smoothCamera);
    carOperateFeedbackSystem->UpdateOperateFeedback();
    if (isOffLine) UpdateCarOffLine(dt);
    if (IsGhostCar) UpdateGhostFade(*race);
}

void BaseCar::UpdateRaceCar(RaceState& race, float dt) {
    UpdateDeadAndReborn();
    UpdateCarDriveCtrl();
    UpdateCarRecord(race);
    if (GameConfig::Instance()->useForceForCalculate) UpdateForceModel(dt);
    else UpdateCarPhysic(dt);
    if (carCarCollision) carCarCollision->Update(dt);
    UpdateWheelGroundMaterial();
    UpdateLapCollector(dt);
    buffStateSystem->DoUpdate();
    if (isFallingBack) FallBackToTopSpeed(dt);
    if (enableDynamicEnvMap && carGlassRefl) carGlassRefl->Update();
    if (carDync) carDync->ProcessRenderFrameUpdate(dt);
    if (carFxCtrl) carFxCtrl->ProcessRenderFrameUpdate(dt);
    UpdateWeatherParticlesBySpeed();
    carShowSys->UpdateFrame();
    if (!carLapCollector || !carLapCollector->isMatchOver) carStatisticInfo->Update(*this);
}

void BaseCar::UpdateNpcCar(float dt) {
    if (carDync && carFxCtrl) {
        UpdateCarDriveCtrl();
        UpdateNpcCarPhysic(dt);
        if (carCarCollision) carCarCollision->Update(dt);
        carDync->ProcessRenderFrameUpdate(dt);
        carFxCtrl->ProcessRenderFrameUpdate(dt);
    }
    carShowSys->UpdateFrame();
}

void BaseCar::UpdateCarDriveCtrl() {
    ProfileSample sample("BaseCarUpdateDriveCtrl");
    if (!carDriveCtrl) return;
    CarDriveController& keys = *carDriveCtrl;
    keys.UpdateFrame();
    if (carDync) {
        if (!keys.active && keys.currentDriveObj) keys.currentDriveObj->Reset();
        carDync->SetKeyState(keys.HasLeft(), keys.HasRight(), keys.HasBrake(), keys.HasHandBrake(), keys.HasThrottle(),
                             keys.HasNitro(), keys.HasTurbo());
    }
    if (CarPhxBehaviour && GameConfig::Instance()->useForceForCalculate)
        CarPhxBehaviour->SetInputState(keys.HasLeft(), keys.HasRight(), keys.HasBrake(), keys.HasHandBrake(),
                                       keys.HasThrottle(), keys.HasNitro(), keys.HasTurbo());
}

void BaseCar::UpdateCarRecord(RaceState& race) {
    ProfileSample sample("BaseCarUpdateCamFxAndRecord");
    RecordModel& recorder = *RecordModel::instance();
    if (!recorder.IsStartRecord()) return;
    if (!IsRecordCar()) recorder.RecordPlayerData(*this, race.raceFrame, RaceIndex);
    else if (recorder.recordTestData) recorder.RecordRecordPlayerData(*this, race.raceFrame, RaceIndex);
}

void BaseCar::UpdateCarPhysic(float timeDelta) {
    if (!carDync) return;
    if (carCollisionProcessor) carCollisionProcessor->ProcessFixedFrameUpdate();
    ProfileSample sample("BaseCar.UpdateCarPhysic");
    ++carDync->frameID;
    carDync->UpdateCarPhysic(timeDelta);
}

void BaseCar::UpdateNpcCarPhysic(float timeDelta) {
    if (carCollisionProcessor) carCollisionProcessor->ProcessFixedFrameUpdate();
    ProfileSample sample("BaseCar.UpdateCarPhysic");
    ++carDync->frameID;
    carDync->UpdateNoneRaceCarPhysic(timeDelta);
}

void BaseCar::UpdateForceModel(float timeDelta) {
    if (!CarPhxBehaviour) return;
    CarPhxBehaviour->UpdatePyx(int(timeDelta * 1000));
    if (!carDync) return;
    carDync->SetCarSpeed(CarPhxBehaviour->CarDataState().Speed);
    carDync->SetCarSpeedKMH(CarPhxBehaviour->CarDataState().SpeedKMH);
}

void BaseCar::UpdateCarShadow() {
    ProfileSample sample("BaseCar.UpdateCarShadow");
    if (carShadowTrans && carDync) carShadowTrans->SetActive(!carDync->IsCarRealInAir());
}

/// Hidden for half a second, shown for the next.
void BaseCar::UpdateCarOffLine(float dt) {
    offLineTimeLength += dt;
    SetCarVisiable(int(offLineTimeLength * 2) % 2 == 1);
}

void BaseCar::UpdateGhostFade(RaceState& race) {
    if (!race.localCarScript || race.localCarScript.Get() == this) return;
    float distance = Distance(Place().Position(), race.localCarScript->Place().Position());
    bool isNear = distance < 8;
    if (carShowSys->IsCarAlphaEnable() != isNear) carShowSys->SetCarAlphaEnable(isNear);
    if (isNear) carShowSys->SetCarAlphaValue(Clamp01(distance / 5));
}

// --- through a race -------------------------------------------------------------------------------------------------

void BaseCar::InitCarPhysics() {
    carDync = GetComponent<CarDynamicSystem>();
    if (carDync) {
        carDync->SetEnabled(true);
        carDync->Init();
        InitCarPhysicData();
    }
    if (!carFxCtrl) carFxCtrl = std::make_shared<CarEffectController>();
    carFxCtrl->Init(*this);
    if (!GameConfig::Instance()->useForceForCalculate) return;
    CarPhxBehaviour = GetComponent<CarPhysicBehaviour>();
    if (CarPhxBehaviour) CarPhxBehaviour->Init(*this);
    else Log::Error("error!" + Owner().Name() + " function: InitCarPhysics");
}

namespace {
/// Tuning without which a car stands on the track, or sinks into it, and nothing else says why.
void ReportWhatKeepsItStill(CarDynamicSystem& physics) {
    const std::string& name = physics.Owner().Name();
    if (physics.SpeedCurveData().speedLevels.empty())
        Log::Error("car " + name + " has no speed levels: it cannot accelerate");
    if (physics.CollisionData().collideReboundLayerFilter == 0)
        Log::Error("car " + name + " has an empty collideReboundLayerFilter: it finds neither ground nor walls");
}
}  // namespace

void BaseCar::StartRace() {
    bIsRaceCar = true;
    if (carDync) {
        carDync->StopCarTween();
        carDync->CarDataCurrentFrame().carNitroVolumeRemain = carDync->NitroData().nitroBottle.nitroVolumeSize;
        ReportWhatKeepsItStill(*carDync);
    } else {
        Log::Error("车辆 " + Owner().Name() + " 缺乏CarDynamicSystem组件");
    }
    if (Ref<RigidBody> body = GetComponent<RigidBody>()) {
        body->SetKinematic(false);
        body->SetUseGravity(false);
    }
    if (carType == CAR_TYPE::Local)
        if (auto* player = dynamic_cast<LocalCarDrive*>(GetCarDrive())) player->ResetUISignals();
    if (carDync && carDriveCtrl) carDync->SetForceStopOnRoad(carDriveCtrl->ForceStopOnRoad);

    RaceState* race = RaceState::Current();
    if (race && race->traceCameraObj) {
        smoothCamera = race->traceCameraObj->GetComponent<SmoothFollowCamera>();
        cameraEffMgr = race->traceCameraObj->GetComponent<CameraEffectMgr>();
    }
    if (carDriveCtrl) carDriveCtrl->active = false;
    if (carDync) carDync->SetAcceptInput(false);

    bool useWeather = false;
    if (carLapCollector) {
        carLapCollector->SetEnableTonemapping();
        useWeather = carLapCollector->GetDefaultUseWeather();
    }
    if (race && race->localCarScript == Ref<BaseCar>(this)) WeatherModule::instance()->EnabledWeather(useWeather);
    if (carFxCtrl) carFxCtrl->UpdateWeatherParticlesActiveState(curGroundMat, useWeather);

    if (Place().Find("EnvironmentRefl")) {
        if (!carGlassRefl) carGlassRefl = std::make_unique<CarGlassReflection>();
        carGlassRefl->Init(Owner());
    }
    auto sky = useWeather ? WeatherModule::instance()->GetSkyBox() : nullptr;
    if (!sky && carLapCollector) sky = carLapCollector->GetDefaultTexture(matId);
    SetReflectionMap(sky);
    carShowSys->SetReflectionCubeRotate(reflectCubeRotate);
    posOnStartRace = Place().Position();
    rotOnstartRace = Place().Rotation();
}

void BaseCar::SetInputEnabled(bool enabled) {
    if (carLapCollector) carLapCollector->matchStatus.active = enabled;
    if (carDriveCtrl) carDriveCtrl->active = enabled;
    if (carDync) carDync->SetAcceptInput(enabled);
}

void BaseCar::SetCarOnPrepareOrCountDown(bool enableComps) {
    SetInputEnabled(enableComps);
    enableAutoAcceralate = enableComps;
}

void BaseCar::SetCarEnable(bool bEnable) {
    if (RigidBody* body = GetCarRigidbody()) body->SetKinematic(!bEnable);
    if (carDync) carDync->SetEnabled(bEnable);
    SetInputEnabled(bEnable);
}

void BaseCar::SetCarOnRestartRace() {
    if (carLapCollector) carLapCollector->Restart();
    if (carDriveCtrl) carDriveCtrl->active = false;
    SetCarVisiable(true);  // as long as it knows that it was hidden
    *deadAndReborn = {};
    if (carDync) {
        carDync->SetAcceptInput(false);
        carDync->ForceStopDriftingAndNitro(true, true, true, true);
        carDync->CarDataCurrentFrame().carNitroVolumeRemain = 1;
    }
    carStatisticInfo->Reset();
}

void BaseCar::OnRaceOver() {
    SetInputEnabled(false);
    if (CarPhxBehaviour && GameConfig::Instance()->useForceForCalculate)
        CarPhxBehaviour->CarPhysicSys().AddOneStateRun(eStop);
    buffStateSystem->StopAll();
    if (!IsRecordCar()) RecordModel::instance()->RecordPlayerRaceOver(*this, RaceIndex);
}

void BaseCar::OnLeave() {
    SetInputEnabled(false);
    SetIsCarOffLine(true);
    Log::Info("【" + PlayerName + " Leave！】" + ToText(CarId) + "isOffLine:" + ToText(isOffLine));
}

void BaseCar::OnJoin() {
    SetInputEnabled(true);
    SetIsCarOffLine(false);
    Log::Info("【" + PlayerName + " Join！】" + ToText(CarId) + "isOffLine:" + ToText(isOffLine));
}

void BaseCar::SetIsCarOffLine(bool value) {
    isOffLine = value;
    if (value) offLineTimeLength = 0;
    CarCarCollision::SetCarCarCollisionEnable(*this, !value);
    if (!value) SetCarVisiable(true);
}

void BaseCar::SetCarVisiable(bool bVisiable) {
    if (deadAndReborn->showModel == bVisiable) return;
    deadAndReborn->showModel = bVisiable;
    if (!carDync) return;
    for (auto& model : carDync->LodTransList())
        if (model) model->SetActive(bVisiable);
}

void BaseCar::CreateCarDriveController() {
    if (!carDriveCtrl) carDriveCtrl = CarDriveController::CreateCarController(*this);
}

// --- engine callbacks -----------------------------------------------------------------------------------------------

void BaseCar::OnStart() {
    carShadowTrans = Place().Find("Car_Shadow");
    if (bIsRaceCar || GetComponent<EventTrigger>()) return;
    if (!carClickEvent) carClickEvent = [](PointerData&) {};
    Owner().AddComponent<EventTrigger>().AddListener(PointerEventKind::PointerClick, carClickEvent);
}

void BaseCar::OnDestroyed() {
    curGroundMat = nullptr;
    if (carGlassRefl) carGlassRefl->Clear();
    carGlassRefl.reset();
    if (carFxCtrl) carFxCtrl->Clear();
    carShowSys->OnDestroy();
    if (carCollisionProcessor) carCollisionProcessor->Destroy();
    carCollisionProcessor.reset();
    carOperateFeedbackSystem->ClearOperateFeedback();
    AudioCommon::UnLoadBankAssetBundle("Car_" + CarPrefab);
    if (carDriveCtrl) carDriveCtrl->OnDestroy();
}

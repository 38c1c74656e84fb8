// The car as the one handle that the rest of the game holds: small operations that read its parts or hand a call on.
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/EventTrigger.h"
#include "game/cars/BaseCar.h"
#include "game/cars/BuffStateSystem.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/cars/collision/CarCarCollision.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/CarEmissionManager.h"
#include "game/cars/looks/CarGlassReflection.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/core/SceneHost.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/physics/CarSurroundings.h"
#include "game/player/RacePlayerManager.h"
#include "game/render/SmoothFollowCamera.h"

using CarSurroundings::UsesForceModel;

BaseCar::BaseCarAction BaseCar::CarLoadComplete;

void BaseCar::Describe(ClassDescription<BaseCar>& about) {
    about.Order(10);  // after the game manager, before the level and the cameras
    about.ForScripts();
    about.Field("carType", &BaseCar::carType);
    about.Field("readDataFromPatch", &BaseCar::readDataFromPatch);
    about.Field("reflectCubeRotate", &BaseCar::reflectCubeRotate);
    about.Field("simInput", &BaseCar::simInput);
    about.Needed();
    about.Field("deadAndReborn", &BaseCar::deadAndReborn);
    about.Needed();
    about.Field("bIsRaceCar", &BaseCar::bIsRaceCar);
    about.Field("CarId", &BaseCar::CarId);
    about.Field("IsLocalCar", &BaseCar::IsLocalCar);
    about.State("pdbid", &BaseCar::pdbid);
    about.State("drivingDist", &BaseCar::drivingDist);
    about.State("bLightEnable", &BaseCar::bLightEnable);
    about.State("carClickEvent", &BaseCar::carClickEvent);
    about.State("buffStateSystem", &BaseCar::buffStateSystem);
    about.Needed();
    about.Field("carFxCtrl", &BaseCar::carFxCtrl);
    about.State("enableAutoAcceralate", &BaseCar::enableAutoAcceralate);
    about.State("raceCarRankText", &BaseCar::raceCarRankText);
    about.State("EnableAutoDrive", &BaseCar::EnableAutoDrive);
    about.State("BattlePosition", &BaseCar::BattlePosition);
    about.State("BornID", &BaseCar::BornID);
    about.State("MultiRecFramesID", &BaseCar::MultiRecFramesID);
    about.State("CarPrefab", &BaseCar::CarPrefab);
    about.State("PlayerName", &BaseCar::PlayerName);
    about.State("CarNetInfo", &BaseCar::CarNetInfo);
    about.State("RaceIndex", &BaseCar::RaceIndex);
    about.State("CarPhxBehaviour", &BaseCar::CarPhxBehaviour);
    about.Property("ShowRearviewMirror", &BaseCar::ShowRearviewMirror, &BaseCar::SetShowRearviewMirror);
    about.Property("CarRacingStatisticInfo", &BaseCar::CarRacingStatisticInfo);
    about.Property("MirrorTexture", &BaseCar::MirrorTexture);
    about.Property("Rank", &BaseCar::Rank);
    about.Property("RankScore", &BaseCar::RankScore);
    about.Property("CarMaterLength", [](BaseCar& car) { return car.carShowSys->CarMaterLength(); });
    about.Property("CarGlassLength", [](BaseCar& car) { return car.carShowSys->CarWindownLength(); });
    static std::string carPath = "Cars/";
    about.StaticVariable("CAR_PATH", &carPath);
    about.StaticProperty(  // the event itself, so that scripts can add and remove their functions
        "CarLoadComplete",
        [] {
            return Value(std::shared_ptr<Container>(
                std::make_shared<DelegateView<Ref<SceneObject>>>(BaseCar::CarLoadComplete, Value())));
        },
        [](const Value& functions) { BaseCar::CarLoadComplete = Convert<BaseCarAction>::From(functions, nullptr); });
    // Scripts may name the kind of a callback that they hand over; the function serves as it is.
    for (const char* kind : {"CarRunningEventHandler", "LoadCarDoneCallback", "BaseCarAction"})
        about.StaticOperation(kind, [](Value function) { return function; });

    about.Operation("Update", &BaseCar::Update);
    about.Operation("InitGarageCar", &BaseCar::InitGarageCar);
    about.Operation("WaitDestroyCar", &BaseCar::WaitDestroyCar);
    about.Operation("GetCarCarCollision", [](BaseCar& car) { return car.carCarCollision; });
    about.Operation("GetCarDamage", [](BaseCar&) { return Value(); });
    about.Operation("RegistCarRunningEvt", [](BaseCar& car, Delegate<Ref<BaseCar>, CarRunningEventType> listener) {
        car.RegistCarRunningEvt(
            [listener](BaseCar& announcing, CarRunningEventType event) { listener(&announcing, event); });
    });
    about.Operation("GetCarDrivingDistance", &BaseCar::GetCarDrivingDistance);
    about.Operation("SetCarOutlook", &BaseCar::SetCarOutlook);
    about.Operation("GetCarDefault", &BaseCar::GetCarDefault);
    about.Operation("GetCarSkinRefitUnlockCondition", [](BaseCar& car, int part, int a, int b) {
        return car.carShowSys->GetSingleCondition(part, a, b);
    });
    about.Operation("CarColorLength",
                    [](BaseCar& car, int material) { return car.carShowSys->CarColorLength(material); });
    about.Operation("MaterialName", [](BaseCar& car, int index) { return car.carShowSys->MaterialName(index); });
    about.Operation("ColourName",
                    [](BaseCar& car, int material, int color) { return car.carShowSys->ColourName(material, color); });
    about.Operation("GlassName", [](BaseCar& car, int index) { return car.carShowSys->GlassName(index); });
    about.Operation("NpartId", [](BaseCar& car, int module) { return car.carShowSys->CurOutlookData(module); });
    about.Operation("GetCarShowSystem", &BaseCar::GetCarShowSystem);
    about.Operation("GetLODBodyMaterial", [](BaseCar&, int) { return Value(); });
    about.Operation("SwitchCarLight", &BaseCar::SwitchCarLight);
    about.Operation("IsCarLoaded", [](BaseCar&) { return true; });  // a destroyed car does not get here
    about.StaticOperation("IsCarLoaded", [](Ref<SceneObject> car) { return car && car->GetComponent<BaseCar>(); });
    about.Operation("OnCarClick", [](BaseCar&, Ref<SceneObject>) {});
    about.Operation("SetCarOnPrepareOrCountDown", &BaseCar::SetCarOnPrepareOrCountDown);
    about.Operation("SetCarOnRestartRace", &BaseCar::SetCarOnRestartRace);
    about.Operation("SetCarEnable", &BaseCar::SetCarEnable);
    about.Operation("SetCarSoundEnable", [](BaseCar&, bool) {});
    about.Operation("ToggleDynamicEnvMap", &BaseCar::ToggleDynamicEnvMap);
    about.Operation("AddBuff", &BaseCar::AddBuff);
    about.Operation("ClearBuff", &BaseCar::ClearBuff);
    about.Operation("ForceResetCar", &BaseCar::ForceResetCar);
    about.Operation("SetCarDataFromNetwork", &BaseCar::SetCarDataFromNetwork);
    about.Operation("UpdateWeatherParticlesActiveState", &BaseCar::UpdateWeatherParticlesActiveState);
    about.Operation("CloseAllWeatherParticles", &BaseCar::CloseAllWeatherParticles);
    about.Operation("UpdateWeatherParticles", &BaseCar::UpdateWeatherParticles);
    about.Operation("GetWeatherParticlesOffsetPercentBySpeed", &BaseCar::GetWeatherParticlesOffsetPercentBySpeed);
    about.Operation("SetCarVelocity", &BaseCar::SetCarVelocity);
    about.Operation("SetCarTransform", &BaseCar::SetCarTransform);
    about.Operation("IsAI", &BaseCar::IsAI);
    about.Operation("IsRemote", &BaseCar::IsRemote);
    about.Operation("IsNpc", &BaseCar::IsNpc);
    about.Operation("IsRecord", &BaseCar::IsRecord);
    about.Operation("IsRecordAI", &BaseCar::IsRecordAI);
    about.Operation("IsRecordNPC", &BaseCar::IsRecordNPC);
}

// --- looks ----------------------------------------------------------------------------------------------------------

void BaseCar::SetCarOutlook(int material, int color, int skinBody, int glass, int cover, int spoiler, int wheel) {
    SceneHost::Instance()->StartRoutine(
        carShowSys->SetCarOutlookData(material, color, skinBody, glass, cover, spoiler, wheel));
}
int BaseCar::GetCarDefault(int moduleId) const { return carShowSys->GetCarDefault(moduleId); }

Transform* BaseCar::GetCarWheelTransform(WheelIndex wheelIdx) const {
    static constexpr CarParts parts[] = {CarParts::WheelFL, CarParts::WheelFR, CarParts::WheelBL, CarParts::WheelBR};
    int index = int(wheelIdx);
    return index >= 0 && index < 4 ? carShowSys->GetCarPartTransform(parts[index], 0) : nullptr;
}

void BaseCar::TurnNameToCamera() {
    const RaceState* race = RaceState::Current();
    if (!race || !raceCarRankText) return;
    bool isShown = race->CurrentRaceStatus() == RaceStatus::eRacingContinue;
    raceCarRankText->Owner().SetActive(isShown);
    if (!isShown || !race->traceCameraObj) return;
    constexpr float fullSizeFrom = 18;  // m; the name of a nearer car would fill the screen
    Transform &label = raceCarRankText->Place(), &view = race->traceCameraObj->Place();
    label.SetRotation(view.Rotation());
    label.SetLocalScale(Vector3::One() * std::min(1.0f, Distance(label.Position(), view.Position()) / fullSizeFrom));
}

void BaseCar::SetReflectionMap(const std::shared_ptr<Texture>& cubeMap) {
    if (cubeMap) carShowSys->SetGlassReflectionMap(cubeMap);
}
void BaseCar::EnableAcceptSpotLight(bool bEnable) { carShowSys->SetAcceptSpotLight(bEnable); }
void BaseCar::SetFrontLightEnable(bool bEnable) {
    if (carFxCtrl) carFxCtrl->SwitchHeadlight(bEnable && !IsLocalCar);
    carShowSys->SetSpotLightEnable(bEnable);
}

void BaseCar::EnableEmission(bool bEmission) {
    ProfileSample sample("BaseCar.EnableEmissionCallBack");
    isEmissionEnable = bEmission;
    carShowSys->SetGlassEmissionTexture(bEmission ? CarEmissionManager::instance()->GetEmissionScreenTexture()
                                                  : nullptr);
}

void BaseCar::SwitchCarLight() {
    bLightEnable = !bLightEnable;
    if (auto lights = Place().Find("FX_CarLights")) lights->SetActive(bLightEnable);
    EnableEmission(bLightEnable);
}

void BaseCar::ToggleDynamicEnvMap(bool bChecked) {
    enableDynamicEnvMap = bChecked;
    if (bChecked) {
        if (!carGlassRefl) {
            carGlassRefl = std::make_unique<CarGlassReflection>();
            carGlassRefl->Init(Owner());
        }
        carGlassRefl->ToggleDynamicEnvMap(true);
    } else if (carGlassRefl) {
        carGlassRefl->Clear();
        carGlassRefl.reset();
    }
}

bool BaseCar::ShowRearviewMirror() const {
    auto mirror = Place().Find("RearviewMirror");
    return mirror && mirror->IsActiveSelf();
}
void BaseCar::SetShowRearviewMirror(bool shown) {
    if (auto mirror = Place().Find("RearviewMirror")) mirror->SetActive(shown);
}
std::shared_ptr<Texture> BaseCar::MirrorTexture() const {
    Ref<Camera> camera = ShowRearviewMirror() ? Place().Find("RearviewMirror")->GetComponent<Camera>() : nullptr;
    if (!camera || !camera->targetTexture) return nullptr;
    camera->Render();
    return camera->targetTexture->ReadBack();
}

void BaseCar::SetCarLayer(int layer) {
    for (const char* lod : {"LOD0", "LOD1"})
        if (auto model = Place().Find(lod))
            for (auto& renderer : model->GetComponentsInWholeTree<MeshRenderer>()) renderer->Owner().SetLayer(layer);
}
void BaseCar::ResetLocalCarLayer() { SetCarLayer(GameConfig::LayerCarLocal); }
void BaseCar::OpenExhaust(bool isShow) {
    if (carFxCtrl) carFxCtrl->SwitchCarExhaustEffect(isShow);
}

// --- camera ---------------------------------------------------------------------------------------------------------

void BaseCar::StartCollisionCamera(Transform* collsionTransform, float slowMotionTimeLength,
                                   float slowMotionBlendTime) {
    if (!smoothCamera)
        if (RaceState* race = RaceState::Current(); race && race->traceCameraObj)
            smoothCamera = race->traceCameraObj->GetComponent<SmoothFollowCamera>();
    if (smoothCamera) smoothCamera->StartCollision(collsionTransform, slowMotionTimeLength, slowMotionBlendTime);
}
void BaseCar::StopCollisionCamera() {
    if (smoothCamera) smoothCamera->StopCollision();
}

// --- physics --------------------------------------------------------------------------------------------------------

CarDynamicSystem* BaseCar::GetCarDynamicSystem() {
    if (!carDync) carDync = GetComponent<CarDynamicSystem>();
    return carDync.Get();
}
RigidBody* BaseCar::GetCarRigidbody() const { return carDync ? carDync->CarRigid() : nullptr; }
CarStateData& BaseCar::GetCarStageData() const { return carDync->CarDataCurrentFrame(); }
float BaseCar::GetCarSpeed() const { return carDync->CarSpeed(); }

Vector3 BaseCar::GetCarVelocity() const {
    if (UsesForceModel()) return CarPhxBehaviour ? CarPhxBehaviour->CarDataState().Velocity : Vector3{};
    return carDync ? carDync->CarVelocity() : Vector3{};
}
void BaseCar::SetCarVelocity(Vector3 velocity) {
    if (carDync) carDync->SetCarVelocity(velocity, true);
    if (CarPhxBehaviour && UsesForceModel()) CarPhxBehaviour->SetCarVelocity(velocity, false);
}
void BaseCar::SetCarTransform(Vector3 pos, Quaternion rot, bool needSetPos, bool needSetRot) {
    if (carDync) carDync->SetCarTransform(pos, rot, needSetPos, needSetRot);
    if (CarPhxBehaviour && UsesForceModel()) CarPhxBehaviour->SetCarTransform(pos, rot, needSetPos, needSetRot);
}
void BaseCar::SetCarVelocitySplit(Vector3 direction, float speed) { carDync->SetCarVelocitySplit(direction, speed); }
void BaseCar::ResetPhysicState(Vector3 position, Quaternion rotation) { carDync->ResetPhysicState(position, rotation); }
void BaseCar::SetGroundOnNormal() { carDync->SetGroundOnNormal(); }
bool BaseCar::IsDrifting() const { return carDync->IsCarDrifting(); }
bool BaseCar::IsNitroing() const { return carDync->IsCarEjectingNitro(); }
bool BaseCar::IsNitroing2() const { return carDync->IsCarEjectingNitro2(); }
bool BaseCar::IsCarOnCollision() const { return carDync->IsCarOnCollision(); }
bool BaseCar::IsCarDeadAndFreeze() const { return carDync->IsCarDeadAndFreeze(); }
void BaseCar::StopDriftingAndNitro() { carDync->StopDriftingAndNitro(); }
CarRunningState BaseCar::GetRunningState() const { return carDync->CarDataCurrentFrame().carRunningState; }
const VertHitRay& BaseCar::GetVertHitRay() const { return carDync->RayTesterData().vertHit; }
const KeyState& BaseCar::GetLastKeyState() const { return carDync->GetLastKeyState(); }
const CarJumpCalcData& BaseCar::GetJumpData() const { return carDync->DebugData().JumpCalcData; }
CarBoundingBoxData& BaseCar::CarBoundingBox() const {
    return UsesForceModel() ? CarPhxBehaviour->CollisionCfg().CarBoundingBox()
                            : carDync->CollisionData().CarBoundingBox();
}
Collider* BaseCar::CarCollider() const { return carDync->CarCollider(); }
Vector3 BaseCar::GetCarBodyPhysicPos() const {
    return UsesForceModel() ? CarPhxBehaviour->CarPhysicSys().CarPosePosition() : carDync->CarBodyAffectPos();
}
Quaternion BaseCar::GetCarBodyPhysicRot() const {
    return UsesForceModel() ? CarPhxBehaviour->CarPhysicSys().CarPoseRot() : carDync->CarBodyAffectRot();
}
bool BaseCar::IsTurboEnable() const { return carDync && carDync->TurboData().enable; }
bool BaseCar::IsTurboActive() const { return carDync && carDync->CarDataCurrentFrame().isCarTurboActive; }
float BaseCar::TurboCollectionPercent() const { return carDync ? carDync->TurboCollectionPercent() : 0; }
float BaseCar::TurboConsumePercent() const { return carDync ? carDync->TurboConsumePercent() : 0; }
bool BaseCar::CanTurboUse() const { return carDync && carDync->CanTurboUse(); }

// --- input ----------------------------------------------------------------------------------------------------------

CarDriveBase* BaseCar::GetCarDrive() const { return carDriveCtrl ? carDriveCtrl->currentDriveObj.get() : nullptr; }
void BaseCar::OnRecvPlayerSync(const std::shared_ptr<ClientMessage::SProto_BattlePersonAction>& syncData,
                               bool /*forceSync*/) {
    if (carDriveCtrl) carDriveCtrl->OnRecvPlayerSync(syncData);
}

// The car entity: one on every car object, whether it races or only stands on show. It owns the car's parts and steps them
// once per frame in one fixed order while a race plays. Everybody reaches a car through it.
//
// Its bodies lie in six sources: BaseCar.cpp (life and frame), BaseCar_Creation.cpp, BaseCar_Tuning.cpp,
// BaseCar_Events.cpp (death, rebirth, running events), BaseCar_Track.cpp (contacts, triggers, ground, progress),
// BaseCar_Access.cpp (forwarders and scripts).
#pragma once

#include <array>
#include <memory>
#include <string>

#include "game/cars/CarTypes.h"
#include "game/core/Game.h"

namespace engine {
class Collider;
class Contact;
class RigidBody;
class Texture;
class TextMesh;
struct PointerData;
}  // namespace engine
namespace ClientMessage {
class SProto_BattlePersonAction;
}

class BuffStateSystem;
class CameraEffectMgr;
class CarCarCollision;
class CarCollisionProcessor;
class CarDriveBase;
class CarDriveController;
class CarDynamicSystem;
class CarEffectController;
class CarGlassReflection;
class CarOperateFeedbackSystem;
class CarPhysicBehaviour;
class CarShowSystem;
class CarStatisticInfo;
class LapCollector;
class NetPlayerInfo;
class RaceState;
class SmoothFollowCamera;
class WaypointGizmos;
enum class CarRunningEventType : int;
enum class CarRunningState : int;
enum class WheelIndex : int;
enum class RollType : int;
struct CarAIStrategy;
struct CarBoundingBoxData;
struct CarJumpCalcData;
struct CarProp;
struct CarStateData;
struct GroundMaterial;
struct KeyState;
struct RoomMember_Car;
struct VertHitRay;

class BaseCar final : public Component {
public:
    using CAR_TYPE = ::CAR_TYPE;
    using LoadCarDoneCallback = Delegate<Ref<SceneObject>>;
    using BaseCarAction = Delegate<Ref<SceneObject>>;
    using CarRunningEventHandler = Delegate<BaseCar&, CarRunningEventType>;

    BaseCar();
    ~BaseCar() override;
    static void Describe(ClassDescription<BaseCar>& about);

    // making cars: routines, for the caller to run or await
    static Routine CreateGarageCar(std::shared_ptr<CarProp> carProp, LoadCarDoneCallback callBack);
    static Routine CreateRaceCar(int nId, CAR_TYPE type, LoadCarDoneCallback callBack);
    Routine InitCarInGarage();
    Routine InitCarInRace();
    Routine InitGarageCar(Ref<SceneObject> carObj, int nId, std::shared_ptr<CarProp> carProp,
                          LoadCarDoneCallback callBack);
    Routine InitRoomCar(int nId, std::shared_ptr<RoomMember_Car> roomData, LoadCarDoneCallback callBack);
    Routine WaitDestroyCar(Ref<SceneObject> go);
    static BaseCarAction CarLoadComplete;  ///< every race car that has finished loading

    // the car's frame and its way through a race
    void OnFrame() override { Update(); }
    void Update();
    void StartRace();
    void SetCarOnPrepareOrCountDown(bool enableComps);
    void SetCarEnable(bool bEnable);
    void SetCarOnRestartRace();
    void OnRaceOver();
    void OnLeave();  ///< the player behind a network car left
    void OnJoin();
    void CreateCarDriveController();
    void InitCarPhysics();

    // tuning, from the car's table row or from the server
    void InitCarPhysicData();
    void SetCarDataFromNetwork(std::shared_ptr<NetPlayerInfo> npi);

    // what kind of car it is
    bool IsAI() const { return carType == CAR_TYPE::AIRacer; }
    bool IsRemote() const { return carType == CAR_TYPE::Remote; }
    bool IsNpc() const { return carType == CAR_TYPE::NpcCar; }
    bool IsRecord() const { return carType == CAR_TYPE::RecordCar; }
    bool IsRecordAI() const { return carType == CAR_TYPE::AIRecordCar; }
    bool IsRecordNPC() const { return carType == CAR_TYPE::NpcRecordCar; }
    bool IsRecordCar() const { return carType >= CAR_TYPE::RecordCar && carType <= CAR_TYPE::GhostCar; }

    // death, rebirth and running events
    void RegistCarRunningEvt(const CarRunningEventHandler& func) { carRunningEvtHandler.Add(func); }
    void OnTriggerCarRunningEvent(CarRunningEventType evtType);
    Delegate<CarRunningEventType> evtNitrogenBarMode;  ///< drift and nitro begin or end, and the car's state says so
    bool ResetToWayPoint(int id);
    bool ResetCar();  ///< onto the waypoint it passed last
    void ForceResetCar(Vector3 pos, Quaternion rot, Vector3 velo);
    RollType GetCarRollingType() const;

    // speed and nitro, as buffs and combinations change them
    void AddNitro(float power);
    void AddSpeed() {}
    void StopAddSpeed() {}
    void UpdateAddSpeedValue(float time, float value);  ///< gains `value` km/h over `time` s, up to the buff's ceiling
    void AddMaxSpeed(float value);
    void StopAddMaxSpeed();
    void AddBuff(int id, float time);
    void ClearBuff(int id);

    // contacts and triggers; the force-based model hands its own on to the Do operations
    void OnTriggerEnter(Collider& other) override;
    void OnContactEnter(const Contact& collision) override;
    void OnContactStay(const Contact& collision) override;
    void OnContactExit(const Contact& collision) override;
    void DoTriggerEnter(Collider& other);
    void DoCollisionEnter(const Contact& collision);
    void DoCollisionStay(const Contact& collision);
    void DoCollisionExit(const Contact& collision);

    // progress along the track
    LapCollector* GetLapCollector() const { return carLapCollector.get(); }
    float GetCarDrivingDistance() const;
    int Rank() const;
    int RankScore() const;
    bool IsCarMatchOver() const;
    WaypointGizmos* GetCarCurWayPoint() const;
    WaypointGizmos* GetCarNextWayPoint() const;
    Transform* GetCarCurWayPointTransform() const;
    Transform* GetCarNextWayPointTransform() const;

    // weather particles at the wheels
    const GroundMaterial* CurrentGroundMaterial() const { return curGroundMat; }
    void UpdateWeatherParticlesActiveState(bool bActive);
    void CloseAllWeatherParticles();
    void UpdateWeatherParticles();
    float GetWeatherParticlesOffsetPercentBySpeed() const;

    // looks
    const std::shared_ptr<CarShowSystem>& GetCarShowSystem() const { return carShowSys; }
    void SetCarOutlook(int material, int color, int skinBody, int glass, int cover, int spoiler, int wheel);
    int GetCarDefault(int moduleId) const;
    Transform* GetCarWheelTransform(WheelIndex wheelIdx) const;
    void TurnNameToCamera();
    void SetReflectionMap(const std::shared_ptr<Texture>& cubeMap);
    void EnableAcceptSpotLight(bool bEnable);
    void SetFrontLightEnable(bool bEnable);
    void SwitchCarLight();
    void EnableEmission(bool bEmission);
    bool EmissionEnable() const { return isEmissionEnable; }
    void ToggleDynamicEnvMap(bool bChecked);
    bool ShowRearviewMirror() const;
    void SetShowRearviewMirror(bool shown);
    std::shared_ptr<Texture> MirrorTexture() const;
    void SetCarVisiable(bool bVisiable);
    void SetCarLayer(int layer);
    void ResetLocalCarLayer();
    void OpenExhaust(bool isShow);
    CarEffectController* GetCarEffectController() const { return carFxCtrl.get(); }

    // camera
    void StartCollisionCamera(Transform* collsionTransform, float slowMotionTimeLength, float slowMotionBlendTime);
    void StopCollisionCamera();

    // physics
    CarDynamicSystem* GetCarDynamicSystem();
    RigidBody* GetCarRigidbody() const;
    CarStateData& GetCarStageData() const;
    float GetCarSpeed() const;  ///< m/s
    Vector3 GetCarVelocity() const;
    void SetCarVelocity(Vector3 velocity);
    void SetCarVelocitySplit(Vector3 direction, float speed);
    void SetCarTransform(Vector3 pos, Quaternion rot, bool needSetPos, bool needSetRot);
    void ResetPhysicState(Vector3 position, Quaternion rotation);
    void SetGroundOnNormal();
    bool IsDrifting() const;
    bool IsNitroing() const;
    bool IsNitroing2() const;
    bool IsCarOnCollision() const;
    bool IsCarDeadAndFreeze() const;
    void StopDriftingAndNitro();
    CarRunningState GetRunningState() const;
    const VertHitRay& GetVertHitRay() const;
    const KeyState& GetLastKeyState() const;
    const CarJumpCalcData& GetJumpData() const;
    CarBoundingBoxData& CarBoundingBox() const;
    Collider* CarCollider() const;
    Vector3 GetCarBodyPhysicPos() const;
    Quaternion GetCarBodyPhysicRot() const;
    bool IsTurboEnable() const;
    bool IsTurboActive() const;
    float TurboCollectionPercent() const;
    float TurboConsumePercent() const;
    bool CanTurboUse() const;

    // input
    CarDriveController* GetCarDriveController() const { return carDriveCtrl.get(); }
    CarDriveBase* GetCarDrive() const;
    void OnRecvPlayerSync(const std::shared_ptr<ClientMessage::SProto_BattlePersonAction>& syncData, bool forceSync);

    CarCarCollision* GetCarCarCollision() const { return carCarCollision.get(); }
    CarCollisionProcessor* GetCarCollisionProcessor() const { return carCollisionProcessor.get(); }
    const std::shared_ptr<CarStatisticInfo>& CarRacingStatisticInfo() const { return carStatisticInfo; }
    CarOperateFeedbackSystem& GetCarOperateFeedbackSystem() const { return *carOperateFeedbackSystem; }

    bool IsCarOffLine() const { return isOffLine; }
    void SetIsCarOffLine(bool value);

    void OnStart() override;
    void OnDestroyed() override;

    CAR_TYPE carType = CAR_TYPE::Local;
    int CarId = 0;      ///< row of the car table; also names its sound bank
    std::string pdbid;  ///< player database id of the driver
    std::string PlayerName;
    std::string CarPrefab;  ///< the model's name
    uint32_t BattlePosition = 0xFFFFFFFF;
    int BornID = -1;            ///< start slot
    int MultiRecFramesID = -1;  ///< which of several recorded tracks a ghost replays
    int RaceIndex = -1;         ///< place in the race's car list, and so its track in the record
    bool IsLocalCar = false;    ///< the player's, driven or replayed
    bool IsGhostCar = false;    ///< fades near the player's car and never touches anybody
    bool bIsRaceCar = false;
    bool EnableAutoDrive = false;
    bool enableAutoAcceralate = false;  ///< throttle without a key
    bool bLightEnable = false;
    bool readDataFromPatch = false;  ///< tuning comes from the car's table row
    float reflectCubeRotate = 0;     ///< degrees by which the reflection map is turned
    float drivingDist = 0;           ///< m; copy of the lap record's distance
    std::shared_ptr<SimInput> simInput;
    std::shared_ptr<DeadAndReborn> deadAndReborn;
    std::shared_ptr<CarAIStrategy> aiStrategy;
    std::shared_ptr<BuffStateSystem> buffStateSystem;
    std::shared_ptr<CarEffectController> carFxCtrl;
    std::shared_ptr<NetPlayerInfo> CarNetInfo;
    Ref<CarPhysicBehaviour> CarPhxBehaviour;  ///< the force-based model, when a scene asks for it
    Ref<TextMesh> raceCarRankText;            ///< the name above the car
    Delegate<PointerData&> carClickEvent;

private:
    // steps of the frame, in this order
    void UpdateDeadAndReborn();
    void UpdateCarDriveCtrl();
    void UpdateCarRecord(RaceState& race);
    void UpdateCarPhysic(float timeDelta);
    void UpdateNpcCarPhysic(float timeDelta);
    void UpdateForceModel(float timeDelta);
    void UpdateWheelGroundMaterial();
    void UpdateLapCollector(float dt);
    void UpdateWeatherParticlesBySpeed();
    void UpdateCarShadow();
    void UpdateCarEvents();
    void UpdateCarOffLine(float dt);
    void UpdateGhostFade(RaceState& race);
    void UpdateRaceCar(RaceState& race, float dt);
    void UpdateNpcCar(float dt);

    void SetInputEnabled(bool enabled);
    void React(CarRunningEventType evtType);
    void OnCarDead(bool isReverseAlignment);
    void OnCarReborn();
    void SetCarStateOnReborn();
    void OnCarLanding();
    void PlaceAndStop(Vector3 position, Quaternion rotation);
    void SetCarRunningTypeStartTime(CarRunningEventType evtType, float startTime);
    void UpdateCarPhyParams();
    bool UpdateDrivingDistance();
    void EndRaceWhenDone(RaceState& race);
    void UpdateReflection(bool useWeather);
    void SetNitroGlow(bool shown);
    void FallBackToTopSpeed(float dt);

    std::shared_ptr<CarShowSystem> carShowSys;
    std::shared_ptr<CarStatisticInfo> carStatisticInfo;
    std::unique_ptr<CarOperateFeedbackSystem> carOperateFeedbackSystem;
    std::unique_ptr<CarGlassReflection> carGlassRefl;
    std::unique_ptr<LapCollector> carLapCollector;
    std::unique_ptr<CarDriveController> carDriveCtrl;
    std::unique_ptr<CarCollisionProcessor> carCollisionProcessor;
    std::shared_ptr<CarCarCollision> carCarCollision;
    Ref<CarDynamicSystem> carDync;
    Ref<SmoothFollowCamera> smoothCamera;
    Ref<CameraEffectMgr> cameraEffMgr;
    Ref<SceneObject> carShadowTrans;

    CarRunningEventHandler carRunningEvtHandler;
    std::array<bool, 22> carRunningEvents{};  ///< announced and not handled yet
    const GroundMaterial* curGroundMat = nullptr;
    int matId = -1;  ///< reflection map on the glass; -1: the weather's sky
    Vector3 posOnStartRace;
    Quaternion rotOnstartRace;
    bool hasInitCarInRace = false, enableDynamicEnvMap = false, isEmissionEnable = false;
    bool isOffLine = false;
    bool isFallingBack = false;  ///< a boost has ended above the car's top speed
    float offLineTimeLength = 0;
};

// Runs one race from scene entry to result. One controller per race type, reused after Reset; the race types differ by
// overriding the operations that say when they run.
//
// Its bodies lie in four sources: RaceBase.cpp (states and frame), RaceBase_Setup.cpp (building a race and starting it),
// RaceBase_Cars.cpp (creating, placing and ranking cars), RaceBase_Scene.cpp (road materials and light).
#pragma once

#include <memory>
#include <set>
#include <vector>

#include "game/core/RaceState.h"

namespace engine {
class Material;
class RenderTexture;
}  // namespace engine
class AllCarLoadOperation;
class BaseCar;
class Minimap;
struct LevelAICar;

class RaceBase : public RaceState, public std::enable_shared_from_this<RaceBase> {
public:
    RaceBase();
    ~RaceBase() override;
    static void Describe(ClassDescription<RaceBase>& about);

    // the race that stands
    static RaceBase* Current() { return static_cast<RaceBase*>(RaceState::Current()); }
    void BecomeCurrent() { current = this; }
    void StepDown() {
        if (current == this) current = nullptr;
    }

    // states
    void SetCurrentRaceStatus(RaceStatus status) override;
    bool IsNetworkControlRace() const;  ///< the battle server says when to count down and when to start
    void Update();                      ///< once per frame
    void RestartRace();
    void Reset();

    // what the views listen to
    Delegate<> evtStartCountDown;
    Delegate<> evtStartRacing;
    Delegate<> evtMatchOver;

    // pausing stops the cars and the camera, not the race clock
    void PauseRace() { isPause = true; }
    void ResumeRace() { isPause = false; }
    void ToggleRace() { isPause = !isPause; }
    void SetRacePlaySpeedScale(float scale) { racePlaySpeedScale = scale; }  ///< of the cars' time; 0 stops them
    void SetRaceTime(float seconds) { raceTime = seconds; }

    // all cars at once
    void StartCarEngine();
    void SetCarOnPrepareOrCountDown(bool enableComps);
    void SetCarEnable(bool enabled);
    void SetCarOnRestartRace();
    void SetCarOnRaceOver(bool forceStop);  ///< else only those that have finished
    void ResetCarWeatherParticles();

    // set-up and start
    RoutineHandle Run(Routine routine);  ///< outlives the scene; ends with the race
    Routine Init();
    Routine StartRace();
    Routine InitWayPointAndLevelManager();
    Routine CreateLevelManager(std::string levelPrefab, std::string operatePrefab, int stageId);
    void DestroyWayPointAndLevelMgr();
    void InitRaceCamera();
    void InitWeatherFilter();
    void PlayBgm(bool bSetVolume);  ///< only the volume when the music plays already

    // cars and ranks
    void PrepareCarsForStart();
    void AddCarToList(BaseCar& car);
    void AddCarToRankList(BaseCar& car);
    void AddCar2AISet(BaseCar& car);
    void RefreshRaceRank();
    void GetBehindCars(std::vector<Ref<BaseCar>>& lstCars) const;
    int GetTotalRankCarsNum() const { return int(rankCarList.size()); }
    void SyncAICars();

    // road and light
    void EnableRoadWet(bool bEnable);
    void EnableAcceptSpotLight(bool bEnable);
    void SetRoadReflect(const std::shared_ptr<RenderTexture>& texture);
    Transform* GetNearestReflectPlan();
    void ResetLocalCarLayer(BaseCar& carScript);
    void ResetGhostCarLayer(BaseCar& carScript);

    Minimap* MiniMap() const { return miniMap.get(); }

    Ref<SceneObject> endPointFxObj;
    bool IsStartAnimationPlaying = false;
    float startCountDownTimeLength = 3;  ///< s
    float CountDown = 0;                 ///< s
    int CountDownInt = 0;                ///< the whole second announced last
    int NeedCreateCarCount = 0;          ///< cars that take places of the field before the AI cars fill it
    static float raceLoadingTime;        ///< real time at which the change to the race scene began

protected:
    // what race types override, with the moment at which it runs
    virtual void OnRaceAwake() {}
    virtual void RaceAwakeUpdate() {}
    virtual void OnInitCompleted();  ///< the set-up is done
    virtual void OnRacePrepareForStart();
    virtual void PrepareForStartUpdate() {}
    virtual void OnRaceStartCountDown();
    virtual void StartCountDownUpdate();
    virtual void OnRaceRacingContinue();
    virtual void RacingContinueUpdate();
    virtual void OnCarRaceOver(BaseCar& carScript);  ///< one car finished
    virtual void OnRaceOver();
    virtual void RaceOverUpdate();
    static void RollOut(BaseCar& car);  ///< each frame, once nobody drives it any more
    virtual Routine CreateCars();
    virtual Routine CreateRaceUI();
    virtual void ShowRaceUI();
    virtual bool IsUILoaded() const;
    virtual void InitCameraOnStart();

    // the groups of cars that race types combine; each counts itself once in the operation when all its cars exist
    Routine CreateLocalCar(std::shared_ptr<AllCarLoadOperation> loadOperation);
    Routine CreateAICars(std::shared_ptr<AllCarLoadOperation> loadOperation);
    Routine CreateNetCars(std::shared_ptr<AllCarLoadOperation> loadOperation);
    Routine CreateNPCCars(std::shared_ptr<AllCarLoadOperation> loadOperation);
    Routine CreateGhostCar(std::shared_ptr<AllCarLoadOperation> loadOperation, int carID, int recordIndex,
                           int multiRecFramesID);

    std::set<int> m_aiCar;  ///< instance ids of robots whose results this client still has to report
    Ref<SceneObject> m_pvpEndAnim;

private:
    using MaterialList = std::vector<std::shared_ptr<Material>>;

    void OnRaceStatusChange(RaceStatus status);
    void BuildRaceMaterials();
    void AddMiniMapPlayers();
    Routine PlayStartAnimator();
    Routine LoadStartAnimator();
    Routine LoadPVPEndAnim();
    Routine CreateLowNone();
    Routine CreateGroundMaterial();
    void BeginCountDownOrWait();
    void CheckDepthSupport();
    void TakeStartSlots();
    void PutOnStartSlot(BaseCar& car, int place);
    void MakeNameLabels();
    void SetUpAICar(SceneObject& carObj, LevelAICar& entry);

    void UpdateSpotLight();
    void UpdateRoadBlurMotionFactors();
    static void GatherMaterial(MaterialList& list, const std::string& property, const std::string& tag);
    static void EnableMaterialKey(bool bEnable, const std::string& key, MaterialList& list,
                                  const std::string& property);

    bool initCompleted = false;
    bool bLowNoneLoaded = true, bGroundMaterialMgrLoaded = true;
    std::vector<RoutineHandle> routines;
    RoutineHandle start;
    std::unique_ptr<Minimap> miniMap;
    Ref<SceneObject> Kaiju;  ///< the opening effect
    Ref<SceneObject> lerpedWayPoint;
    MaterialList lstAcceptSpotLightMaterial, lstWetRoadMaterial, lstRoadMaterial;
    float lastRoadBlur = -1;
};

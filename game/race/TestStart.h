// Runs a race directly in a track's scene, with the cars that stand in it: no login, no loading views, no car list.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/RaceTypes.h"

class BaseCar;
class LevelManager;

class TestStart final : public Component {
public:
    static void Describe(ClassDescription<TestStart>& about);
    static Ref<TestStart> Instance() { return inst; }
    /// Others leave out what only a full client has. Stays on once set.
    static inline bool WHITEBOX_TEST_ENABLE = false;

    Routine InitializeFrameWork();
    Routine InitRace();
    Routine LoadSoundAssetTest();  ///< all banks
    static bool IsBankToAssetTextSizeToMax();
    static void UnloadSoundAssetTest();
    void ResetPlayersTransform();
    void StartCountDownUpdate();
    void OnStartRacing();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

    Ref<BaseCar> localCarScript;
    std::vector<Ref<SceneObject>> aiCars;  ///< the active children of "AICars"
    Ref<SceneObject> localPlayerCar;
    RaceType raceType = RaceType::eTestRace;
    float countDownTime = 3;
    std::string SfxEventSingleRaceCoundDown, SfxEventSingleRaceStart;
    Ref<LevelManager> levelMgr;
    Ref<BaseCar> traceCar;  ///< key P makes it faster

private:
    Routine AddCar(SceneObject& object, bool isLocal);
    void PlayOnce(const std::string& event) const;

    static inline Ref<TestStart> inst;
    bool hasInitFrameWork = false;
};

/// A volume on the track. From a start volume to an end volume it measures time and distance, and can hold keys pressed.
class TimerTrigger final : public Component {
public:
    static void Describe(ClassDescription<TimerTrigger>& about);
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnFrame() override;

    bool isEntry = true;
    bool keepPressRightOnEnter = false, keepPressLeftOnEnter = false;
    bool keepPressHandBrakeOnEnter = false, keepPressNitroOnEnter = false;

private:
    static inline double entryTime = 0;   ///< real time
    static inline float runningDist = 0;  ///< m
    Ref<BaseCar> measured;
};

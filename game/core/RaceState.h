// What the rest of the game may know of the race that runs: its state, its clock, its cars and its camera. The race's
// controller (game/race/RaceBase.h) keeps these figures up to date; everybody else only reads them.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Time.h"
#include "game/core/Game.h"
#include "game/core/RaceTypes.h"

class BaseCar;
class LevelManager;
class SmoothFollowCamera;
class WayPointManager;

class RaceState {
public:
    static RaceState* Current() { return current; }  ///< null while no race stands

    RaceStatus CurrentRaceStatus() const { return raceStatus; }
    virtual void SetCurrentRaceStatus(RaceStatus status) = 0;  ///< runs the entry operation of a different state once
    bool IsPause() const { return isPause; }                   ///< cars and camera stand, the race clock runs on
    float RacePlaySpeedScale() const { return racePlaySpeedScale; }  ///< of the cars' time
    float RaceTime() const { return raceTime; }                      ///< s since the cars were released
    virtual double Clock() const { return Time::GameTime(); }        ///< s; by it laps and arrivals are timed
    LevelManager* LevelMgr() const;
    WayPointManager* WayPointMgr() const;

    RaceType raceType;
    bool isPlaying = false;  ///< from the release of the cars on; only then do they step
    bool isMatchOver = false;
    int raceFrame = 0;
    std::vector<Ref<BaseCar>> carList;      ///< every race car; traffic is not in it
    std::vector<Ref<BaseCar>> rankCarList;  ///< first place first
    Ref<SceneObject> carObject;             ///< the player's car
    Ref<BaseCar> localCarScript;
    Ref<SceneObject> traceCameraObj;
    Ref<SmoothFollowCamera> traceCamera;

    // filled by the race view, and told to it
    Delegate<float> evtFinishCountDown;      ///< so many s are left until the race ends
    bool isStartCountDown = false;           ///< the countdown to the end runs
    std::function<float(float)> ShownSpeed;  ///< what the speedometer makes of a speed in km/h; empty without one
    Delegate<bool> evtOperateIndicate;       ///< a stretch of road begins or ends where operations are expected

protected:
    explicit RaceState(RaceType type) : raceType(type) {}
    virtual ~RaceState() {
        if (current == this) current = nullptr;
    }
    static inline RaceState* current = nullptr;

    RaceStatus raceStatus = RaceStatus::eNone;
    float racePlaySpeedScale = 1, raceTime = 0;
    bool isPause = false;
    Ref<WayPointManager> wpm;
    Ref<LevelManager> levelMgr;
};

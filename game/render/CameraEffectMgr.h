// Runs the camera effects of the tables for the player's car: distance, swing, field of view, shakes and radial blur,
// each started and ended by what the car does. Of each kind, and of each slot, one effect runs at a time; the smaller
// priority number wins. Rows belong to one of the camera's views.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "game/core/Game.h"
#include "game/render/CameraEffect.h"
#include "game/render/RenderTypes.h"

class BaseCar;
class CarDynamicSystem;
class SmoothFollowCamera;
enum class CarRunningEventType : int;
struct cameraTriggerCondData;
struct cameraTriggerRangeData;
struct cameraTriggerStatuData;

class CameraEffectMgr final : public Component {
public:
    /// What a status row asks about the car.
    enum class CAR_STATUS : int {
        UNKOWN = 0,
        DRIVE = 1,
        TURN_AROUND = 2,
        DRIFTING = 3,
        NITROGEN = 4,
        NITROGEN2 = 5,
        FLY = 6,
        COLLISION = 7,
        BUFF = 8,
        TURBO = 9,
        NUM = 10,
    };
    /// The figure that a condition or range row tests.
    enum class CONDITION_TYPE : int {
        CONDITION_BASE = 200,
        CONDITION_DRIVE = 201,             ///< km/h
        CONDITION_TURN_ROUND_SPEED = 202,  ///< steering, -1 .. 1
        CONDITION_DRIFTING_TIME = 203,     ///< s since it began, as the next three
        CONDITION_NITROGEN_TIME = 204,
        CONDITION_NITROGEN2_TIME = 205,
        CONDITION_FLY_TIME = 206,
        CONDITION_SPEED_LEVEL = 207,
        CONDITION_BUFF_TIME = 208,
    };

    CameraEffectMgr();
    ~CameraEffectMgr() override;
    static void Describe(ClassDescription<CameraEffectMgr>& about);

    void InitData();  ///< reads the tables, once per race
    /// Once per frame, from the player's car.
    void UpdateCameraEffect(BaseCar& carScript, CarDynamicSystem& carDync, SmoothFollowCamera& smoothCamera);
    /// In real time; 0: the car is no longer in that state.
    void SetRunningTypeStartTime(CarRunningEventType runningType, float startTime);
    float GetRunningTime(CarRunningEventType runningType) const;  ///< s; 0 when it does not run

    // ending effects from outside
    static void ResetCameraEffects();  ///< all of the race's camera
    void ResetActivedCameraEffects();
    void DeleteCameraEffectByType(CAMERA_TYPE cameraType);
    /// For the whole process, as the graphics options say; a disabled kind stops at once.
    static void EnableCameraType(CAMERA_TYPE cameraType, bool enabled);

    // for the effects
    float GetRangeModePercent(const cameraTriggerRangeData& rangeData, const CarDynamicSystem& carDync) const;
    const BaseProtocol* GetCameraExcelData(CAMERA_TYPE cameraType, int cameraId) const;  ///< null when there is none

    // tests of one row; a range includes both its ends
    static bool CheckConditionOperationPassed(const cameraTriggerCondData& conditionData, float conditionValue);
    static bool CheckConditionOperationPassed(const cameraTriggerRangeData& conditionData, float conditionValue);

    void OnCreate() override;
    void OnDestroyed() override;

private:
    struct Kind {
        IUserOnRenderImage* userRender = nullptr;  ///< null: effects of this kind never start
        std::function<const BaseProtocol*(int id)> findRow;
    };
    using EffectList = std::vector<CameraEffect>;

    // reading the tables
    void SetUpKinds();
    void ParseRow(const cameraEffectData& row);

    // triggers
    bool IsStartPassed(const CameraExcelDataParsed& parsed, const BaseCar& car) const;
    bool IsEndPassed(const CameraExcelDataParsed& parsed, const BaseCar& car) const;
    bool IsStatusPassed(const cameraTriggerStatuData& row, const BaseCar& car) const;
    /// The figure that a row tests; none while the car is not in that state.
    std::optional<float> TestedValue(CONDITION_TYPE type, const CarDynamicSystem& physics, const BaseCar* car,
                                     int buffId) const;

    // the running effects
    void CheckTiggerPerFrame(const BaseCar& car);
    std::optional<CameraEffect> CreatCameraEffect(const CameraExcelDataParsed& parsed) const;
    bool MakeRoomFor(const CameraEffect& effect, EffectList& list, bool needActive) const;
    static void EndCameraEffect(const CameraExcelDataParsed& parsed, EffectList& list, bool needActive);
    bool IsLifeOver(CameraEffect& effect) const;

    static inline std::set<CAMERA_TYPE> disabledCameraSet;

    std::array<Kind, size_t(CAMERA_TYPE::CAMERA_NUM)> kinds{};
    std::vector<std::unique_ptr<IUserOnRenderImage>> ownEffects;
    std::vector<CameraExcelDataParsed> triggerGroupSet;  ///< in the table's order
    EffectList cameraActivedList, cameraAddList;
    std::vector<const CameraExcelDataParsed*> cameraDeleteList;
    std::map<CarRunningEventType, float> runningTypeStartTime;
    Ref<SmoothFollowCamera> smoothCamera;
    Ref<CarDynamicSystem> carDync;
    int cameraGroupCount = 0;
    bool hasInit = false;
};

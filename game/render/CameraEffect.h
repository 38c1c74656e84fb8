// One row of the camera effect table, as read and as running, and what carries it out.
#pragma once

#include <vector>

#include "game/core/Game.h"
#include "game/render/RenderTypes.h"

class BaseProtocol;
class CameraEffectMgr;
class CarDynamicSystem;
struct cameraEffectData;
struct cameraTriggerCondData;
struct cameraTriggerRangeData;
struct cameraTriggerStatuData;

/// What an effect has to go by: a row of its kind's table, and the range by which it is scaled. Both may be null.
struct CameraEffectDataBase {
    int id = -1;
    const cameraTriggerRangeData* rangeData = nullptr;
    const BaseProtocol* cameraData = nullptr;
};

/// Carries out all effects of one kind; one runs at a time.
class IUserOnRenderImage {
public:
    virtual ~IUserOnRenderImage() = default;
    virtual void OnActive(const CameraEffectDataBase& effectData) = 0;  ///< it starts, or its next stage does
    virtual void Inactive() = 0;
    /// Once per frame; `bActive` only in the call right after the start.
    virtual void OnUpdate(bool bActive, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) = 0;
};

/// A row with all that it refers to. Every group of triggers that is there must pass as a whole.
struct CameraExcelDataParsed {
    struct Stage {
        int cameraId = -1;   ///< in the kind's table
        float lifeTime = 0;  ///< s; 0 or less lasts until the effect is ended
    };

    bool HasStartGroup() const { return !startStatus.empty() || !startConditions.empty() || !startRanges.empty(); }
    bool HasEndGroup() const { return !endStatus.empty() || !endConditions.empty(); }

    const cameraEffectData* effectData = nullptr;
    std::vector<const cameraTriggerStatuData*> startStatus, endStatus;
    std::vector<const cameraTriggerCondData*> startConditions, endConditions;
    std::vector<const cameraTriggerRangeData*> startRanges;
    std::vector<Stage> stages;
};

/// A running effect.
struct CameraEffect {
    const CameraExcelDataParsed* parsed = nullptr;
    IUserOnRenderImage* userRender = nullptr;
    CameraEffectDataBase cameraRealEffectData;
    int viewCameraId = 0;  ///< the camera's view when it started
    float lifeTime = 0;    ///< s spent in its stage
    size_t curLevel = 0;   ///< its stage
};

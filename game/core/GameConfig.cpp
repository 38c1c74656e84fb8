#include "game/core/GameConfig.h"

#include "engine/Engine.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GlobalStrings.h"
#include "game/core/HotUpdateConfig.h"

bool GameConfig::IsEnableHotUpdate() { return S_HotUpdateCfg && S_HotUpdateCfg->bEnableHotUpdate; }

void GameConfig::InitLayers() {
    if (sHasInitLayers) return;
    const std::pair<int*, const char*> layers[] = {
        {&LayerEndline, GlobalStrings::ENDLINE_LAYER},
        {&LayerWaypoint, GlobalStrings::WAPPOINTMGR_LAYER},
        {&LayerCar, GlobalStrings::CAR_LAYER},
        {&LayerTrack, GlobalStrings::TRACK_LAYER},
        {&LayerTrackFence, GlobalStrings::TRACKFENCE_LAYER},
        {&LayerCarHeaderCollider, GlobalStrings::CARHEADCOLLIDER_LAYER},
        {&LayerCarHitTrigger, GlobalStrings::CAR_HIT_TRIGGER_LAYER},
        {&LayerCarEffect, GlobalStrings::CAR_EFFECT_LAYER},
        {&LayerSceneItem, GlobalStrings::SCENE_ITEM_LAYER},
        {&LayerCarLocal, GlobalStrings::CAR_LOCAL_LAYER},
        {&LayerUI, GlobalStrings::UI_LAYER},
        {&LayerWheel, GlobalStrings::WHEEL_LAYER},
        {&LayerWheelLocal, GlobalStrings::WHEEL_LOCAL_LAYER},
        {&LayerMinimap, GlobalStrings::MINIMAP_LAYER},
        {&LayerJumpBoard, GlobalStrings::JUMP_BOARD_LAYER},
        {&LayerDeadZone, GlobalStrings::DEAD_ZONE},
        {&LayerDeadCollider, GlobalStrings::DEAD_COLLIDER},
        {&LayerNetShadowCar, GlobalStrings::NET_SHADOW_CAR_LAYER},
        {&LayerCarBody, GlobalStrings::CAR_BODY_LAYER},
        {&LayerIgnoreObject, GlobalStrings::IGNORE_OBJECT_LAYER},
        {&LayerRole, GlobalStrings::ROLE_LAYER},
    };
    for (auto& [number, name] : layers) *number = SceneObject::LayerByName(name);
    sHasInitLayers = true;
}

void GameConfig::OnCreate() {
    if (sInst && sInst != this) {
        Log::Error("请删除场景里面已经存在的GameConfig对象：" + Owner().Name());
        return Owner().DestroyAtOnce();
    }
    S_Language = language;
    S_HotUpdateCfg = hotUpdateCfg;
    sInst = this;
    Log::SetEnabled(enable_log_output);
    InitLayers();
}

void GameConfig::OnStart() { Engine::SetTargetFrameRate(targetFrameRate); }

void GameConfig::OnDestroyed() {
    if (sInst == this) sInst = nullptr;
}

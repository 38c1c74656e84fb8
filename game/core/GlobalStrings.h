// Names that scenes and code share.
#pragma once

/// Layers, as scenes spell them. GameConfig holds their numbers.
struct GlobalStrings {
    static constexpr const char* ENDLINE_LAYER = "Endline";
    static constexpr const char* WAPPOINTMGR_LAYER = "WayPointManager";
    static constexpr const char* CAR_LAYER = "Car";
    static constexpr const char* TRACK_LAYER = "Track";
    static constexpr const char* TRACKFENCE_LAYER = "TrackFence";
    static constexpr const char* CARHEADCOLLIDER_LAYER = "CarHeaderCollider";
    static constexpr const char* CAR_HIT_TRIGGER_LAYER = "CarHitTrigger";
    static constexpr const char* CAR_EFFECT_LAYER = "CarEffect";
    static constexpr const char* CAR_LOCAL_LAYER = "CarLocal";
    static constexpr const char* SCENE_ITEM_LAYER = "SceneItem";
    static constexpr const char* UI_LAYER = "UI";
    static constexpr const char* WHEEL_LAYER = "Wheel";
    static constexpr const char* WHEEL_LOCAL_LAYER = "WheelLocal";
    static constexpr const char* MINIMAP_LAYER = "MiniMap";
    static constexpr const char* JUMP_BOARD_LAYER = "JumpBoard";
    static constexpr const char* DEAD_ZONE = "DeadZone";
    static constexpr const char* DEAD_COLLIDER = "DeadCollider";
    static constexpr const char* NET_SHADOW_CAR_LAYER = "NetShadowCar";
    static constexpr const char* CAR_BODY_LAYER = "CarBody";
    static constexpr const char* IGNORE_OBJECT_LAYER = "IgnoreObject";
    static constexpr const char* ROLE_LAYER = "Role";

    static constexpr const char* BORNPOINT = "Born";
};

/// Scenes and objects.
struct DravikSceneConfig {
    static constexpr const char* LOADER = "Loader";
    static constexpr const char* GAMEMAIN = "GameMain";
    static constexpr const char* SINGLERACE = "SingleRace";
    static constexpr const char* GARAGE_02 = "Scene_Garage02";
    static constexpr const char* MOROCCO = "Morocco";
    static constexpr const char* SPEEDWAY = "Level_Speedway 1";
};

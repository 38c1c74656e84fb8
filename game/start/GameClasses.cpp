#include "game/core/GameClasses.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GlobalStrings.h"
#include "game/start/DirectRace.h"
#include "game/start/GameMain.h"
#include "game/start/GameManager.h"
#include "game/start/LuaGameInterface.h"
#include "game/start/ProfilePanelView.h"
#include "game/start/Walk.h"

namespace {

/// Templates and scenes name layers; their numbers follow this order, above those that the engine keeps.
void NameLayers() {
    int layer = 8;
    for (const char* name : {GlobalStrings::TRACK_LAYER,
                             GlobalStrings::TRACKFENCE_LAYER,
                             GlobalStrings::JUMP_BOARD_LAYER,
                             GlobalStrings::DEAD_ZONE,
                             GlobalStrings::DEAD_COLLIDER,
                             GlobalStrings::CAR_LAYER,
                             GlobalStrings::CAR_LOCAL_LAYER,
                             GlobalStrings::NET_SHADOW_CAR_LAYER,
                             GlobalStrings::CARHEADCOLLIDER_LAYER,
                             GlobalStrings::CAR_HIT_TRIGGER_LAYER,
                             GlobalStrings::CAR_BODY_LAYER,
                             GlobalStrings::CAR_EFFECT_LAYER,
                             GlobalStrings::WHEEL_LAYER,
                             GlobalStrings::WHEEL_LOCAL_LAYER,
                             GlobalStrings::ROLE_LAYER,
                             GlobalStrings::ENDLINE_LAYER,
                             GlobalStrings::WAPPOINTMGR_LAYER,
                             GlobalStrings::SCENE_ITEM_LAYER,
                             GlobalStrings::MINIMAP_LAYER,
                             GlobalStrings::IGNORE_OBJECT_LAYER,
                             GlobalStrings::UI_LAYER})
        engine::SceneObject::NameLayer(layer++, name);
}

}  // namespace

void RegisterGameClasses() {
    NameLayers();
    RegisterClass<GameMain>("GameMain");
    RegisterClass<GameManager>("GameManager");
    RegisterClass<ProfilePanelView>("ProfilePanelView");
    RegisterClass<DirectRace>("DirectRace");
    RegisterClass<LuaGameInterface>("LuaGameInterface");
    RegisterClass<Walk>("Walk");
    RegisterAppearanceClasses();
    RegisterCarClasses();
    RegisterCoreClasses();
    RegisterDrivingClasses();
    RegisterGarageClasses();
    RegisterHudClasses();
    RegisterLoginClasses();
    RegisterNetClasses();
    RegisterPlayerClasses();
    RegisterRaceClasses();
    RegisterRenderClasses();
    RegisterServiceClasses();
    RegisterShopClasses();
    RegisterTableClasses();
    RegisterTrackClasses();
    RegisterTutorialClasses();
    RegisterUiClasses();
}

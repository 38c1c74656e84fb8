#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"

/// The riders that the player owns, and the one on show.
class RoleManager final : public Singleton<RoleManager> {
public:
    void OnReceiveCreatePlayerRole(uint32_t /*riderId*/, uint32_t /*skinId*/) {}  ///< at login: the rider in use
    /// Shows that rider in the garage and hands over its model, to be copied.
    void ChangeRoleObjBySkinId(int /*roleId*/, int /*skinId*/, const Delegate<SceneObject*>& /*callback*/) {}
};

// Runs the game's frame: network, the current mode, scripts. For scripts it is also the door to what others keep: the
// current mode, the player's things, the wishes to the server.
#pragma once

#include <string>

#include "game/core/MonoSingleton.h"

class GameManager final : public MonoSingleton<GameManager> {
public:
    static void Describe(ClassDescription<GameManager>& about);

    void Initialize();  ///< makes the login mode current and listens to the server

    Ref<SceneObject> GetLocalPlayerCar() const;  ///< the one shown in the garage or driven in the race

    void OnFrame() override;
    void OnGui() override;
    void OnQuit() override {}  ///< stays in place for those who quit after it
    void OnDestroyed() override;
};

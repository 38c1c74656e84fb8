#pragma once

#include "engine/scene/Routine.h"
#include "game/core/Game.h"

/// Starts the game from the start scene's object "GameMain" and outlives that scene.
class GameMain final : public Component {
public:
    static void Describe(ClassDescription<GameMain>& about);

    static Ref<GameMain> GetGameMain();  ///< null, with a log line, without such an object
    void RequestSignRewardInfor();       ///< once a day; the login mode calls it by name
    void Init();

    void OnCreate() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnDestroyed() override;

private:
    void StartServices();
};

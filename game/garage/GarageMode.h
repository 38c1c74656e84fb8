// The mode of the garage's scene: shows the player's car and opens the views from which everything else starts.
#pragma once

#include "game/core/Game.h"
#include "game/core/GameMode.h"
#include "game/core/Singleton.h"

class GarageMode final : public Singleton<GarageMode>, public GameMode {
public:
    static void Describe(ClassDescription<GarageMode>& about);

    void Enter() override;
    void Update() override;
    void Exist() override;
    void ShowGarageUI();
    bool IsEnterFromLoginState = false;  ///< the first visit since the login

private:
    Routine InitializeGarage();

    RoutineHandle setUp;
    bool m_isMainTopPanelShowed = false;
};

// The mode of the garage's scene: shows the player's car and opens the views from which everything else starts.
#pragma once

#include <vector>

#include "game/core/Game.h"
#include "game/core/GameMode.h"
#include "game/core/Singleton.h"

class GarageMode final : public Singleton<GarageMode>, public GameMode {
public:
    static void Describe(ClassDescription<GarageMode>& about);

    void Enter() override;
    void Update() override;
    void Exist() override;

    // the steps of a visit; all of them end with it
    Routine InitializeGarage();
    void ShowGarageUI();                                           ///< the views, by where the player comes from
    Routine WaitForNewCarAnim();                                   ///< then the guide and new cars
    Routine Wait2PushNSignWndClose(int netState, int finalState);  ///< the guide waits until these windows are closed
    bool IsEnterFromLoginState = false;                            ///< the first visit since the login

private:
    void Run(Routine step);

    std::vector<RoutineHandle> visit;
    RoutineHandle newCarAnim;  ///< WaitForNewCarAnim, one of them
    bool m_isMainTopPanelShowed = false;
};

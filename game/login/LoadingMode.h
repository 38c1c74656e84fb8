#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/GameMode.h"
#include "game/core/Singleton.h"

/// The first mode of the client: brings up interface, sounds, tables and scripts, then the login.
class LoadingMode final : public Singleton<LoadingMode>, public GameMode {
public:
    static void Describe(ClassDescription<LoadingMode>& about);

    void Enter() override;
    void Update() override {}
    void Exist() override;

    bool IsFrameworkReady() const { return m_initedFramework; }
    Delegate<> evtFrameworkReady;  ///< everything is loaded: the program can do what it was started for

    static inline OrderedMap<std::string, std::vector<std::string>> loadingTipsList;  ///< by scene
    static inline float tipsChangeIntervalTime = 5;                                   ///< s

    static void OnNetLost() {}  ///< the player must log in again
    void RequestSignRewardInfor() {}
    void OnDestroy() {}  ///< the program ends
    void Destroy() {}    ///< at logout

private:
    Routine InitializeFrameWork();
    void InitLoadingTipsList();

    bool m_initedFramework = false;
    RoutineHandle initFrameWorkCoroutine;
};

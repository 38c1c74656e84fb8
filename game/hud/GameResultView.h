// The result of a race, and the ways on: save the record, the garage, the same race again, or its replay. Offline and
// in online races it fills the rows; else the view's script does.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/player/RacePlayerManager.h"

class GameResultView final : public Component {
public:
    static void Describe(ClassDescription<GameResultView>& about);
    static Ref<GameResultView> Instance() { return sInst; }  ///< exists while hidden, too

    void OnCreate() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDestroyed() override;
    void Init();

    // the result
    void RefreshSingleRaceResults();
    void RefreshPVPResults(std::vector<BattleResult> results);
    static std::string Millisecond2String(uint32_t milsec);  ///< hours, minutes, seconds, ms

    // the ways on
    void OnSaveRecordBtnClicked();
    void ReturnGarage();
    static void GoToGarage();  ///< and tells the player's room
    void TryAgain();
    void ShadowType();  ///< the replay of the race just driven
    Delegate<> evtReturnGarage, evtTryAgain, evtShadowType;
    bool isReturnGarage = false, isTryAgain = false;

private:
    static constexpr int RANK_MAX = 6;
    void FillRow(int index, const std::string& rank, const std::string& name, uint32_t milsec);

    static inline Ref<GameResultView> sInst;
    std::array<Ref<SceneObject>, RANK_MAX> rankItems;
    bool hasInit = false, hasRefreshResult = false;
};

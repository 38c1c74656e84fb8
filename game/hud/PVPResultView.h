// The result of an online race. While others still drive, it lists the racers by their live ranks beside the minimap;
// when the server's result arrives, it shows everybody's figures with the best ones marked.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/player/RacePlayerManager.h"

namespace engine {
class RawImage;
class RenderTexture;
}  // namespace engine

class PVPResultView final : public Component {
public:
    static void Describe(ClassDescription<PVPResultView>& about);
    static Ref<PVPResultView> Instance() { return m_instance; }  ///< exists while hidden, too

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void OnMatchOver();  ///< the race has ended: comes into sight when that was announced
    void Reveal();
    void OnBattleResult(const std::vector<BattleResult>& results);
    void ShowCountdown(std::vector<Ref<BaseCar>> cars);  ///< the player is in, others are not
    void ShowStatDetail();
    void OnPVPResultRes(std::vector<BattleResult> results);
    void StatOrDetail();  ///< the other page of figures
    void ReturnGarage();
    static std::string Millisecond2String(uint32_t milsec);

    Delegate<> evtReturnGarage;
    bool isReturnGarage = false;

private:
    struct Racer {
        Ref<BaseCar> car;
        Ref<SceneObject> row;
    };
    void AddRacer(const Ref<BaseCar>& car);
    void SetMiniMap();
    void UpdatePlayer();
    void OptimalRank(const std::vector<BattleResult>& results);
    void SetRank(SceneObject& row, const BattleResult& result) const;
    void SetTop(const BattleResult& winner) const;

    static inline Ref<PVPResultView> m_instance;
    Ref<SceneObject> m_panelCountdown, m_panelStatDetail;
    Ref<SceneObject> m_players;                   ///< the list
    Ref<SceneObject> m_playerLocal, m_playerNet;  ///< its rows' templates, for the player and for others
    Ref<RawImage> m_miniMap;
    std::shared_ptr<RenderTexture> m_miniMapTex;
    std::vector<Ref<SceneObject>> m_rank;  ///< rows of figures, the first place on top
    Ref<SceneObject> m_textStat, m_textDetail, m_detailArrow, m_uniqueWinnerAnim;
    std::vector<Racer> m_cars;
    BattleResult best;  ///< the best of each figure
    bool m_isStat = true;
};

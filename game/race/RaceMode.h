// The game mode of every race scene. It keeps one controller per race type, steps the active one and tears the race down
// when the scene is left. Whoever starts a race first sets CurRaceType, and CurStageInfo for a campaign stage.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "game/core/Game.h"
#include "game/core/GameMode.h"
#include "game/core/RaceTypes.h"
#include "game/core/Singleton.h"

class RaceBase;
class StageInfo;

/// The map row of an online race's scene.
struct SceneStatus {
    static void Describe(ClassDescription<SceneStatus>& about);
    uint32_t scenesID = 0;
};

class RaceMode final : public Singleton<RaceMode>, public GameMode {
public:
    RaceMode();
    ~RaceMode() override;
    static void Describe(ClassDescription<RaceMode>& about);

    void Enter() override;
    void Update() override;
    void Exist() override;

    const std::shared_ptr<RaceBase>& RaceController() const { return raceController; }
    static inline std::function<std::shared_ptr<RaceBase>()> makeLesson;  ///< the newbie race; the tutorial fills it in
    std::shared_ptr<RaceBase> CreateRaceController(RaceType rt);  ///< makes it the active one; null without a class
    void DestroyRaceController();
    void StartStageRace(int stageId);  ///< without a server; with one it only remembers the stage
    static void AddSingleRaceView();
    void OnLoadedBankAssetBundle();  ///< starts the race's set-up
    Routine StartRecordRace();       ///< replays the record in memory in the scene that stands
    Routine DestroyLoading();

    void RequestQuitRace();
    void RequestRaceModeFinished(int teamRank, bool isLocalPlayerFinishRacing);
    bool IsReadyPlaying() const;
    void RegisterNetmsgFunc(bool bRegist);

    RaceType CurRaceType = RaceType::eNone;
    std::shared_ptr<StageInfo> CurStageInfo;
    bool AbnormalLeaveGame = false;  ///< left through the settings panel
    SceneStatus CurrentSceneStatus;
    int lapsAskedFor = 0;  ///< instead of the track's own number; 0: none

private:
    std::shared_ptr<RaceBase> raceController;
    std::map<RaceType, std::shared_ptr<RaceBase>> raceInsts;
    bool hasEnter = false;
};

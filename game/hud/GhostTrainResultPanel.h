// After a ghost training: the player's time beside that of the best ghost, and the ways on.
#pragma once

#include "game/core/Game.h"

namespace engine {
class Text;
}

class GhostTrainResultPanel final : public Component {
public:
    static void Describe(ClassDescription<GhostTrainResultPanel>& about);

    void OnStart() override { Init(); }
    void OnFrame() override { RefreshResults(); }
    void Init();
    void RefreshResults();
    void RaceAgain();
    void ReturnGarage();

private:
    Ref<SceneObject> trnImgSuccess, trnImgFailure, btnGameAgain;
    Ref<Text> txtSceneName, txtMyScore, txtGhostScore;
    bool hasInit = false;
};

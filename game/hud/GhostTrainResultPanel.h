// After a ghost training: the player's time beside that of the best ghost, and the ways on.
#pragma once

#include <string>

#include "game/core/Game.h"

namespace engine {
class Text;
}

class GhostTrainResultPanel final : public Component {
public:
    static void Describe(ClassDescription<GhostTrainResultPanel>& about);
    static int CurrentMapID() { return sMapID; }  ///< the map that is trained on
    static void SetCurrentMapID(int id) { sMapID = id; }

    void OnStart() override { Init(); }
    void OnFrame() override { RefreshResults(); }
    void Init();
    void RefreshResults();
    void RaceAgain();
    void ReturnGarage();

private:
    static inline int sMapID = 0;
    Ref<SceneObject> trnImgSuccess, trnImgFailure, btnGameAgain;
    Ref<Text> txtSceneName, txtMyScore, txtGhostScore;
    bool hasInit = false;
};

#pragma once

#include "game/core/Game.h"

/// Shows who won a ghost training.
class GhostTrainResultPanel final : public Component {
public:
    static int CurrentMapID() { return sMapID; }  ///< the map that is trained on
    static void SetCurrentMapID(int id) { sMapID = id; }

private:
    static inline int sMapID = 0;
};

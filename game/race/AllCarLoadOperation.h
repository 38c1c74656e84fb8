// Waits for groups of cars that load side by side. Each group counts itself once when all of its cars exist.
#pragma once

#include "game/core/Game.h"

class AllCarLoadOperation final : public WaitObject {
public:
    explicit AllCarLoadOperation(int nTotalCarsNum) : nTotalCarsNum(nTotalCarsNum) {}
    bool IsDone() const { return nCurrentCarsNum >= nTotalCarsNum; }
    bool KeepWaiting() override { return !IsDone(); }

    int nTotalCarsNum;
    int nCurrentCarsNum = 0;
};

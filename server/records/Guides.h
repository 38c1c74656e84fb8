#pragma once

#include <cstdint>

/// How far the player has come in the newbie race and in the guide through the menus.
struct GuidesRecord {
    uint32_t mode = 0, step = 0, isFinished = 0, menuStep = 0;
};

// One way in which a player can get an item: a shelf, a stage, a day. Whoever knows such ways makes them; the view that
// lists them shows the text and, when the player picks one, runs its action.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "game/core/Game.h"

struct AccessChannel {
    static void Describe(ClassDescription<AccessChannel>& about);

    uint32_t itemId = 0;  ///< what it leads to; for a car its type
    std::string accessDes;
    std::string error;  ///< why the way is closed; empty while it is open
    Value moduleData;   ///< for the maker's action: a shop puts the place of its shelf there, from 1
    Delegate<uint32_t, std::shared_ptr<AccessChannel>> accessItemDelegate;  ///< the item and this way
};

using AccessChannels = std::vector<std::shared_ptr<AccessChannel>>;

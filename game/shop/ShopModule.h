#pragma once

#include <cstdint>

#include "game/core/Singleton.h"

class ShopModule final : public Singleton<ShopModule> {
public:
    void Init() {}                                                           ///< once the tables are there
    void ClearModule() {}                                                    ///< at logout
    void UpdateServerData(uint32_t /*launchTime*/, uint32_t /*worldId*/) {}  ///< the world, and when it opened
};

#pragma once

#include "game/core/Singleton.h"

class ShopModule final : public Singleton<ShopModule> {
public:
    void ClearModule() {}  ///< at logout
};

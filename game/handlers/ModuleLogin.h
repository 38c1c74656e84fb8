#pragma once

#include "game/core/Game.h"

/// The road from the login directory through login server and gate into the game.
class ModuleLogin {
public:
    static Routine ConnectToLoginCatalogueServer() { co_return; }  ///< ends when the login server's address is known
    static void MsgLogin_HandShake_Req() {}
    static void MsgGateWay_HandShake_Req() {}
};

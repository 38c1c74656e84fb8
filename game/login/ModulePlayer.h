#pragma once

#include "game/net/NetMsg.h"

/// Fills PlayerInfo: the player's own data, its changes, and past matches.
class ModulePlayer {
public:
    static void RegisterFuncs(bool bRegist);
    static void CreatePlayerInfo(const NetMsgPtr& msg);  ///< the first message of the game itself, once per login

private:
    static void OnUpdateDataPlayerInfo(const NetMsgPtr& msg);
    static void OnHistoryMatchRecord(const NetMsgPtr& msg);
};

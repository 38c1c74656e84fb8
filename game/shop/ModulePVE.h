#pragma once

#include "game/net/NetMsg.h"

/// How far the player has come in the campaign: the server's word on chapters and stages.
class ModulePVE {
public:
    static void RegisterNetmsgFunc(bool bRegist);

private:
    static void OnUpdateChapterInfo(const NetMsgPtr& msg);
    static void OnUpdateStageInfo(const NetMsgPtr& msg);
};

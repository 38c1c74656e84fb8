#include "game/tutorial/NoobGuideModule.h"

#include "game/handlers/PlayerInfo.h"

void NoobGuideModule::RegisterNetMsg() {
    GameStartWaitForSever.Add([](uint32_t) { instance()->WaitForSeverChangeSign = true; });
}

bool NoobGuideModule::IsFinishNoobGuide() {
    const PersonClientPart* progress = PlayerInfo::GetPart_Client();
    return progress && progress->finishflag > 0;
}

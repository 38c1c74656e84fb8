#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/handlers/PlayerInfo.h"

void RegisterHandlerClasses() {
    RegisterClass<PersonClientPart>("MsgStruct_PersonClientPart_Context");
    RegisterClass<MatchRecordPlayerData>("MatchRecordPlayerData");
    RegisterClass<MatchRecordData>("MatchRecordData");
    RegisterClass<PlayerSelfData>("PlayerSelfData");
    RegisterClass<PlayerInfo>("PlayerInfo");
}

#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/net/NetMsg.h"
#include "game/net/NetMsgService.h"
#include "game/net/UDPNetMsg.h"

void RegisterNetClasses() {
    RegisterClass<NetMsg>("NetMsg");
    RegisterClass<UDPNetMsg>("UDPNetMsg");
    RegisterClass<NetMsgService>("NetMsgService");
}

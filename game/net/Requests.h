// What all handler modules share.
#pragma once

#include <initializer_list>
#include <utility>

#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"

inline void SendRequest(uint32_t id, const google::protobuf::Message& request) {
    NetManager::SendMessageToServer(id, EncodeMessage(request));
}

/// Registers a module's handlers, or removes them again, in the order given.
inline void SetHandlers(bool isOn, std::initializer_list<std::pair<uint32_t, void (*)(const NetMsgPtr&)>> handlers) {
    for (auto& [id, handler] : handlers) {
        if (isOn) NetMsgService::instance()->RegisterHandler(id, NetMsgService::Handler(handler));
        else NetMsgService::instance()->UnRegisterHandler(id, NetMsgService::Handler(handler));
    }
}

// One message as it travels:
//
//     u16 length of what follows | u32 id | body, an encoded message of "messages/*.proto"
//
// All numbers are little-endian. Frames follow each other without anything between them.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "game/core/Game.h"
#include "game/net/NetTypes.h"

namespace google::protobuf {
class Message;
}

struct SGameMsgHead {
    uint32_t keyCode = 0;  ///< message id
};

/// Decodes a body; throws when it is none of `T`. An empty one gives a message with nothing set.
template <class T>
T ToProtocalObject(std::string_view body) {
    T message;
    if (!message.ParseFromArray(body.data(), int(body.size()))) throw Error("not a " + message.GetTypeName());
    return message;
}

class NetMsg {
public:
    static void Describe(ClassDescription<NetMsg>& about);
    static constexpr size_t HeadLength = sizeof(SGameMsgHead);
    static constexpr size_t longestBody = 0xFFFF - HeadLength;

    NetMsg(uint32_t keyAction, std::string data);                       ///< to send; the id says over which connection
    static std::shared_ptr<NetMsg> Received(std::string_view payload);  ///< what follows a length; HeadLength or more

    template <class T>
    T ToProtocalObject() const {
        return ::ToProtocalObject<T>(Data);
    }
    size_t Length() const { return HeadLength + Data.size(); }
    std::string FullData() const;  ///< the whole frame

    static TCPType GetTcpType(uint32_t keyAction);  ///< Unknown, with an error line, for what is not sent over one
    static std::string NameOf(uint32_t keyAction);  ///< as in ClientMsgID; the number for an id that is not in it

    TCPType TcpType = TCPType::LOGIN;  ///< received messages keep this, wherever they came from
    uint32_t Type = 0;
    std::string Data;

private:
    NetMsg() = default;
};

/// How messages are handed around: a handler may keep one.
using NetMsgPtr = std::shared_ptr<NetMsg>;

std::string EncodeMessage(const google::protobuf::Message& message);

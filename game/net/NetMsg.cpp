#include "game/net/NetMsg.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "engine/base/Bytes.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "messages/ids.pb.h"

void NetMsg::Describe(ClassDescription<NetMsg>& about) {
    about.ForScripts();
    about.Field("Type", &NetMsg::Type);
    about.Field("Data", &NetMsg::Data);
}

NetMsg::NetMsg(uint32_t keyAction, std::string data)
    : TcpType(GetTcpType(keyAction)), Type(keyAction), Data(std::move(data)) {}

NetMsgPtr NetMsg::Received(std::string_view payload) {
    NetMsgPtr msg(new NetMsg);
    ByteReader reader(payload);
    msg->Type = reader.Get<uint32_t>();
    msg->Data = reader.GetBytes(reader.Left());
    return msg;
}

std::string NetMsg::FullData() const {
    ByteWriter frame;
    frame.bytes.reserve(sizeof(uint16_t) + Length());
    frame.Put(uint16_t(Length()));
    frame.Put(Type);
    frame.PutBytes(Data);
    return std::move(frame.bytes);
}

TCPType NetMsg::GetTcpType(uint32_t keyAction) {
    using namespace ClientMessage;
    switch (keyAction >> 25) {
        case MSG_POINT_LOGIN_SERVER: return TCPType::LOGIN;
        case MSG_POINT_GATEWAY_SERVER:
        case MSG_POINT_HALL_SERVER:
        case MSG_POINT_MATCH_SERVER:
        case MSG_POINT_ROOM_SERVER:
        case MSG_POINT_ROOM_DIR_SERVER: return TCPType::GATE;
        case MSG_POINT_BATTLE_GATE_SERVER:
        case MSG_POINT_BATTLE_ROUTE_SERVER:
        case MSG_POINT_BATTLE_SERVER: return TCPType::BATTLE;
    }
    Log::Error("unknown msg type for " + ToText(keyAction));
    return TCPType::Unknown;
}

std::string NetMsg::NameOf(uint32_t keyAction) {
    const std::string& name = ClientMessage::ClientMsgID_Name(ClientMessage::ClientMsgID(keyAction));
    return name.empty() ? ToText(keyAction) : name;
}

// --- encoding -------------------------------------------------------------------------------------------------------

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

/// A number that equals its default is not written, and -0 equals 0.
void DropNegativeZeros(Message& message) {
    const auto& reflection = *message.GetReflection();
    const auto& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        bool isMessage = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
        if (field->is_repeated()) {
            for (int at = 0; isMessage && at < reflection.FieldSize(message, field); ++at)
                DropNegativeZeros(*reflection.MutableRepeatedMessage(&message, field, at));
        } else if (isMessage) {
            if (reflection.HasField(message, field)) DropNegativeZeros(*reflection.MutableMessage(&message, field));
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT) {
            if (reflection.GetFloat(message, field) == 0) reflection.SetFloat(&message, field, 0);
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_DOUBLE) {
            if (reflection.GetDouble(message, field) == 0) reflection.SetDouble(&message, field, 0);
        }
    }
}

}  // namespace

std::string EncodeMessage(const Message& message) {
    std::unique_ptr<Message> written(message.New());
    written->CopyFrom(message);
    DropNegativeZeros(*written);
    return written->SerializeAsString();
}

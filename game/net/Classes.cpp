/*
 * Enters the network classes and enumerations into the register of classes, under the names by
 * which they are looked up. EnumUserLog is plain C++, so its names are written out by hand; the
 * enumerations of the message definitions get theirs from protobuf's descriptors.
 */
#include <google/protobuf/stubs/logging.h>

#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/net/GameLog.h"
#include "game/net/NetMsg.h"
#include "game/net/NetMsgService.h"
#include "game/net/ScriptMessages.h"
#include "game/net/UDPNetMsg.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/room.pb.h"

namespace {

/// A generated enumeration under its own name, with the names that its definition gives.
template <class E>
void RegisterMessageEnum() {
    ClassInfo& info = ClassInfo::Of<E>();
    // A name that is already set means that this enumeration was entered before; going on would
    // add its constants twice.
    if (!info.name.empty()) return;
    auto& type = *google::protobuf::GetEnumDescriptor<E>();
    // The short name without the package: ClientMessage::ClientMsgID is entered as ClientMsgID.
    info.name = type.name();
    info.isForScripts = true;
    for (int i = 0; i < type.value_count(); ++i)
        info.constants.emplace_back(type.value(i)->name(), type.value(i)->number());
    ClassInfo::Add(info);
}

}  // namespace

void RegisterNetClasses() {
    google::protobuf::SetLogHandler(nullptr);  // a body that cannot be read is the reader's error
    // A new value of EnumUserLog must be added to this list too, or it has no name here.
    RegisterEnum<EnumUserLog>("EnumUserLog", {{"ClickLogin", EnumUserLog::ClickLogin},
                                              {"LoadToMainPanel", EnumUserLog::LoadToMainPanel},
                                              {"ClickNoobGuide", EnumUserLog::ClickNoobGuide},
                                              {"ClickPoltGame", EnumUserLog::ClickPoltGame},
                                              {"ClickMulPatGame", EnumUserLog::ClickMulPatGame},
                                              {"ClickCar", EnumUserLog::ClickCar},
                                              {"ClickMall", EnumUserLog::ClickMall},
                                              {"ClickGarage", EnumUserLog::ClickGarage}});
    RegisterClass<GameLog>("GameLog");
    RegisterClass<NetMsg>("NetMsg");
    RegisterClass<UDPNetMsg>("UDPNetMsg");
    RegisterClass<NetMsgService>("NetMsgService");
    // Known as pb, not by its C++ name.
    RegisterClass<ScriptMessages>("pb");
    RegisterMessageEnum<ClientMessage::ClientMsgID>();
    RegisterMessageEnum<ClientMessage::EN_MATCH_TYPE>();
    RegisterMessageEnum<ClientMessage::EN_ROOM_PLAYER_PROP>();
    RegisterMessageEnum<ClientMessage::Enum_Person_Prop>();
}

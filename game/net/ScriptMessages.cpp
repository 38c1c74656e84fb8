#include "game/net/ScriptMessages.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "engine/classes/Convert.h"
#include "engine/classes/Describe.h"
#include "engine/script/ScriptState.h"
#include "game/net/NetMsg.h"
#include "messages/battle.pb.h"
#include "messages/chapter.pb.h"
#include "messages/common.pb.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/login.pb.h"
#include "messages/mail.pb.h"
#include "messages/mall.pb.h"
#include "messages/rider.pb.h"
#include "messages/room.pb.h"
#include "messages/shared.pb.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

/// Naming one message of each file keeps all of them in the program, whether the game itself uses them or not.
const google::protobuf::Descriptor* const oneOfEachFile[] = {
    ClientMessage::MsgBattleGate_Client_HandShake_Req::descriptor(),
    ClientMessage::MsgChapter_StageInfo::descriptor(),
    ClientMessage::MsgCommon_NotifyMessage_Res::descriptor(),
    ClientMessage::MsgAction_AddCar_Res::descriptor(),
    ClientMessage::MsgProp_CreatePerson_Res::descriptor(),
    ClientMessage::MsgLogin_HandShake_Req::descriptor(),
    ClientMessage::MsgMail_OpenMail_Req::descriptor(),
    ClientMessage::MallDealer_Commodity::descriptor(),
    ClientMessage::MsgRider_AddRider_Res::descriptor(),
    ClientMessage::MsgRoom_Start_Req::descriptor(),
    ClientMessage::VariantData::descriptor()};

std::unique_ptr<Message> Make(const std::string& name) {
    auto* type = oneOfEachFile[0]->file()->pool()->FindMessageTypeByName("ClientMessage." + name);
    if (!type) throw Error("no message is called " + name);
    return std::unique_ptr<Message>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

// --- from a script ---------------------------------------------------------------------------------------------------

/// A field of a Lua table or of a map, or an item of a list; both count their items from 0 here.
Value FieldOf(const Value& holder, const std::string& name) {
    if (auto* table = holder.As<std::shared_ptr<ScriptValue>>()) return (*table)->Get(name);
    if (auto* map = holder.As<std::shared_ptr<Container>>()) return (*map)->Find(name);
    throw Error(name + " is wanted from a " + holder.KindName());
}
size_t CountOf(const Value& list) {
    if (auto* table = list.As<std::shared_ptr<ScriptValue>>()) return (*table)->Length();
    if (auto* container = list.As<std::shared_ptr<Container>>()) return (*container)->Count();
    throw Error(std::string("a list is wanted instead of a ") + list.KindName());
}
Value ItemOf(const Value& list, size_t position) {
    if (auto* table = list.As<std::shared_ptr<ScriptValue>>()) return (*table)->Get(int64_t(position + 1));
    return (*list.As<std::shared_ptr<Container>>())->At(position);
}

template <class T>
T Want(const FieldDescriptor& field, const Value& value) {
    if (!Convert<T>::Fits(value)) throw Error(field.full_name() + " cannot be a " + value.KindName());
    return Convert<T>::From(value, nullptr);
}

void Fill(Message& message, const Value& fields);

/// Sets a field, or adds to one that is repeated.
void Put(Message& message, const FieldDescriptor* field, const Value& value) {
    const Reflection& to = *message.GetReflection();
    bool isList = field->is_repeated();
    switch (field->cpp_type()) {
#define PUT(KIND, TYPE, NAME)                                 \
    case FieldDescriptor::CPPTYPE_##KIND: {                   \
        TYPE converted = Want<TYPE>(*field, value);           \
        if (isList) to.Add##NAME(&message, field, converted); \
        else to.Set##NAME(&message, field, converted);        \
        return;                                               \
    }
        PUT(BOOL, bool, Bool)
        PUT(INT32, int32_t, Int32)
        PUT(INT64, int64_t, Int64)
        PUT(UINT32, uint32_t, UInt32)
        PUT(UINT64, uint64_t, UInt64)
        PUT(FLOAT, float, Float)
        PUT(DOUBLE, double, Double)
        PUT(STRING, std::string, String)
#undef PUT
        case FieldDescriptor::CPPTYPE_MESSAGE:
            return Fill(isList ? *to.AddMessage(&message, field) : *to.MutableMessage(&message, field), value);
        case FieldDescriptor::CPPTYPE_ENUM: return;  // enumerations travel as plain numbers
    }
}

void Fill(Message& message, const Value& fields) {
    const auto& type = *message.GetDescriptor();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        Value value = FieldOf(fields, field->name());
        if (value.IsNone()) continue;
        if (!field->is_repeated()) Put(message, field, value);
        else
            for (size_t at = 0, count = CountOf(value); at < count; ++at) Put(message, field, ItemOf(value, at));
    }
}

// --- to a script -----------------------------------------------------------------------------------------------------

Value Read(const Message& message);

/// A field's value, or the item at `position` of one that is repeated.
Value ReadField(const Message& message, const FieldDescriptor* field, int position) {
    const Reflection& from = *message.GetReflection();
    bool isList = field->is_repeated();
    switch (field->cpp_type()) {
#define READ(KIND, TYPE, NAME)            \
    case FieldDescriptor::CPPTYPE_##KIND: \
        return TYPE(isList ? from.GetRepeated##NAME(message, field, position) : from.Get##NAME(message, field));
        READ(BOOL, bool, Bool)
        READ(INT32, int64_t, Int32)
        READ(INT64, int64_t, Int64)
        READ(UINT32, int64_t, UInt32)
        READ(UINT64, int64_t, UInt64)
        READ(FLOAT, double, Float)
        READ(DOUBLE, double, Double)
        READ(STRING, std::string, String)
        READ(MESSAGE, Read, Message)
#undef READ
        case FieldDescriptor::CPPTYPE_ENUM: break;
    }
    return {};
}

Value Read(const Message& message) {
    auto result = std::make_shared<MapData>();
    const auto& type = *message.GetDescriptor();
    const Reflection& from = *message.GetReflection();
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        if (field->is_repeated()) {
            auto list = std::make_shared<ListData>();
            for (int at = 0; at < from.FieldSize(message, field); ++at) list->Add(ReadField(message, field, at));
            result->Set(field->name(), std::shared_ptr<Container>(list));
        } else if (!field->has_presence() || from.HasField(message, field)) {
            result->Set(field->name(), ReadField(message, field, 0));
        }
    }
    return std::shared_ptr<Container>(result);
}

}  // namespace

void ScriptMessages::Describe(ClassDescription<ScriptMessages>& about) {
    about.ForScripts();
    about.StaticOperation("encode", &ScriptMessages::Encode);
    about.StaticOperation("decode", &ScriptMessages::Decode);
}

void ScriptMessages::AddModule(ScriptState& state) {
    state.loader = [next = state.loader](const std::string& name) -> std::optional<std::string> {
        if (name == "pb") return "return pb";  // the class itself
        return next ? next(name) : std::nullopt;
    };
}

std::string ScriptMessages::Encode(const std::string& name, const Value& fields) {
    auto message = Make(name);
    Fill(*message, fields);
    return EncodeMessage(*message);
}

Value ScriptMessages::Decode(const std::string& name, const std::string& bytes) {
    auto message = Make(name);
    if (!message->ParseFromString(bytes)) throw Error("not a " + name);
    return Read(*message);
}

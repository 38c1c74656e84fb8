// Messages for scripts, by the names of "messages/*.proto":
//
//     local pb = require "pb"
//     local bytes = pb.encode("MsgMail_OpenMail_Req", { mailid = 7 })
//     local mail = pb.decode("MsgMail_OpenMail_Res", msg.Data)
//     for i, goods in each(mail.goodsSIDList) do print(goods) end
#pragma once

#include <string>

#include "engine/classes/Value.h"
#include "game/core/Game.h"

namespace engine {
class ScriptState;
}

class ScriptMessages {
public:
    static void Describe(ClassDescription<ScriptMessages>& about);
    static void AddModule(ScriptState& state);  ///< for `require`

    /// From a Lua table or what Decode gave. Throws for a message that is not known and a value of the wrong kind.
    static std::string Encode(const std::string& name, const Value& fields);
    /// A map of all fields; sub-messages and bytes that did not arrive are none. Throws when `bytes` are none of it.
    static Value Decode(const std::string& name, const std::string& bytes);
};

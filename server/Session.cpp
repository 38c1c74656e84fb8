/*
 * Whatever an answer says ends in the server's Deliver; script lines and refusals are wrapped in
 * messages of their own first.
 */
#include "server/Session.h"

#include "messages/common.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"

using namespace ClientMessage;

void Session::Send(uint32_t id, const google::protobuf::MessageLite& message) {
    server.Deliver(*this, id, message.SerializeAsString());
}

// An empty body is also what a message with no field set serializes to.
void Session::Send(uint32_t id) { server.Deliver(*this, id, ""); }

void Session::Answered(const std::string& call, const std::string& gains) {
    Run("Menu.Answered(\"" + call + "\", \"" + gains + "\")");
}

void Session::Run(const std::string& script) {
    MsgCommon_Client_RunLuaScript_Res message;
    message.set_script(script);
    Send(MSG_COMMON_CLIENT_RUNLUASCRIPT_RES, message);
}

void Session::Refuse(const std::string& reason) {
    MsgCommon_NotifyMessage_Res notice;
    notice.set_szmessage(reason);
    Send(MSG_COMMON_NOTIFYMESSAGE_RES, notice);
}

void Session::Later(int milliseconds, std::function<void(Session&)> action) {
    // Held weakly, so a waiting action doesn't keep its session alive; this needs a session owned
    // by a shared_ptr, or the action never runs.
    server.Later(milliseconds, [who = weak_from_this(), action = std::move(action)] {
        if (auto session = who.lock()) action(*session);
    });
}

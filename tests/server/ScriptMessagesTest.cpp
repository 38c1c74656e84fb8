/*
 * Runs small Lua scripts that encode, decode and receive the game's messages, and compares what
 * they return with the expected text. The fixture adds the message module to one script state
 * after the network client has been set up. That state lasts for the whole test, so a global set
 * by one script can be read by a later one.
 */
#include "engine/script/ScriptState.h"
#include "game/net/ScriptMessages.h"
#include "tests/server/NetClient.h"

namespace {

struct MessagesInScripts : NetClient {
    void SetUp() override {
        NetClient::SetUp();
        ScriptMessages::AddModule(script);
    }
    // Only a first result that is a string comes back, and anything else gives an empty text. That
    // is why the scripts wrap numbers in tostring.
    std::string Run(const std::string& text) {
        auto results = script.Run("local pb = require 'pb' " + text, "test");
        auto* answer = results.empty() ? nullptr : results[0].As<std::string>();
        return answer ? *answer : "";
    }
    ScriptState script;
};

TEST_F(MessagesInScripts, ComeBackAsTheyWere) {
    // Decoded lists count from 0, unlike the Lua tables that were encoded: propList[1] of { 3, 300
    // } is 300. A message that was never set reads as nil.
    EXPECT_EQ(Run(R"(
        local bytes = pb.encode("MsgAction_SyncCarPaint_Res",
            { carPaintList = { { carType = 7, paintInfo = { propList = { 3, 300 } } }, { carType = 8 } } })
        local all = pb.decode("MsgAction_SyncCarPaint_Res", bytes)
        local first, second = all.carPaintList[0], all.carPaintList[1]
        assert(pb.encode("MsgAction_SyncCarPaint_Res", all) == bytes)
        return first.carType .. " " .. first.paintInfo.propList[1] .. " " .. second.carType .. " " .. tostring(second.paintInfo)
    )"),
              "7 300 8 nil");
    EXPECT_EQ(Run(R"(return tostring(pb.decode("MsgGateWay_Client_ping_Res", pb.encode("MsgGateWay_Client_ping_Res",
                     { nServerTick = 5 })).nServerTick))"),
              "5");
}

TEST_F(MessagesInScripts, WrongOnesAreErrors) {
    // An unknown message, a text for a number, a number for a list, and a single byte 255 that
    // breaks off in the middle of a field.
    for (const char* text :
         {"pb.encode('MsgNobodyKnows', {})", "pb.encode('MsgMail_OpenMail_Req', { mailid = 'seven' })",
          "pb.encode('MsgAction_SyncCarPaint_Res', { carPaintList = 3 })",
          "pb.decode('MsgMail_OpenMail_Req', '\\255')"})
        EXPECT_THROW(Run(text), Error) << text;
}

TEST_F(MessagesInScripts, HandlersAndNumbersAreAtHand) {
    script.Run(R"(
        heard = 0
        NetMsgService.instance:RegisterHandler(ClientMsgID.MSG_C2L_ENCRYPT_RES, function(msg) heard = heard + #msg.Data end)
    )",
               "test");
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    server.SendBody(Door::Gate, ClientMessage::MSG_C2L_ENCRYPT_RES, "abc");
    // The handler adds the length of the body, so "abc" makes the global 3.
    EXPECT_TRUE(RunUntil([this] { return Run("return tostring(heard)") == "3"; }));
}

}  // namespace

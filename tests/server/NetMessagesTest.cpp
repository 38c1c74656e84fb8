/*
 * Checks how messages become bytes and which connection an id chooses, without any server. The
 * bytes from NetMsg, UDPNetMsg and EncodeMessage are turned into hex text and compared with fixed
 * strings, so a change of the format shows up at once. Damaged bodies have to throw, while an
 * empty one is a message with default values.
 */
#include <gtest/gtest.h>

#include "game/net/NetMsg.h"
#include "game/net/UDPNetMsg.h"
#include "messages/battle.pb.h"
#include "messages/garage.pb.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "messages/room.pb.h"

using namespace ClientMessage;

namespace {

std::string Hex(std::string_view bytes) {
    std::string text;
    for (unsigned char byte : bytes) {
        // Room for a space, two digits and the closing zero.
        char digits[4];
        std::snprintf(digits, sizeof digits, text.empty() ? "%02X" : " %02X", byte);
        text += digits;
    }
    return text;
}

TEST(NetMessages, TravelAsExactlyTheseBytes) {
    MsgLogin_HandShake_Req handshake;
    handshake.mutable_engineversion();
    handshake.mutable_resourceversion();
    // The length, low byte first, counts what follows it: 4 bytes of id and 4 of body make 8.
    EXPECT_EQ(Hex(NetMsg(MSG_C2L_HANDSHAKE_REQ, EncodeMessage(handshake)).FullData()), "08 00 01 00 03 0A 0A 00 12 00");
    EXPECT_EQ(Hex(NetMsg(MSG_C2G_PING_REQ, "").FullData()), "04 00 03 00 02 08");
    EXPECT_EQ(Hex(UDPNetMsg(MSG_C2LD_ENDPOINT_REQ, 0, "").FullData()), "08 00 01 00 1B 20 00 00 00 00");

    SProto_BattlePersonAction::PhyData nitro;
    nitro.set_carejectingnitrolevel(-1);
    // A negative number is extended to 64 bits and so takes ten bytes.
    EXPECT_EQ(Hex(EncodeMessage(nitro)), "08 FF FF FF FF FF FF FF FF FF 01");
    nitro.set_carejectingnitrolevel(0);
    EXPECT_EQ(Hex(EncodeMessage(nitro)), "");

    MsgAction_CarPaint_Data_Req types;
    for (uint32_t type : {0, 300, 2}) types.add_listcartype(type);
    // One tag 08 per element; 300 becomes AC 02, its low seven bits first.
    EXPECT_EQ(Hex(EncodeMessage(types)), "08 00 08 AC 02 08 02");

    // What a class does not know stays, behind what it knows.
    std::string unknownFirst("\x08\x07\x12\x00", 4);
    EXPECT_EQ(Hex(EncodeMessage(ToProtocalObject<MsgRoom_PersonEnter_Res>(unknownFirst))), "12 00 08 07");

    // Bytes that are there but empty are not the same as none.
    MsgCarHead envelope;
    envelope.set_msgbody("");
    EXPECT_EQ(Hex(EncodeMessage(envelope)), "12 00");
}

TEST(NetMessages, GoOverTheConnectionThatTheirIdNames) {
    // Only requests over TCP have a route; answers and the directory's UDP request have none.
    const std::pair<uint32_t, TCPType> routes[] = {
        {MSG_C2L_ACCOUNT_LOGIN_REQ, TCPType::LOGIN}, {MSG_C2G_PING_REQ, TCPType::GATE},
        {MSG_ROOM_CREATE_ROOM_REQ, TCPType::GATE},   {MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ, TCPType::BATTLE},
        {MSG_C2LD_ENDPOINT_REQ, TCPType::Unknown},   {MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, TCPType::BATTLE},
        {MSG_C2G_PING_RES, TCPType::Unknown},        {0xFFFFFFFF, TCPType::Unknown}};
    for (auto& [id, type] : routes) EXPECT_EQ(NetMsg::GetTcpType(id), type) << id;
}

TEST(NetMessages, ABodyThatIsNoneIsAnError) {
    // The length of field 2 breaks off in the middle.
    EXPECT_THROW(ToProtocalObject<MsgLogin_AccountLogin_Res>("\x12\xFF"), Error);
    EXPECT_EQ(ToProtocalObject<MsgLogin_AccountLogin_Res>("").nworldcount(), 0u);
}

}  // namespace

// What the client knows of its room, from the server's messages alone.
#include "game/net/Requests.h"
#include "game/shop/PVPCreatMapManager.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/shop/PVPMatch.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "messages/ids.pb.h"
#include "messages/room.pb.h"
#include "messages/shared.pb.h"
#include "tests/game/LuaGame.h"

using namespace ClientMessage;

namespace {

// Tests here speak only as the server: they build a message, pass it through Receive and look at
// what PVPHallRoomMate and PVPMatch hold afterwards. Both register for their messages here, before
// a test can send one.
struct Lobby : LuaGame {
    Lobby() {
        PVPHallRoomMate::instance()->RegisterNetmsgFunc();
        PVPMatch::instance()->RegisterNetmsgFunc();
        // The script global `news` counts how often three messages are passed on to scripts: a
        // person entering, a person leaving and the client's own entry. The loop builds two of the
        // names, such as MSG_ROOM_PERSON_EXIT_RES.
        Run("news = 0 function Count() news = news + 1 end "
            "for _, id in ipairs({'ENTER', 'EXIT'}) do "
            "LuaManager.RegisterLuaFunc(ClientMsgID['MSG_ROOM_PERSON_' .. id .. '_RES'], Count) end "
            "LuaManager.RegisterLuaFunc(ClientMsgID.MSG_ROOM_NOTIFY_ENTER_RES, Count)");
    }
    // Runs before ~LuaGame, so these singletons go while the script manager is still there.
    ~Lobby() override {
        NetMsgService::Destory();
        PVPHallRoomMate::Destory();
        PVPMatch::Destory();
        PVPCreatMapManager::Destory();
    }
    static void Receive(uint32_t id, const google::protobuf::Message& message) {
        // The view passed on points into this string, which therefore has to live until
        // OnReceiveMsg returns. The first two bytes of the frame are cut off before it is handed
        // over.
        std::string frame = NetMsg(id, EncodeMessage(message)).FullData();
        NetMsgService::instance()->OnReceiveMsg(NetMsg::Received(std::string_view(frame).substr(sizeof(uint16_t))));
    }
    static void Describe(MsgStruct_GridContext& place, uint32_t index, const std::string& id) {
        place.set_gridindex(index);
        place.mutable_playerdata()->set_actorid(id);
        for (uint32_t property : {1, 2, 3}) place.mutable_playerdata()->add_proplist()->set_id(property);
        for (uint32_t value = 0; value < 7; ++value) place.mutable_cardata()->mutable_paintinfo()->add_proplist(value);
    }
    static void Enter(int type) {
        MsgStruct_IndividualRoom_Context context;
        context.mutable_baseprop()->set_roomid("1024");
        context.set_owneractorid("1001");
        MsgRoom_Notify_Enter_Res message;
        message.set_roomtype(type);
        message.set_roomcontexts(context.SerializeAsString());
        Describe(*message.add_memberarry(), 0, "1001");
        // Grid index 3 for the second of two members keeps the place in the room apart from the
        // position in the list.
        Describe(*message.add_memberarry(), 3, "1002");
        Receive(MSG_ROOM_NOTIFY_ENTER_RES, message);
    }
};

TEST_F(Lobby, KnowsWhoIsInTheRoom) {
    PVPHallRoomMate& mate = *PVPHallRoomMate::instance();
    Enter(EN_ROOM_TYPE_INDIVIDUAL);
    EXPECT_EQ(Run("local room = PVPHallRoomMate.instance:GetRoom() return room.m_id .. ' ' .. room.m_owner"),
              "1024 1001");
    EXPECT_EQ(mate.RoomGo, RoomGoBack::enterTheRoom);
    ASSERT_EQ(mate.GetMemberCount(), 2);

    MsgRoom_SyncPlayerInfo_Res ready;
    ready.set_actorid("1002");
    // Id 3 came with the member and id 5 did not. The count is still 3 afterwards, so an update
    // changes known properties and adds none.
    for (uint32_t property : {3, 5}) {
        auto* change = ready.add_proplist();
        change->set_id(property);
        change->set_value(1);
    }
    Receive(MSG_ROOM_SYNC_PLAYER_PROP_RES, ready);
    EXPECT_EQ(mate.GetMember_Index(3)->m_player->GetProp(EN_ROOM_PLAYER_CLIENT_PROP_PREPARE), 1u);
    EXPECT_EQ(mate.GetMember_Index(3)->m_player->m_props.Count(), 3u);

    MsgRoom_SyncMemberCarInfo_Res car;
    car.set_actorid("1002");
    car.mutable_cardata()->mutable_paintinfo()->add_proplist(9);
    Receive(MSG_ROOM_SYNC_PLAYER_CAR_INFO_RES, car);
    // The new paint replaces the seven from the entry and is not added to them.
    EXPECT_EQ(mate.GetMember_Index(3)->m_car->m_paints, std::vector<uint32_t>{9});

    MsgRoom_PersonExit_Res exit;
    exit.set_actorid("1002");
    Receive(MSG_ROOM_PERSON_EXIT_RES, exit);
    EXPECT_EQ(mate.m_exitMember->m_index, 3u);
    EXPECT_FALSE(mate.GetMember_Index(3));
    Receive(MSG_ROOM_PERSON_EXIT_RES, exit);  // nobody any more, but the views hear of it
    EXPECT_FALSE(mate.m_exitMember);
    // One entry and two exits make 3, as the messages that only sync a member are not counted.
    EXPECT_EQ(Run("return news"), "3");

    // An entry of either type is logged and empties the member list, where 1001 was still left,
    // yet the room has its id.
    for (auto& [type, complaint] : {std::pair(0, "【进入房间类型未知！】"), std::pair(9, "【进入房间出错！】")}) {
        Enter(type);
        EXPECT_NE(log.find(complaint), std::string::npos);
        EXPECT_EQ(mate.GetMemberCount(), 0);
        EXPECT_EQ(mate.GetRoom()->m_id, "1024");
    }
    // Still 3, since the two failed entries were not passed on to scripts.
    EXPECT_EQ(Run("return news"), "3");
}

TEST_F(Lobby, KnowsItsMatch) {
    MsgMatch_NotifyConfirm_Res offer;
    offer.add_membrearry()->set_name("Ada");
    offer.add_membrearry();
    offer.set_validtime(15);
    PVPMatch& match = *PVPMatch::instance();
    match.IsMatching = true;
    Receive(MSG_MATCH_NOTIFY_CONFIRM_RES, offer);
    EXPECT_FALSE(match.IsMatching);
    EXPECT_EQ(match.EnterRoomRemainTime, 15);
    EXPECT_EQ(match.GetMemberInfo(0)->name, "Ada");
    EXPECT_FALSE(match.GetMemberInfo(1)->bConfirm);
    Receive(MSG_MATCH_NOTIFY_CONFIRM_STATUS_RES, MsgMatch_NotifyConfirmStatus_Res());
    EXPECT_TRUE(match.GetMemberInfo(1)->bConfirm);
    // An offer without members empties the list, and an index beyond its end gives null.
    Receive(MSG_MATCH_NOTIFY_CONFIRM_RES, MsgMatch_NotifyConfirm_Res());
    EXPECT_EQ(match.GetMatchMembersNum(), 0);
    EXPECT_FALSE(match.GetMemberInfo(0));
}

TEST_F(Lobby, GroupsTracksByDifficulty) {
    auto& tracks = ExcelData::Instance()->AutodromeMapDataDic;
    // The table is shared beyond this test, so its rows are set aside here and put back at the
    // end.
    auto before = std::exchange(tracks, {});
    PVPCreatMapManager& maps = *PVPCreatMapManager::instance();
    EXPECT_EQ(maps.GetAutoDicLength(), -1);
    EXPECT_FALSE(maps.GetRandomAutodromeInfo());
    for (int difficulty : {1, 1, 2, 5, 7, 3}) {
        AutodromeMapData row;
        row.m_id = int(tracks.Count()) + 1;
        row.m_startdiff = difficulty;
        tracks.Set(row.m_id, row);
    }
    maps.LoadData();
    // Ids follow the order above, so tracks 1 to 6 have the difficulties 1, 1, 2, 5, 7 and 3.
    // Difficulty 4 has a group that is empty, while difficulty 6 has none at all.
    std::vector<std::vector<int>> groups{{1, 2}, {3}, {6}, {}, {4}};
    for (int difficulty = 1; difficulty <= 5; ++difficulty)
        EXPECT_EQ(maps.GetAutodMapdiff(difficulty), groups[size_t(difficulty - 1)]);
    EXPECT_FALSE(maps.GetAutodMapdiff(6));
    EXPECT_EQ(maps.GetAutodMapdiffLength(6), 0);
    // Tracks 5 and 6 must not be drawn, though track 6 is in a group.
    for (int i = 0; i < 100; ++i) EXPECT_LE(maps.GetRandomAutodromeInfo()->m_id, 4);
    tracks = before;
}

}  // namespace

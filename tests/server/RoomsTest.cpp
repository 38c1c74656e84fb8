// Players who meet before a race, seen from the wire: what one does reaches the others, and nobody can do more than he may.
#include <algorithm>
#include <random>

#include "messages/battle.pb.h"
#include "messages/common.pb.h"
#include "messages/room.pb.h"
#include "messages/shared.pb.h"
#include "tests/server/Visitor.h"

using namespace ClientMessage;

namespace {

// The helpers send one request each, and only CreateRoom waits for the answer. After the others
// the test itself listens, because a request may be granted or refused. The server is a member, so
// each test gets a fresh one.
struct Rooms : testing::Test {
    // Uses up the news of the owner's own entry to learn the room's number. A later Hear for that
    // kind of news therefore finds the next one, not this.
    std::string CreateRoom(Visitor& who, const std::string& password = "", uint32_t map = 1) {
        MsgRoom_CreateRoom_Req request;
        request.set_mapid(map);
        request.set_password(password);
        who.Send(MSG_ROOM_CREATE_ROOM_REQ, request);
        return RoomOf(who.Hear<MsgRoom_Notify_Enter_Res>(MSG_ROOM_NOTIFY_ENTER_RES)).baseprop().roomid();
    }
    void Enter(Visitor& who, const std::string& room, const std::string& password = "") {
        MsgRoom_EnterRoom_Req request;
        request.set_roomid(room);
        request.set_password(password);
        who.Send(MSG_ROOM_ENTER_ROOM_REQ, request);
    }
    // The room travels as bytes inside the news, so it has to be parsed a second time before its
    // map or owner can be read.
    static MsgStruct_IndividualRoom_Context RoomOf(const MsgRoom_Notify_Enter_Res& news) {
        MsgStruct_IndividualRoom_Context room;
        EXPECT_TRUE(room.ParseFromString(news.roomcontexts()));
        return room;
    }
    // Request can be any message with an actorid. Nothing ties it to the message number, so the
    // caller has to pass a pair that belongs together.
    template <class Request>
    void Name(Visitor& who, uint32_t message, const std::string& other) {  ///< asks for something about another member
        Request request;
        request.set_actorid(other);
        who.Send(message, request);
    }
    void GetReady(Visitor& who) {
        MsgRoom_SwitchPrepare_Req request;
        request.set_prepare(1);
        who.Send(MSG_ROOM_SWITCH_PREPARE_REQ, request);
    }

    PracticeServer server{{.contentFolder = "content", .patience = 0.2}};
};

TEST_F(Rooms, AreFoundAndEnteredWithTheirPassword) {
    Visitor ada(server, "Ada"), ben(server, "Ben");
    std::string room = CreateRoom(ada, "海湾42", 2);
    MsgRoom_Search_Room_Req search;
    search.set_method(EN_MATCH_TYPE_RACING);
    search.set_maxmaplv(5);
    search.set_endindex(10);
    ben.Send(MSG_ROOM_SEARCH_ROOM_REQ, search);
    auto found = ben.Hear<MsgRoom_Search_Room_Res>(MSG_ROOM_SEARCH_ROOM_RES);
    ASSERT_EQ(found.roomlist_size(), 1);
    EXPECT_EQ(found.roomlist(0).roomid(), room);
    EXPECT_EQ(found.roomlist(0).mapid(), 2u);
    EXPECT_GE(found.roomlist(0).methodtype(), 100u);  // the sign of a password

    // Three tries that must fail: the password with question marks in place of its Chinese
    // letters, no password at all, and a room number that nobody was given. Each is answered by a
    // notice before the next goes out.
    for (auto& [number, password] : {std::pair(room, "??42"), std::pair(room, ""), std::pair(std::string("7"), "")}) {
        Enter(ben, number, password);
        ben.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);
    }
    Enter(ben, room, "海湾42");
    // The newcomer is told of both members, while the one who was there before hears only who
    // came.
    EXPECT_EQ(ben.Hear<MsgRoom_Notify_Enter_Res>(MSG_ROOM_NOTIFY_ENTER_RES).memberarry_size(), 2);
    EXPECT_EQ(ada.Hear<MsgRoom_PersonEnter_Res>(MSG_ROOM_PERSON_ENTER_RES).context().playerdata().name(), "Ben");
}

TEST_F(Rooms, ShowEverybodyWhatEachMemberDoes) {
    Visitor ada(server, "Ada"), ben(server, "Ben"), cleo(server, "Cleo");
    std::string room = CreateRoom(ada);
    Enter(ben, room);
    Enter(cleo, room);
    // Cleo has to be inside before the others act, since she is the witness of what follows.
    cleo.Hear(MSG_ROOM_NOTIFY_ENTER_RES);

    MsgCommon_Zone_RunLuaScript_Req call;
    // Visitor gives each player c1 of type 10001, which is in use at first, and c2 of type 10003.
    // The change therefore has to reach Ada as 10003.
    call.set_script("Request_Car_ChangeUseCar&1='c2'");
    ben.Send(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, call);
    auto car = ada.Hear<MsgRoom_SyncMemberCarInfo_Res>(MSG_ROOM_SYNC_PLAYER_CAR_INFO_RES);
    EXPECT_EQ(car.actorid(), ben.id);
    EXPECT_EQ(car.cardata().cartype(), 10003u);

    // Ben may only kick out Ada once he is the owner. The two send over different lines, so Cleo's
    // hearing of the change is awaited before his request goes out.
    Name<MsgRoom_ChangeOwner_Req>(ada, MSG_ROOM_CHANGE_OWNER_REQ, ben.id);
    EXPECT_EQ(cleo.Hear<MsgRoom_ChangeOwner_Res>(MSG_ROOM_CHANGE_OWNER_RES).newowner(), ben.id);
    Name<MsgRoom_Kickout_Req>(ben, MSG_ROOM_KICKOUT_REQ, ada.id);
    // The one who is kicked out hears it too, with the same id as those who stay.
    for (Visitor* who : {&ada, &cleo})
        EXPECT_EQ(who->Hear<MsgRoom_PersonExit_Res>(MSG_ROOM_PERSON_EXIT_RES).actorid(), ada.id);
    // Closing the line without a request to leave has to count as leaving. Cleo hears first that
    // Ben is gone and then that she is the owner; in the other order the first Hear would drop the
    // second message.
    ben.Vanish();
    EXPECT_EQ(cleo.Hear<MsgRoom_PersonExit_Res>(MSG_ROOM_PERSON_EXIT_RES).actorid(), ben.id);
    EXPECT_EQ(cleo.Hear<MsgRoom_ChangeOwner_Res>(MSG_ROOM_CHANGE_OWNER_RES).newowner(), cleo.id);
    cleo.Send(MSG_ROOM_EXIT_ROOM_REQ, MsgRoom_ExitRoom_Req());
    // Waits until the room has lost its last member, as Ada's request comes over another line and
    // could otherwise be served first.
    cleo.Hear(MSG_ROOM_PERSON_EXIT_RES);
    Enter(ada, room);  // closed behind the last one
    ada.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);
}

TEST_F(Rooms, ObeyTheirOwnerOnly) {
    Visitor ada(server, "Ada"), ben(server, "Ben"), cleo(server, "Cleo");
    std::string room = CreateRoom(ada);
    Enter(ben, room);
    // Takes the news of Ben's own entry out of the way, or it would be counted as one of the four
    // answers below.
    ben.Hear(MSG_ROOM_NOTIFY_ENTER_RES);
    MsgRoom_ChangeMap_Req map;
    map.set_mapid(2);
    ben.Send(MSG_ROOM_CHANGE_MAP_REQ, map);
    Name<MsgRoom_Kickout_Req>(ben, MSG_ROOM_KICKOUT_REQ, ada.id);
    Name<MsgRoom_ChangeOwner_Req>(ben, MSG_ROOM_CHANGE_OWNER_REQ, ben.id);
    ben.Send(MSG_ROOM_START_REQ, MsgRoom_Start_Req());
    // Each of the four forbidden requests is answered with the room as it stands: still two
    // members, still map 1, still Ada as owner.
    for (int i = 0; i < 4; ++i) {
        auto news = ben.Hear<MsgRoom_Notify_Enter_Res>(MSG_ROOM_NOTIFY_ENTER_RES);
        EXPECT_EQ(news.memberarry_size(), 2);
        EXPECT_EQ(RoomOf(news).baseprop().mapid(), 1u);
        EXPECT_EQ(RoomOf(news).owneractorid(), ada.id);
    }
    cleo.Send(MSG_ROOM_START_REQ, MsgRoom_Start_Req());  // from outside
    // Who is in no room is told that he himself has left, which differs from the answer to a
    // member who isn't the owner.
    EXPECT_EQ(cleo.Hear<MsgRoom_PersonExit_Res>(MSG_ROOM_PERSON_EXIT_RES).actorid(), cleo.id);

    // Even the owner gets only a notice for a map that doesn't exist.
    map.set_mapid(4711);
    ada.Send(MSG_ROOM_CHANGE_MAP_REQ, map);
    ada.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);
    Name<MsgRoom_Kickout_Req>(ada, MSG_ROOM_KICKOUT_REQ, cleo.id);  // isn't there
    EXPECT_EQ(ada.Hear<MsgRoom_Notify_Enter_Res>(MSG_ROOM_NOTIFY_ENTER_RES).memberarry_size(), 2);

    ada.Send(MSG_ROOM_START_REQ, MsgRoom_Start_Req());
    ada.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);  // Ben isn't ready
    GetReady(ben);
    // Ada waits for the news that Ben is ready, because her start could otherwise overtake his
    // message on the other line.
    ada.Hear(MSG_ROOM_SYNC_PLAYER_PROP_RES);
    ada.Send(MSG_ROOM_START_REQ, MsgRoom_Start_Req());
    // The start has to come before the battlefield: Hear drops what precedes the message it looks
    // for, so the reverse order would make the second call fail.
    for (Visitor* who : {&ada, &ben}) {
        who->Hear(MSG_ROOM_START_RES);
        who->Hear(MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES);
    }

    // Cleo is still in no room, so she can open her own, where there is nobody else whose
    // readiness counts.
    Visitor& alone = cleo;
    CreateRoom(alone);
    // Both presses go out before anything is heard, so the second one can arrive when the race has
    // already been started.
    for (int press = 0; press < 2; ++press) alone.Send(MSG_ROOM_START_REQ, MsgRoom_Start_Req());
    alone.Hear(MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES);
    // The answer to this later request marks the end of the answers to both presses. Hear then
    // leaves in passed what came between the battlefield and that answer, and a second start would
    // be found there.
    alone.Send(MSG_ROOM_UPDATE_ROOM_DATA_REQ, MsgRoom_UpdateRoomData_Req());
    alone.Hear(MSG_ROOM_NOTIFY_ENTER_RES);
    EXPECT_EQ(std::count(alone.passed.begin(), alone.passed.end(), MSG_ROOM_START_RES), 0) << "one race, one start";
}

TEST_F(Rooms, AreNotNeededForAMatch) {
    std::vector<std::unique_ptr<Visitor>> all;
    for (const char* name : {"Ada", "Ben", "Cleo", "Dora", "Emil", "Finn"}) {
        all.push_back(std::make_unique<Visitor>(server, name));
        all.back()->Send(MSG_MATCH_JOIN_REQ, MsgMatch_Join_Req());
        // Waiting for the answer makes sure that each one is in the queue before the next joins;
        // with the sixth the match is complete.
        all.back()->Hear(MSG_MATCH_JOIN_RES);
    }
    auto answer = [&](size_t who, bool isComing) {
        MsgMatch_ReplyConfirm_Req request;
        request.set_isconfirm(isComing);
        all[who]->Send(MSG_MATCH_REPLY_CONFIRM_REQ, request);
    };
    for (auto& who : all)
        EXPECT_EQ(who->Hear<MsgMatch_NotifyConfirm_Res>(MSG_MATCH_NOTIFY_CONFIRM_RES).membrearry_size(), 6);
    // Four agree, Emil declines and Finn closes his line without an answer. The four still get
    // their race, so neither a refusal nor silence may hold them up.
    for (size_t who = 0; who < 4; ++who) answer(who, true);
    answer(4, false);
    all[4]->Hear(MSG_MATCH_CONFIRM_FAIL_RES);
    all[5]->Vanish();
    for (size_t who = 0; who < 4; ++who) all[who]->Hear(MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES);
}

/// Whatever five of them send: each stays in one room at most, and every room has one of its members as owner.
TEST_F(Rooms, StayInOrderWhateverIsSent) {
    std::vector<std::unique_ptr<Visitor>> all;
    for (const char* name : {"Ada", "Ben", "Cleo", "Dora", "Emil"})
        all.push_back(std::make_unique<Visitor>(server, name));
    // The fixed seed gives the same sequence of requests in each run, though the server may still
    // serve the five lines in a different order.
    std::mt19937 dice(1);
    auto roll = [&](uint32_t sides) { return uint32_t(dice() % sides); };
    // Counts the requests to create a room, not the rooms that came of them, so it is only an
    // estimate of the latest number. After two such requests Enter tries 999 to 1002, which may or
    // may not exist.
    uint32_t lastRoom = 1000;
    for (int i = 0; i < 3000; ++i) {
        Visitor& who = *all[roll(5)];
        // Can be the sender himself, so kicking oneself out and handing the room to oneself are
        // tried as well.
        const std::string& other = all[roll(5)]->id;
        // Entering has three of the twelve sides, so that rooms fill up more often than they are
        // left. Side 11 goes to the default, a reply that may come when no match is waiting for
        // one.
        switch (roll(12)) {
            case 0: {
                MsgRoom_CreateRoom_Req request;
                request.set_mapid(roll(5));
                who.Send(MSG_ROOM_CREATE_ROOM_REQ, request);
                ++lastRoom;
                break;
            }
            case 1:
            case 2:
            case 3: Enter(who, std::to_string(lastRoom - roll(4))); break;
            case 4: who.Send(MSG_ROOM_EXIT_ROOM_REQ, MsgRoom_ExitRoom_Req()); break;
            case 5: GetReady(who); break;
            case 6: Name<MsgRoom_Kickout_Req>(who, MSG_ROOM_KICKOUT_REQ, other); break;
            case 7: Name<MsgRoom_ChangeOwner_Req>(who, MSG_ROOM_CHANGE_OWNER_REQ, other); break;
            case 8: who.Send(MSG_ROOM_START_REQ, MsgRoom_Start_Req()); break;
            case 9: who.Send(MSG_MATCH_JOIN_REQ, MsgMatch_Join_Req()); break;
            case 10: who.Send(MSG_MATCH_CANCEL_MATCH_REQ, MsgMatch_CancelMatch_Req()); break;
            default: {
                MsgMatch_ReplyConfirm_Req request;
                request.set_isconfirm(roll(2));
                who.Send(MSG_MATCH_REPLY_CONFIRM_REQ, request);
            }
        }
    }
    for (auto& who : all) {
        // Sent ahead of the time request on the same line, so it has been dealt with when the time
        // arrives; only then can the check below expect that no session has a match.
        who->Send(MSG_MATCH_CANCEL_MATCH_REQ, MsgMatch_CancelMatch_Req());
        who->Send(MSG_COMMON_SYNC_SERVER_TIME_REQ, MsgCommon_SyncServerTime_Req());
        who->Hear(MSG_COMMON_SYNC_SERVER_TIME_RES);  // all that it sent before has been answered
    }
    server.Do([&] {
        for (auto& session : server.Players()) {
            EXPECT_FALSE(session->match);
            if (!session->room) continue;
            auto& places = session->room->places;
            // Counts the places that hold this session. A member entered twice would give 2, and
            // an owner who has left the room would give 0.
            auto count = [&](Session* who) { return std::ranges::count(places, who, &Room::Place::who); };
            EXPECT_EQ(count(session.get()), 1);
            EXPECT_EQ(count(session->room->owner), 1);
        }
    });
}

}  // namespace

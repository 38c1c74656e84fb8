/*
 * Takes a client from the handshake into the game and keeps the player's money, tickets,
 * experience and level. LetIn matches the connection to a known session and, if a character
 * exists, sends the whole state through EnterGame; otherwise CreateCharacter does so once a name
 * is chosen. Give, Pay and GainExperience change the player first and then send just the
 * properties concerned, read through PersonProperty like the full set.
 */
#include <ctime>

#include "messages/common.pb.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t reasonMustLogIn = 181;  ///< a text of the client's message table
// Five Chinese characters of three UTF-8 bytes each fit, six don't.
constexpr size_t longestName = 16;         ///< bytes

// Ids without a value of their own read as 0, which lets TellPerson send the full range without
// knowing each one.
uint32_t PersonProperty(const Player& player, uint32_t id) {
    switch (id) {
        case EN_PERSON_PROP_LEVEL: return player.level;
        case EN_PERSON_PROP_EXPER: return player.experience;
        case EN_PERSON_PROP_MONEY: return player.money;
        case EN_PERSON_PROP_TICKET: return player.tickets;
        case EN_PERSON_PROP_DRIVERID: return player.riders.inUse;
        case EN_PERSON_PROP_DRIVERSKINID: return player.riders.skin;
        case EN_PERSON_PROP_TOTAL_GAME_PLAYED: return player.history.races;
        case EN_PERSON_PROP_RANK_SCORE: return player.history.score;
        default: return 0;
    }
}

/// All properties at once: later changes never add one.
void TellPerson(Session& who) {
    const Player& player = *who.player;
    MsgProp_CreatePerson_Res person;
    person.set_pdbid(player.Id());
    person.set_name(player.name);
    for (uint32_t id = EN_PERSON_PROP_AVATAR_ID; id < EN_PERSON_PROP_MAXID; ++id) {
        auto* property = person.add_proplist();
        property->set_propid(id);
        property->set_propvalue(PersonProperty(player, id));
    }
    // The state of the guides is no property: it goes as a serialized message inside a part of the
    // person.
    MsgStruct_PersonClientPart_Context guides;
    guides.set_mode(player.guides.mode);
    guides.set_step(player.guides.step);
    guides.set_finishflag(player.guides.isFinished);
    guides.set_mainprocess(player.guides.menuStep);
    auto* part = person.add_partlist();
    part->set_partid(EN_PERSON_PART_CLIENT);
    part->set_partcontext(guides.SerializeAsString());
    who.Send(MSG_PROP_CREATEPERSON_RES, person);
}

/// The client builds the garage on these. The cars come last: who asks for one of them has heard the rest, too.
void EnterGame(Session& who) {
    TellPerson(who);
    TellItems(who);
    TellCampaign(who);
    TellLastMatch(who);
    TellShops(who);
    TellCars(who);
}

// Key and token must both belong to the same session; null means that nobody fits.
std::shared_ptr<Session> FindByTicket(PracticeServer& server, const MsgGateWay_HandShake_Req& request) {
    for (auto& session : server.Players())
        if (uint64_t(request.hashkey().int64_value()) == session->key && request.token().str_value() == session->token)
            return session;
    return nullptr;
}

void LetIn(Session& stranger, const MsgGateWay_HandShake_Req& request) {
    auto known = FindByTicket(stranger.server, request);
    if (!known) {
        MsgGateWay_SendKickOutReason_Res refusal;
        refusal.set_nreason(reasonMustLogIn);
        return stranger.Send(MSG_C2G_SENDKICKOUT_RES, refusal);
    }
    Session& who = *known;
    // From here on the answers go to the known session, no longer to the stranger, so this has to
    // come before the first Send.
    who.server.Admit(stranger, who, Door::Gate);
    // A client that still has the session's code has kept its state, one without it starts afresh.
    // If it returns before hasEntered was set, it gets everything again, as the first sending may
    // not have arrived in full.
    bool isBack = !who.ucode.empty() && request.ucode() == who.ucode;
    if (!isBack) {
        who.ucode = "u" + who.token.substr(0, 8);
        who.hasEntered = false;
    }
    MsgGateWay_HandShake_Res answer;
    answer.set_ucode(who.ucode);
    who.Send(MSG_C2G_HANDSHAKE_RES, answer);
    who.Send(MSG_C2G_SEND_CONNECTSUCESS_RES);
    if (who.hasEntered) return;  // in the game already
    MsgEnterMgr_SendActorList_Res characters;
    // The flag serves as the number: 1 with a character, 0 without, and then the client has to
    // create one.
    characters.set_actornum(who.player->HasCharacter());
    who.Send(MSG_HALL_ENTER_SENDACTOR_LIST_RES, characters);
    if (who.player->HasCharacter()) EnterGame(who);
}

void CreateCharacter(Session& who, const MsgEnterMgr_CreateActorReq& request) {
    if (request.actorname().empty()) return who.Refuse("请输入名字");
    if (request.actorname().size() > longestName || request.actorname().find('<') != std::string::npos)
        return who.Refuse("这个名字不能用");
    // A repeated request must not rename the player or change the rider.
    if (who.player->HasCharacter()) return;
    who.player->name = request.actorname();
    who.player->riders.inUse = request.ndriverid();
    who.player->riders.skin = request.ndriverskinid();
    // Set before EnterGame, because TellPerson sends the guides along.
    if (who.server.Settings().skipsGuides) who.player->guides = {.isFinished = 1, .menuStep = 99};
    EnterGame(who);
}

void TellProperties(Session& who, std::initializer_list<uint32_t> ids) {
    MsgProp_UpdatePersonProp_Res message;
    for (uint32_t id : ids) {
        auto* property = message.add_proplist();
        property->set_propid(id);
        property->set_propvalue(PersonProperty(*who.player, id));
    }
    who.Send(MSG_PROP_UPDATEPERSON_RES, message);
}

void TellMoney(Session& who) { TellProperties(who, {EN_PERSON_PROP_MONEY, EN_PERSON_PROP_TICKET}); }

}  // namespace

// Books a list such as "3#100;7#1" on the player. Money and tickets are told by their item number,
// cars by the kind in their row; a car comes once whatever its count, and not at all if its type
// is owned. Items without a row are dropped. The balance is sent at the end, even for an empty
// list.
void Give(Session& who, const std::string& items) {
    constexpr int64_t carKind = 5;
    for (size_t at = 0; at < items.size();) {
        size_t end = std::min(items.find(';', at), items.size());
        // Reset for each part, so that one that can't be read has a count of 0 and is skipped.
        uint32_t item = 0, count = 0;
        std::sscanf(items.substr(at, end - at).c_str(), "%u#%u", &item, &count);
        at = end + 1;
        const TableRow* row = who.server.tables.Find("propItemData", item);
        if (count == 0) continue;
        if (item == moneyItem) who.player->money += count;
        else if (item == ticketItem) who.player->tickets += count;
        else if (row && row->Number("type") == carKind) AddCar(who, uint32_t(row->Number("tableId")));
        else if (row) AddItem(who, item, count);
    }
    TellMoney(who);
}

bool Pay(Session& who, uint32_t money, uint32_t tickets) {
    // Both balances are checked before either is touched: a failed payment takes nothing, and the
    // unsigned amounts can't wrap below zero.
    if (who.player->money < money || who.player->tickets < tickets) return false;
    who.player->money -= money;
    who.player->tickets -= tickets;
    TellMoney(who);
    return true;
}

void GainExperience(Session& who, uint32_t experience) {
    Player& player = *who.player;
    player.experience += experience;
    // Experience counts within the level, not in total. If level 1 needs 100 and level 2 needs
    // 150, a player at level 1 with 80 who gains 200 passes both and stands at level 3 with 30.
    while (const TableRow* level = who.server.tables.Find("UpgradeData", player.level)) {
        uint32_t needed = uint32_t(level->Number("nextExper"));
        // A need of 0 ends the climb, as does a missing row; without this check such a level would
        // be passed for free.
        if (needed == 0 || player.experience < needed) break;
        player.experience -= needed;
        ++player.level;
    }
    TellProperties(who, {EN_PERSON_PROP_LEVEL, EN_PERSON_PROP_EXPER});
}

void AnswerGate(PracticeServer& server) {
    server.OnStranger<MsgGateWay_HandShake_Req>(MSG_C2G_HANDSHAKE_REQ, LetIn);
    server.On<MsgEnterMgr_CreateActorReq>(MSG_HALL_ENTER_MANAGER_CREATEACTOR_REQ, CreateCharacter);
    server.On<MsgGateWay_ExitGame_Req>(MSG_C2G_EXIT_GAME_REQ, [](Session& who, auto&) {
        // The answer goes out before the session leaves the game.
        who.Send(MSG_C2G_EXIT_GAME_RES);
        who.server.LeaveGame(who);
    });
    server.OnStranger<MsgGateWay_Client_ping_Req>(MSG_C2G_PING_REQ, [](Session& who, auto&) {
        // The answer waits for the configured pause. The inner function captures nothing and works
        // on the session it is handed when it runs.
        who.Later(who.server.Settings().pingPause, [](Session& who) {
            MsgGateWay_Client_ping_Res answer;
            answer.set_nlatency(20);
            // Whole seconds since the epoch, as in the time answer below.
            answer.set_nservertick(uint64_t(std::time(nullptr)));
            who.Send(MSG_C2G_PING_RES, answer);
        });
    });
    server.On<MsgCommon_Zone_RunLuaScript_Req>(
        MSG_COMMON_ZONE_RUNLUASCRIPT_REQ,
        [](Session& who, const MsgCommon_Zone_RunLuaScript_Req& request) { who.server.Call(who, request.script()); });
    server.OnStranger<MsgCommon_SyncServerTime_Req>(MSG_COMMON_SYNC_SERVER_TIME_REQ, [](Session& who, auto&) {
        MsgCommon_SyncServerTime_Res answer;
        answer.set_servertime(uint32_t(std::time(nullptr)));
        who.Send(MSG_COMMON_SYNC_SERVER_TIME_RES, answer);
    });
}

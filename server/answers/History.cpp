/*
 * Keeps the result of a race in the player's history and tells the client of it. KeepMatch updates
 * best time, last match, number of races and score, then sends the last match through
 * TellLastMatch and the two totals as properties. Only the newest match is kept.
 */
#include <algorithm>
#include <ctime>

#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

void TellLastMatch(Session& who) {
    const PastRace& match = who.player->history.last;
    // A creation time of 0 means that no match has been kept yet, so nothing is sent.
    if (match.created == 0) return;
    MsgAction_HistoryMatchRecord_Res message;
    message.set_pdbid(who.player->Id());
    auto* record = message.add_recordlist();
    record->set_mapid(match.map);
    record->set_createtime(match.created);
    auto* self = record->add_memberlist();
    self->set_pdbid(who.player->Id());
    self->set_name(who.player->name);
    self->set_ranking(match.place);
    self->set_usetickcount(match.time);
    self->set_isnewrecord(match.isBest);
    self->set_usecartype(match.car);
    who.Send(MSG_ACTION_HISTORY_MATCH_RECORD_RES, message);
}

/// The first three gain points, who doesn't arrive loses some.
void KeepMatch(Session& who, uint32_t map, uint32_t place, uint32_t time) {
    HistoryRecord& history = who.player->history;
    auto best = history.best.find(map);
    // Time 0 stands for not arriving and is never a record; an equal time isn't one either.
    bool isBest = time > 0 && (best == history.best.end() || time < best->second);
    if (isBest) history.best[map] = time;
    history.last = {map, place, who.player->CarInUse().type, time, uint32_t(std::time(nullptr)), isBest};
    ++history.races;
    // Places 1, 2 and 3 give 30, 20 and 10 points, place 4 and later give 0.
    int points = time == 0 ? -10 : std::max(0, 40 - 10 * int(place));
    // Added up with a sign, so that 5 points less 10 end at 0 and don't wrap around.
    history.score = uint32_t(std::max(0, int(history.score) + points));
    TellLastMatch(who);

    MsgProp_UpdatePersonProp_Res message;
    for (auto [id, value] : {std::pair(EN_PERSON_PROP_TOTAL_GAME_PLAYED, history.races),
                             std::pair(EN_PERSON_PROP_RANK_SCORE, history.score)}) {
        auto* property = message.add_proplist();
        property->set_propid(id);
        property->set_propvalue(value);
    }
    who.Send(MSG_PROP_UPDATEPERSON_RES, message);
}

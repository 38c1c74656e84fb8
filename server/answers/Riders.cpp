/*
 * Keeps a player's riders, skins, stories and photos and tells the client of them. Requests and
 * script calls come in through AnswerRiders, while AddRider, AddRiderSkin and TrainRider stand
 * outside the anonymous namespace for other code to call. They share the record in
 * who.player->riders, and whatever reads its owned riders or skins goes through Riders first,
 * which fills in the rider in use. Whatever raises a rider's level or trust then looks for stories
 * and photos that he has earned by it.
 */
#include <algorithm>
#include <bit>
#include <tuple>

#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/rider.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

// Upper end of favorability, kept by TrainRider. At 90 a rider's trust adds 90 / 5 = 18 to each
// attribute.
constexpr uint32_t fullHearts = 90;

/// A player has had his first rider since he made his character.
std::map<uint32_t, OwnedRider>& Riders(Session& who) {
    // An empty record gets an entry for the rider in use, who wears the skin in use; that skin is
    // also put among the owned ones. Both steps can be repeated without effect, so callers may ask
    // as often as they like.
    RidersRecord& riders = who.player->riders;
    if (riders.owned.empty()) riders.owned[riders.inUse].skin = riders.skin;
    riders.skins.insert(riders.skin);
    return riders.owned;
}

// The key joins both numbers: rider 12 at level 7 is row 1207. Levels must stay below 100, or they
// would run into the rows of the next rider. Null means that the table has no such level, which
// TrainRider takes for the end of the climb.
const TableRow* LevelRow(PracticeServer& server, uint32_t rider, uint32_t level) {
    return server.tables.Find("roleLevelData", rider * 100 + level);
}

// The short form, for the list and for a new rider. Experience and attributes go out with the
// longer one below.
void Describe(SProto_Rider_RiderViewInfo& to, uint32_t id, const OwnedRider& rider) {
    to.set_riderid(id);
    to.set_skinid(rider.skin);
    to.set_level(rider.level);
    to.set_favorability(rider.favorability);
}

/// Attributes grow with the rider's level and with his trust, up to what his level allows.
void Describe(Session& who, SProto_Rider_RiderPropertyInfo& to, uint32_t id, const OwnedRider& rider) {
    to.set_skinid(rider.skin);
    to.set_level(rider.level);
    to.set_experience(rider.experience);
    to.set_favorability(rider.favorability);
    const TableRow *row = who.server.tables.Find("roleBaseData", id), *level = LevelRow(who.server, id, rider.level);
    // Without its table rows a rider is still told with level, experience and trust; just the
    // attributes stay unset.
    if (!row || !level) return;
    auto first = row->Numbers("attrs"), most = level->Numbers("attrs");
    // A first value of 50 at level 3 with trust 40 gives 50 + 12 + 8 = 70, or 65 if the level
    // allows no more than that. The division drops the rest, so trust counts in steps of 5. A list
    // that is too short gives 0.
    auto value = [&](size_t i) {
        if (i >= first.size() || i >= most.size()) return 0u;
        return uint32_t(std::min(most[i], first[i] + 4 * rider.level + rider.favorability / 5));
    };
    to.set_operatorval(value(0));
    to.set_reactionval(value(1));
    to.set_mechanicval(value(2));
}

// The id must be owned already, for the index operator would add a rider who is not.
void TellRider(Session& who, uint32_t id) {
    MsgRider_UpdateRiderProperty_Res message;
    message.set_riderid(id);
    Describe(who, *message.mutable_propertyinfo(), id, Riders(who)[id]);
    who.Send(MSG_RIDER_UPATERIDERPROPERTY_RES, message);
}

// --- stories and photos: earned by stars, trust and the rider's level -----------------------------------------------

bool IsEarned(Session& who, const TableRow& prize, const OwnedRider& rider) {
    auto& stages = who.player->campaign.stages;
    auto stage = stages.find(uint32_t(prize.Number("stageLevel")));
    // Stars are kept as bits, so 0b101 counts as two. A stage that was not played counts as none,
    // which is enough for a prize that asks for no stars.
    bool hasStars = prize.Number("stageStar") <= (stage == stages.end() ? 0 : std::popcount(stage->second.stars));
    return hasStars && rider.favorability >= prize.Number("favorablity") && rider.level >= prize.Number("roleLevel");
}

void TellStory(Session& who, uint32_t rider, uint32_t story) {
    MsgRider_AddRiderStory_res message;
    message.set_riderid(rider);
    message.set_storyid(story);
    who.Send(MSG_RIDER_ADDRIDERSTORY_RES, message);
}

// The insertion comes last in the condition, so that a story is recorded when it is earned and
// told just that once. New stars are noticed when this next runs.
void LookForStories(Session& who, uint32_t id, OwnedRider& rider) {
    const TableRow* row = who.server.tables.Find("roleBaseData", id);
    for (int64_t story : row ? row->Numbers("stroies") : std::vector<int64_t>()) {
        const TableRow* prize = who.server.tables.Find("roleStoryData", story);
        if (prize && IsEarned(who, *prize, rider) && rider.stories.insert(uint32_t(story)).second)
            TellStory(who, id, uint32_t(story));
    }
}

/// The album begins with its first photo.
void LookForPhotos(Session& who) {
    auto& riders = Riders(who);
    auto& photos = who.server.tables.Rows("photoData");
    // The loop needs references, since the first photo is known by its address in the table. That
    // one is given without being earned; the others need an owned rider who meets their
    // conditions.
    for (const TableRow& photo : photos) {
        auto rider = riders.find(uint32_t(photo.Number("roleId")));
        bool isEarned = rider != riders.end() && IsEarned(who, photo, rider->second);
        if (!isEarned && &photo != &photos.front()) continue;
        // A photo that is in the album already is not announced again.
        if (!who.player->riders.photos.insert(uint32_t(photo.Number("id"))).second) continue;
        MsgRider_AddPhoto_Res message;
        message.set_photoid(uint32_t(photo.Number("id")));
        who.Send(MSG_RIDER_ADDPHOTO_RES, message);
    }
}

// --- what the client asks -------------------------------------------------------------------------------------------

void TellRiders(Session& who) {
    MsgRider_GetPersonRiderList_Res answer;
    answer.set_pdbid(who.player->Id());
    answer.set_useriderid(who.player->riders.inUse);
    for (auto& [id, rider] : Riders(who)) Describe(*answer.add_riderlist(), id, rider);
    who.Send(MSG_RIDER_GETPERSONRIDERLIST_RES, answer);
}

void TellSkins(Session& who) {
    // Called for its effect: the skin in use has to be among the owned ones before they are
    // listed.
    Riders(who);
    MsgRider_GetPersonRiderSkinList_Res answer;
    answer.set_pdbid(who.player->Id());
    for (uint32_t skin : who.player->riders.skins) answer.add_skinlist(skin);
    who.Send(MSG_RIDER_GETPERSONRIDERSKINLIST_RES, answer);
}

void TellDetails(Session& who, const MsgRider_GetPersonRiderInfo_Req& request) {
    auto rider = Riders(who).find(request.riderid());
    // A rider whom the player lacks gets no answer at all.
    if (rider == Riders(who).end()) return;
    MsgRider_GetPersonRiderInfo_Res answer;
    answer.set_riderid(request.riderid());
    Describe(who, *answer.mutable_propinfo(), rider->first, rider->second);
    who.Send(MSG_RIDER_GETPERSONRIDERINFO_RES, answer);
    // Known stories go out before the search for new ones. The other way round, a story found just
    // now would be sent twice.
    for (uint32_t story : rider->second.stories) TellStory(who, rider->first, story);
    LookForStories(who, rider->first, rider->second);
}

void TellPhotos(Session& who) {
    // First, so that the list below holds the photos earned by now.
    LookForPhotos(who);
    MsgRider_GetPersonRiderPhotoList_Res answer;
    for (uint32_t photo : who.player->riders.photos) answer.add_photolist(photo);
    who.Send(MSG_RIDER_GETPEROSNRIDERPHOTOLIST_RES, answer);
}

/// The player's own properties name his rider, too.
void TellInUse(Session& who) {
    MsgProp_UpdatePersonProp_Res message;
    // Reads the record as it stands, so callers change the rider or the skin before they call
    // this. Both properties are sent even when one of them changed.
    for (auto [id, value] : {std::pair(EN_PERSON_PROP_DRIVERID, who.player->riders.inUse),
                             std::pair(EN_PERSON_PROP_DRIVERSKINID, who.player->riders.skin)}) {
        auto* property = message.add_proplist();
        property->set_propid(id);
        property->set_propvalue(value);
    }
    who.Send(MSG_PROP_UPDATEPERSON_RES, message);
}

void UseRider(Session& who, const ScriptCall& call) {
    auto rider = Riders(who).find(call.Number(1));
    if (rider == Riders(who).end()) return who.Refuse("这位车手还没有加入你的车队");
    MsgRider_UpdatePlayRider_Res message;
    // The old id has to be read before the record is overwritten below.
    message.set_oldriderid(who.player->riders.inUse);
    message.set_newriderid(rider->first);
    who.player->riders.inUse = rider->first;
    // The player's skin mirrors that of the rider in use; WearSkin keeps to the same rule.
    who.player->riders.skin = rider->second.skin;
    who.Send(MSG_RIDER_UPDATEPLAYRIDER_RES, message);
    TellInUse(who);
    who.Answered(call.name);
}

void WearSkin(Session& who, const ScriptCall& call) {
    auto rider = Riders(who).find(call.Number(1));
    const TableRow* skin = who.server.tables.Find("roleSkinData", call.Number(2));
    // The skin must exist, be made for this rider and be owned. The test for null stands before
    // the first use of the row.
    if (rider == Riders(who).end() || !skin || skin->Number("roleId") != rider->first ||
        !who.player->riders.skins.contains(call.Number(2)))
        return who.Refuse("你还没有这套服装");
    MsgRider_UpdateRiderSkin_Res message;
    message.set_riderid(rider->first);
    message.set_oldskinid(rider->second.skin);
    message.set_newskinid(call.Number(2));
    rider->second.skin = call.Number(2);
    who.Send(MSG_RIDER_UPDATERIDERSKIN_RES, message);
    // Another rider may change clothes as well, but the player's own properties follow the one in
    // use alone.
    if (rider->first == who.player->riders.inUse) {
        who.player->riders.skin = call.Number(2);
        TellInUse(who);
    }
    who.Answered(call.name);
}

/// Clothes that a rider lacks are first of all those of the one in use.
uint32_t MissingSkin(Session& who) {
    // Suppose rider 1 is in use and the table lists skin 11 for rider 2, then 12 for rider 1, both
    // lacking: 11 is remembered, but 12 is returned. Without a skin for the rider in use, the
    // first one for another owned rider stays. 0 means that none is missing.
    uint32_t missing = 0;
    for (const TableRow& skin : who.server.tables.Rows("roleSkinData")) {
        uint32_t id = uint32_t(skin.Number("id"));
        if (who.player->riders.skins.contains(id)) continue;
        if (skin.Number("roleId") == who.player->riders.inUse) return id;
        if (missing == 0 && Riders(who).contains(uint32_t(skin.Number("roleId")))) missing = id;
    }
    return missing;
}

}  // namespace

// --- gains ----------------------------------------------------------------------------------------------------------

bool AddRider(Session& who, uint32_t id) {
    auto& riders = Riders(who);
    // An id of 0 asks for the first rider in the table whom the player lacks; once it is set, the
    // later rows change nothing. If he has them all, it stays 0 and the call returns false.
    for (const TableRow& row : who.server.tables.Rows("roleBaseData"))
        if (id == 0 && !riders.contains(uint32_t(row.Number("id")))) id = uint32_t(row.Number("id"));
    const TableRow* row = who.server.tables.Find("roleBaseData", id);
    auto skins = row ? row->Numbers("skins") : std::vector<int64_t>();
    // This must precede the index operator below, which creates the entry.
    if (skins.empty() || riders.contains(id)) return false;
    riders[id].skin = uint32_t(skins.front());
    MsgRider_AddRider_Res message;
    Describe(*message.mutable_riderinfo(), id, riders[id]);
    who.Send(MSG_RIDER_ADDRIDER_RES, message);
    // The result does not matter here, since the player may have had the skin before.
    AddRiderSkin(who, uint32_t(skins.front()));
    TellRider(who, id);
    LookForStories(who, id, riders[id]);
    LookForPhotos(who);
    return true;
}

bool AddRiderSkin(Session& who, uint32_t skin) {
    // Puts the skin in use among the owned ones, or it could be given out as a missing one.
    Riders(who);
    if (skin == 0) skin = MissingSkin(who);
    if (skin == 0 || !who.player->riders.skins.insert(skin).second) return false;
    MsgRider_AddSkin_Res message;
    message.set_skinid(skin);
    who.Send(MSG_RIDER_ADDSKIN_RES, message);
    return true;
}

bool TrainRider(Session& who, uint32_t experience, uint32_t favorability) {
    uint32_t id = who.player->riders.inUse;
    OwnedRider& rider = Riders(who)[id];
    // Compared before and after, so that a rider who is at the end of everything yields false and
    // nothing is sent.
    auto progress = [&rider] { return std::tuple(rider.level, rider.experience, rider.favorability); };
    auto before = progress();
    rider.favorability = std::min(fullHearts, rider.favorability + favorability);
    rider.experience += experience;
    // Experience holds what was gathered since the last level. With 50 at level 3 and 200 more,
    // where level 3 needs 100 and level 4 needs 120, 250 becomes 150 at level 4 and then 30 at
    // level 5. Without a row for the present level the experience is just added.
    for (const TableRow* level = LevelRow(who.server, id, rider.level); level;) {
        const TableRow* next = LevelRow(who.server, id, rider.level + 1);
        uint32_t full = uint32_t(level->Number("experience"));
        // On the last level it stops at the full amount, so further training changes nothing
        // there.
        if (!next) rider.experience = std::min(rider.experience, full);
        if (!next || rider.experience < full) break;
        rider.experience -= full;
        ++rider.level;
        level = next;
    }
    if (progress() == before) return false;
    TellRider(who, id);
    LookForStories(who, id, rider);
    LookForPhotos(who);
    return true;
}

void AnswerRiders(PracticeServer& server) {
    server.On<MsgRider_GetPersonRiderList_Req>(MSG_RIDER_GETPERSONRIDERLIST_REQ,
                                               [](Session& who, auto&) { TellRiders(who); });
    server.On<MsgRider_GetPersonRiderSinkList_Req>(MSG_RIDER_GETPERSONRIDERSKINLIST_REQ,
                                                   [](Session& who, auto&) { TellSkins(who); });
    server.On<MsgRider_GetPersonRiderInfo_Req>(MSG_RIDER_GETPERSONRIDERINFO_REQ, TellDetails);
    server.On<MsgRider_GetPersonRiderPhotoList_Req>(MSG_RIDER_GETPERSONRIDERPHOTOLIST_REQ,
                                                    [](Session& who, auto&) { TellPhotos(who); });
    server.OnCall("RequestUseRider", UseRider);
    server.OnCall("RequestRiderSkin", WearSkin);
}

/*
 * Turns the server's messages about the player into the record that PlayerInfo holds.
 * CreatePlayerInfo must come first: it builds a record, fills it completely and then appends it to
 * the list. The two handlers that RegisterFuncs switches on look a record up through PlayerInfo,
 * and do no more than log an error when there is none. Later messages change its values in place
 * or swap its match history.
 */
#include "game/login/ModulePlayer.h"

#include "engine/base/Text.h"
#include "game/garage/RoleManager.h"
#include "game/login/LoadingMode.h"
#include "game/net/Requests.h"
#include "game/player/PlayerInfo.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/ui/LuaManager.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"

using namespace ClientMessage;

void ModulePlayer::RegisterFuncs(bool bRegist) {
    SetHandlers(bRegist, {{MSG_PROP_UPDATEPERSON_RES, OnUpdateDataPlayerInfo},
                          {MSG_ACTION_HISTORY_MATCH_RECORD_RES, OnHistoryMatchRecord}});
}

namespace {

// Of the parts in the message, the client's own matters here: it holds the progress of the
// tutorial. Without it m_clientPart stays null, which is logged. If it came twice, the later one
// would win.
void ReadClientPart(const MsgProp_CreatePerson_Res& person, PlayerSelfData& record) {
    for (auto& part : person.partlist()) {
        if (part.partid() != EN_PERSON_PART_CLIENT) continue;
        NoobGuideModule::instance()->GameStartWaitForSever(EN_PERSON_PART_CLIENT);
        auto guides = ToProtocalObject<MsgStruct_PersonClientPart_Context>(part.partcontext());
        record.m_clientPart = std::make_shared<PersonClientPart>(
            PersonClientPart{guides.mode(), guides.step(), guides.finishflag(), guides.mainprocess()});
    }
    if (!record.m_clientPart) Log::Error("新手引导完成标志:(部件信息)没有下发");
}

// A player who has just created a character causes two reports, 1 and then 2; one who comes back
// causes 2 alone. Without a chosen world its name and id go out as empty texts, and without a
// publisher nothing is sent. The name and id of the player are read from PlayerInfo, so they must
// be set before.
void TellPublisher(const std::string& level) {
    auto publisher = Vexholm_SDK_Entry::InUse();
    if (!publisher) return;
    enum Report { firstTime = 1, entersGame };
    LoadingMode& login = *LoadingMode::instance();
    auto world = login.CurSltServerInfo();
    for (Report kind : {firstTime, entersGame})
        if (kind == entersGame || login.IsFirstTimeCreateRole)
            publisher->Vexholm_SetGameInfo(kind, world ? world->name : "", world ? ToText(world->worldId) : "",
                                           PlayerInfo::playerName, ToText(PlayerInfo::pdbid), level, "0");
}

}  // namespace

void ModulePlayer::CreatePlayerInfo(const NetMsgPtr& msg) {
    auto person = msg->ToProtocalObject<MsgProp_CreatePerson_Res>();
    PlayerInfo::pdbid = person.pdbid();
    PlayerInfo::playerName = person.name();
    auto record = std::make_shared<PlayerSelfData>();
    auto& properties = record->personProp;
    for (auto& entry : person.proplist())
        if (entry.propid() >= EN_PERSON_PROP_AVATAR_ID && entry.propid() < EN_PERSON_PROP_MAXID)
            properties.Set(int(entry.propid()), entry.propvalue());
    // A property that the server left out counts as 0: a missing level looks up row 0 and is
    // reported as "0".
    auto value = [&](int id) { return properties.Find(id) ? *properties.Find(id) : 0; };
    RoleManager::instance()->OnReceiveCreatePlayerRole(value(EN_PERSON_PROP_DRIVERID),
                                                       value(EN_PERSON_PROP_DRIVERSKINID));
    ReadClientPart(person, *record);
    UpgradeData* level = ExcelData::Instance()->UpgradeDataDic.Find(int(value(EN_PERSON_PROP_LEVEL)));
    // The owner is empty, so dropping the record does not delete the row.
    record->upGradeData = {std::shared_ptr<void>(), level};  // the table keeps it
    PlayerInfo::playerDataList.push_back(std::move(record));
    TellPublisher(ToText(value(EN_PERSON_PROP_LEVEL)));
}

void ModulePlayer::OnUpdateDataPlayerInfo(const NetMsgPtr& msg) {
    auto record = PlayerInfo::GetPlayerInfoFromDic();
    if (!record) return Log::Error("创建角色信息失败!");
    auto answer = msg->ToProtocalObject<MsgProp_UpdatePersonProp_Res>();
    // Only properties that the record already has are overwritten; an id that creation did not
    // bring is skipped, not added.
    for (auto& entry : answer.proplist())
        if (uint32_t* known = record->personProp.Find(int(entry.propid()))) *known = entry.propvalue();
    // Scripts are told after the change, so they read the new values.
    LuaManager::instance()->OnReceiveMsg(msg->Type);
}

/// Only the last match, and its last driver, are kept.
void ModulePlayer::OnHistoryMatchRecord(const NetMsgPtr& msg) {
    auto record = PlayerInfo::GetPlayerInfoFromDic();
    if (!record) return Log::Error("创建角色信息失败");
    auto history = std::make_shared<MatchRecordData>();
    auto answer = msg->ToProtocalObject<MsgAction_HistoryMatchRecord_Res>();
    for (auto& match : answer.recordlist()) {
        *history = {match.mapid(), match.createtime(), match.methodtype(), std::make_shared<MatchRecordPlayerData>()};
        for (auto& driver : match.memberlist())
            *history->matchRecordPlayerData = {driver.pdbid(),        driver.name(),        driver.ranking(),
                                               driver.usetickcount(), driver.isnewrecord(), driver.usecartype()};
    }
    // Swapped in once it is complete. An empty list also replaces the old history, by an object
    // with nothing filled in rather than by null.
    record->matchRecordData = std::move(history);
}

/*
 * Asks the server for the player's riders, skins and photos, and keeps RoleManager's data in step
 * with the answers. RegisterNetmsgFunc ties message ids to handlers; a handler decodes its
 * message, changes the stored data and, where a view may care, passes the message's type on to
 * Lua. Loading is a chain: the rider list leads to a request for each known rider's details and
 * then to one for the skins, whose answer sets receivedRoleList. Several later changes reach the
 * views just when they concern curShowRoleId, which the model's code sets.
 */
#include <algorithm>

#include "game/garage/RoleManager.h"
#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "messages/ids.pb.h"
#include "messages/rider.pb.h"
#include "messages/shared.pb.h"

using namespace ClientMessage;

namespace {

// Lua gets the type alone and no contents, so a handler has to store what it received before it
// calls this; a view told too early would find the old data.
void Tell(const NetMsgPtr& msg) { LuaManager::instance()->OnReceiveMsg(msg->Type); }

// Nothing ties the id to the Request type, so the caller has to pair them rightly. A request
// without fields can leave out the second argument.
template <class Request>
void Ask(uint32_t id, const Request& request = {}) {
    NetManager::SendMessageToServer(id, EncodeMessage(request));
}

void Apply(RoleInfo& role, const SProto_Rider_RiderPropertyInfo& info) {
    role.SetRolePropertyInfo(int(info.skinid()), int(info.level()), int(info.experience()), int(info.operatorval()),
                             int(info.reactionval()), int(info.mechanicval()), int(info.favorability()));
}

void LogUnknownRole() { Log::Error("客户端还未拥有该车手"); }

}  // namespace

void RoleManager::RegisterNetmsgFunc(bool isOn) {
    // One table serves both directions, so a handler added here is also taken off again.
    // Unregistering names the same object and method as registering did. The photo list's answer
    // is absent: the view that asked for it calls OnReceivePhotoList.
    const std::pair<uint32_t, void (RoleManager::*)(const NetMsgPtr&)> handlers[] = {
        {MSG_RIDER_GETPERSONRIDERLIST_RES, &RoleManager::OnReceiveRoleList},
        {MSG_RIDER_GETPERSONRIDERSKINLIST_RES, &RoleManager::OnReceiveRoleSkinList},
        {MSG_RIDER_GETPERSONRIDERINFO_RES, &RoleManager::OnReceiveRoleInfo},
        {MSG_RIDER_ADDRIDER_RES, &RoleManager::OnReceiveAcquireRole},
        {MSG_RIDER_ADDSKIN_RES, &RoleManager::OnReceiveAcquireSkin},
        {MSG_RIDER_ADDRIDERSTORY_RES, &RoleManager::OnReceiveAcquireStory},
        {MSG_RIDER_ADDRIDERSKILL_RES, &RoleManager::OnReceiveAcquireSkill},
        {MSG_RIDER_ADDRIDERCHARACTER_RES, &RoleManager::OnReceiveAcquireCharacter},
        {MSG_RIDER_ADDPHOTO_RES, &RoleManager::OnReceiveAcquirePhoto},
        {MSG_RIDER_UPATERIDERPROPERTY_RES, &RoleManager::OnReceiveUpdateRoleInfo},
        {MSG_RIDER_UPDATERIDERSKILL_RES, &RoleManager::OnReceiveUpdateRoleSkill},
        {MSG_RIDER_UPDATEPLAYRIDER_RES, &RoleManager::OnReceivePlayRole},
        {MSG_RIDER_UPDATERIDERSKIN_RES, &RoleManager::OnReceivePlayRoleSkin},
    };
    for (auto& [id, handler] : handlers) {
        if (isOn) NetMsgService::instance()->RegisterHandler(id, {this, handler});
        else NetMsgService::instance()->UnRegisterHandler(id, {this, handler});
    }
}

// --- asking ---------------------------------------------------------------------------------------------------------

void RoleManager::SendRequestRoleList() { Ask<MsgRider_GetPersonRiderList_Req>(MSG_RIDER_GETPERSONRIDERLIST_REQ); }
void RoleManager::SendRequestRoleSkinList() {
    Ask<MsgRider_GetPersonRiderSinkList_Req>(MSG_RIDER_GETPERSONRIDERSKINLIST_REQ);
}
void RoleManager::SendRequestPhotoList() {
    Ask<MsgRider_GetPersonRiderPhotoList_Req>(MSG_RIDER_GETPERSONRIDERPHOTOLIST_REQ);
}
void RoleManager::SendRequestRoleInfo(int id) {
    MsgRider_GetPersonRiderInfo_Req request;
    request.set_riderid(uint32_t(id));
    Ask(MSG_RIDER_GETPERSONRIDERINFO_REQ, request);
}

// --- lists ----------------------------------------------------------------------------------------------------------

void RoleManager::OnReceiveRoleList(const NetMsgPtr& msg) {
    auto answer = msg->ToProtocalObject<MsgRider_GetPersonRiderList_Res>();
    // An id of 0 leaves the earlier curUseRoleId, such as the one given at login.
    if (int(answer.useriderid()) > 0) curUseRoleId = int(answer.useriderid());
    for (auto& rider : answer.riderlist()) {
        // AddRole returns the rider that is there already, so a second list refreshes riders
        // instead of doubling them. Null means that there is no row for the id, and the rider is
        // skipped.
        auto role = AddRole(int(rider.riderid()));
        if (!role) continue;
        role->SetRoleViewInfo(int(rider.skinid()), int(rider.level()), int(rider.favorability()));
        // The list gives just skin, level and favorability; the other properties come in an answer
        // for each rider, so three riders make three requests.
        SendRequestRoleInfo(role->id);
    }
    Tell(msg);
    SendRequestRoleSkinList();
}

void RoleManager::OnReceiveRoleSkinList(const NetMsgPtr& msg) {
    auto owned = msg->ToProtocalObject<MsgRider_GetPersonRiderSkinList_Res>();
    for (uint32_t skin : owned.skinlist()) AddSkin(int(skin));
    Tell(msg);
    // Set after the views were told. It doesn't wait for the riders' details, whose answers are
    // handled on their own.
    receivedRoleList = true;
}

void RoleManager::OnReceivePhotoList(const NetMsgPtr& msg) {
    if (!msg) throw Error("OnReceivePhotoList wants a message");
    auto answer = msg->ToProtocalObject<MsgRider_GetPersonRiderPhotoList_Res>();
    // Replaces the list as a whole, so photos missing from the answer are dropped.
    rolePhotoList.assign(answer.photolist().begin(), answer.photolist().end());
}

// --- what is new ----------------------------------------------------------------------------------------------------

void RoleManager::OnReceiveAcquireRole(const NetMsgPtr& msg) {
    auto rider = msg->ToProtocalObject<MsgRider_AddRider_Res>().riderinfo();
    if (auto role = AddRole(int(rider.riderid())))
        role->SetRoleViewInfo(int(rider.skinid()), int(rider.level()), int(rider.favorability()));
    Tell(msg);
}

void RoleManager::OnReceiveAcquireSkin(const NetMsgPtr& msg) {
    int id = int(msg->ToProtocalObject<MsgRider_AddSkin_Res>().skinid());
    // A skin that the player has already changes nothing, and the views aren't told.
    if (!AddSkin(id)) return;
    // Find's result needs no test, because AddSkin has just put the skin in; its table row may
    // still be null.
    const roleSkinData* row = (*roleSkinInfoDic.Find(id))->data;
    if (row && row->m_roleId == curShowRoleId) Tell(msg);
}

void RoleManager::OnReceiveAcquireStory(const NetMsgPtr& msg) {
    auto gain = msg->ToProtocalObject<MsgRider_AddRiderStory_res>();
    // The story is unlocked for whichever owned rider it belongs to, but the view is told just for
    // the one on show.
    if (auto* role = roleInfoDic.Find(int(gain.riderid()))) (*role)->UnlockRoleStory(int(gain.storyid()));
    if (int(gain.riderid()) == curShowRoleId) Tell(msg);
}

void RoleManager::OnReceiveAcquirePhoto(const NetMsgPtr& msg) {
    int id = int(msg->ToProtocalObject<MsgRider_AddPhoto_Res>().photoid());
    if (!PossessPhoto(id)) rolePhotoList.push_back(id);
}

// Skills and traits travel, but nothing in the game shows them.
void RoleManager::OnReceiveAcquireSkill(const NetMsgPtr& msg) { msg->ToProtocalObject<MsgRider_AddRiderSkill_Res>(); }
void RoleManager::OnReceiveUpdateRoleSkill(const NetMsgPtr& msg) {
    msg->ToProtocalObject<MsgRider_UpdateRiderSkill_Res>();
}
void RoleManager::OnReceiveAcquireCharacter(const NetMsgPtr& msg) {
    msg->ToProtocalObject<MsgRider_AddRiderCharacter_Res>();
}

// --- changes --------------------------------------------------------------------------------------------------------

void RoleManager::OnReceiveRoleInfo(const NetMsgPtr& msg) {
    auto answer = msg->ToProtocalObject<MsgRider_GetPersonRiderInfo_Res>();
    // An unknown rider is logged and not added.
    if (auto* role = roleInfoDic.Find(int(answer.riderid()))) Apply(**role, answer.propinfo());
    else LogUnknownRole();
    if (int(answer.riderid()) == curShowRoleId) Tell(msg);
}

void RoleManager::OnReceiveUpdateRoleInfo(const NetMsgPtr& msg) {
    auto change = msg->ToProtocalObject<MsgRider_UpdateRiderProperty_Res>();
    if (auto* role = roleInfoDic.Find(int(change.riderid()))) Apply(**role, change.propertyinfo());
    else LogUnknownRole();
    if (int(change.riderid()) == curShowRoleId) Tell(msg);
}

void RoleManager::OnReceivePlayRole(const NetMsgPtr& msg) {
    curUseRoleId = int(msg->ToProtocalObject<MsgRider_UpdatePlayRider_Res>().newriderid());
    auto* role = roleInfoDic.Find(curUseRoleId);
    // ChangeRoleObj sets curShowRoleId at once, before the model has loaded, so the views told
    // below already find the new rider there.
    if (role && curUseRoleId != curShowRoleId) ChangeRoleObj(curUseRoleId, (*role)->CurSkinIdx());
    Tell(msg);
}

void RoleManager::OnReceivePlayRoleSkin(const NetMsgPtr& msg) {
    auto change = msg->ToProtocalObject<MsgRider_UpdateRiderSkin_Res>();
    if (auto* role = roleInfoDic.Find(int(change.riderid()))) (*role)->curSkinId = int(change.newskinid());
    else LogUnknownRole();
    if (int(change.riderid()) == curShowRoleId) Tell(msg);
}

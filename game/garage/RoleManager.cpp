/*
 * Keeps the riders, skins and photos that belong to the player, and makes them available to
 * scripts. Riders and skins are held by id, and AddRole and AddSkin see to it that each is created
 * once. Both ways into the garage, after the server's list or straight from the tables, end in
 * ShowRoleInUse, which puts the rider named by curUseRoleId on show. That id must therefore be
 * set, and its rider added, beforehand.
 */
#include "game/garage/RoleManager.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/garage/RoleAniCtrl.h"
#include "game/player/PlayerInfo.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

// Scripts find the members by the names in quotes, so these must keep their spelling even if the
// C++ name changes; "Destory" already leads to a method of another name.
void RoleManager::Describe(ClassDescription<RoleManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.StaticOperation("Destory", &RoleManager::DestoryByScript);
    about.Operation("OnReceiveCreatePlayerRole", &RoleManager::OnReceiveCreatePlayerRole);
    about.Operation("InitGarageRole", &RoleManager::InitGarageRole);
    about.Operation("InitSingleRole", &RoleManager::InitSingleRole);
    about.StaticOperation("SendRequestRoleList", &RoleManager::SendRequestRoleList);
    about.StaticOperation("SendRequestRoleSkinList", &RoleManager::SendRequestRoleSkinList);
    about.StaticOperation("SendRequestRoleInfo", &RoleManager::SendRequestRoleInfo);
    about.StaticOperation("SendRequestPhotoList", &RoleManager::SendRequestPhotoList);
    about.Operation("OnReceivePhotoList", &RoleManager::OnReceivePhotoList);
    about.Operation("PossessRole", &RoleManager::PossessRole);
    about.Operation("PossessPhoto", &RoleManager::PossessPhoto);
    about.Operation("GetRoleInfo", &RoleManager::GetRoleInfo);
    about.Operation("GetRoleIdx", &RoleManager::GetRoleIdx);
    about.Operation("GetAlbumList", &RoleManager::GetAlbumList);
    about.Operation("ChangeRoleObj", &RoleManager::ChangeRoleObj);
    about.Operation("ChangeRoleObjBySkinId", &RoleManager::ChangeRoleObjBySkinId);
    about.Operation("CreateGarageRole", &RoleManager::CreateGarageRole);
    about.Operation("OnRoleLoaded", &RoleManager::OnRoleLoaded);
    about.Operation("ResetRoleObjRot", &RoleManager::ResetRoleObjRot);
    about.Operation("RotateRoleObj", &RoleManager::RotateRoleObj);
    about.Operation("PlayRandomAni", &RoleManager::PlayRandomAni);
    about.Operation("InitRoleViewCam", &RoleManager::InitRoleViewCam);
    about.StaticOperation("TextureCutOut", &RoleManager::TextureCutOut);
    about.Operation("MyPreRender", &RoleManager::MyPreRender);
    about.Operation("GetRoomRoleCam", &RoleManager::GetRoomRoleCam);
    about.Operation("DestroyRoomRoleCam", &RoleManager::DestroyRoomRoleCam);
    about.Operation("Clear", &RoleManager::Clear);
    about.State("roleInfoDic", &RoleManager::roleInfoDic);
    about.State("roleSkinInfoDic", &RoleManager::roleSkinInfoDic);
    about.State("rolePhotoList", &RoleManager::rolePhotoList);
    about.State("curShowRoleId", &RoleManager::curShowRoleId);
    about.State("curUseRoleId", &RoleManager::curUseRoleId);
    about.State("lastUseRoleId", &RoleManager::lastUseRoleId);
    about.State("receivedRoleList", &RoleManager::receivedRoleList);
    about.State("curRoleObj", &RoleManager::curRoleObj);
    about.State("fxObj", &RoleManager::fxObj);
    about.State("m_aniCtrl", &RoleManager::m_aniCtrl);
    about.State("roleViewCam", &RoleManager::roleViewCam);
    about.State("roleRoomCam", &RoleManager::roleRoomCam);
    about.State("m_roleViewTex", &RoleManager::m_roleViewTex);
    about.State("m_roleViewBgTex", &RoleManager::m_roleViewBgTex);
    about.State("m_camName", &RoleManager::m_camName);
    about.State("m_roomCamName", &RoleManager::m_roomCamName);
}

RoleManager::RoleManager() { RegisterNetmsgFunc(true); }

RoleManager::~RoleManager() {
    RegisterNetmsgFunc(false);
    // Takes the manager off the camera's event, which could otherwise call it after it is gone.
    Camera::preRender.Remove(this, &RoleManager::MyPreRender);
}

// --- set-up ---------------------------------------------------------------------------------------------------------

void RoleManager::OnReceiveCreatePlayerRole(int riderId, int skinId) {
    // Has to come first: for a new player it empties the dictionaries, and would take the rider
    // added below with them.
    ForgetOtherPlayer();
    curUseRoleId = riderId;
    // A rider who is already known keeps level, skin and favour. A new one starts at level 0
    // without favour, wearing the chosen skin.
    if (!roleInfoDic.Contains(riderId))
        if (auto role = AddRole(riderId)) {
            role->UnlockRoleSkin(skinId);
            role->SetRoleViewInfo(skinId, 0, 0);
        }
    // Tested here because AddSkin would store an entry even for an id without a row.
    if (ExcelData::Instance()->roleSkinDataDic.Contains(skinId)) AddSkin(skinId);
    SendRequestRoleInfo(riderId);
}

/// Riders outlive a logout, but belong to one player.
void RoleManager::ForgetOtherPlayer() {
    // For the same player everything is kept, so logging in again costs nothing.
    if (playerId == PlayerInfo::PDBID()) return;
    playerId = PlayerInfo::PDBID();
    roleInfoDic.Clear();
    roleSkinInfoDic.Clear();
    rolePhotoList.clear();
    // Makes InitGarageRole wait for the new player's list instead of going on with the flag left
    // by the last one.
    receivedRoleList = false;
}

Routine RoleManager::InitGarageRole() {
    if (!GameConfig::Instance()->UseSingleLoginMode) {
        // The flag isn't cleared here. If this player's list came earlier, the loop ends at once
        // and the rider is shown without waiting for the new answer; otherwise it checks again
        // every frame until the list is there.
        SendRequestRoleList();
        while (!receivedRoleList) co_await NextFrame();
    }
    ShowRoleInUse("加载使用角色失败");
}

void RoleManager::InitSingleRole() {
    // Emptied so that AddRole builds each rider afresh instead of handing back one with earlier
    // progress.
    roleInfoDic.Clear();
    curUseRoleId = 0;
    for (auto& [id, row] : ExcelData::Instance()->roleBaseDataDic) {
        // Never null here, as the ids come from the very table that AddRole checks.
        auto role = AddRole(id);
        for (auto& skin : role->skinInfos) skin->locked = false;
        // The first rider in the table who has a skin becomes the one in use; 0 stands for none
        // chosen yet.
        if (curUseRoleId == 0 && !role->skinInfos.empty()) curUseRoleId = id;
    }
    ShowRoleInUse("加载 使用角色失败");
}

/// The album begins with a first photo.
void RoleManager::ShowRoleInUse(const std::string& complaint) {
    auto* role = roleInfoDic.Find(curUseRoleId);
    if (!role) return Log::Error(complaint + "，不存在id为 " + ToText(curUseRoleId) + " 的角色");
    ChangeRoleObj(curUseRoleId, (*role)->CurSkinIdx());
    auto& photos = ExcelData::Instance()->photoDataDic;
    // Added only if it isn't there, so that showing a rider repeatedly doesn't fill the album with
    // copies.
    if (!photos.IsEmpty() && !PossessPhoto(photos.begin()->first)) rolePhotoList.push_back(photos.begin()->first);
}

std::shared_ptr<RoleInfo> RoleManager::AddRole(int id) {
    // A known rider is returned as it stands, with its progress. Callers get null only for an id
    // that the table lacks.
    if (auto* known = roleInfoDic.Find(id)) return *known;
    if (!ExcelData::Instance()->roleBaseDataDic.Contains(id)) {
        Log::Error("there is no rider " + ToText(id));
        return nullptr;
    }
    auto role = std::make_shared<RoleInfo>(id);
    roleInfoDic.Add(id, role);
    return role;
}

bool RoleManager::AddSkin(int id) {
    // The result tells whether the skin is new; a repeated id changes nothing.
    if (roleSkinInfoDic.Contains(id)) return false;
    auto skin = std::make_shared<RoleSkinInfo>();
    skin->Init(id);
    roleSkinInfoDic.Add(id, skin);
    // The skin is also unlocked in its rider's own list, provided that the rider has been added
    // already. Otherwise only this dictionary records it.
    if (auto* role = skin->data ? roleInfoDic.Find(skin->data->m_roleId) : nullptr) (*role)->UnlockRoleSkin(id);
    return true;
}

// --- what the player owns -------------------------------------------------------------------------------------------

bool RoleManager::PossessPhoto(int id) const {
    return std::find(rolePhotoList.begin(), rolePhotoList.end(), id) != rolePhotoList.end();
}

// The index is a position in the dictionary, not a rider's id. Any index outside it gives null.
std::shared_ptr<RoleInfo> RoleManager::GetRoleInfo(int idx) const {
    return idx >= 0 && idx < int(roleInfoDic.Count()) ? std::next(roleInfoDic.begin(), idx)->second : nullptr;
}

int RoleManager::GetRoleIdx(int roleId) const {
    auto found = std::find_if(roleInfoDic.begin(), roleInfoDic.end(), [&](auto& it) { return it.first == roleId; });
    // For an unknown rider this is the number of riders, one past the last index, which
    // GetRoleInfo answers with null.
    return int(std::distance(roleInfoDic.begin(), found));
}

std::vector<const photoData*> RoleManager::GetAlbumList(int type) const {
    // For each photo the test picks owned or missing and compares that with type: type 2 lists
    // what the player has, type 1 what is still to be found, and 3 takes all. Any other number
    // gives an empty album. The pointers lead into the table and stay valid only as long as its
    // rows do.
    enum { missing = 1, owned = 2, all = 3 };
    std::vector<const photoData*> album;
    for (auto& [id, row] : ExcelData::Instance()->photoDataDic)
        if (type == all || type == (PossessPhoto(id) ? owned : missing)) album.push_back(&row);
    return album;
}

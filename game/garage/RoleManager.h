// The riders that the player owns, their looks, stories and photos, and the one who is shown: as a model in the garage, and
// inside a picture of the riders' view.
//
// Its bodies lie in three sources: RoleManager.cpp (what the player owns), RoleManager_Messages.cpp (what the server says)
// and RoleManager_Shown.cpp (the model and its cameras).
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/garage/RoleInfo.h"
#include "game/net/NetMsg.h"

namespace engine {
class Camera;
class RenderTexture;
class Texture;
}  // namespace engine
class RoleAniCtrl;

class RoleManager final : public Singleton<RoleManager> {
public:
    using LoadRoleDoneCallback = Delegate<SceneObject*>;  ///< the model just placed

    static void Describe(ClassDescription<RoleManager>& about);
    RoleManager();
    ~RoleManager();

    // set-up
    void OnReceiveCreatePlayerRole(int riderId, int skinId);  ///< at login: the rider in use
    Routine InitGarageRole();                                 ///< with a server
    void InitSingleRole();                                    ///< without: every rider, with all skins

    // asking the server; the answers tell the views by message id
    static void SendRequestRoleList();
    static void SendRequestRoleSkinList();
    static void SendRequestRoleInfo(int id);
    static void SendRequestPhotoList();
    void OnReceivePhotoList(const NetMsgPtr& msg);  ///< for the view that asked

    // what the player owns
    bool PossessRole(int id) const { return roleInfoDic.Contains(id); }
    bool PossessPhoto(int id) const;
    std::shared_ptr<RoleInfo> GetRoleInfo(int idx) const;        ///< null past the end
    int GetRoleIdx(int roleId) const;                            ///< the number of riders for an unknown one
    std::vector<const photoData*> GetAlbumList(int type) const;  ///< 1: still to get, 2: owned, 3: all

    // the model; nothing happens when it is shown already
    void ChangeRoleObj(int roleId, int skinIdx);
    void ChangeRoleObjBySkinId(int roleId, int skinId, const LoadRoleDoneCallback& callback = {});
    void CreateGarageRole(const std::string& name, const LoadRoleDoneCallback& callBack);
    void OnRoleLoaded(SceneObject* roleObj);
    void ResetRoleObjRot();
    void RotateRoleObj(float offsetX);  ///< pixels of the picture; half a turn over its width
    void PlayRandomAni();

    // the picture in a view: a camera that sees only the rider, before a cut-out of the view's own background
    void InitRoleViewCam(SceneObject* roleViewObj);  ///< the view's raw image
    static std::shared_ptr<Texture> TextureCutOut(const Texture& source, int pos_x, int pos_y, int width, int height);
    void MyPreRender(Camera& cam);
    void Clear();

    // for whoever draws riders elsewhere; it draws only when asked to
    Ref<Camera> GetRoomRoleCam();
    void DestroyRoomRoleCam() {}

    OrderedMap<int, std::shared_ptr<RoleInfo>> roleInfoDic;
    OrderedMap<int, std::shared_ptr<RoleSkinInfo>> roleSkinInfoDic;
    std::vector<int> rolePhotoList;
    int curShowRoleId = 0, curUseRoleId = 0, lastUseRoleId = 0;
    bool receivedRoleList = false;  ///< with all that follows it

    Ref<SceneObject> curRoleObj;  ///< named like its asset
    Ref<RoleAniCtrl> m_aniCtrl;
    Ref<SceneObject> fxObj;  ///< the stage below the rider
    Ref<Camera> roleViewCam, roleRoomCam;
    std::shared_ptr<RenderTexture> m_roleViewTex;
    std::shared_ptr<Texture> m_roleViewBgTex;
    std::string m_camName = "RoleViewCamera", m_roomCamName = "_RTTManagerRoleTmpCam";

private:
    void RegisterNetmsgFunc(bool isOn);
    void OnReceiveRoleList(const NetMsgPtr& msg);
    void OnReceiveRoleSkinList(const NetMsgPtr& msg);
    void OnReceiveRoleInfo(const NetMsgPtr& msg);
    void OnReceiveAcquireRole(const NetMsgPtr& msg);
    void OnReceiveAcquireSkin(const NetMsgPtr& msg);
    void OnReceiveAcquireStory(const NetMsgPtr& msg);
    void OnReceiveAcquireSkill(const NetMsgPtr& msg);
    void OnReceiveAcquireCharacter(const NetMsgPtr& msg);
    void OnReceiveAcquirePhoto(const NetMsgPtr& msg);
    void OnReceiveUpdateRoleInfo(const NetMsgPtr& msg);
    void OnReceiveUpdateRoleSkill(const NetMsgPtr& msg);
    void OnReceivePlayRole(const NetMsgPtr& msg);
    void OnReceivePlayRoleSkin(const NetMsgPtr& msg);

    std::shared_ptr<RoleInfo> AddRole(int id);  ///< the one that is there, else a new one; null without a row
    bool AddSkin(int id);                       ///< false when the player has it
    void ShowRoleInUse(const std::string& complaint);
    void ForgetOtherPlayer();
    void MakeViewCamera();
    void CutOutBackground(SceneObject& roleViewObj);
    void MakeStage();

    std::string playerId;  ///< whose riders these are
};

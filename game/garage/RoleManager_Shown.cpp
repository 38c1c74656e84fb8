/*
 * Puts the shown rider's model into the garage scene and draws it into a view's picture.
 * ChangeRoleObj and ChangeRoleObjBySkinId note the rider and ask CreateGarageRole for the model;
 * when the asset arrives, OnRoleLoaded swaps it for the old one. InitRoleViewCam prepares a
 * camera, a render texture and a cut-out of the view's background, which MyPreRender copies in
 * before that camera draws; Clear takes camera, texture and stage down again. Loads end later than
 * the calls that start them, so their callbacks check that the scene is still the same.
 */
#include <cmath>

#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"
#include "game/core/Logger.h"
#include "game/garage/RoleAniCtrl.h"
#include "game/garage/RoleManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

constexpr const char* bundle = "role";
constexpr const char* stage = "fx_renwu_show";
constexpr Vector3 place{-0.045f, 0, 1.21f}, stagePlace{-0.1285f, -0.037f, 1.253f};

Quaternion TowardsTheCamera() { return Quaternion::Euler(0, 136.911f, 0); }

/// What was loaded for one scene has no place in the next.
template <class Place>
void LoadForThisScene(const std::string& name, const std::string& complaint, Place put) {
    // The scene's name is taken when the load starts and compared when it ends. A failed load is
    // logged even if the scene has changed meanwhile.
    AssetManager::LoadAssetAsync<Template>(
        bundle, name, [=, scene = Scenes::Active().Name()](const std::string&, std::shared_ptr<Template> asset) {
            if (!asset) return Logger::Logs(complaint, LogType::Error);
            if (Scenes::Active().Name() == scene) put(*asset);
        });
}

std::string ModelOf(int skinId) {
    const roleSkinData* row = ExcelData::Instance()->roleSkinDataDic.Find(skinId);
    return row ? row->m_assetName : "";
}

/// For a rider that the player doesn't have; past the list it is the first skin, as for his own.
std::string ModelOf(int roleId, int skinIdx) {
    // With the skins "11;12", index 1 gives 12, while 5 or -1 gives 11. A rider or skin without a
    // row gives an empty name.
    const roleBaseData* row = ExcelData::Instance()->roleBaseDataDic.Find(roleId);
    if (!row) return "";
    auto skins = Split(row->m_skins, ';');
    bool isInside = skinIdx >= 0 && skinIdx < int(skins.size());
    return ModelOf(int(ParseInt(skins[isInside ? skinIdx : 0]).value_or(0)));
}

}  // namespace

// --- the model ------------------------------------------------------------------------------------------------------

void RoleManager::ChangeRoleObj(int roleId, int skinIdx) {
    // Changes at once, though the model comes later; the message handlers compare with it. The
    // reset below matters for a model that stays, as a new one is placed facing the camera anyway.
    curShowRoleId = roleId;
    auto* role = roleInfoDic.Find(roleId);
    CreateGarageRole(role ? (*role)->GetPrefabName(skinIdx) : ModelOf(roleId, skinIdx), {});
    ResetRoleObjRot();
}

void RoleManager::ChangeRoleObjBySkinId(int roleId, int skinId, const LoadRoleDoneCallback& callback) {
    curShowRoleId = roleId;
    CreateGarageRole(ModelOf(skinId), callback);
    ResetRoleObjRot();
}

void RoleManager::CreateGarageRole(const std::string& name, const LoadRoleDoneCallback& callBack) {
    // Works because a placed model is renamed to its asset below. When the name matches, callBack
    // isn't run either.
    if (curRoleObj && curRoleObj->Name() == name) return;
    LoadForThisScene(name, "load role " + name + " error!", [=](const Template& model) {
        Ref<SceneObject> role = model.Instantiate(place, TowardsTheCamera());
        role->SetName(name);
        // The callback runs before OnRoleLoaded, so it gets the new model while the old one still
        // stands and m_aniCtrl still belongs to that.
        callBack(role.Get());
        instance()->OnRoleLoaded(role.Get());
    });
}

void RoleManager::OnRoleLoaded(SceneObject* roleObj) {
    if (!roleObj) return;
    if (curRoleObj && curRoleObj != roleObj) curRoleObj->DestroyAtOnce();
    curRoleObj = roleObj;
    m_aniCtrl = &roleObj->GetOrAddComponent<RoleAniCtrl>();
    m_aniCtrl->Init();
}

void RoleManager::ResetRoleObjRot() {
    if (curRoleObj) curRoleObj->Place().SetRotation(TowardsTheCamera());
}

void RoleManager::RotateRoleObj(float offsetX) {
    if (!curRoleObj || !m_roleViewTex) return;
    Transform& model = curRoleObj->Place();
    // On a picture 400 wide, a drag of 100 gives -180 * 100 / 400 = -45 degrees. The turn stands
    // left of the present rotation, so it goes about the world's upright axis, not the model's
    // own.
    model.SetRotation(Quaternion::Euler(0, -180 * offsetX / float(m_roleViewTex->Width()), 0) * model.Rotation());
}

void RoleManager::PlayRandomAni() {
    if (m_aniCtrl) m_aniCtrl->ChangeAni();
}

// --- the picture in a view ------------------------------------------------------------------------------------------

void RoleManager::InitRoleViewCam(SceneObject* roleViewObj) {
    Ref<RawImage> image = roleViewObj ? roleViewObj->GetComponent<RawImage>() : nullptr;
    if (!image) return Log::Error("the riders' view has no picture for the rider");
    // A camera whose object was switched off is replaced; destroying it at once lets the next line
    // find the Ref empty.
    if (roleViewCam && !roleViewCam->Owner().IsActive()) roleViewCam->Owner().DestroyAtOnce();
    if (!roleViewCam) MakeViewCamera();
    CutOutBackground(*roleViewObj);
    Vector2 size = roleViewObj->Rect().Size();
    // A size below 1 is raised to 1, so the texture has at least one pixel each way. Fractions are
    // dropped: 300.7 becomes 300.
    m_roleViewTex = std::make_shared<RenderTexture>(std::max(1, int(size.x)), std::max(1, int(size.y)), 24);
    m_roleViewTex->name = "roleViewTex";
    image->SetTexture(m_roleViewTex);
    roleViewCam->targetTexture = m_roleViewTex;
    MakeStage();
}

void RoleManager::MakeViewCamera() {
    Ref<SceneObject> object = SceneObject::Create(m_camName);
    object->Place().SetPose({5.3182f, 1.768f, 1.409f}, Quaternion::Euler(9.321f, -91.34f, 0));
    Camera& camera = object->AddComponent<Camera>();
    // Colour is left uncleared, or the background that MyPreRender copies in would be wiped before
    // the rider is drawn.
    camera.clearMode = ClearMode::Depth;
    camera.fieldOfView = 23;
    camera.farPlane = 8;
    camera.cullingMask = LayerBit(GameConfig::LayerRole);
    camera.depth = 100;
    roleViewCam = &camera;
    Camera::preRender.Remove(this, &RoleManager::MyPreRender);  // once, however many cameras there were
    Camera::preRender.Add(this, &RoleManager::MyPreRender);
}

/// The part of the view's background that the picture covers, so that the rider seems to stand in front of it.
void RoleManager::CutOutBackground(SceneObject& roleViewObj) {
    // Without a usable background this stays null, and MyPreRender then leaves the texture alone.
    m_roleViewBgTex = nullptr;
    Ref<Image> background = roleViewObj.GetComponentInParents<Image>();
    Transform* parent = roleViewObj.Place().Parent();
    if (!background || !background->Sprite() || !background->Sprite()->texture || !parent || !parent->IsRect()) return;
    const Texture& picture = *background->Sprite()->texture;
    Vector2 whole = parent->Owner().Rect().Size(), part = roleViewObj.Rect().Size();
    Vector3 middle = roleViewObj.Place().LocalPosition();
    if (whole.x <= 0 || whole.y <= 0) return;
    auto pixels = [](float share, int count) { return int(std::lround(share * float(count))); };
    // The position counts from the parent's middle, so half its size is added and half the part's
    // taken off. With a parent 1000 wide, a part 400 wide at x = 200 starts at (500 + 200 - 200) /
    // 1000 = 0.5; in a picture of 2000 pixels that is pixel 1000, and the width is 0.4 * 2000 =
    // 800.
    m_roleViewBgTex =
        TextureCutOut(picture, pixels((whole.x / 2 + middle.x - part.x / 2) / whole.x, picture.Width()),
                      pixels((whole.y / 2 + middle.y - part.y / 2) / whole.y, picture.Height()),
                      pixels(part.x / whole.x, picture.Width()), pixels(part.y / whole.y, picture.Height()));
}

std::shared_ptr<Texture> RoleManager::TextureCutOut(const Texture& source, int pos_x, int pos_y, int width,
                                                    int height) {
    // The edges are clamped, not the width: from -10 with width 30 the part runs from 0 to 20 and
    // is 20 pixels wide. A part wholly outside gives null.
    int left = std::clamp(pos_x, 0, source.Width()), bottom = std::clamp(pos_y, 0, source.Height());
    int right = std::clamp(pos_x + width, left, source.Width());
    int top = std::clamp(pos_y + height, bottom, source.Height());
    if (right == left || top == bottom) return nullptr;
    auto part = std::make_shared<Texture>(right - left, top - bottom);
    part->SetPixels(source.Block(left, bottom, right - left, top - bottom));
    part->hasMipMaps = part->isRepeated = false;
    return part;
}

void RoleManager::MyPreRender(Camera& cam) {
    if (&cam != roleViewCam.Get() || !m_roleViewTex || !m_roleViewBgTex) return;
    m_roleViewTex->Discard();
    Graphics::Copy(m_roleViewBgTex, m_roleViewTex);
}

void RoleManager::MakeStage() {
    if (fxObj && fxObj->IsActive()) fxObj->Destroy();
    fxObj = nullptr;
    LoadForThisScene(stage, std::string("load fx ") + stage + " error!", [](const Template& effect) {
        RoleManager& riders = *instance();
        if (!riders.roleViewCam) return;  // the view has been left by now
        // Two loads may be under way at once; the later one replaces the stage of the earlier.
        if (riders.fxObj) riders.fxObj->Destroy();
        riders.fxObj = effect.Instantiate(stagePlace, Quaternion::Identity());
    });
}

void RoleManager::Clear() {
    if (roleViewCam) {
        // The camera has to let go of the texture before that is destroyed below.
        roleViewCam->targetTexture = nullptr;
        roleViewCam->Owner().Destroy();
        roleViewCam = nullptr;
    }
    if (fxObj) fxObj->Destroy();
    fxObj = nullptr;
    if (m_roleViewTex) m_roleViewTex->Destroy();
    m_roleViewTex = nullptr;
    // The model itself stays and is just turned back. MyPreRender stays registered too, but with
    // roleViewCam empty it returns at its first test.
    ResetRoleObjRot();
    AssetManager::UnLoadAssetBundle("ui/role");
    AssetManager::UnLoadAssetBundle(bundle);
}

// --- for pictures elsewhere -----------------------------------------------------------------------------------------

Ref<Camera> RoleManager::GetRoomRoleCam() {
    if (roleRoomCam) return roleRoomCam;
    Ref<SceneObject> object = SceneObject::Find(m_roomCamName);
    if (!object) {
        object = SceneObject::Create(m_roomCamName);
        object->AddComponent<Camera>().SetEnabled(false);
    }
    roleRoomCam = &object->GetOrAddComponent<Camera>();
    object->Place().SetPose({22, 1.6f, 1.21f}, Quaternion::Euler(1.75f, -90, 0));
    // Clears to transparent black, so that the picture holds nothing but what is on the riders'
    // layer.
    roleRoomCam->clearMode = ClearMode::Color;
    roleRoomCam->backgroundColor = {0, 0, 0, 0};
    roleRoomCam->fieldOfView = 5;
    roleRoomCam->farPlane = 50;
    roleRoomCam->cullingMask = LayerBit(GameConfig::LayerRole);
    roleRoomCam->depth = 100;
    return roleRoomCam;
}

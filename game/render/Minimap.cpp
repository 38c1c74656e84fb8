#include "game/render/Minimap.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"

namespace {

/// Zero for somebody who looks straight up or down.
Vector3 FlatForward(const Transform& place) {
    Vector3 forward = place.Forward();
    return Vector3{forward.x, 0, forward.z}.Normalized();
}

std::shared_ptr<Template> LoadMarker(const char* name) { return Assets::Load<Template>("race", name); }

}  // namespace

void Minimap::Describe(ClassDescription<Minimap>& about) {
    about.ForScripts();
    about.Operation("GetCamera", &Minimap::GetCamera);
}

// --- set-up ---------------------------------------------------------------------------------------------------------

Routine Minimap::Init(std::string minimapName) {
    miniMapObject = SceneObject::Find("MiniMap");
    cubeSizeObject = SceneObject::Find("cubeSize");
    minimapPlaneObject = SceneObject::Find("MinimapQuad");
    minimapCameraObject = SceneObject::Find("MinimapCamera");
    if (!cubeSizeObject) {
        Log::Warning("场景里没有CubeSize");
        co_return;
    }
    if (!miniMapObject) miniMapObject = SceneObject::Create("MiniMap");
    if (!minimapPlaneObject) SetUpQuad();
    if (!minimapCameraObject) minimapCameraObject = SceneObject::Create("MinimapCamera", &miniMapObject->Place());
    LoadTrackPicture(minimapName);
    co_await NextFrame();

    if (!minimapCameraObject) co_return;  // the race was left meanwhile
    SetUpCamera();
    if (!LocalMiniMapPlayerPrefab) LocalMiniMapPlayerPrefab = LoadMarker("LocalMiniPlayer");
    if (!RemoteMiniMapPlayerPrefab) RemoteMiniMapPlayerPrefab = LoadMarker("RemoteMiniPlayer");
    if (!MiniMapEndLinePrefab) MiniMapEndLinePrefab = LoadMarker("MiniEndLine");
}

void Minimap::SetUpQuad() {
    minimapPlaneObject = SceneObject::Create("MinimapQuad", &miniMapObject->Place());
    minimapPlaneObject->SetLayer(GameConfig::LayerMinimap);
    Vector3 extent = cubeSizeObject->Place().LocalScale();
    minimapPlaneObject->Place().SetEulerAngles({90, 0, 0});
    minimapPlaneObject->Place().SetLocalScale({extent.x, extent.z, 1});
    minimapPlaneObject->AddComponent<MeshHolder>().mesh = MakeQuad();
    auto& renderer = minimapPlaneObject->AddComponent<MeshRenderer>();
    renderer.SetSharedMaterial(Material::Make("Unlit/Transparent"));
    renderer.castsShadows = renderer.receivesShadows = false;
}

void Minimap::LoadTrackPicture(const std::string& minimapName) {
    std::string name = Trim(minimapName).empty() ? Scenes::Active().Name() + "_minimap" : minimapName;
    Assets::LoadLater<Texture>(SceneHost::Bundle(), name,
                               [plane = minimapPlaneObject, name](std::shared_ptr<Texture> texture) {
                                   if (!plane) return;  // the race was left meanwhile
                                   if (!texture) return Log::Error("找不到名称为:" + name + "的图片资源");
                                   Ref<Renderer> renderer = plane->GetComponent<MeshRenderer>();
                                   if (!renderer || !renderer->OwnMaterial()) return;
                                   renderer->OwnMaterial()->SetShader(Shader::Find("Unlit/Transparent"));
                                   renderer->OwnMaterial()->SetMainTexture(texture);
                               });
}

void Minimap::SetUpCamera() {
    minimapCameraObject->SetLayer(GameConfig::LayerMinimap);
    minimapCamera = &minimapCameraObject->GetOrAddComponent<Camera>();
    DrawHook::Add(*minimapCamera, *this);
    minimapCamera->SetEnabled(false);
    minimapCamera->isOrthographic = true;
    minimapCamera->orthographicSize = 150;
    minimapCamera->nearPlane = -200;  // cars on a higher part of the track are seen as well
    minimapCamera->cullingMask = LayerBit(GameConfig::LayerMinimap);
    minimapCamera->clearMode = ClearMode::Color;
    minimapCamera->backgroundColor = {0, 0, 0, 0};
    minimapCameraObject->Place().SetLocalEulerAngles({90, 0, 0});
    minimapCameraObject->Place().SetLocalPosition({0, 200, 0});
}

// --- markers --------------------------------------------------------------------------------------------------------

void Minimap::AddMiniMapPlayer(Transform& playerTrans, bool isLocalPlayer) {
    auto& prefab = isLocalPlayer ? LocalMiniMapPlayerPrefab : RemoteMiniMapPlayerPrefab;
    if (!prefab) return;
    for (const Marker& known : playerMap)
        if (known.car.Get() == &playerTrans) return;
    Ref<SceneObject> made = prefab->Instantiate();
    if (isLocalPlayer) minimapPlayer = made;
    playerMap.push_back({&playerTrans, &made->Place()});
    SyncPlayerMinimapTrans(playerTrans, made->Place());
}

void Minimap::AddEndLine(Transform& trans, float length) {
    if (!MiniMapEndLinePrefab || endLine) return;
    endLine = MiniMapEndLinePrefab->Instantiate();
    Vector3 scale = endLine->Place().LocalScale();
    endLine->Place().SetLocalScale({length / 40 * scale.x, 1, length / 40 * scale.z});
    SyncPlayerMinimapTrans(trans, endLine->Place());
    endLine->Place().SetRotation(trans.Rotation());
}

/// All markers point where the player drives, so that they stand upright on the map.
void Minimap::SyncPlayerMinimapTrans(const Transform& playerTrans, Transform& miniplayer) const {
    Vector3 position = playerTrans.Position();
    if (minimapPlaneObject) {
        float height = minimapPlaneObject->Place().Position().y;
        if (position.y < height) position.y = height + 5;
    }
    miniplayer.SetPosition(position);
    Vector3 forward = localPlayerTrans ? FlatForward(*localPlayerTrans) : Vector3();
    if (forward != Vector3::Zero()) miniplayer.SetForward(forward);
}

// --- drawing --------------------------------------------------------------------------------------------------------

void Minimap::OnWillDraw(Camera&) {
    if (!localPlayerTrans || !minimapPlayer) return;
    for (Marker& known : playerMap)
        if (known.car && known.marker) SyncPlayerMinimapTrans(*known.car, *known.marker);
    Vector3 forward = FlatForward(*localPlayerTrans);
    if (forward != Vector3::Zero()) FollowPlayer(forward);
}

void Minimap::FollowPlayer(Vector3 flatForward) {
    Transform& camera = minimapCamera->Place();
    if (!minimapCamera->isOrthographic) {
        camera.SetPosition(localPlayerTrans->Position() - flatForward * horzDist + yOff);
        return camera.LookAt(localPlayerTrans->Position());
    }
    Quaternion rotation = Quaternion::Euler(90, 0, 0) * Quaternion::Euler(0, 0, -localPlayerTrans->EulerAngles().y);
    Vector3 ahead = rotation * Vector3::Up() * GameConfig::Instance()->minimapCamForwardOffset;
    camera.SetPose(minimapPlayer->Place().Position() + yOff + ahead, rotation);
}

void Minimap::OnDestroy() {
    if (minimapCamera) {
        minimapCamera->SetEnabled(false);  // without a texture it would fill the screen
        minimapCamera->targetTexture = nullptr;
    }
    for (Marker& known : playerMap)
        if (known.marker) known.marker->Owner().DestroyAtOnce();
    playerMap.clear();
    if (endLine) endLine->DestroyAtOnce();
    aiMinimapTexture = nullptr;
    miniMapObject = nullptr;
    RemoteMiniMapPlayerPrefab = nullptr;
}

// --- the picture for AI drivers -------------------------------------------------------------------------------------

/// Its first pixel is the corner of the track with the lowest x and the highest z.
Vector2 Minimap::WorldToAI2D(Vector2 pos) const {
    if (!aiMinimapTexture || !cubeSizeObject) return {};
    Vector3 extent = cubeSizeObject->Place().LocalScale();
    return {(pos.x + extent.x / 2) / extent.x * float(aiMinimapTexture->Width()),
            -(pos.y - extent.z / 2) / extent.z * float(aiMinimapTexture->Height())};
}

Color Minimap::GetAIMinimapColor(int x, int y) const {
    return aiMinimapTexture ? Color(aiMinimapTexture->Pixel(x, y)) : Color{0, 0, 0, 1};
}

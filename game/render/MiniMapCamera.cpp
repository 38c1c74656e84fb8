#include "game/render/MiniMapCamera.h"

#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

void MiniMapCamera::Describe(ClassDescription<MiniMapCamera>& about) {
    about.Order(30);  // after the cars
    about.Field("InitParamWithCurCammera", &MiniMapCamera::InitParamWithCurCammera);
    about.Field("localPlayerTrans", &MiniMapCamera::localPlayerTrans);
    about.Field("horzDist", &MiniMapCamera::horzDist);
    about.Field("heightOnYAxiz", &MiniMapCamera::heightOnYAxiz);
    about.Field("LocalMiniMapPlayerPrefab", &MiniMapCamera::LocalMiniMapPlayerPrefab);
    about.Field("RemoteMiniMapPlayerPrefab", &MiniMapCamera::RemoteMiniMapPlayerPrefab);
}

void MiniMapCamera::Init() {
    DestroyMarkers();
    cam = GetComponent<Camera>();
    if (!localPlayerTrans) return;
    if (InitParamWithCurCammera) {
        Vector3 away = Place().Position() - localPlayerTrans->Position();
        horzDist = Vector2{away.x, away.z}.Length();
        heightOnYAxiz = std::fabs(away.y);
    }
    AddMiniMapPlayer(*localPlayerTrans, true);
}

void MiniMapCamera::AddMiniMapPlayer(Transform& playerTrans, bool isLocalPlayer) {
    auto& prefab = isLocalPlayer ? LocalMiniMapPlayerPrefab : RemoteMiniMapPlayerPrefab;
    bool isKnown =
        std::any_of(playerMap.begin(), playerMap.end(), [&](auto& known) { return known.car.Get() == &playerTrans; });
    if (prefab && !isKnown) playerMap.push_back({&playerTrans, &prefab->Instantiate()->Place()});
}

void MiniMapCamera::OnFrame() {
    if (!localPlayerTrans) return;
    Vector3 car = localPlayerTrans->Position(), above{0, heightOnYAxiz, 0};
    Vector3 forward = ProjectOnPlane(localPlayerTrans->Forward(), Vector3::Up()).Normalized();
    bool hasHeading = forward != Vector3::Zero();
    if (hasHeading && cam && cam->isOrthographic) {
        Place().SetPose(car + above,
                        Quaternion::Euler(90, 0, 0) * Quaternion::Euler(0, 0, -localPlayerTrans->EulerAngles().y));
    } else if (hasHeading) {
        Place().SetPosition(car - forward * horzDist + above);
        Place().LookAt(car);
    }
    for (Marker& known : playerMap) {
        if (!known.car || !known.marker) continue;
        known.marker->SetPosition(known.car->Position());
        if (hasHeading) known.marker->SetForward(forward);
    }
}

void MiniMapCamera::DestroyMarkers() {
    for (Marker& known : playerMap)
        if (known.marker) known.marker->Owner().DestroyAtOnce();
    playerMap.clear();
}

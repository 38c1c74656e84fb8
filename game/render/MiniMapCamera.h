// A minimap of its own for scenes outside the race flow: the camera on this object follows a car from above and keeps a
// marker at every car it was told of.
#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Camera;
class Template;
}  // namespace engine

class MiniMapCamera final : public Component {
public:
    static void Describe(ClassDescription<MiniMapCamera>& about);

    bool InitParamWithCurCammera = true;  ///< keep the distances at which it stands at the start
    Ref<Transform> localPlayerTrans;
    float horzDist = 10, heightOnYAxiz = 5;  ///< m behind and above the car
    std::shared_ptr<Template> LocalMiniMapPlayerPrefab, RemoteMiniMapPlayerPrefab;

    void Init();
    void AddMiniMapPlayer(Transform& playerTrans, bool isLocalPlayer);

    void OnStart() override { Init(); }
    void OnFrame() override;
    void OnDestroyed() override { DestroyMarkers(); }

private:
    struct Marker {
        Ref<Transform> car, marker;
    };
    void DestroyMarkers();

    Ref<Camera> cam;
    std::vector<Marker> playerMap;
};

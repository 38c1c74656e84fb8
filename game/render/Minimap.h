// The track from above with a marker for every car, turned so that the player drives upwards. Its things stand in the
// race scene on a layer that only its own camera sees; the race view shows what that camera draws.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"
#include "game/core/Game.h"

namespace engine {
class Camera;
class Template;
class Texture;
}  // namespace engine

class Minimap : public DrawHook {
public:
    ~Minimap() override { DrawHook::Remove(*this); }
    static void Describe(ClassDescription<Minimap>& about);

    // set-up
    Routine Init(std::string minimapName);  ///< a blank name means the scene's own
    Ref<Transform> localPlayerTrans;        ///< the car that stays in view; set it before adding cars
    void AddMiniMapPlayer(Transform& playerTrans, bool isLocalPlayer);
    void AddEndLine(Transform& trans, float length);

    void OnWillDraw(Camera& camera) override;                ///< puts camera and markers where the cars are
    void OnDestroy();                                        ///< with the race
    Ref<Camera> GetCamera() const { return minimapCamera; }  ///< off until a view shows it

    // the picture by which AI drivers could steer; no track has one yet
    std::shared_ptr<Texture> GetMinimapAITexture() const { return aiMinimapTexture; }
    Vector2 WorldToAI2D(Vector3 pos) const { return WorldToAI2D(Vector2{pos.x, pos.z}); }
    Vector2 WorldToAI2D(Vector2 pos) const;
    Color GetAIMinimapColor(int x, int y) const;

private:
    struct Marker {
        Ref<Transform> car, marker;
    };

    void SetUpQuad();
    void LoadTrackPicture(const std::string& minimapName);
    void SetUpCamera();
    void FollowPlayer(Vector3 flatForward);
    void SyncPlayerMinimapTrans(const Transform& playerTrans, Transform& miniplayer) const;

    std::shared_ptr<Texture> aiMinimapTexture;
    Ref<SceneObject> miniMapObject, cubeSizeObject, minimapPlaneObject, minimapCameraObject, minimapPlayer, endLine;
    Ref<Camera> minimapCamera;
    std::shared_ptr<Template> LocalMiniMapPlayerPrefab, RemoteMiniMapPlayerPrefab, MiniMapEndLinePrefab;
    std::vector<Marker> playerMap;
    float horzDist = 10;  ///< m behind the car, for a camera with perspective
    Vector3 yOff{0, 10, 0};
};

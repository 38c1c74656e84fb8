// The camera that goes around the shown car, and the marks and blurs that cameras and surfaces can have.
#include <gmock/gmock.h>

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawRecord.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/render/CameraRotate.h"
#include "game/render/Decal.h"
#include "game/render/PVPCameraShake.h"
#include "tests/game/GameViews.h"

namespace {

class GarageCamera : public GameViews {
protected:
    GarageCamera() {
        car = SceneObject::Create("Car");
        control = &SceneObject::Create("Main Camera")->AddComponent<CameraRotate>();
        control->Place().SetPosition({0, 1, -5});
        control->targetObject = control->carObj = &car->Place();
        control->minDistance = 5, control->maxDistance = 6;
        Run(0.1f);
    }
    static void Drag(Vector2 way, int finger = 0, Vector2 from = {300, 300}) {
        Input::InjectTouch(finger, TouchPhase::Began, from);
        Engine::RunFrame();
        Input::InjectTouch(finger, TouchPhase::Moved, from + way);
        Engine::RunFrame();
        Input::InjectTouch(finger, TouchPhase::Ended, from + way);
        Engine::RunFrame();
    }
    Ref<SceneObject> car;
    Ref<CameraRotate> control;
};

TEST_F(GarageCamera, TurnsAroundTheCarWithinItsLimits) {
    Drag({50, 0});
    EXPECT_NEAR(control->xDeg, 50, 0.01f);
    EXPECT_NEAR((control->Place().Position() - Vector3{0, 0.5f, 0}).Length(), control->currentDistance, 0.001f);
    Drag({0, 400});
    EXPECT_EQ(control->yDeg, 0);
    Drag({0, -400}, 0, {300, 600});
    EXPECT_EQ(control->yDeg, 30);
    EXPECT_EQ(CameraRotate::ClampAngle(-370, -20, 20), -10);

    control->ToggleRotate();
    Vector3 before = control->Place().Position();
    Drag({30, 0});
    EXPECT_EQ(control->Place().Position(), before);
    EXPECT_NE(car->Place().Rotation(), Quaternion());
}

TEST_F(GarageCamera, StaysBeforeTheFence) {
    Ref<SceneObject> fence = SceneObject::Create("Fence");
    fence->SetLayer(GameConfig::LayerTrackFence);
    fence->AddComponent<BoxCollider>().size = {40, 40, 1};
    fence->Place().SetPosition({0, 0, -4});
    Run(0.1f);
    Drag({1, 0});
    EXPECT_NEAR(control->currentDistance, 3.4f, 0.05f);
    EXPECT_EQ(control->desiredDistance, control->currentDistance);
}

TEST_F(GarageCamera, PinchesFromTheSecondFrameOnAndWaitsForTweens) {
    control->desiredDistance = control->currentDistance = 6;
    for (int finger : {0, 1}) Input::InjectTouch(finger, TouchPhase::Began, {300 + 100.0f * finger, 300});
    Engine::RunFrame();
    EXPECT_EQ(control->desiredDistance, 6);
    Input::InjectTouch(1, TouchPhase::Moved, {500, 300});
    Engine::RunFrame();
    EXPECT_EQ(control->desiredDistance, 5);
    for (int finger : {0, 1}) Input::InjectTouch(finger, TouchPhase::Ended, {300, 300});
    Engine::RunFrame();

    Tweens::LocalMove(control->Place(), {0, 1, -8}, 0.2f);
    Engine::RunFrame();
    float before = control->xDeg;
    Drag({50, 0});
    EXPECT_EQ(control->xDeg, before);
    Run(0.3f);
    EXPECT_NEAR(control->averageDistance, 8, 0.1f);
}

TEST_F(GarageCamera, BlursInTheSizeThatScriptsAskFor) {
    Ref<SceneObject> object = SceneObject::Create("Blurred");
    object->AddComponent<Camera>();
    object->AddComponent<PVPCameraShake>();
    Engine::RunFrame();
    auto spreads = [] {
        DrawRecord::Start();
        Engine::RunFrame();
        std::vector<float> values;
        for (auto& draw : DrawRecord::All())
            if (draw.shader == "Dravik/Env/BGdim") values.push_back(draw.values.at("_DownSampleValue").x);
        return values;
    };
    EXPECT_THAT(spreads(), testing::ElementsAre(0.75f, 0.75f, 0.75f, 1.75f, 1.75f, 2.75f, 2.75f));
    PVPCameraShake::ChangeValue = -5, PVPCameraShake::ChangeValue3 = 0;
    Engine::RunFrame();
    EXPECT_THAT(spreads(), testing::ElementsAre(3));
}

TEST(Decals, CutSurfacesToTheirRectangle) {
    struct {
        std::vector<Vector3> corners;
        size_t triangles;
    } cases[] = {
        {{{0, 0, 0}, {0, 0, 1}, {1, 0, 0}}, 1},  // inside
        {{{0, 0, 0}, {0, 0, 9}, {9, 0, 9}}, 1},  // one corner inside the first plane that cuts it
        {{{20, 0, 0}, {20, 0, 1}, {21, 0, 0}}, 0},
        {{{0, 0, 0}, {0, 0, 1}, {9, 0, 0}}, 2},  // two corners inside
    };
    const Vector4 plane{-1, 0, -1, 4};  // x + z < 4
    for (auto& [corners, triangles] : cases) {
        Decal::Verts verts = corners;
        Decal::Triangles faces{0, 1, 2};
        Decal::Normals normals;
        Decal::GetFrontVerts(nullptr, plane, verts, faces, normals);
        EXPECT_EQ(faces.size(), triangles * 3);
        for (size_t i = 0; i + 2 < faces.size(); i += 3)
            EXPECT_GT(Cross(verts[faces[i + 1]] - verts[faces[i]], verts[faces[i + 2]] - verts[faces[i]]).y, 0);
    }
}

TEST_F(GarageCamera, ADecalLiesOverTheEdgeOfTwoMeshes) {
    std::vector<Ref<MeshHolder>> ground;
    for (float x : {-1.0f, 1.0f}) {
        Ref<SceneObject> tile = SceneObject::Create("Tile");
        tile->Place().SetPosition({x, -0.5f, 0});
        tile->Place().SetLocalScale({2, 1, 2});
        tile->AddComponent<MeshHolder>().mesh = MakeBox();
        ground.push_back(tile->GetComponent<MeshHolder>());
    }
    EXPECT_FALSE(Decal::CreateDecal(nullptr, {}, {}, {}, {}, 1, 1, nullptr, {1, 1}));
    Ref<SceneObject> decal =
        Decal::CreateDecal(nullptr, ground, {0, 0, 0}, {0, 0, 1}, {0, 1, 0}, 1, 1, nullptr, {1, 1});
    const Mesh& mesh = *decal->GetComponent<MeshHolder>()->mesh;
    float area = 0;
    for (size_t i = 0; i < mesh.triangles[0].size(); i += 3) {
        auto corner = [&](int k) { return decal->Place().PointToWorld(mesh.positions[mesh.triangles[0][i + k]]); };
        Vector3 face = Cross(corner(1) - corner(0), corner(2) - corner(0));
        if (face.y > face.Length() / 2) area += face.Length() / 2;  // also the walls between them are marked
    }
    EXPECT_NEAR(area, 1, 0.01f);
    for (Vector2 uv : mesh.uvs) EXPECT_TRUE(uv.x > -0.01f && uv.x < 1.01f && uv.y > -0.01f && uv.y < 1.01f);
}

}  // namespace

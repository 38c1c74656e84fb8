// mirror_picture SCENE X Y Z FILE: draws what shiny things in a scene mirror, as seen from a point: six pictures side
// by side. Run it, and build the content, after a room has changed:
//
//     cmake --build --preset release --target mirror_picture content
//     build/release/tools/mirror_picture Scene_Garage02 -1.21 1 0.5 \
//         content/bundles/scenes/scene_garage02/Cubemap_Scene_Garage02_01.png
#include <cstdio>
#include <cstdlib>

#include "engine/Engine.h"
#include "engine/platform/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/core/GameClasses.h"

using namespace engine;

namespace {

constexpr int size = 128, fineness = 4;  ///< drawn so many times larger

void DrawSide(Camera& camera, int side, std::vector<Color32>& pixels) {
    static const Vector3 turns[] = {{0, 90, 0}, {0, -90, 0}, {-90, 0, 0}, {90, 0, 0}, {0, 0, 0}, {0, 180, 0}};
    camera.Place().SetEulerAngles(turns[side]);
    camera.Render();
    auto large = camera.targetTexture->ReadBack();
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            int sum[3] = {};
            for (int i = 0; i < fineness * fineness; ++i) {
                Color32 part = large->Pixel(x * fineness + i % fineness, y * fineness + i / fineness);
                sum[0] += part.r, sum[1] += part.g, sum[2] += part.b;
            }
            auto mean = [&](int channel) { return uint8_t(sum[channel] / (fineness * fineness)); };
            pixels[size_t(y * size * 6 + side * size + x)] = {mean(0), mean(1), mean(2)};
        }
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 6) {
        std::fputs("usage: mirror_picture SCENE X Y Z FILE\n", stderr);
        return 2;
    }
    Engine::Start({.isHeadless = true, .isConstantStep = true, .seed = 1});
    RegisterGameClasses();
    auto load = Scenes::Load(arguments[1]);
    while (load && !load->IsDone()) Engine::RunFrame();
    bool isDrawn = load != nullptr;
    if (isDrawn) {
        Engine::RunFrame();
        Camera& camera = SceneObject::Create("Mirror")->AddComponent<Camera>();
        camera.SetEnabled(false);
        camera.fieldOfView = 90, camera.nearPlane = 0.05f, camera.farPlane = 1500;
        camera.targetTexture = std::make_shared<RenderTexture>(size * fineness, size * fineness);
        auto number = [&](int i) { return std::strtof(arguments[i], nullptr); };
        camera.Place().SetPosition({number(2), number(3), number(4)});
        std::vector<Color32> pixels(size * size * 6);
        for (int side = 0; side < 6; ++side) DrawSide(camera, side, pixels);
        Texture picture(size * 6, size);
        picture.SetPixels(std::move(pixels));
        isDrawn = Files::Write(arguments[5], picture.ToPng());
    }
    Engine::Stop();
    return isDrawn ? 0 : 1;
}

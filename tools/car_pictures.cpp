// car_pictures FOLDER NAME...: draws the pictures of cars and riders that lists and shops show, see-through around them. Run
// it after a shape or paint has changed:
//
//     cmake --build --preset release --target car_pictures
//     build/release/tools/car_pictures content/bundles/ui/images/car 10001 10003 10009 10012
//     build/release/tools/car_pictures content/bundles/ui/images/role role_101 role_201 role_301
#include <cstdio>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/platform/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameClasses.h"

using namespace engine;

namespace {

constexpr int fineness = 4;  ///< drawn so many times larger, for smooth edges
int width = 512, height = 256;

bool IsRider(const std::string& name) { return name.starts_with("role_"); }

Camera& SetTheStage() {
    Ref<SceneObject> sun = SceneObject::Create("Sun");
    sun->Place().SetEulerAngles({42, 215, 0});
    sun->AddComponent<Light>().intensity = 1.1f;
    Environment::Current().hasFog = false;
    Camera& camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera.fieldOfView = 12.5f;
    camera.clearMode = ClearMode::Color;
    return camera;
}

/// Cars from the side and a little above, riders down to the belt.
void Frame(Camera& camera, bool isRider) {
    width = isRider ? 256 : 512, height = isRider ? 320 : 256;
    camera.Place().SetPosition(isRider ? Vector3{1.2f, 1.5f, 4.6f} : Vector3{-8.2f, 2.9f, 10});
    camera.Place().LookAt(isRider ? Vector3{0, 1.36f, 0} : Vector3{0, 0.52f, 0});
}

std::shared_ptr<Texture> DrawBefore(Camera& camera, Color background) {
    camera.backgroundColor = background;
    return Graphics::DrawPicture(width * fineness, height * fineness);
}

/// What is darker before black than before white lets the background through.
Color Mixed(const Texture& dark, const Texture& bright, int left, int bottom) {
    Color sum{0, 0, 0, 0};
    for (int i = 0; i < fineness * fineness; ++i) {
        int x = left * fineness + i % fineness, y = bottom * fineness + i / fineness;
        Color a = dark.Pixel(x, y), b = bright.Pixel(x, y);
        float cover = Clamp01(1 - (b.r + b.g + b.b - a.r - a.g - a.b) / 3);
        sum = {sum.r + a.r, sum.g + a.g, sum.b + a.b, sum.a + cover};
    }
    if (sum.a <= 0) return {0, 0, 0, 0};
    return {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / float(fineness * fineness)};
}

bool Draw(Camera& camera, const std::string& name, const std::string& file) {
    auto model =
        IsRider(name) ? Assets::Load<Template>("role", name) : Assets::Load<Template>("car/" + name, name + "_high");
    if (!model) return false;
    Frame(camera, IsRider(name));
    Ref<SceneObject> shown = model->Instantiate();
    if (!IsRider(name))
        for (Component* component : shown->Components()) component->SetEnabled(false);  // it only stands there
    Engine::RunFrame();
    DrawBefore(camera, {});  // the first one still has the screen's proportions
    auto dark = DrawBefore(camera, {0, 0, 0, 1}), bright = DrawBefore(camera, {1, 1, 1, 1});
    std::vector<Color32> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) pixels.push_back(Mixed(*dark, *bright, x, y));
    Texture picture(width, height);
    picture.SetPixels(std::move(pixels));
    shown->DestroyAtOnce();
    return Files::Write(file, picture.ToPng());
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("usage: car_pictures FOLDER NAME...\n", stderr);
        return 2;
    }
    Engine::Start({.isHeadless = true, .isConstantStep = true, .seed = 1});
    RegisterGameClasses();
    Camera& camera = SetTheStage();
    int failures = 0;
    for (int i = 2; i < count; ++i)
        failures += !Draw(camera, arguments[i], std::string(arguments[1]) + "/" + arguments[i] + ".png");
    Engine::Stop();
    return failures ? 1 : 0;
}

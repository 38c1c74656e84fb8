// A small scene with a bit of everything that the renderer offers, for pictures and measurements.
#pragma once

#include "engine/Engine.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/SceneObject.h"

namespace engine::scene_for_pictures {

// Makes a new material for each object, so that a caller can change its colour, name or queue
// without touching other objects. The scene keeps the object; the reference is good until it is
// destroyed.
inline SceneObject& Add(const char* name, std::shared_ptr<Mesh> mesh, Color color, Vector3 position,
                        const char* shader = "World") {
    SceneObject& object = *SceneObject::Create(name);
    object.AddComponent<MeshHolder>().mesh = std::move(mesh);
    auto material = Material::Make(shader);
    material->SetMainColor(color);
    object.AddComponent<MeshRenderer>().SetSharedMaterial(material);
    object.Place().SetPosition(position);
    return object;
}

inline Camera& AddCamera(Vector3 from, Vector3 at) {
    SceneObject& object = *SceneObject::Create("Main Camera");
    object.SetTag("MainCamera");
    object.Place().SetPosition(from);
    // Comes after the position, because the direction is worked out from where the camera stands.
    object.Place().LookAt(at);
    return object.AddComponent<Camera>();
}

inline Light& AddSun() {
    SceneObject& object = *SceneObject::Create("Sun");
    object.Place().SetEulerAngles({42, -38, 0});
    return object.AddComponent<Light>();
}

inline ParticleSystem& AddParticles(const char* name, const char* shader, Vector3 position) {
    SceneObject& object = *SceneObject::Create(name);
    object.Place().SetPosition(position);
    // Turns the forward axis upwards, so that particles rise.
    object.Place().SetEulerAngles({-90, 0, 0});
    ParticleSystem& system = object.AddComponent<ParticleSystem>();
    system.Renderer().SetSharedMaterial(Material::Make(shader));
    return system;
}

inline std::shared_ptr<Texture> Checkers() {
    auto texture = std::make_shared<Texture>(64, 64);
    std::vector<Color32> pixels;
    for (int i = 0; i < 64 * 64; ++i) {
        // Column and row halves are added, which gives four fields of 32 pixels. Pixel 40 is in
        // column half 1 and row half 0, so it is light; 32 rows further on the sum is 2 and the
        // pixel is dark.
        bool isLight = (i % 64 / 32 + i / 64 / 32) % 2;
        pixels.push_back(isLight ? Color32(255, 255, 255) : Color32(232, 234, 236));
    }
    texture->SetPixels(std::move(pixels));
    return texture;
}

/// Ground, boxes, spheres, trees, glass, smoke, fire, a label, and a screen that shows another camera's picture.
inline Camera& AddAll() {
    AddSun();
    Camera& camera = AddCamera({0, 3.4f, -11}, {0, 1.4f, 0});
    SceneObject& ground = Add("Ground", MakeGround(1600, 1600, 20), {0.47f, 0.60f, 0.36f, 1}, {});
    // Ground, road and marks lie at heights 0, 0.02 and 0.04, so that the flat surfaces do not
    // flicker through each other.
    Add("Road", MakeGround(9, 1600, 20), {0.36f, 0.37f, 0.41f, 1}, {0, 0.02f, 0});
    ground.GetComponent<MeshRenderer>()->castsShadows = false;
    // Runs from z = -96 to 472, one mark every 8 m.
    for (int i = -12; i < 60; ++i) Add("Mark", MakeGround(0.2f, 3), {0.95f, 0.94f, 0.88f, 1}, {0, 0.04f, i * 8.0f});
    const Color houses[] = {
        {0.93f, 0.87f, 0.76f, 1}, {0.88f, 0.55f, 0.42f, 1}, {0.62f, 0.74f, 0.80f, 1}, {0.96f, 0.93f, 0.88f, 1}};
    for (int i = 0; i < 16; ++i)
        for (float side : {-1.0f, 1.0f}) {
            // Gives 5 to 15 m without random numbers, so the scene is the same in each run. House
            // 2 on the right has (14 + 3) % 5 = 2 and is 10 m high. Half the height is used as the
            // centre, which puts its foot on the ground.
            float height = 5 + float((i * 7 + (side > 0) * 3) % 5) * 2.5f;
            // The right side is one colour ahead, so that houses facing each other differ.
            Add("House", MakeBox({8, height, 9}), houses[(i + (side > 0)) % 4],
                {side * 20, height / 2, 18 + i * 22.0f});
            Add("Trunk", MakeCylinder(0.2f, 2, 8), {0.48f, 0.35f, 0.26f, 1}, {side * 8, 1, 8 + i * 22.0f});
            Add("Crown", MakeSphere(1.5f, 5, 7), {0.36f, 0.58f, 0.32f, 1}, {side * 8, 3, 8 + i * 22.0f});
        }
    Add("Crate", MakeBox({1.6f, 1.6f, 1.6f}), {0.92f, 0.63f, 0.26f, 1}, {-3, 0.8f, 0})
        .Place()
        .SetEulerAngles({0, 25, 0});
    Add("Ball", MakeSphere(1), {0.80f, 0.12f, 0.10f, 1}, {0, 1, 0}, "Glossy");
    Add("Pane", MakeBox({1.8f, 2.2f, 0.1f}), {0.25f, 0.45f, 0.55f, 0.45f}, {2.8f, 1.1f, 0}, "Glass")
        .Place()
        .SetEulerAngles({0, -25, 0});
    // Stands behind the pane as seen from the camera, so that blending shows: at z = 0 the line of
    // sight passes x = 2.75, within the glass.
    Add("Behind", MakeBox({0.8f, 0.8f, 0.8f}), {0.25f, 0.45f, 0.85f, 1}, {3.2f, 0.4f, 1.8f});

    ParticleSystem& smoke = AddParticles("Smoke", "Particles/Alpha", {-5.5f, 0.2f, 2});
    smoke.startLifetime = {1.6f, 2.4f}, smoke.startSpeed = {1, 1.6f}, smoke.startSize = {0.7f, 1.2f}, smoke.rate = 14;
    // The alpha goes from 0 to 0.5 and back to 0, so puffs neither pop up nor vanish at once. At
    // 14 a second and about 2 s of life, some 28 are in the air.
    smoke.startRotation = {0, 360}, smoke.colorOverLife = {{1, 1, 1, 0}, {1, 1, 1, 0.5f}, {1, 1, 1, 0}};
    smoke.sizeOverLife = Curve::Linear(0, 0.6f, 1, 1.8f);
    ParticleSystem& fire = AddParticles("Fire", "Particles/Add", {5.5f, 0.1f, 2});
    fire.startLifetime = {0.4f, 0.8f}, fire.startSpeed = {1.5f, 2.6f}, fire.startSize = {0.5f, 0.9f}, fire.rate = 40;
    fire.colorOverLife = {{1, 0.85f, 0.4f, 0.9f}, {1, 0.45f, 0.1f, 0.7f}, {0.8f, 0.1f, 0, 0}};

    SceneObject& label = *SceneObject::Create("Label");
    label.Place().SetPosition({0, 2.6f, 0});
    label.AddComponent<TextMesh>().SetText("红球 1");

    // The picture's 256 x 144 and the screen's 3.2 x 1.8 both have the ratio 16 : 9, so the image
    // is not stretched.
    auto picture = std::make_shared<RenderTexture>(256, 144, 24);
    Camera& second = *SceneObject::Create("Second camera")->GetOrAddComponent<Camera>().GetComponent<Camera>();
    second.Place().SetPosition({9, 5, 9}), second.Place().LookAt({0, 0.5f, 0});
    // Cameras with a lower depth draw earlier, so -5 lets this picture be ready before a camera of
    // greater depth shows it.
    second.targetTexture = picture, second.depth = -5;
    SceneObject& screen = Add("Screen", MakeQuad(3.2f, 1.8f), {1, 1, 1, 1}, {-5.6f, 2.2f, 5}, "Unlit/Texture");
    screen.GetComponent<MeshRenderer>()->SharedMaterial()->SetMainTexture(picture);
    screen.Place().SetEulerAngles({0, -20, 0});
    return camera;
}

}  // namespace engine::scene_for_pictures

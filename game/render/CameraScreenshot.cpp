/*
 * Renders a camera once into a texture of its own, reads the picture back and writes it as PNG to
 * one fixed path. Capture looks up the main camera, hands it to CaptureCamera with the size of the
 * screen, and turns a null picture into an empty string.
 */
#include "game/render/CameraScreenshot.h"

#include "engine/classes/Describe.h"
#include "engine/platform/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/core/PathUtil.h"

void CameraScreenshot::Describe(ClassDescription<CameraScreenshot>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &CameraScreenshot::instance);
    about.Constructor();
    about.Operation("Capture", &CameraScreenshot::Capture);
    about.Operation("CaptureCamera", &CameraScreenshot::CaptureCamera);
}

std::string CameraScreenshot::File() { return PathUtil::GetPersistentDataPath() + "/Screenshot.png"; }

std::string CameraScreenshot::Capture() {
    Ref<SceneObject> object = SceneObject::Find("Main Camera");
    Ref<Camera> camera = object ? object->GetComponent<Camera>() : nullptr;
    Vector2 size = Graphics::ScreenSize();
    return camera && CaptureCamera(*camera, {0, 0, size.x, size.y}) ? File() : "";
}

std::shared_ptr<Texture> CameraScreenshot::CaptureCamera(Camera& camera, Rect rect) {
    // Fractions are cut off, but at least one pixel stays: 0.6 would become 0 and is raised to 1.
    auto target = std::make_shared<RenderTexture>(std::max(1, int(rect.width)), std::max(1, int(rect.height)));
    // The camera's own target goes back right after this one render, so that later frames go where
    // they went before.
    auto before = std::exchange(camera.targetTexture, target);
    camera.Render();
    camera.targetTexture = before;
    auto picture = target->ReadBack();
    if (!picture || !Files::Write(File(), picture->ToPng())) return nullptr;
    Log::Info("截屏了一张照片: " + File());
    return picture;
}

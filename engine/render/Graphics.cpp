/*
 * Owns the program's single drawing device and runs one frame of drawing. All functions share one
 * state record: the device, the screen size, the quality settings and the queue of picture files.
 * The device is made on first need by CurrentDevice, which yields null where there is nothing to
 * draw with, so callers test it. DrawFrame draws the canvases and cameras, saves the queued
 * pictures and then shows the window. DrawPicture sends the same drawing into a temporary texture
 * by swapping the screen size and screenStandIn for its duration. Start must come before the
 * frames and Stop after them.
 */
#include "engine/render/Graphics.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/Engine.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraDrawing.h"
#include "engine/render/Device.h"
#include "engine/render/DrawRecord.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/render/SunShadow.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"

namespace engine {

namespace {
struct State {
    std::unique_ptr<Device> device;
    bool hasFailed = false;  ///< no window and no context to be had: the program runs on without pictures
    Vector2 screenSize{1334, 750};
    QualitySettings quality;
    std::vector<std::string> pictures;
    int lastDrawnFrame = -1;
};
State graphics;

/// Nobody sees the frames of other runs: they draw only pictures that were asked for.
bool HasViewer(const EngineSettings& settings) {
    return settings.hasGraphics && !settings.isConstantStep && !settings.isHeadless;
}

// A failure to make the folder is ignored here because opening the file then fails too, and that
// is reported below.
void WritePicture(const Texture& picture, const std::string& file) {
    std::error_code ignored;
    std::filesystem::path folder = std::filesystem::path(file).parent_path();
    if (!folder.empty()) std::filesystem::create_directories(folder, ignored);
    std::ofstream out(file, std::ios::binary);
    out << picture.ToPng();
    // Flushing pushes the buffered bytes out, so a full disk shows up here as well as a file that
    // never opened.
    if (out.flush()) return;
    Log::TellPlayer("the picture " + file + " can't be written");
    Engine::NoteFailure();
}

/// Of frames that nobody sees, single ones are asked for: those are whole.
bool IsDue(const Camera& camera) {
    // Skipping is only for cameras that draw into a texture, which keeps its last picture
    // meanwhile. With drawsEvery = 3 such a camera draws in frames 0, 3, 6; a camera on the screen
    // draws in each frame.
    return camera.drawsEvery <= 1 || !camera.targetTexture || !HasViewer(Engine::Settings()) ||
           Time::FrameCount() % camera.drawsEvery == 0;
}

void DrawCameras() {
    graphics.lastDrawnFrame = Time::FrameCount();
    Canvas::DrawAll();
    // The loop below runs over this copy, not over Camera::All(), and tests each reference again
    // just before its draw, since drawing one camera may end another.
    std::vector<Ref<Camera>> all;
    for (Camera* camera : Camera::All()) all.push_back(camera);
    // Where only views are drawn, as between two scenes, the last frame would shine through them.
    bool isCleared = std::ranges::any_of(
        all, [](const Ref<Camera>& camera) { return !camera->targetTexture && camera->clearMode < ClearMode::Depth; });
    if (!isCleared)
        if (Device* device = CurrentDevice()) {
            device->SetTarget({screenStandIn.get(), nullptr, {0, 0, graphics.screenSize.x, graphics.screenSize.y}});
            device->Clear(Color{0, 0, 0, 1}, true);
        }
    for (const Ref<Camera>& camera : all)
        if (camera && camera->IsRunning() && IsDue(*camera)) Guarded("drawing", [&] { DrawCamera(*camera, {}); });
    Guarded("drawing", DrawScreenLists);
}
}  // namespace

// Only looks, whereas CurrentDevice may open a window to answer.
bool HasDevice() { return graphics.device != nullptr; }

// Makes the device on the first call and hands out the same one afterwards. Without graphics it
// stays null until DrawRecord is on; that case isn't marked as failed, so a later call can still
// succeed.
Device* CurrentDevice() {
    if (graphics.device || graphics.hasFailed) return graphics.device.get();
    const EngineSettings& settings = Engine::Settings();
    if (!settings.hasGraphics) {
        if (DrawRecord::IsOn()) graphics.device = MakeRecordingDevice();
        return graphics.device.get();
    }
    if (!Window::Open(settings.title, settings.width, settings.height, !HasViewer(settings),
                      graphics.quality.antiAliasing)) {
        // Remembered so that later calls return null at once, without trying the window again or
        // repeating the message. Start and Stop reset it.
        graphics.hasFailed = true;
        Log::TellPlayer("no OpenGL 3.3 here: nothing will be drawn");
        Engine::NoteFailure();
        return nullptr;
    }
    graphics.device = MakeGlDevice();
    return graphics.device.get();
}

void QualitySettings::Describe(ClassDescription<QualitySettings>& about) {
    about.ForScripts();
    about.Field("shadows", &QualitySettings::shadows);
    about.Field("shadowResolution", &QualitySettings::shadowResolution);
    about.Field("shadowDistance", &QualitySettings::shadowDistance);
    about.Field("antiAliasing", &QualitySettings::antiAliasing);
    about.Field("pixelLights", &QualitySettings::pixelLights);
    about.Field("softParticles", &QualitySettings::softParticles);
}

void Graphics::Describe(ClassDescription<Graphics>& about) {
    about.ForScripts();
    about.StaticProperty("quality", []() -> QualitySettings& { return Quality(); });
    about.StaticOperation("ScreenSize", &Graphics::ScreenSize);
}

QualitySettings& Graphics::Quality() { return graphics.quality; }
Vector2 Graphics::ScreenSize() { return graphics.screenSize; }
void Graphics::SetScreenSize(int width, int height) {
    // At least 1 pixel each way, because Copy divides by the size: 0 x 600 becomes 1 x 600.
    graphics.screenSize = {float(std::max(width, 1)), float(std::max(height, 1))};
}
int Graphics::LastDrawnFrame() { return graphics.lastDrawnFrame; }
bool Graphics::IsRecording() { return !Engine::Settings().hasGraphics; }
std::string Graphics::DeviceName() {
    Device* device = CurrentDevice();
    return device ? device->Name() : "none";
}

void Graphics::Copy(const std::shared_ptr<Texture>& source, const std::shared_ptr<RenderTexture>& target,
                    const std::shared_ptr<Material>& material, int pass) {
    static const std::shared_ptr<Material> plain = Material::Make("Hidden/Copy");
    Device* device = CurrentDevice();
    // A material without a shader counts as none. The pass is then checked against the material
    // really used, so a pass out of its range draws nothing.
    const Material& used = material && material->Shader() ? *material : *plain;
    if (!device || pass < 0 || pass >= used.Shader()->PassCount()) return;
    // A null target follows screenStandIn, so copies to the screen made during DrawPicture land in
    // its picture.
    std::shared_ptr<RenderTexture> into = target ? target : screenStandIn;
    Vector2 size = into ? Vector2{float(into->Width()), float(into->Height())} : graphics.screenSize;
    DrawState state = used.State(pass);
    state.testsDepth = state.writesDepth = false;
    state.cull = CullMode::None;
    device->SetTarget({into.get(), nullptr, {0, 0, size.x, size.y}});
    FrameValues values{};
    // Size and its reciprocal: 800 x 500 gives {800, 500, 0.00125, 0.002}.
    values.targetSize = {size.x, size.y, 1 / size.x, 1 / size.y};
    // Wrapped each hour, as a float loses fine steps when it grows large: 3725 s is passed as 125.
    values.time = {float(std::fmod(Time::GameTime(), 3600)), 0, Time::FrameTime(), 0};
    device->SetFrame(values);
    device->Draw({.shader = used.Shader().get(),
                  .pass = pass,
                  .keywords = used.KeywordBits(),
                  .flags = drawsFullScreen,
                  .state = state,
                  .material = &used,
                  .mainTexture = source.get()});
}

void Graphics::PrepareScene(Camera& camera) {
    if (!HasViewer(Engine::Settings())) return;
    std::vector<Ref<Renderer>> all;
    for (const Ref<SceneObject>& root : Scenes::Active().Roots())
        for (const Ref<Renderer>& renderer : root->GetComponentsInWholeTree<Renderer>()) all.push_back(renderer);
    DrawOnceUnseen(camera, all);
}

// Without a device the picture keeps the screen's size and stays black.
std::shared_ptr<Texture> Graphics::ReadScreen() {
    auto picture = std::make_shared<Texture>(int(graphics.screenSize.x), int(graphics.screenSize.y), Color32(0, 0, 0));
    if (Device* device = CurrentDevice())
        picture->SetPixels(device->Read(screenStandIn.get(), picture->Width(), picture->Height()));
    return picture;
}

std::shared_ptr<Texture> Graphics::DrawPicture(int width, int height) {
    Vector2 screenSize = graphics.screenSize;
    graphics.screenSize = {float(width), float(height)};
    // Set together with the screen size, since the drawing code reads both; both must be put back
    // before returning.
    screenStandIn = RenderTexture::GetTemporary(width, height, 24);
    DrawCameras();
    // Read before the release below, after which the pool may hand the texture to someone else.
    auto picture = screenStandIn->ReadBack();
    std::vector<Color32> opaque = picture->Pixels();
    for (Color32& pixel : opaque) pixel.a = 255;
    picture->SetPixels(std::move(opaque));
    RenderTexture::ReleaseTemporary(screenStandIn);
    screenStandIn = nullptr;
    graphics.screenSize = screenSize;
    return picture;
}

void Graphics::Start() {
    const EngineSettings& settings = Engine::Settings();
    graphics = {};
    // Has to follow the reset above, which puts the default size back.
    SetScreenSize(settings.width, settings.height);
    Environment::Current().Reset();
    // A run that shows frames needs its window at once; others open one when the first picture is asked for.
    if (HasViewer(settings)) CurrentDevice();
}

void Graphics::AskForPicture(std::string file) { graphics.pictures.push_back(std::move(file)); }

void Graphics::DrawFrame() {
    const EngineSettings& settings = Engine::Settings();
    bool isWanted = settings.hasGraphics ? HasViewer(settings) || !graphics.pictures.empty() : DrawRecord::IsOn();
    if (isWanted) {
        DrawCameras();
        if (!graphics.pictures.empty()) {
            // One read serves all files queued for this frame.
            auto picture = ReadScreen();
            for (const std::string& file : graphics.pictures) WritePicture(*picture, file);
        }
        RenderTexture::DropUnused();
        if (graphics.device && HasViewer(settings)) Window::Show();
    }
    // Emptied even when nothing was drawn, so a request never carries over to a later frame.
    graphics.pictures.clear();
}

// Order matters: shadow and pooled textures go while the device still exists, and the window
// closes last because the OpenGL context goes with it.
void Graphics::Stop() {
    SunShadow::Stop();
    RenderTexture::DropPool();
    graphics.device = nullptr;
    graphics = {};
    Window::Close();
}

int Graphics::MemoryMegabytes() {
    GLint kilobytes[4] = {};
    // A recording device has no OpenGL context to ask, hence the test of hasGraphics besides
    // HasDevice.
    if (HasDevice() && Engine::Settings().hasGraphics && epoxy_has_gl_extension("GL_ATI_meminfo"))
        glGetIntegerv(GL_TEXTURE_FREE_MEMORY_ATI, kilobytes);
    // The first of the four values is the free total in kilobytes: 2097152 gives 2048. If it's
    // unknown, 1024 is assumed.
    return kilobytes[0] > 0 ? kilobytes[0] / 1024 : 1024;
}

}  // namespace engine

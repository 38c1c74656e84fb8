// What weathers with screen passes of their own ask about the machine.
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/scene/SceneObject.h"
#include "game/render/Weather.h"

bool Weather::CheckResources() {
    Log::Warning("CheckResources () for " + Owner().Name() + " should be overwritten.");
    return isSupported;
}

/// The renderer draws into half-float and depth textures wherever it runs; it has no compute shaders.
bool Weather::CheckSupport(bool needDepth) {
    isSupported = supportHDRTextures = true;
    supportDX11 = false;
    Ref<Camera> camera = needDepth && traceCamera ? traceCamera->GetComponent<Camera>() : nullptr;
    if (camera) camera->depthTexture = true;
    return true;
}

std::shared_ptr<Material> Weather::CreateMaterial(const std::shared_ptr<Shader>& s,
                                                  std::shared_ptr<Material> m2Create) {
    if (!s) {
        Log::Info("Missing shader in " + Owner().Name());
        return nullptr;
    }
    if (!s->IsSupported()) return nullptr;
    return m2Create && m2Create->Shader() == s ? m2Create : std::make_shared<Material>(s);
}

std::shared_ptr<Material> Weather::CheckShaderAndCreateMaterial(const std::shared_ptr<Shader>& s,
                                                                std::shared_ptr<Material> m2Create) {
    if (s && s->IsSupported()) return CreateMaterial(s, std::move(m2Create));
    if (s) {
        NotSupported();
        Log::Info("The shader " + s->name + " on effect " + Owner().Name() + " is not supported on this platform!");
    } else {
        SetEnabled(false);
        Log::Info("Missing shader in " + Owner().Name());
    }
    return nullptr;
}

void Weather::NotSupported() {
    SetEnabled(false);
    isSupported = false;
}

void Weather::ReportAutoDisable() const {
    Log::Warning("The image effect " + Owner().Name() +
                 " has been disabled as it's not supported on the current platform.");
}

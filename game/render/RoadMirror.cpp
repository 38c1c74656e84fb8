#include "game/render/RoadMirror.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/race/RaceBase.h"
#include "game/render/WeatherModule.h"

namespace {

class SharedMirror final : public IWeatherComponent {
public:
    explicit SharedMirror(RoadMirror& mirror) : mirror(&mirror) {}
    void Active() override {}
    void Inactive() override {
        if (mirror) SceneObject::Destroy(*mirror);
    }

private:
    Ref<RoadMirror> mirror;
};

float Sign(float value) { return value > 0 ? 1.0f : value < 0 ? -1.0f : 0.0f; }

}  // namespace

void RoadMirror::Describe(ClassDescription<RoadMirror>& about) {
    about.Field("m_DisablePixelLights", &RoadMirror::m_DisablePixelLights);
    about.Field("m_TextureSize", &RoadMirror::m_TextureSize);
    about.Field("m_ClipPlaneOffset", &RoadMirror::m_ClipPlaneOffset);
    about.Field("nearClipPlane", &RoadMirror::nearClipPlane);
    about.Field("farClipPlane", &RoadMirror::farClipPlane);
    about.Field("m_ReflectLayers", &RoadMirror::m_ReflectLayers);
}

const std::shared_ptr<IWeatherComponent>& RoadMirror::Shared() {
    if (!shared) shared = std::make_shared<SharedMirror>(*this);
    return shared;
}

void RoadMirror::OnEnabled() {
    DrawHook::Add(*this, *this);
    if (RaceBase* race = RaceBase::Current()) race->EnableRoadWet(true);
}

void RoadMirror::OnDisabled() {
    DrawHook::Remove(*this);
    for (Pair& pair : m_ReflectionCameras)
        if (pair.reflection) pair.reflection->Owner().DestroyAtOnce();
    m_ReflectionCameras.clear();
    m_ReflectionTexture = nullptr;
    m_OldReflectionTextureSize = 0;
    if (RaceBase* race = RaceBase::Current()) race->EnableRoadWet(false);
}

// --- drawing --------------------------------------------------------------------------------------------------------

/// The picture is made for one camera. Another one, as that of the rear-view mirror, would see the player's own car in
/// it as if it followed him: its road mirrors only grey sky.
void RoadMirror::OnWillDraw(Camera& camera) {
    Camera* source = s_InsideRendering ? nullptr : SourceCamera();
    if (!source) return;
    if (source != &camera) return RaceBase::Current()->SetRoadReflect(nullptr);
    if (Transform* nearest = RaceBase::Current()->GetNearestReflectPlan()) reflectiveSurface = nearest;
    if (!reflectiveSurface) return;
    s_InsideRendering = true;
    Guarded("road mirror", [&] { Draw(*source, *reflectiveSurface); });
    s_InsideRendering = false;
}

/// The chase camera, or the opening's while that one is hidden.
Camera* RoadMirror::SourceCamera() const {
    RaceBase* race = RaceBase::Current();
    if (!race || !race->traceCameraObj) return nullptr;
    if (race->traceCameraObj->IsActive()) return race->traceCameraObj->GetComponent<Camera>().Get();
    Ref<SceneObject> animation = WeatherModule::instance()->GetCurrentAnimationCamera();
    return animation ? animation->GetComponent<Camera>().Get() : nullptr;
}

void RoadMirror::Draw(Camera& source, const Transform& surface) {
    MakeTexture();
    Camera& reflection = ReflectionCamera(source);
    Vector3 position = surface.Position(), normal = surface.Up();
    Matrix4 mirror =
        CalculateReflectionMatrix({normal.x, normal.y, normal.z, -Dot(normal, position) - m_ClipPlaneOffset});

    reflection.CopyFrom(source);
    reflection.SetEnabled(false);
    if (nearClipPlane > 0) reflection.nearPlane = nearClipPlane;
    if (farClipPlane > 0) reflection.farPlane = farClipPlane;
    reflection.SetWorldToCamera(source.WorldToCamera() * mirror);
    Vector4 clipPlane = CameraSpacePlane(reflection.WorldToCamera(), position, normal, m_ClipPlaneOffset);
    reflection.SetProjection(CalculateObliqueMatrix(source.Projection(), clipPlane));
    reflection.cullingMask =
        m_ReflectLayers &
        ~(LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerUI) | LayerBit(GameConfig::LayerMinimap) |
          LayerBit(GameConfig::LayerDeadZone) | LayerBit(GameConfig::LayerIgnoreObject) | 1u << 4);
    reflection.targetTexture = m_ReflectionTexture;
    reflection.invertsCulling = true;
    Vector3 angles = source.Place().EulerAngles();
    reflection.Place().SetPose(mirror.Point(source.Place().Position()), Quaternion::Euler(0, angles.y, angles.z));

    int pixelLights = Graphics::Quality().pixelLights;
    if (m_DisablePixelLights) Graphics::Quality().pixelLights = 0;
    reflection.Render();
    Graphics::Quality().pixelLights = pixelLights;
    RaceBase::Current()->SetRoadReflect(m_ReflectionTexture);
}

void RoadMirror::MakeTexture() {
    int size = std::clamp(m_TextureSize, 16, 4096);
    if (m_ReflectionTexture && m_OldReflectionTextureSize == size) return;
    Vector2 screen = Graphics::ScreenSize();
    float heightByWidth = screen.x > 0 && screen.y > 0 ? screen.y / screen.x : 1;
    m_ReflectionTexture = heightByWidth > 1
                              ? std::make_shared<RenderTexture>(size, int(float(size) * heightByWidth), 16)
                              : std::make_shared<RenderTexture>(int(float(size) / heightByWidth), size, 16);
    m_ReflectionTexture->name = "__MirrorReflection" + std::to_string(InstanceId());
    m_OldReflectionTextureSize = size;
}

Camera& RoadMirror::ReflectionCamera(Camera& source) {
    for (Pair& pair : m_ReflectionCameras)
        if (pair.source.Get() == &source && pair.reflection) return *pair.reflection;
    Ref<SceneObject> made = SceneObject::Create("Road Mirror Refl Camera id" + std::to_string(InstanceId()) + " for " +
                                                std::to_string(source.InstanceId()));
    Camera& camera = made->AddComponent<Camera>();
    camera.SetEnabled(false);
    m_ReflectionCameras.push_back({&source, &camera});
    return camera;
}

// --- mathematics ----------------------------------------------------------------------------------------------------

Matrix4 RoadMirror::CalculateReflectionMatrix(Vector4 plane) {
    const float normal[3] = {plane.x, plane.y, plane.z};
    Matrix4 mirror;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) mirror.At(row, column) -= 2 * normal[row] * normal[column];
        mirror.At(row, 3) = -2 * plane.w * normal[row];
    }
    return mirror;
}

Vector4 RoadMirror::CameraSpacePlane(const Matrix4& worldToCamera, Vector3 pos, Vector3 normal, float offset) {
    Vector3 point = worldToCamera.Point(pos + normal * offset);
    Vector3 direction = worldToCamera.Direction(normal).Normalized();
    return {direction.x, direction.y, direction.z, -Dot(point, direction)};
}

Matrix4 RoadMirror::CalculateObliqueMatrix(Matrix4 projection, Vector4 clipPlane) {
    Vector4 corner = projection.Inverse() * Vector4{Sign(clipPlane.x), Sign(clipPlane.y), 1, 1};
    float scale =
        2 / (clipPlane.x * corner.x + clipPlane.y * corner.y + clipPlane.z * corner.z + clipPlane.w * corner.w);
    const float clip[4] = {clipPlane.x, clipPlane.y, clipPlane.z, clipPlane.w};
    for (int column = 0; column < 4; ++column)
        projection.At(2, column) = clip[column] * scale - projection.At(3, column);
    return projection;
}

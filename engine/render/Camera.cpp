/*
 * Holds a camera's settings, derives its view and projection matrices from them, and converts
 * points between world, viewport and pixels. The conversions go through WorldToCamera and
 * Projection, so a matrix that was set by hand takes effect in them too. OnEnabled and OnDisabled
 * keep the list of running cameras, from which Main and All choose. The drawing itself happens in
 * DrawCamera, which Render and RenderWithShader call with different options.
 */
#include "engine/render/Camera.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/render/CameraDrawing.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Shader.h"
#include "engine/scene/LayerMask.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {
// Bare pointers that own nothing: OnDisabled has to take each one out before its camera goes away.
// A camera enabled again joins at the end, so age counts from the last enabling.
std::vector<Camera*> cameras;  ///< by age
}

Delegate<Camera&> Camera::preRender;

void Camera::Describe(ClassDescription<Camera>& about) {
    about.ForScripts();
    about.Field("fieldOfView", &Camera::fieldOfView);
    about.Field("nearPlane", &Camera::nearPlane);
    about.Field("farPlane", &Camera::farPlane);
    about.Field("lensShift", &Camera::lensShift);
    about.Field("isOrthographic", &Camera::isOrthographic);
    about.Field("orthographicSize", &Camera::orthographicSize);
    about.Field("depth", &Camera::depth);
    about.Field("clearMode", &Camera::clearMode);
    about.Field("backgroundColor", &Camera::backgroundColor);
    about.Field("cullingMask", &Camera::cullingMask);
    // Scripts see the mask turned round: naming only the layer of bit 3 leaves cullingMask at
    // 0xFFFFFFF7.
    about.Property(
        "hiddenLayers", [](const Camera& self) { return LayersOfMask(~self.cullingMask); },
        [](Camera& self, const std::vector<std::string>& names) { self.cullingMask = ~MaskOfLayers(names); });
    about.Field("targetTexture", &Camera::targetTexture);
    about.Field("viewport", &Camera::viewport);
    about.Field("isHdr", &Camera::isHdr);
    about.Field("depthTexture", &Camera::depthTexture);
    about.Field("cullsBySphere", &Camera::cullsBySphere);
    about.Field("layerCullDistances", &Camera::layerCullDistances);
    about.Field("usesOcclusionCulling", &Camera::usesOcclusionCulling);
    about.Field("drawsEvery", &Camera::drawsEvery);
    about.Operation("Render", &Camera::Render);
    about.Operation("WorldToScreen", &Camera::WorldToScreen);
    about.Operation("WorldToViewport", &Camera::WorldToViewport);
}

float Camera::Aspect() const {
    if (aspect > 0) return aspect;
    Vector2 size = PixelSize();
    return size.x / size.y;
}

Vector2 Camera::PixelSize() const {
    Vector2 whole =
        targetTexture ? Vector2{float(targetTexture->Width()), float(targetTexture->Height())} : Graphics::ScreenSize();
    // At least one pixel each way, so that an empty viewport can't make Aspect or ScreenToWorld
    // divide by zero.
    return {std::max(whole.x * viewport.width, 1.0f), std::max(whole.y * viewport.height, 1.0f)};
}

Matrix4 Camera::WorldToCamera() const {
    if (hasWorldToCamera) return worldToCamera;
    return Matrix4::Pose({}, {}, {1, 1, -1}) * Matrix4::Pose(Place().Position(), Place().Rotation()).Inverse();
}

Matrix4 Camera::Projection() const {
    if (hasProjection) return projection;
    float width = orthographicSize * Aspect();
    if (isOrthographic)
        return Matrix4::Orthographic(-width, width, -orthographicSize, orthographicSize, nearPlane, farPlane);
    Matrix4 shape = Matrix4::Perspective(fieldOfView, Aspect(), nearPlane, farPlane);
    // Clip space is two units wide, hence the factor 2, and w is -z, hence the minus: a shift of
    // 0.1 moves the picture a tenth of its width to the right.
    shape.At(0, 2) -= lensShift.x * 2;
    shape.At(1, 2) -= lensShift.y * 2;
    return shape;
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
    Vector3 seen = WorldToCamera().Point(point);
    Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
    // Points in the plane through the camera have no place in the picture; the middle stands in
    // for them.
    if (std::fabs(clip.w) < 1e-6f) return {0.5f, 0.5f, -seen.z};
    return {clip.x / clip.w * 0.5f + 0.5f, clip.y / clip.w * 0.5f + 0.5f, -seen.z};
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
    Vector3 share = WorldToViewport(point);
    Vector2 size = PixelSize();
    return {share.x * size.x, share.y * size.y, share.z};
}

Vector3 Camera::ViewportToWorld(Vector3 at) const {
    // The point with these two shares in the plane at that depth.
    Matrix4 shape = Projection();
    // Solves Projection for x and y at a known z, taking for granted that x and y don't mix and
    // that w depends on z alone. At 60 degrees, aspect 1 and share (1, 0.5) at depth 10, w is 10
    // and At(0, 0) is 1.732, which makes x 5.77.
    float z = -at.z;
    float w = shape.At(3, 2) * z + shape.At(3, 3);
    float x = ((at.x * 2 - 1) * w - shape.At(0, 2) * z - shape.At(0, 3)) / shape.At(0, 0);
    float y = ((at.y * 2 - 1) * w - shape.At(1, 2) * z - shape.At(1, 3)) / shape.At(1, 1);
    return WorldToCamera().Inverse().Point({x, y, z});
}

Vector3 Camera::ScreenToWorld(Vector3 at) const {
    Vector2 size = PixelSize();
    return ViewportToWorld({at.x / size.x, at.y / size.y, at.z});
}

Ray Camera::ScreenPointToRay(Vector2 pixels) const {
    // Two depths a metre apart give the direction for perspective and orthographic cameras alike;
    // the ray starts on the near plane, not at the camera.
    Vector3 from = ScreenToWorld({pixels.x, pixels.y, nearPlane}),
            to = ScreenToWorld({pixels.x, pixels.y, nearPlane + 1});
    return {from, (to - from).Normalized()};
}

void Camera::Render() { DrawCamera(*this, {.isByHand = true}); }

void Camera::RenderWithShader(const std::shared_ptr<Shader>& shader, const std::string& tag,
                              std::shared_ptr<RenderTexture> color, std::shared_ptr<RenderTexture> depthFrom) {
    DrawCamera(*this, {.isByHand = true, .shader = shader.get(), .tag = tag, .color = color, .depthFrom = depthFrom});
}

void Camera::CopyFrom(const Camera& other) {
    fieldOfView = other.fieldOfView, lensShift = other.lensShift, nearPlane = other.nearPlane,
    farPlane = other.farPlane;
    isOrthographic = other.isOrthographic, orthographicSize = other.orthographicSize;
    depth = other.depth, clearMode = other.clearMode, backgroundColor = other.backgroundColor;
    cullingMask = other.cullingMask, targetTexture = other.targetTexture, viewport = other.viewport;
    isHdr = other.isHdr, depthTexture = other.depthTexture;
    cullsBySphere = other.cullsBySphere, layerCullDistances = other.layerCullDistances;
    usesOcclusionCulling = other.usesOcclusionCulling, invertsCulling = other.invertsCulling;
    aspect = other.aspect;
    // The flags travel with the matrices: a copy of a set view goes on ignoring the pose that is
    // copied below.
    worldToCamera = other.worldToCamera, hasWorldToCamera = other.hasWorldToCamera;
    projection = other.projection, hasProjection = other.hasProjection;
    Place().SetPose(other.Place().Position(), other.Place().Rotation());
}

Ref<Camera> Camera::Main() {
    for (Camera* camera : cameras)
        if (camera->Owner().Tag() == "MainCamera") return camera;
    return nullptr;
}

std::vector<Camera*> Camera::All() {
    // Sorting a copy leaves the list itself in order of enabling, and the stable sort keeps that
    // order among equal depths.
    std::vector<Camera*> sorted = cameras;
    std::stable_sort(sorted.begin(), sorted.end(), [](Camera* a, Camera* b) { return a->depth < b->depth; });
    return sorted;
}

void Camera::OnEnabled() { cameras.push_back(this); }
void Camera::OnDisabled() { std::erase(cameras, this); }

}  // namespace engine

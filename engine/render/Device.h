// What draws for the renderer: OpenGL, or a list of what would have been drawn. Only this folder includes it.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/Shader.h"
#include "engine/render/Stencil.h"

namespace engine {

class DrawList;
class Material;
class Mesh;
class RenderTexture;
class Texture;

/// Values that all draws of a camera share, laid out as the block "Frame" of Prelude.glsl.
struct FrameValues {
    Matrix4 worldToClip, worldToCamera, worldToShadow, clipToWorld;
    Vector4 cameraPosition;  ///< w: 1 for an orthographic camera
    Vector4 sunDirection;    ///< towards the sun
    Vector4 sunColor;        ///< w: strength of shadows
    Vector4 ambientSky, ambientGround;
    Vector4 fogColor;
    Vector4 fogRange;     ///< start, 1 / length, 0 without fog
    Vector4 time;         ///< s, s / 20, frame time
    Vector4 targetSize;   ///< pixels, and 1 / pixels
    Vector4 cameraRange;  ///< near, far; half the picture's width and height at a depth of 1
};

/// What shaders are compiled for beside their keywords.
enum DrawFlag : uint32_t { drawsFullScreen = 1, drawsWithShadows = 2, drawsWithSoftShadows = 4, drawsMirrored = 8 };

struct DrawCall {
    const Shader* shader = nullptr;
    int pass = 0;
    uint32_t keywords = 0, flags = 0;
    DrawState state;
    const Material* material = nullptr;
    // what: a part of a mesh, a part of a list, or neither, which fills the target
    Mesh* mesh = nullptr;
    int part = 0;
    DrawList* list = nullptr;
    uint32_t firstIndex = 0, indexCount = 0;

    Matrix4 toWorld;
    const Texture* mainTexture = nullptr;  ///< in place of "_MainTex"
    const StencilUse* stencil = nullptr;
    Rect clip;
    const Texture* lightMap = nullptr;  ///< as "_LightMap"
    Vector4 lightMapPlace{1, 1, 0, 0};
};

/// Null colour is the screen. `depth` lends its depth buffer, by default the colour's own is used.
struct DrawTarget {
    const RenderTexture *color = nullptr, *depth = nullptr;
    Rect viewport;  ///< pixels
};

class Device {
public:
    virtual ~Device() = default;
    virtual bool Compiles(const Shader& shader) = 0;
    virtual void SetTarget(const DrawTarget& target) = 0;
    virtual void Clear(std::optional<Color> color, bool clearsDepth) = 0;
    virtual void SetFrame(const FrameValues& values) = 0;
    /// A texture for all shaders that don't get their own under this name; `isDepth` takes the target's depth buffer.
    virtual void SetShared(int property, const Texture* texture, bool isDepth) = 0;
    virtual void Draw(const DrawCall& call) = 0;
    virtual void CopyDepth(const RenderTexture* from, const RenderTexture& to) = 0;  ///< from the screen: null
    virtual bool CopiesScreenDepth() = 0;  ///< not every window's depth buffer fits ours
    virtual std::vector<Color32> Read(const RenderTexture* target, int width, int height) = 0;
    virtual void Free(const RenderTexture& target) = 0;
    virtual std::string Name() const = 0;
};

/// Null while nothing can or needs to be drawn. The first call opens the window or its stand-in.
Device* CurrentDevice();
bool HasDevice();
std::unique_ptr<Device> MakeGlDevice();
std::unique_ptr<Device> MakeRecordingDevice();

}  // namespace engine

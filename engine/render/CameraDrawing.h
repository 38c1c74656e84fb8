// Draws what one camera sees. Only this folder includes it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class Camera;
class Renderer;
class RenderTexture;
class Shader;

struct CameraDrawOptions {
    bool isByHand = false;  ///< neither hooks nor listeners hear of it
    const Shader* shader = nullptr;
    std::string tag;
    std::shared_ptr<RenderTexture> color, depthFrom;
};
void DrawCamera(Camera& camera, const CameraDrawOptions& options);

/// Has the driver make and read in all that these need, shown or not, without a trace in the picture.
void DrawOnceUnseen(Camera& camera, const std::vector<Ref<Renderer>>& all);

/// Lists that lie straight on the screen.
void DrawScreenLists();

/// Stands in for the screen while a picture of another size is drawn; null: the window.
extern std::shared_ptr<RenderTexture> screenStandIn;

/// Planes of what a camera sees; inside is positive.
struct Frustum {
    Vector4 planes[6];
    explicit Frustum(const Matrix4& worldToClip);
    bool Sees(const Bounds& bounds) const;
};

}  // namespace engine

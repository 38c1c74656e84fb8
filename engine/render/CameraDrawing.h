// Draws what one camera sees. Only this folder includes it.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Math.h"

namespace engine {

class Camera;
class RenderTexture;
class Shader;

struct CameraDrawOptions {
    bool isByHand = false;  ///< neither hooks nor listeners hear of it
    const Shader* shader = nullptr;
    std::string tag;
    std::shared_ptr<RenderTexture> color, depthFrom;
};
void DrawCamera(Camera& camera, const CameraDrawOptions& options);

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

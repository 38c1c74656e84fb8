// Changes the picture of the camera on its object. Enabled passes run in component order as a chain; the last one
// writes the camera's target.
#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {

class Camera;
class Material;
class RenderTexture;
class Shader;
class Texture;

class ScreenPass : public Component {
public:
    static void Describe(ClassDescription<ScreenPass>& about);

    /// Must write `destination`; null is the screen. The first source of a chain still has the camera's depth buffer.
    virtual void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                              const std::shared_ptr<RenderTexture>& destination);
    virtual bool WantsToRun() const { return true; }  ///< a pass that would only copy says no and costs nothing

protected:
    /// `material` itself when it uses that shader; else a new one. Null, with a warning, when there is no such shader.
    std::shared_ptr<Material> CheckMaterial(const std::shared_ptr<Shader>& shader, std::shared_ptr<Material> material);
};

}  // namespace engine

// Any texture as it is: loaded pictures, render textures, textures made by code.
#pragma once

#include "engine/ui/Graphic.h"

namespace engine {

class RawImage : public Graphic {
public:
    static void Describe(ClassDescription<RawImage>& about);

    const std::shared_ptr<engine::Texture>& Texture() const { return texture; }
    void SetTexture(std::shared_ptr<engine::Texture> value);
    engine::Rect UvRect() const { return uvRect; }  ///< the part that is shown, (0, 0, 1, 1) for all of it
    void SetUvRect(engine::Rect value);
    void SetNativeSize();

    std::shared_ptr<engine::Texture> MainTexture() const override;
    void FillMesh(UiMesh& mesh) override;

private:
    std::shared_ptr<engine::Texture> texture;
    engine::Rect uvRect{0, 0, 1, 1};
};

}  // namespace engine

// A picture from a sprite, stretched by its borders; without one a plain area.
#pragma once

#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace engine {

enum class ImageType { Simple = 0, Sliced = 1, Tiled = 2, Filled = 3 };
enum class FillMethod { Horizontal = 0, Vertical = 1, Radial360 = 2 };

class Image : public Graphic {
public:
    static void Describe(ClassDescription<Image>& about);

    const std::shared_ptr<engine::Sprite>& Sprite() const { return sprite; }
    void SetSprite(std::shared_ptr<engine::Sprite> value);
    /// The sprite as a picture of the house look by its name, see Controls.h; empty for any other sprite.
    std::string Picture() const;
    void SetPicture(const std::string& name);
    ImageType Type() const { return type; }  ///< Simple with a bordered sprite is drawn as Sliced
    void SetType(ImageType value);
    float FillAmount() const { return fillAmount; }  ///< 0 .. 1, for Filled
    void SetFillAmount(float value);
    FillMethod Fill() const { return fillMethod; }
    void SetFill(FillMethod value);
    bool IsFillReversed() const { return isFillReversed; }  ///< from the right, the top, or against the clock
    void SetFillReversed(bool value);
    bool PreservesAspect() const { return preserveAspect; }
    void SetPreserveAspect(bool value);
    void SetNativeSize();

    std::shared_ptr<Texture> MainTexture() const override;
    void FillMesh(UiMesh& mesh) override;
    Vector2 PreferredSize() const override;

protected:
    std::shared_ptr<engine::Sprite> sprite;
    ImageType type = ImageType::Simple;
    FillMethod fillMethod = FillMethod::Horizontal;
    float fillAmount = 1;
    bool isFillReversed = false, preserveAspect = false;
};

}  // namespace engine

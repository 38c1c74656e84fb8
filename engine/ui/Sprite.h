// A part of a texture, with borders that keep their size when the picture is stretched. A view names a picture file, or
// writes one out: { "texture": "frame", "border": [12, 12, 12, 12] }.
#pragma once

#include <memory>

#include "engine/assets/Assets.h"

namespace engine {

class Texture;
template <class>
class ClassDescription;

class Sprite final : public Asset {
public:
    static void Describe(ClassDescription<Sprite>& about);

    std::shared_ptr<Texture> texture;
    Rect rect;                ///< pixels, origin at the lower left; without a size it is the whole texture
    Vector4 border;           ///< left, bottom, right, top, in pixels
    float pixelsPerUnit = 1;  ///< 2 shows it at half the size

    static std::shared_ptr<Sprite> Make(std::shared_ptr<Texture> texture);
    Rect Area() const;     ///< pixels
    Vector2 Size() const;  ///< units
    Rect Uv() const;
};

}  // namespace engine

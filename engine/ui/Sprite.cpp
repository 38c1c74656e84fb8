/*
 * Describes a rectangle of a texture and converts it from pixels to units and to texture
 * coordinates, with Area as the common source for both.
 */
#include "engine/ui/Sprite.h"

#include "engine/classes/Describe.h"
#include "engine/render/Texture.h"

namespace engine {

void Sprite::Describe(ClassDescription<Sprite>& about) {
    about.ForScripts();
    about.Field("texture", &Sprite::texture);
    about.Field("rect", &Sprite::rect);
    about.Field("border", &Sprite::border);
    about.Field("pixelsPerUnit", &Sprite::pixelsPerUnit);
}

// A null texture is allowed and gives an empty sprite. Otherwise the shared texture itself is
// changed, for its other users too.
std::shared_ptr<Sprite> Sprite::Make(std::shared_ptr<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    if (texture) {
        sprite->name = texture->name;
        texture->isRepeated = false;  // else the opposite edge shines in at each border
    }
    sprite->texture = std::move(texture);
    return sprite;
}

Rect Sprite::Area() const {
    if (rect.width > 0 && rect.height > 0) return rect;
    return texture ? Rect{0, 0, float(texture->Width()), float(texture->Height())} : Rect{};
}

Vector2 Sprite::Size() const {
    Rect area = Area();
    return Vector2{area.width, area.height} / pixelsPerUnit;
}

Rect Sprite::Uv() const {
    if (!texture || !texture->Width() || !texture->Height()) return {0, 0, 1, 1};
    Rect area = Area();
    float width = float(texture->Width()), height = float(texture->Height());
    // In a texture of 256 by 256, an area of {64, 0, 64, 128} gives {0.25, 0, 0.25, 0.5}.
    return {area.x / width, area.y / height, area.width / width, area.height / height};
}

}  // namespace engine

/*
 * Shows a part of a texture as a single quad and falls back to what Graphic does while no texture
 * is set.
 */
#include "engine/ui/RawImage.h"

#include "engine/classes/Describe.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Canvas.h"

namespace engine {

void RawImage::Describe(ClassDescription<RawImage>& about) {
    about.Base<Graphic>();
    about.ForScripts();
    about.Property("texture", &RawImage::Texture, &RawImage::SetTexture);
    about.Property("uvRect", &RawImage::UvRect, &RawImage::SetUvRect);
    about.Operation("SetNativeSize", &RawImage::SetNativeSize);
}

void RawImage::SetTexture(std::shared_ptr<engine::Texture> value) {
    if (value == texture) return;
    texture = std::move(value);
    // This changes the texture itself, so everything else that uses it is affected too.
    if (texture) texture->isRepeated = false;  // else the opposite edge shines in at each border
    MarkDirty();
    Canvas::MarkStructure();
}

void RawImage::SetUvRect(engine::Rect value) {
    if (value == uvRect) return;
    uvRect = value;
    MarkDirty();
}

void RawImage::SetNativeSize() {
    // Counts only the shown part: a texture 256 wide with a uvRect width of 0.5 makes the
    // rectangle 128 wide.
    if (texture) Rect().SetSize({texture->Width() * uvRect.width, texture->Height() * uvRect.height});
}

std::shared_ptr<engine::Texture> RawImage::MainTexture() const { return texture ? texture : Graphic::MainTexture(); }

void RawImage::FillMesh(UiMesh& mesh) {
    if (texture) mesh.AddQuad(Rect().LocalRect(), uvRect, color);
    else Graphic::FillMesh(mesh);
}

}  // namespace engine

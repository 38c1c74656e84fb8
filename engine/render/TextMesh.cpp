/*
 * Draws a string in the world as quads that take their glyphs from the interface's atlas. A new
 * text only marks the mesh as outdated; Collect rebuilds it when needed and queues it with a
 * placing matrix. Size and rotation enter through that matrix alone, so changing them costs no
 * rebuild.
 */
#include "engine/render/TextMesh.h"

#include "engine/base/Language.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawQueue.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/TextLayout.h"
#include "engine/ui/UiAtlas.h"

namespace engine {

namespace {
constexpr int fontSize = 32;  ///< of the glyphs; larger ones stay sharp from nearer by
constexpr float rimWidth = 3;
constexpr Color rimColor{0, 0, 0, 0.75f};  ///< white letters stand out from a white house, too
}  // namespace

void TextMesh::Describe(ClassDescription<TextMesh>& about) {
    about.Base<Renderer>();
    about.ForScripts();
    about.Field("color", &TextMesh::color);
    about.Field("characterSize", &TextMesh::characterSize);
    about.Field("facesCamera", &TextMesh::facesCamera);
    about.Property("text", &TextMesh::Text, &TextMesh::SetText);
}

void TextMesh::SetText(std::string newText) {
    if (newText == text) return;
    text = std::move(newText);
    isOutdated = true;
}

Bounds TextMesh::WorldBounds() const {
    // Counts a full line height per byte of text, plus one, on all three axes, because the text
    // may turn towards any camera. Three letters at size 0.5 and scale 1 give 4 * 0.5 = 2.
    Vector3 size = Vector3::One() * (characterSize * float(text.size() + 1) * Place().WorldScale().x);
    return Bounds::Around(Place().Position(), size);
}

void TextMesh::Build() {
    TextSettings settings;
    settings.fontSize = fontSize;
    settings.color = color;
    settings.alignment = TextAnchor::MiddleCenter;
    settings.wraps = false;
    settings.outlineWidth = rimWidth;
    settings.pivot = {0.5f, 0.5f};
    TextLayout layout;
    layout.Build(Language::Say(text), settings);

    mesh->Clear();
    mesh->name = "Text";
    mesh->triangles.resize(1);
    auto add = [this](const UiVertex& vertex, Color32 vertexColor) {
        mesh->positions.push_back(vertex.position);
        mesh->uvs.push_back(vertex.uv);
        mesh->colors.push_back(vertexColor);
    };
    // The rim goes first, so that the letters, later in the same triangle list, are drawn over it.
    for (const UiVertex& vertex : layout.outline) add(vertex, rimColor);
    for (const UiVertex& vertex : layout.vertices) add(vertex, vertex.color);
    // Each four vertices form a quad; the second one becomes 4, 5, 6 and 4, 6, 7.
    for (uint32_t first = 0; first + 4 <= mesh->positions.size(); first += 4)
        mesh->triangles[0].insert(mesh->triangles[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    mesh->Changed();
    isOutdated = false;
    // Colors and atlas positions are baked into the vertices, so Collect compares both with these
    // values.
    builtColor = color;
    atlasGeneration = UiAtlas::Generation();
}

void TextMesh::Collect(DrawQueue& queue, const Camera& camera) {
    if (text.empty()) return;
    if (!mesh) mesh = std::make_shared<Mesh>();
    if (isOutdated || builtColor != color || atlasGeneration != UiAtlas::Generation()) Build();
    if (!plain && sharedMaterials.empty()) plain = Material::Make("Text/Scene");
    Quaternion rotation = facesCamera ? camera.Place().Rotation() : Place().Rotation();
    // The layout is in units of the font size: a characterSize of 0.5 scales it by 0.5 / 32 =
    // 0.015625.
    Matrix4 place = Matrix4::Pose(Place().Position(), rotation, Place().WorldScale() * (characterSize / fontSize));
    queue.Add(this, mesh, 0, sharedMaterials.empty() ? plain : sharedMaterials[0], place, UiAtlas::Texture().get());
}

}  // namespace engine

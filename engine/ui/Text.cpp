/*
 * Keeps a label's text and settings and turns them into a mesh. Setters mark the graphic dirty
 * only on a real change; when the mesh is filled, Settings adds the colour, rectangle and canvas
 * scale of the moment and TextLayout makes the quads. FillMeshWith then adds shadow and outline
 * and orders the triangles. PreferredSize measures the same worded text without building quads.
 */
#include "engine/ui/Text.h"

#include "engine/base/Language.h"
#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Font.h"
#include "engine/ui/UiAtlas.h"

namespace engine {

void Text::Describe(ClassDescription<Text>& about) {
    about.Base<Graphic>();
    about.ForScripts();
    about.Property("text", &Text::GetText, &Text::SetText);
    about.Property("font", &Text::GetFont, &Text::SetFont);
    about.Property("fontSize", &Text::FontSize, &Text::SetFontSize);
    about.Property("alignment", &Text::Alignment, &Text::SetAlignment);
    about.Property("lineSpacing", &Text::LineSpacing, &Text::SetLineSpacing);
    about.Property("bold", &Text::IsBold, &Text::SetBold);
    about.Property("supportRichText", &Text::IsRich, &Text::SetRich);
    about.Property("wraps", &Text::Wraps, &Text::SetWraps);
    about.Property("cutsLines", &Text::CutsLines, &Text::SetCutsLines);
    about.Property("bestFit", &Text::IsBestFit, &Text::SetBestFit);
    about.Property("minSize", &Text::MinSize, &Text::SetMinSize);
    about.Property("maxSize", &Text::MaxSize, &Text::SetMaxSize);
    about.Property("outline", &Text::OutlineWidth, &Text::SetOutlineWidth);
    about.Property("outlineColor", &Text::OutlineColor, &Text::SetOutlineColor);
    about.Property("shadow", &Text::Shadow, &Text::SetShadow);
    // Each read lays the text out anew, so reading width and height costs two measurements.
    about.Property("preferredWidth", [](Text& self) { return self.PreferredSize().x; });
    about.Property("preferredHeight", [](Text& self) { return self.PreferredSize().y; });
}

// Only rich text passes through Language; with markup off the string is shown as it is. Measuring
// and drawing both use this, so their sizes agree.
static std::string Worded(const std::string& text, const TextSettings& settings) {
    return settings.isRich ? Language::Say(text) : text;
}

template <class T>
void Text::Change(T& member, T value) {
    // Setting an equal value, as code may do each frame, causes no rebuild.
    if (member == value) return;
    member = std::move(value);
    MarkDirty();
}

void Text::SetText(std::string value) { Change(text, std::move(value)); }
void Text::SetFont(std::shared_ptr<Font> value) { Change(settings.font, std::move(value)); }
// At least 1, because best fit divides by the font size.
void Text::SetFontSize(int value) { Change(settings.fontSize, std::clamp(value, 1, 500)); }
void Text::SetAlignment(TextAnchor value) { Change(settings.alignment, value); }
void Text::SetLineSpacing(float value) { Change(settings.lineSpacing, value); }
void Text::SetBold(bool value) { Change(settings.isBold, value); }
void Text::SetRich(bool value) { Change(settings.isRich, value); }
void Text::SetWraps(bool value) { Change(settings.wraps, value); }
void Text::SetCutsLines(bool value) { Change(settings.overflowsVertically, !value); }
void Text::SetBestFit(bool value) { Change(settings.isBestFit, value); }
void Text::SetMinSize(int value) { Change(settings.minSize, value); }
void Text::SetMaxSize(int value) { Change(settings.maxSize, value); }
void Text::SetOutlineWidth(float value) { Change(settings.outlineWidth, value); }
void Text::SetOutlineColor(engine::Color value) { Change(outlineColor, value); }
void Text::SetShadow(Vector2 value) { Change(shadow, value); }

TextSettings Text::Settings() const {
    TextSettings all = settings;
    // The stored settings lack these values, which belong to the graphic and its rectangle and may
    // change without a setter here.
    all.color = color;
    all.size = Rect().Size();
    all.pivot = Rect().Pivot();
    Ref<Canvas> canvas = GetCanvas();
    // Without a canvas one unit counts as one pixel.
    all.pixelsPerUnit = canvas ? canvas->ScaleFactor() : 1;
    return all;
}

std::shared_ptr<Texture> Text::MainTexture() const { return UiAtlas::Texture(); }

Vector2 Text::PreferredSize() const {
    TextSettings all = Settings();
    all.isBestFit = false;
    return TextLayout::Measure(Worded(text, all), all);
}

void Text::FillMesh(UiMesh& mesh) { FillMeshWith(Worded(text, settings), mesh); }

size_t Text::FillMeshWith(const std::string& shown, UiMesh& mesh) {
    // Shared by all labels to reuse its memory; its contents last only until the next call, so
    // they are copied into the mesh.
    static TextLayout layout;
    layout.Build(shown, Settings());
    auto addQuads = [&](size_t first, size_t end) {
        for (size_t i = first; i + 4 <= end; i += 4) {
            auto at = uint32_t(i);
            // Equal texture coordinates at opposite corners mean that nothing is drawn. The
            // vertices stay, so that character i still starts at 4 * i. Places kept for pictures
            // are skipped here too.
            if (mesh.vertices[i].uv == mesh.vertices[i + 2].uv) continue;  // tags, blanks
            mesh.AddTriangle(at, at + 1, at + 2);
            mesh.AddTriangle(at, at + 2, at + 3);
        }
    };
    // The characters come first in the list, where others look for them, but last in drawing.
    mesh.vertices = layout.vertices;
    // Counts vertices, not letters: 10 characters give 40.
    size_t characters = layout.vertices.size();
    if (shadow != Vector2{}) {
        for (size_t i = 0; i < characters; ++i) {
            UiVertex vertex = layout.vertices[i];
            vertex.position += Vector3{shadow.x, shadow.y, 0};
            // The shadow fades with its letter: alpha 255 gives 0.6, alpha 128 about 0.3.
            vertex.color = engine::Color{0, 0, 0, 0.6f * vertex.color.a / 255.0f};
            mesh.vertices.push_back(vertex);
        }
        addQuads(characters, mesh.vertices.size());
    }
    size_t outlineStart = mesh.vertices.size();
    // The layout leaves the outline's colour open. Multiplying the alphas fades it with the text:
    // 0.75 at a text alpha of 0.5 gives 0.375.
    Color32 rim = engine::Color{outlineColor.r, outlineColor.g, outlineColor.b, outlineColor.a * color.a};
    for (UiVertex vertex : layout.outline) {
        vertex.color = rim;
        mesh.vertices.push_back(vertex);
    }
    addQuads(outlineStart, mesh.vertices.size());
    // Triangles added last are drawn on top, hence shadow, outline, characters.
    addQuads(0, characters);
    return characters;
}

}  // namespace engine

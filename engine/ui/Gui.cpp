/*
 * Gathers the quads of debug boxes, texts and switches in one draw list per frame. Begin must run
 * first, as it creates the list that the drawing functions append to; End then hands the result
 * over. Callers count from the top of the window, and Upright converts that before anything is
 * drawn. Label and Toggle share nextRow, which each moves down by one row.
 */
#include "engine/ui/Gui.h"

#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/render/DrawList.h"
#include "engine/render/Graphics.h"
#include "engine/ui/TextLayout.h"
#include "engine/ui/UiAtlas.h"

namespace engine {

namespace {
constexpr float rowHeight = 26, margin = 10;
std::unique_ptr<DrawList> list;
float nextRow = margin;

/// From the upper left corner to the lower left one.
Rect Upright(Rect place) {
    // On a screen 1080 high, a row at y 10 with height 26 gets its lower edge at 1044.
    return {place.x, Graphics::ScreenSize().y - place.y - place.height, place.width, place.height};
}

void AddQuad(const UiVertex corners[4], Vector2 by) {
    // Indices count from the start of the shared list, so the four corners are numbered from its
    // present size. Both triangles share the diagonal from corner 0 to corner 2.
    auto first = uint32_t(list->vertices.size());
    for (int i = 0; i < 4; ++i)
        list->vertices.push_back({corners[i].position + Vector3{by.x, by.y, 0}, corners[i].color, corners[i].uv, {}});
    list->indices.insert(list->indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Fill(Rect place, Color color) {
    UiMesh mesh;
    Vector2 white = UiAtlas::WhiteUv();
    // The texture area has no size, so all corners read the same white point and the quad shows
    // its plain colour.
    mesh.AddQuad(place, {white.x, white.y, 0, 0}, color);
    AddQuad(mesh.vertices.data(), {});
}

void Write(Rect place, const std::string& text, const GuiStyle& style, TextAnchor alignment) {
    static TextLayout layout;
    TextSettings settings;
    settings.fontSize = style.fontSize;
    settings.color = style.color;
    settings.alignment = alignment;
    settings.size = {place.width, place.height};
    layout.Build(text, settings);
    // Every four vertices form one quad, laid out relative to the rectangle and moved to its
    // corner here.
    for (size_t i = 0; i + 4 <= layout.vertices.size(); i += 4) AddQuad(&layout.vertices[i], {place.x, place.y});
}
}  // namespace

void GuiStyle::Describe(ClassDescription<GuiStyle>& about) {
    about.ForScripts();
    about.Field("fontSize", &GuiStyle::fontSize);
    about.Field("color", &GuiStyle::color);
}

void Gui::Describe(ClassDescription<Gui>& about) {
    about.ForScripts();
    about.StaticOperation("Label", &Gui::Label);
    about.StaticOperation("Toggle", &Gui::Toggle);
}

void Gui::Begin() {
    if (!list) {
        list = std::make_unique<DrawList>();
        list->isOnScreen = true;
        list->sortingOrder = 1 << 20;  // above every view
    }
    list->vertices.clear();
    list->indices.clear();
    nextRow = margin;
}

void Gui::End() {
    // Old draws with no new indices mean that the last frame showed something and this one does
    // not; that must still pass, so that the old picture is removed.
    if (list->indices.empty() && list->draws.empty()) return;
    list->draws.clear();
    if (!list->indices.empty())
        list->draws.push_back({.texture = UiAtlas::Texture(), .indexCount = uint32_t(list->indices.size())});
    list->Changed();
}

void Gui::Stop() { list.reset(); }

void Gui::Box(Rect place, const std::string& text) {
    Rect upright = Upright(place);
    Fill(upright, {0, 0, 0, 0.55f});
    if (!text.empty()) Write(upright, text, {}, TextAnchor::UpperCenter);
}

void Gui::TextField(Rect place, const std::string& text, const GuiStyle& style) {
    Rect upright = Upright(place);
    Write({upright.x + 4, upright.y, upright.width - 8, upright.height}, text, style, TextAnchor::UpperLeft);
}

void Gui::Label(const std::string& text) {
    Write(Upright({margin, nextRow, 1000, rowHeight}), text, {.fontSize = 16, .color = {}}, TextAnchor::MiddleLeft);
    nextRow += rowHeight;
}

bool Gui::Toggle(bool isOn, const std::string& text) {
    // The whole row of 300 pixels takes the click, not just the box. The box sits centred in it: 5
    // + 16 + 5 makes 26.
    Rect row = Upright({margin, nextRow, 300, rowHeight}), box{row.x, row.y + 5, 16, 16};
    Fill(box, {0, 0, 0, 0.6f});
    if (isOn) Fill({box.x + 3, box.y + 3, 10, 10}, {});
    Write({row.x + 24, row.y, 1000, row.height}, text, {.fontSize = 16, .color = {}}, TextAnchor::MiddleLeft);
    nextRow += rowHeight;
    // Counting a touch just in its Began phase keeps a held finger from flipping the value every
    // frame. The box above was drawn with the old value, so the new one shows once the caller
    // passes it in.
    for (const Touch& touch : Input::Touches())
        if (touch.phase == TouchPhase::Began && row.Contains(touch.position)) return !isOn;
    return isOn;
}

}  // namespace engine

/*
 * Shows a label whose links and pictures are written as tags. MarkDirty turns the set text into
 * hrefText, where colour tags replace the link tags, and notes links and pictures as ranges of
 * vertices. FillMesh lays out hrefText, moves pooled images onto the picture tags and works out
 * the boxes of the links, which it underlines. OnPointerClick tests the same boxes and raises
 * m_OnHrefClick, whose own handler passes the click on to the script function.
 */
#include "game/ui/TextRich.h"

#include <cstdlib>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/UiAtlas.h"
#include "game/core/AssetManager.h"
#include "game/tables/Phrasebook.h"
#include "game/ui/TextRichMarkup.h"

namespace {

constexpr const char* linkColor = "0083e0";
// Turns a position in hrefText into a vertex index. The characters of tags count as well, so the
// layout has to emit four vertices for them too.
constexpr int verticesPerCharacter = 4;

}  // namespace

void TextTouchInfo::Describe(ClassDescription<TextTouchInfo>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.Field("touchType", &TextTouchInfo::touchType);
    about.Field("idx", &TextTouchInfo::idx);
}

void TextRich::Describe(ClassDescription<TextRich>& about) {
    about.Base<engine::Text>();
    about.ForScripts();
    about.State("onHrefClick", &TextRich::m_OnHrefClick);
    about.Operation("AddClick", &TextRich::AddClick);
    about.Operation("RemoveClick", &TextRich::RemoveClick);
    about.StaticOperation("StringToColor", &TextRich::StringToColor);
    about.StaticOperation("IntToColor", &TextRich::IntToColor);
}

engine::Color TextRich::StringToColor(const std::string& text) {
    // Empty text gives a fully transparent black, other text an opaque colour: "ff8000" becomes
    // red 255, green 128, blue 0, each divided by 255.
    return text.empty() ? engine::Color{0, 0, 0, 0} : IntToColor(int(std::strtoul(text.c_str(), nullptr, 16)));
}

engine::Color TextRich::IntToColor(int value) {
    return {float((value >> 16) & 255) / 255, float((value >> 8) & 255) / 255, float(value & 255) / 255, 1};
}

// --- the text that is laid out --------------------------------------------------------------------------------------

void TextRich::OnEnabled() {
    Text::OnEnabled();
    // Removed again in OnDisabled, so that enabling the label anew does not leave the handler
    // registered twice.
    m_OnHrefClick.Add(this, &TextRich::OnHrefClick);
    MarkDirty();
}

void TextRich::OnDisabled() {
    Text::OnDisabled();
    m_OnHrefClick.Remove(this, &TextRich::OnHrefClick);
}

void TextRich::MarkDirty() {
    Text::MarkDirty();
    if (!IsRunning()) return;
    // The ranges in m_HrefInfos belong to hrefText, so both are rebuilt together and only when the
    // text changed or nothing has been built yet.
    if (text != curText || hrefText.empty()) {
        hrefText = GetOutputText();
        curText = text;
    }
    UpdateQuadImage();
}

std::string TextRich::GetOutputText() {
    m_HrefInfos.clear();
    // The phrase is looked up first, so links are sought in what the phrasebook returns.
    std::u16string source = ToUtf16(Phrasebook::Say(text)), output;
    size_t at = 0;
    for (const TextRichMarkup::Link& link : TextRichMarkup::FindLinks(source)) {
        output.append(source, at, link.start - at);
        std::string color = link.color.empty() ? linkColor : link.color;
        hrefColor = StringToColor(color);
        output += ToUtf16("<color=#" + color + ">");
        // Taken behind the opening tag, so the range covers just the link's words. "Go <a
        // href=shop>Buy</a>" puts 3 + 15 characters before "Buy": start is 18, end 21, and the
        // vertices run from 72 up to, but not including, 84.
        int start = int(output.size()), end = start + int(link.text.size());
        m_HrefInfos.push_back({start * verticesPerCharacter, end * verticesPerCharacter, link.name, {}});
        output.append(link.text).append(u"</color>");
        at = link.end;
    }
    // The rest behind the last link, or the whole text if there is none.
    output.append(source, at);
    return ToUtf8(output);
}

Vector2 TextRich::PreferredSize() const {
    TextSettings settings = Settings();
    settings.isBestFit = false;
    return TextLayout::Measure(hrefText, settings);
}

// --- pictures -------------------------------------------------------------------------------------------------------

void TextRich::UpdateQuadImage() {
    m_ImagesVertexIndex.clear();
    // Searched in hrefText and not in text, because replacing the link tags shifts the positions
    // and the vertices come from hrefText.
    for (const TextRichMarkup::Picture& picture : TextRichMarkup::FindPictures(ToUtf16(hrefText))) {
        // Asked for before the range is added, so the list's size is this picture's index, and
        // picture i uses image i of the pool.
        TextRawImage& image = PooledImage(m_ImagesVertexIndex.size());
        m_ImagesVertexIndex.push_back({picture.start * verticesPerCharacter, picture.end * verticesPerCharacter});
        ShowPicture(image, picture.bundle, picture.name);
        image.rawImage->Rect().SetSize({picture.size, picture.size});
        image.rawImage->SetEnabled(true);
        image.offsetX = picture.offsetX;
        image.offsetY = picture.offsetY;
    }
    // Images left over from a text with more pictures are switched off but kept for later use.
    for (size_t i = m_ImagesVertexIndex.size(); i < m_ImagesPool.size(); ++i)
        if (m_ImagesPool[i].rawImage) m_ImagesPool[i].rawImage->SetEnabled(false);
}

// The reference holds only until the next call, which may erase entries or grow the vector.
TextRich::TextRawImage& TextRich::PooledImage(size_t index) {
    std::erase_if(m_ImagesPool, [](const TextRawImage& image) { return !image.rawImage; });
    // An empty pool first takes over the raw images already under this object, before new ones are
    // made.
    if (m_ImagesPool.empty())
        for (const Ref<RawImage>& found : Owner().GetComponentsInTree<RawImage>())
            m_ImagesPool.push_back({found, {}, {}});
    while (m_ImagesPool.size() <= index) {
        RawImage& made = Controls::MakeRawImage(Place(), "Picture", {});
        made.Owner().SetLayer(Owner().Layer());
        m_ImagesPool.push_back({&made, {}, {}});
    }
    return m_ImagesPool[index];
}

void TextRich::ShowPicture(TextRawImage& image, const std::string& bundle, const std::string& name) {
    if (image.rawImage->Texture() && image.strShownText == name) return;
    image.rawImage->SetTexture(nullptr);
    image.rawImage->SetAlpha(0);               // without a texture it would be a white square
    if (image.strLoadingText == name) return;  // on its way, or missing
    // Stays set if the load brings no texture, so a missing picture is not requested again until
    // another name is wanted.
    image.strLoadingText = name;
    // The load may end after the label is gone, hence the test of self. The image is captured
    // rather than its index, since entries of the pool can move meanwhile.
    auto show = [self = Ref<TextRich>(this), raw = image.rawImage](const std::string& loaded, auto texture) {
        if (self && texture) self->OnPictureLoaded(raw, loaded, std::move(texture));
    };
    AssetManager::LoadAssetAsync<Texture>(bundle, name, show);
}

// Looks the entry up again by image and awaited name. If "coin" was requested and then "gem" for
// the same image, the late "coin" matches nothing and is dropped.
void TextRich::OnPictureLoaded(const Ref<RawImage>& raw, const std::string& name, std::shared_ptr<Texture> texture) {
    for (TextRawImage& image : m_ImagesPool) {
        if (image.rawImage != raw || image.strLoadingText != name) continue;  // another one was wanted meanwhile
        image.rawImage->SetTexture(std::move(texture));
        image.rawImage->SetAlpha(1);
        // Moves the name from loading to shown and leaves the loading name empty, so that the same
        // picture can be requested again later.
        image.strShownText = std::exchange(image.strLoadingText, {});
        return;
    }
}

// --- drawing --------------------------------------------------------------------------------------------------------

void TextRich::FillMesh(UiMesh& mesh) {
    // Counted before the underlines are added, so the bounds checks below cover the vertices of
    // the text alone.
    int count = int(FillMeshWith(hrefText, mesh));
    PlaceImages(mesh, count);
    for (HrefInfo& link : m_HrefInfos) {
        FindBoxes(link, mesh, count);
        for (const engine::Rect& box : link.boxes) AddUnderline(mesh, box);
    }
}

/// Each lies on the place that its tag keeps free, whose first vertex is the lower right corner.
void TextRich::PlaceImages(const UiMesh& mesh, int count) {
    for (size_t i = 0; i < m_ImagesVertexIndex.size() && i < m_ImagesPool.size(); ++i) {
        const TextRawImage& image = m_ImagesPool[i];
        int end = m_ImagesVertexIndex[i].endIdx;
        // A tag that was not laid out in full has no corner to read, so its picture stays where it
        // was.
        if (end > count || !image.rawImage) continue;
        // First vertex of the tag's last character: a tag ending at position 60 has endIdx 240, so
        // vertex 236 is read. With the corner at (100, 20) and a size of 24 the picture is centred
        // on (88, 32), before its offsets.
        Vector3 corner = mesh.vertices[end - verticesPerCharacter].position;
        Vector2 size = image.rawImage->Rect().Size();
        image.rawImage->Place().SetLocalPosition(
            {corner.x - size.x / 2 + image.offsetX, corner.y + size.y / 2 + image.offsetY, 0});
    }
}

// Grows one box around the link's vertices and starts another when a character jumps back to the
// left, so a link broken over two lines gets two boxes.
void TextRich::FindBoxes(HrefInfo& link, const UiMesh& mesh, int count) const {
    link.boxes.clear();
    // A link wholly behind the laid-out text gets no box, and so neither an underline nor clicks.
    if (link.startIndex >= count) return;
    auto left = [&](int vertex) { return mesh.vertices[vertex].position.x; };
    Vector3 low = mesh.vertices[link.startIndex].position, high = low;
    auto close = [&] { link.boxes.push_back({low.x, low.y, high.x - low.x, high.y - low.y}); };
    for (int i = link.startIndex; i < count && i < link.endIndex; ++i) {
        Vector3 point = mesh.vertices[i].position;
        // On the next line characters begin at the left again; the slant of a letter is less than this.
        bool isFirstOfCharacter = i % verticesPerCharacter == 0 && i > link.startIndex;
        // At font size 20 the limit is 5: a step back from x 200 to 0 opens a new box, one of 3
        // does not.
        if (isFirstOfCharacter && left(i) < left(i - verticesPerCharacter) - settings.fontSize * 0.25f) {
            close();
            low = high = point;
        }
        low = Min(low, point);
        high = Max(high, point);
    }
    // The loop closes a box only at a line break, so the last one is still open here.
    close();
}

void TextRich::AddUnderline(UiMesh& mesh, const engine::Rect& box) const {
    // A fifth of the font size, at most 3: size 10 gives 2, sizes from 15 up give 3.
    float height = std::min(3.0f, settings.fontSize * 0.2f);
    Vector2 white = UiAtlas::WhiteUv();
    engine::Color shown = hrefColor;
    // Lets the underline fade along with the label.
    shown.a *= color.a;
    mesh.AddQuad({box.x, box.y - height, box.width, height}, {white.x, white.y, 0, 0}, shown);
}

// --- clicks ---------------------------------------------------------------------------------------------------------

void TextRich::AddClick(std::shared_ptr<ScriptValue> fn) {
    if (fn) luaClickFnc = std::move(fn);
}

void TextRich::OnPointerClick(PointerData& data) {
    CurrentMesh();  // the boxes may be those of a former text
    Ref<Canvas> canvas = GetCanvas();
    Vector2 point;
    if (!canvas || !canvas->PointOn(Place(), data.position, point)) return;
    // The first box that holds the point wins. The index counts links in text order from 0.
    for (size_t i = 0; i < m_HrefInfos.size(); ++i)
        for (const engine::Rect& box : m_HrefInfos[i].boxes)
            if (box.Contains(point)) return m_OnHrefClick(m_HrefInfos[i].name, int(i));
}

void TextRich::OnHrefClick(std::string /*hrefName*/, int hrefIdx) {
    // The same touchInfo object is overwritten at every click.
    touchInfo->touchType = TextTouchType::Href;
    touchInfo->idx = hrefIdx;
    if (luaClickFnc) luaClickFnc->Call({Convert<std::shared_ptr<TextTouchInfo>>::To(touchInfo, {})});
}

void TextRich::OnDestroyed() {
    luaClickFnc = nullptr;
    // This includes images taken over from the tree, not just those made by PooledImage.
    for (TextRawImage& image : m_ImagesPool)
        if (image.rawImage) image.rawImage->Owner().Destroy();
    m_ImagesPool.clear();
}

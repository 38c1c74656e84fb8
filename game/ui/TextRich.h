// A label with links and pictures in its text:
//
//     <a href=shop>Buy</a>                                     underlined; a click raises onHrefClick("shop", 0)
//     <quad name=coin size=24 width=1 offsetX=0 offsetY=0 assetbundle=ui/items />
//
// The attributes of a picture stand in this order, a blank between them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "engine/ui/PointerData.h"
#include "engine/ui/Text.h"
#include "game/core/Game.h"

namespace engine {
class RawImage;
}

enum class TextTouchType { Href = 0, Image = 1 };

struct TextTouchInfo {
    TextTouchType touchType = TextTouchType::Href;
    int idx = 0;  ///< which link of the text
    static void Describe(ClassDescription<TextTouchInfo>& about);
};

class TextRich final : public engine::Text, public EventReceiver {
public:
    using HrefClickEvent = Delegate<std::string, int>;
    static void Describe(ClassDescription<TextRich>& about);

    HrefClickEvent m_OnHrefClick;  ///< name of the link, and which one it is

    void AddClick(std::shared_ptr<ScriptValue> fn);  ///< function(TextTouchInfo); nil keeps the one before
    void RemoveClick() { luaClickFnc = nullptr; }

    static engine::Color StringToColor(const std::string& text);  ///< "ff8000"
    static engine::Color IntToColor(int value);

    void MarkDirty() override;
    void FillMesh(UiMesh& mesh) override;
    Vector2 PreferredSize() const override;

    uint32_t ReceivedEvents() const override { return EventBit(PointerEventKind::PointerClick); }
    void OnPointerClick(PointerData& data) override;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    struct HrefInfo {
        int startIndex = 0, endIndex = 0;  ///< vertices of the link's text
        std::string name;
        std::vector<engine::Rect> boxes;  ///< one per line
    };
    struct ImageVertexIndex {
        int startIdx = 0, endIdx = 0;  ///< vertices of the tag
    };
    struct TextRawImage {
        Ref<RawImage> rawImage;
        std::string strShownText, strLoadingText;  ///< textures: the one it has, and the one on its way
        int offsetX = 0, offsetY = 0;
    };

    std::string GetOutputText();
    void UpdateQuadImage();
    TextRawImage& PooledImage(size_t index);
    void ShowPicture(TextRawImage& image, const std::string& bundle, const std::string& name);
    void OnPictureLoaded(const Ref<RawImage>& image, const std::string& name, std::shared_ptr<Texture> texture);
    void PlaceImages(const UiMesh& mesh, int count);
    void FindBoxes(HrefInfo& link, const UiMesh& mesh, int count) const;
    void AddUnderline(UiMesh& mesh, const engine::Rect& box) const;
    void OnHrefClick(std::string hrefName, int hrefIdx);

    std::string curText, hrefText;  ///< as set, and as laid out
    std::vector<HrefInfo> m_HrefInfos;
    std::vector<ImageVertexIndex> m_ImagesVertexIndex;
    std::vector<TextRawImage> m_ImagesPool;
    engine::Color hrefColor;  ///< of every underline: that of the last link
    std::shared_ptr<ScriptValue> luaClickFnc;
    std::shared_ptr<TextTouchInfo> touchInfo = std::make_shared<TextTouchInfo>();
};

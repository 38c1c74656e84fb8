// A label. Colour, size and bold tags work inside the text, see TextLayout.h.
#pragma once

#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/TextLayout.h"

namespace engine {

class Text : public Graphic {
public:
    static void Describe(ClassDescription<Text>& about);

    const std::string& GetText() const { return text; }
    void SetText(std::string value);
    const std::shared_ptr<Font>& GetFont() const { return settings.font; }  ///< null: the built-in one
    void SetFont(std::shared_ptr<Font> value);
    int FontSize() const { return settings.fontSize; }
    void SetFontSize(int value);
    TextAnchor Alignment() const { return settings.alignment; }
    void SetAlignment(TextAnchor value);
    float LineSpacing() const { return settings.lineSpacing; }
    void SetLineSpacing(float value);
    bool IsBold() const { return settings.isBold; }
    void SetBold(bool value);
    bool IsRich() const { return settings.isRich; }
    void SetRich(bool value);
    bool Wraps() const { return settings.wraps; }
    void SetWraps(bool value);
    bool CutsLines() const { return !settings.overflowsVertically; }  ///< leaves out lines that don't fit
    void SetCutsLines(bool value);
    bool IsBestFit() const { return settings.isBestFit; }
    void SetBestFit(bool value);
    int MinSize() const { return settings.minSize; }
    void SetMinSize(int value);
    int MaxSize() const { return settings.maxSize; }
    void SetMaxSize(int value);
    float OutlineWidth() const { return settings.outlineWidth; }  ///< units; 0 for none
    void SetOutlineWidth(float value);
    engine::Color OutlineColor() const { return outlineColor; }
    void SetOutlineColor(engine::Color value);
    Vector2 Shadow() const { return shadow; }  ///< offset of a dark copy behind the text; zero for none
    void SetShadow(Vector2 value);

    /// For this rectangle, as the control itself lays out.
    TextSettings Settings() const;

    std::shared_ptr<Texture> MainTexture() const override;
    /// Four vertices per 16-bit character of the marked-up text.
    void FillMesh(UiMesh& mesh) override;
    Vector2 PreferredSize() const override;

protected:
    /// Fills the mesh with another text than the control's own. Gives the number of vertices that its characters have;
    /// what follows them belongs to outline and shadow.
    size_t FillMeshWith(const std::string& shown, UiMesh& mesh);

    std::string text;
    TextSettings settings;
    engine::Color outlineColor{0, 0, 0, 0.75f};
    Vector2 shadow;

private:
    template <class T>
    void Change(T& member, T value);
};

}  // namespace engine

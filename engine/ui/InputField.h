// A line of text that the player edits: typed and composed characters, caret, selection, clipboard.
#pragma once

#include <functional>
#include <string>

#include "engine/input/Key.h"
#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"

namespace engine {

class Button;
class InputMarks;
class Text;

enum class InputContent { Standard = 0, Password = 1, WholeNumber = 2, SingleWord = 3 };

class InputField final : public Control {
public:
    static void Describe(ClassDescription<InputField>& about);

    const std::string& GetText() const { return text; }
    void SetText(std::string value);  ///< notifies when it changes
    InputContent ContentType() const { return contentType; }
    void SetContentType(InputContent value);
    int characterLimit = 0;  ///< 0 for none
    bool readOnly = false;
    bool isFirst = false;  ///< selected as soon as it is shown

    Ref<Text> textComponent;   ///< shows the text
    Ref<Graphic> placeholder;  ///< shown while the text is empty
    Ref<Button> confirm;       ///< pressed by Enter, which otherwise ends the typing

    Delegate<const std::string&> onValueChanged;
    Delegate<const std::string&> onEndEdit;  ///< another thing was selected, or nothing
    /// Asked for every character that is typed or pasted: the text so far, where it goes in 16-bit positions, the
    /// character. Gives the character to take, or 0 to drop it.
    std::function<char32_t(const std::string& text, int position, char32_t character)> onValidateInput;

    bool IsFocused() const { return isFocused; }
    void ActivateInputField();
    void DeactivateInputField();
    void SelectAll();
    void ForceLabelUpdate() { ShowText(); }

    uint32_t ReceivedEvents() const override;
    void OnPointerDown(PointerData& data) override;
    void OnDrag(PointerData& data) override;
    void OnSelect(PointerData& data) override;
    void OnDeselect(PointerData& data) override;
    void OnUpdateSelected(PointerData& data) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class InputMarks;

    // editing
    void Insert(const std::string& typed);
    void EraseSelection();
    void Press(Key key, bool isControlHeld);
    bool IsPressed(Key key);  ///< went down, or repeats because it is held
    void SelectNextField();
    void MoveCaret(int position, bool keepsAnchor);
    void Replace(std::u32string value, int newCaret);
    char32_t Accepted(const std::u32string& before, int position, char32_t character) const;
    std::string Selection() const;

    // showing
    void ShowComposition(bool isOn);
    std::u32string Displayed() const;
    void ShowText();
    int CharacterAt(Vector2 screenPoint) const;
    float CaretX(int position) const;  ///< in the text's own space

    std::string text;
    InputContent contentType = InputContent::Standard;
    int caret = 0, anchor = 0;  ///< the selection lies between them
    int firstShown = 0;         ///< characters to the left of what fits
    bool isFocused = false;
    Key repeating = Key::None;
    double repeatTime = 0, caretTime = 0;
    std::string composing;
    Ref<InputMarks> marks;
};

/// Caret and selection of a field, drawn over its text.
class InputMarks final : public Graphic {
public:
    static void Describe(ClassDescription<InputMarks>& about);
    void FillMesh(UiMesh& mesh) override;
    Ref<InputField> field;
    bool showsCaret = true;
};

}  // namespace engine

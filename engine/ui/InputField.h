// A line of text that the player edits: typed and composed characters, caret, selection, clipboard.
#pragma once

#include <functional>
#include <string>

#include "engine/ui/Control.h"

namespace engine {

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

    Ref<Text> textComponent;   ///< shows the text
    Ref<Graphic> placeholder;  ///< shown while the text is empty

    Delegate<const std::string&> onValueChanged;
    Delegate<const std::string&> onEndEdit;  ///< Enter, or another thing was selected
    /// Asked for every character that is typed or pasted: the text so far, where it goes, the character. Gives the
    /// character to take, or 0 to drop it.
    std::function<char32_t(const std::string& text, int position, char32_t character)> onValidateInput;

    bool IsFocused() const { return isFocused; }
    void ActivateInputField();
    void DeactivateInputField();
    int CaretPosition() const { return caret; }  ///< in characters
    void SetCaretPosition(int position);
    void SelectAll();
    void ForceLabelUpdate() { ShowText(); }

    uint32_t ReceivedEvents() const override;
    void OnPointerDown(PointerData& data) override;
    void OnPointerClick(PointerData& data) override;
    void OnDrag(PointerData& data) override;
    void OnBeginDrag(PointerData& data) override;
    void OnSelect(PointerData& data) override;
    void OnDeselect(PointerData& data) override;
    void OnUpdateSelected(PointerData& data) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowText();

    std::string text;
    InputContent contentType = InputContent::Standard;
    int caret = 0, anchor = 0;
    bool isFocused = false;
};

}  // namespace engine

/*
 * Edits one line of text. Pointer and keyboard input lead to MoveCaret or Replace, and both
 * refresh the label by ShowText, which cuts out the part around the caret that fits. The text is
 * stored as UTF-8, while caret, anchor and firstShown count whole characters, so edits convert to
 * UTF-32 and back. Selecting opens the field and deselecting closes it; in between,
 * OnUpdateSelected reads the input. The marks are a separate graphic that reads the field's state
 * when its mesh is built.
 */
#include "engine/ui/InputField.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiEvents.h"

namespace engine {

namespace {
/// How many characters, of `most`, are no wider than `room`. Looks at little more than those, however long the text is.
template <class Width>
int CountFitting(int most, float room, Width width) {
    // The step doubles while it fits and halves when it does not, so the width must not shrink as
    // the count grows. With `most` 10 and room for 5, the count goes to 1, then 3; 4 more are too
    // wide, 2 more give 5, and the steps 4, 2 and 1 then fail. A `most` of 0 gives 0 without
    // measuring.
    int count = 0;
    for (int step = 1; step > 0;) {
        bool fits = step <= most - count && width(count + step) <= room;
        if (fits) count += step;
        step = fits ? step * 2 : step / 2;
    }
    return count;
}
}  // namespace

// Content type and text go through setters that refresh the label; the plain fields take effect
// when they are next read.
void InputField::Describe(ClassDescription<InputField>& about) {
    about.Base<Control>();
    about.ForScripts();
    about.Property("contentType", &InputField::ContentType, &InputField::SetContentType);
    about.Field("characterLimit", &InputField::characterLimit);
    about.Field("readOnly", &InputField::readOnly);
    about.Field("isFirst", &InputField::isFirst);
    about.Field("textComponent", &InputField::textComponent);
    about.Field("placeholder", &InputField::placeholder);
    about.Field("confirm", &InputField::confirm);
    about.Field("onValueChanged", &InputField::onValueChanged);
    about.Field("onEndEdit", &InputField::onEndEdit);
    about.Property("text", &InputField::GetText, &InputField::SetText);
    about.Property("isFocused", &InputField::IsFocused);
    about.Operation("ActivateInputField", &InputField::ActivateInputField);
    about.Operation("DeactivateInputField", &InputField::DeactivateInputField);
    about.Operation("ForceLabelUpdate", &InputField::ForceLabelUpdate);
}

void InputMarks::Describe(ClassDescription<InputMarks>& about) {
    about.Base<Graphic>();
    about.Field("field", &InputMarks::field);
}

// Text from outside.

void InputField::SetText(std::string value) {
    // Equal text refreshes the label but notifies nobody, so a handler of onValueChanged can set
    // the same text again without a loop.
    if (value == text) return ShowText();
    text = std::move(value);
    // Drops the selection and keeps the caret inside the new text: caret 5 becomes 3 when only
    // three characters are left.
    caret = anchor = std::min(caret, int(ToUtf32(text).size()));
    // Outside a scene the value is only stored, with no notification; OnEnabled shows it later.
    if (!IsInScene()) return;
    ShowText();
    onValueChanged(text);
}

void InputField::SetContentType(InputContent value) {
    contentType = value;
    if (IsInScene()) ShowText();
}

void InputField::SelectAll() {
    // MoveCaret leaves the anchor alone when told to keep it, so it has to be set here first.
    anchor = 0;
    MoveCaret(int(ToUtf32(text).size()), true);
}

// Focus.

uint32_t InputField::ReceivedEvents() const {
    using enum PointerEventKind;
    return Control::ReceivedEvents() | EventBit(Drag) | EventBit(UpdateSelected);
}

void InputField::ActivateInputField() {
    if (!IsUsable()) return;
    UiEvents::Select(&Owner());
    // Selecting can come back here through OnSelect; this test then finds the field open and keeps
    // it from being opened twice.
    if (isFocused) return;
    isFocused = true;
    caretTime = Time::RealTime();
    ShowComposition(true);
    ShowText();
}

void InputField::DeactivateInputField() {
    if (!isFocused) return;
    // Cleared before ShowText, which shows an unfocused field from its first character and without
    // composed text. The handler of onEndEdit runs last and finds the field already closed.
    isFocused = false;
    ShowComposition(false);
    composing.clear();
    firstShown = 0;
    anchor = caret;
    ShowText();
    onEndEdit(text);
}

/// Composed characters appear beside the field.
void InputField::ShowComposition(bool isOn) {
    if (!Window::IsOpen()) return;
    RectTransform& rect = Owner().Rect();
    Ref<Canvas> canvas = Owner().GetComponentInParents<Canvas>();
    // Two opposite corners of the field, taken to the screen, tell the window where the text is
    // being entered.
    engine::Rect frame = rect.LocalRect();
    Vector2 low, high;
    if (canvas)
        low = canvas->ScreenPoint(rect.PointToWorld({frame.x, frame.y, 0})),
        high = canvas->ScreenPoint(rect.PointToWorld({frame.Right(), frame.Top(), 0}));
    Window::ShowTextInput(isOn, {low.x, low.y, high.x - low.x, high.y - low.y});
}

void InputField::OnSelect(PointerData&) { ActivateInputField(); }
void InputField::OnDeselect(PointerData&) { DeactivateInputField(); }
void InputField::OnEnabled() {
    Control::OnEnabled();
    ShowText();
    if (!isFirst) return;
    ActivateInputField();
    SelectAll();
}
void InputField::OnDisabled() {
    Control::OnDisabled();
    DeactivateInputField();
}

void InputField::OnPointerDown(PointerData& data) {
    Control::OnPointerDown(data);
    ActivateInputField();
    // Activation can be refused when the control is not usable; the caret then stays where it was.
    if (isFocused) MoveCaret(CharacterAt(data.position), false);
}
void InputField::OnDrag(PointerData& data) {
    // The anchor stays where the press put it, so the selection stretches from there to the
    // pointer.
    if (isFocused) MoveCaret(CharacterAt(data.position), true);
}

// Editing.

bool InputField::IsPressed(Key key) {
    // One key repeats at a time, and the latest one pressed takes over. The first repeat comes
    // after 0.45 seconds.
    if (Input::WentDown(key)) {
        repeating = key;
        repeatTime = Time::RealTime() + 0.45;
        return true;
    }
    if (repeating != key) return false;
    if (!Input::IsHeld(key)) {
        repeating = Key::None;
        return false;
    }
    if (Time::RealTime() < repeatTime) return false;
    // Counted from now and not from the time that was due, so a slow frame gives one repeat
    // instead of a burst.
    repeatTime = Time::RealTime() + 0.04;
    return true;
}

void InputField::OnUpdateSelected(PointerData&) {
    if (!isFocused) return;
    if (composing != Input::ComposingText()) {
        composing = Input::ComposingText();
        ShowText();
    }
    if (!Input::TypedText().empty()) Insert(Input::TypedText());
    bool isControlHeld = Input::IsHeld(Key::LeftControl) || Input::IsHeld(Key::RightControl);
    if (composing.empty())  // until then the keys belong to the composition
        for (Key key : {Key::Backspace, Key::Delete, Key::Left, Key::Right, Key::Home, Key::End, Key::A, Key::C, Key::V,
                        Key::X, Key::Tab})
            if (IsPressed(key)) Press(key, isControlHeld);
    if (marks) {
        // The caret shows for the first 0.55 of each second since caretTime. A move at 10.0 keeps
        // it visible until 10.55 and hidden until 11.0; edits and moves reset caretTime, so it
        // stays visible during typing.
        bool shows = std::fmod(Time::RealTime() - caretTime, 1.0) < 0.55;
        // The mesh is marked only when the caret switches, not on each update.
        if (shows != marks->showsCaret) marks->showsCaret = shows, marks->MarkDirty();
    }
    // While characters are being composed, Enter belongs to the composition and does not end the
    // typing.
    if (!composing.empty() || !(Input::WentDown(Key::Enter) || Input::WentDown(Key::KeypadEnter))) return;
    if (confirm) confirm->PressByKey();  // whoever refuses the text finds the caret still in it
    else UiEvents::Select(nullptr);
}

void InputField::Press(Key key, bool isControlHeld) {
    bool isShiftHeld = Input::IsHeld(Key::LeftShift) || Input::IsHeld(Key::RightShift);
    int length = int(ToUtf32(text).size());
    switch (key) {
        case Key::Backspace:
            // With nothing selected, the neighbouring character is selected and then erased: caret
            // 3 puts the anchor at 2. At the start both stay 0 and EraseSelection does nothing.
            if (anchor == caret) anchor = std::max(0, caret - 1);
            return EraseSelection();
        case Key::Delete:
            if (anchor == caret) anchor = std::min(length, caret + 1);
            return EraseSelection();
        case Key::Left:
            // Without Shift a selection collapses to its edge instead of moving a step: with 2 to
            // 5 selected, Left goes to 2 and Right to 5. A step past either end is clamped by
            // MoveCaret.
            return MoveCaret(anchor != caret && !isShiftHeld ? std::min(anchor, caret) : caret - 1, isShiftHeld);
        case Key::Right:
            return MoveCaret(anchor != caret && !isShiftHeld ? std::max(anchor, caret) : caret + 1, isShiftHeld);
        case Key::Home: return MoveCaret(0, isShiftHeld);
        case Key::End: return MoveCaret(length, isShiftHeld);
        case Key::Tab: return SelectNextField();
        default: break;
    }
    if (!isControlHeld) return;
    if (key == Key::A) SelectAll();
    // Pasting takes the same way as typing, so the character limit and Accepted apply to it too.
    if (key == Key::V) Insert(Input::Clipboard());
    if (key != Key::C && key != Key::X) return;
    // A password is not copied to the clipboard, and leaving here also keeps X from erasing it.
    if (anchor == caret || contentType == InputContent::Password) return;
    Input::SetClipboard(Selection());
    if (key == Key::X) EraseSelection();
}

/// The one behind it in the same view; the first one follows the last.
void InputField::SelectNextField() {
    Ref<Canvas> view = Owner().GetComponentInParents<Canvas>();
    if (!view) return;
    std::vector<Ref<InputField>> fields = view->Owner().GetComponentsInTree<InputField>();
    size_t own = size_t(std::find(fields.begin(), fields.end(), Ref(this)) - fields.begin());
    // The remainder wraps around: behind index 2 of three fields comes index 0. A lone field
    // selects itself again.
    Ref<InputField> next = fields[(own + 1) % fields.size()];
    next->ActivateInputField();
    next->SelectAll();
}

std::string InputField::Selection() const {
    std::u32string all = ToUtf32(text);
    return ToUtf8(all.substr(size_t(std::min(anchor, caret)), size_t(std::abs(anchor - caret))));
}

void InputField::MoveCaret(int position, bool keepsAnchor) {
    caret = std::clamp(position, 0, int(ToUtf32(text).size()));
    if (!keepsAnchor) anchor = caret;
    caretTime = Time::RealTime();
    ShowText();
}

// The new caret is not clamped here, so callers must pass one that lies within the value.
void InputField::Replace(std::u32string value, int newCaret) {
    caret = anchor = newCaret;
    caretTime = Time::RealTime();
    std::string changed = ToUtf8(value);
    // An edit that changes nothing, such as a refused character, moves the caret but does not
    // notify.
    if (changed == text) return ShowText();
    text = std::move(changed);
    ShowText();
    onValueChanged(text);
}

void InputField::EraseSelection() {
    if (readOnly || anchor == caret) return;
    std::u32string all = ToUtf32(text);
    int from = std::min(anchor, caret);
    all.erase(size_t(from), size_t(std::abs(anchor - caret)));
    Replace(std::move(all), from);
}

// Gives the character to insert, or 0 to drop it. The text before it has already lost the
// selection, so a minus can be typed over a selected "-5".
char32_t InputField::Accepted(const std::u32string& before, int position, char32_t character) const {
    // Control characters are dropped, line breaks among them, so pasting two lines joins them into
    // one.
    if (character < U' ' || character == 0x7f) return 0;
    if (contentType == InputContent::WholeNumber) {
        bool isSign = character == U'-' && position == 0 && before.find(U'-') == std::u32string::npos;
        if (!isSign && (character < U'0' || character > U'9')) return 0;
    }
    if (contentType == InputContent::SingleWord && character == U' ') return 0;
    if (!onValidateInput) return character;
    // The callback counts in 16-bit units: behind an emoji outside the basic plane and one letter,
    // position 2 becomes 3. Its answer is inserted as it is, without passing the tests above
    // again.
    int units = int(ToUtf16(ToUtf8(before.substr(0, size_t(position)))).size());
    return onValidateInput(ToUtf8(before), units, character);
}

void InputField::Insert(const std::string& typed) {
    if (readOnly || typed.empty()) return;
    std::u32string all = ToUtf32(text);
    int at = std::min(anchor, caret);
    // The selection goes first, so its room counts towards the limit: with a limit of 5 and 2 of 5
    // characters selected, two new ones fit.
    all.erase(size_t(at), size_t(std::abs(anchor - caret)));
    for (char32_t character : ToUtf32(typed)) {
        if (characterLimit > 0 && int(all.size()) >= characterLimit) break;
        // The position advances only for characters taken, and each check sees those inserted
        // before it.
        if (char32_t taken = Accepted(all, at, character)) all.insert(size_t(at++), 1, taken);
    }
    Replace(std::move(all), at);
}

// Showing.

std::u32string InputField::Displayed() const {
    std::u32string shown = ToUtf32(text);
    // One dot per character, so caret positions mean the same in the shown text as in the real
    // one.
    if (contentType == InputContent::Password) shown.assign(shown.size(), U'•');
    // Composed characters are only shown at the caret; they enter the text when they arrive as
    // typed text.
    if (isFocused && !composing.empty())
        shown.insert(size_t(std::clamp(caret, 0, int(shown.size()))), ToUtf32(composing));
    return shown;
}

void InputField::ShowText() {
    if (!IsInScene()) return;
    if (placeholder) placeholder->SetEnabled(text.empty() && composing.empty());
    if (!textComponent) return;
    textComponent->SetRich(false);  // what a player types is no markup
    textComponent->SetWraps(false);
    std::u32string shown = Displayed();

    // Only the part around the caret that fits is shown.
    TextSettings settings = textComponent->Settings();
    float room = settings.size.x;
    // The bar keeps spaces at the end of the piece inside the measured line; its own width is
    // taken off again.
    auto width = [&](int from, int to) {
        return TextLayout::Measure(ToUtf8(shown.substr(size_t(from), size_t(to - from))) + "|", settings).x -
               TextLayout::Measure("|", settings).x;
    };
    // The shown part must reach the end of the composed characters, where the caret is drawn.
    int end = isFocused ? std::min(int(shown.size()), caret + int(ToUtf32(composing).size())) : 0;
    firstShown = std::clamp(std::min(firstShown, caret), 0, int(shown.size()));
    if (!isFocused) firstShown = 0;
    // Moves the start right until everything up to the caret fits, less 2 for the caret's own
    // width. With characters 10 wide, room 100 and the caret at 15, nine fit in 98, so the start
    // moves from 0 to 6.
    firstShown = end - CountFitting(end - firstShown, room - 2, [&](int count) { return width(end - count, end); });
    // Fills the room left behind the caret; in that example one more character fits, and 6 to 15
    // are shown.
    int last =
        end + CountFitting(int(shown.size()) - end, room, [&](int more) { return width(firstShown, end + more); });
    textComponent->SetText(ToUtf8(shown.substr(size_t(firstShown), size_t(last - firstShown))));

    // Made at the first focus and kept afterwards; InputMarks::FillMesh draws nothing while the
    // field is unfocused.
    if (isFocused && !marks) {
        Ref<SceneObject> object = SceneObject::CreateRect("Marks", &textComponent->Place());
        object->SetLayer(Owner().Layer());
        object->Rect().Stretch();
        marks = &object->AddComponent<InputMarks>();
        marks->field = this;
        marks->isRaycastTarget = false;
    }
    if (marks) {
        marks->showsCaret = true;
        marks->MarkDirty();
    }
}

// Needs a text component, which the callers check. The one layout serves all fields and is rebuilt
// on each call.
float InputField::CaretX(int position) const {
    static TextLayout layout;
    layout.Build(textComponent->GetText(), textComponent->Settings());
    std::u32string shown = ToUtf32(textComponent->GetText());
    // Positions outside the shown part land on its edges, which also cuts a longer selection off
    // there.
    int at = std::clamp(position - firstShown, 0, int(shown.size()));
    size_t unit = ToUtf16(ToUtf8(shown.substr(0, size_t(at)))).size();
    return layout.caretX.empty() ? 0 : layout.caretX[std::min(unit, layout.caretX.size() - 1)];
}

int InputField::CharacterAt(Vector2 screenPoint) const {
    Vector2 at;
    Ref<Canvas> canvas = Owner().GetComponentInParents<Canvas>();
    if (!textComponent || !canvas || !canvas->PointOn(textComponent->Place(), screenPoint, at)) return caret;
    int count = int(ToUtf32(textComponent->GetText()).size()), nearest = 0;
    float distance = 1e30f;
    // There is one more gap than characters, hence the last round at count. With gaps at 0, 10, 20
    // and 30, a press at 14 gives 1; at 15 the tie keeps the left one.
    for (int i = 0; i <= count; ++i) {
        float away = std::fabs(CaretX(firstShown + i) - at.x);
        if (away < distance) distance = away, nearest = i;
    }
    return firstShown + nearest;
}

void InputMarks::FillMesh(UiMesh& mesh) {
    if (!field || !field->isFocused || !field->textComponent) return;
    engine::Rect rect = Rect().LocalRect();
    float height = std::min(rect.height, float(field->textComponent->FontSize()) * 1.25f),
          y = rect.Center().y - height / 2;
    // Built only to borrow the texture point of its first vertex, so the base mesh must have one.
    // The area of zero size gives the whole quad that single point.
    UiMesh plain;
    Graphic::FillMesh(plain);
    engine::Rect white{plain.vertices[0].uv.x, plain.vertices[0].uv.y, 0, 0};
    // Drawn first, so that the underline and the caret lie over the selection.
    if (field->anchor != field->caret) {
        float from = field->CaretX(std::min(field->anchor, field->caret)),
              to = field->CaretX(std::max(field->anchor, field->caret));
        mesh.AddQuad({from, y, to - from, height}, white,
                     engine::Color{look::accent.r, look::accent.g, look::accent.b, 0.35f});
    }
    int end = field->caret + int(ToUtf32(field->composing).size());
    if (!field->composing.empty()) {
        float from = field->CaretX(field->caret), to = field->CaretX(end);
        mesh.AddQuad({from, y, to - from, 2}, white, look::accent);
    }
    if (showsCaret) mesh.AddQuad({field->CaretX(end), y, 2, height}, white, look::accent);
}

}  // namespace engine

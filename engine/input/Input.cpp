/*
 * Keeps two separate views of keys, fingers, wheel and typed text, one for the frame and one for
 * the fixed steps, so that neither uses up what the other has yet to see. Inject queues events in
 * `arrived`; BeginFrame hands a copy to each side and applies the frame's, BeginFixedStep applies
 * the step's. The questions read through `current`, which BeginFixedStep points at the step's view
 * and which EndFixedStep and BeginFrame point back at the frame's. Focus, pointer and composing
 * text skip the queue and change at once.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <bitset>

#include "engine/classes/Describe.h"
#include "engine/input/InputEvent.h"
#include "engine/platform/Window.h"

namespace engine {

namespace {
constexpr size_t keyCount = size_t(Key::Count);

/// What one reader sees: the frame has one, the fixed steps share another.
struct Snapshot {
    std::bitset<keyCount> held, wentDown, wentUp;
    std::vector<Touch> touches;
    Vector2 wheel;
    std::string typed;

    /// What was new has been seen.
    void Age() {
        wentDown.reset(), wentUp.reset();
        wheel = {};
        typed.clear();
        std::erase_if(touches,
                      [](const Touch& t) { return t.phase == TouchPhase::Ended || t.phase == TouchPhase::Canceled; });
        for (Touch& touch : touches) touch.phase = TouchPhase::Stationary, touch.deltaPosition = {};
    }
};

struct State {
    std::vector<InputEvent> arrived;            ///< during this frame; it counts from the next one on
    std::vector<InputEvent> forFrame, forStep;  ///< still to be seen
    Snapshot frame, step;
    Snapshot* current = &frame;
    int framesSinceStep = 0;
    Vector2 pointer;
    std::string composing, clipboard;
    bool isFocused = true, hasMouse = false;
};
State state;

Touch* Find(std::vector<Touch>& touches, int fingerId) {
    for (Touch& touch : touches)
        if (touch.fingerId == fingerId) return &touch;
    return nullptr;
}

/// False when the event has to wait for the next frame or step: each phase of a finger is seen for itself, so a tap
/// that began and ended between two frames takes two.
bool Apply(Snapshot& to, const InputEvent& event) {
    switch (event.kind) {
        case InputEventKind::Key: {
            auto key = size_t(event.key);
            // Key 0, numbers out of range and repeats of the present state count as done, so a key
            // that auto-repeats gives no new edge.
            if (key == 0 || key >= keyCount || to.held[key] == event.isDown) return true;
            // Down, up, down within one frame takes three: the first down is applied, the up waits
            // because wentDown is set, and the second down is held back behind it. The next frame
            // shows the up, the one after it the down.
            if (event.isDown ? to.wentUp[key] : to.wentDown[key]) return false;
            to.held[key] = event.isDown;
            (event.isDown ? to.wentDown : to.wentUp).set(key);
            return true;
        }
        case InputEventKind::Touch: {
            Touch* touch = Find(to.touches, event.finger);
            bool isOver = touch && (touch->phase == TouchPhase::Ended || touch->phase == TouchPhase::Canceled);
            if (event.phase == TouchPhase::Began) {
                if (isOver) return false;
                // The last value is startPosition, which no later event changes. A second Began of
                // a finger that is already down is dropped.
                if (!touch) to.touches.push_back({event.finger, TouchPhase::Began, event.position, {}, event.position});
                return true;
            }
            if (!touch || isOver) return true;
            bool ends = event.phase == TouchPhase::Ended || event.phase == TouchPhase::Canceled;
            // The end waits until Age has turned Began into Stationary, so the beginning is seen
            // first.
            if (ends && touch->phase == TouchPhase::Began) return false;
            // Several moves in one frame add up: from x 10 to 13 and then 18 gives 3 + 5 = 8.
            touch->deltaPosition += event.position - touch->position;
            touch->position = event.position;
            // A finger that moves in the frame it came down keeps Began, or its beginning would go
            // unseen.
            if (ends || touch->phase != TouchPhase::Began) touch->phase = event.phase;
            return true;
        }
        case InputEventKind::Wheel: to.wheel += event.position; return true;
        case InputEventKind::Text: to.typed += event.text; return true;
        default: return true;
    }
}

void ApplyAll(Snapshot& to, std::vector<InputEvent>& events) {
    // Ageing comes first: Apply tells by the edges and phases left in the snapshot what this same
    // pass has already shown.
    to.Age();
    std::vector<InputEvent> waiting;
    for (InputEvent& event : events) {
        // One that has to wait holds back what follows of the same key or finger.
        bool isBlocked = std::any_of(waiting.begin(), waiting.end(), [&](const InputEvent& earlier) {
            return earlier.kind == event.kind && earlier.key == event.key && earlier.finger == event.finger;
        });
        if (isBlocked || !Apply(to, event)) waiting.push_back(std::move(event));
    }
    events = std::move(waiting);
}

/// Another window has the keyboard: its key-up and finger-up events will never reach us.
void ReleaseEverything(std::vector<InputEvent>& events) {
    // Starts from what the frame last showed and plays the queued events over it, so that a key
    // whose release is already queued gets no second one.
    std::bitset<keyCount> held = state.frame.held;
    std::vector<Touch> touches = state.frame.touches;
    for (const InputEvent& event : events) {
        if (event.kind == InputEventKind::Key) held.set(size_t(event.key), event.isDown);
        if (event.kind != InputEventKind::Touch) continue;
        std::erase_if(touches, [&](const Touch& t) { return t.fingerId == event.finger; });
        if (event.phase != TouchPhase::Ended && event.phase != TouchPhase::Canceled)
            touches.push_back({.fingerId = event.finger, .position = event.position});
    }
    for (size_t key = 1; key < keyCount; ++key)
        if (held[key]) events.push_back(InputEvent::OfKey(Key(key), false));
    for (const Touch& touch : touches)
        events.push_back(InputEvent::OfTouch(touch.fingerId, TouchPhase::Canceled, touch.position));
}
}  // namespace

void Input::Inject(const InputEvent& event) {
    switch (event.kind) {
        case InputEventKind::Focus:
            state.isFocused = event.isDown;
            // The releases go behind what is already queued and take effect with the next
            // BeginFrame, whereas isFocused changes now.
            if (!event.isDown) ReleaseEverything(state.arrived);
            return;
        case InputEventKind::Pointer: state.pointer = event.position, state.hasMouse = true; return;
        case InputEventKind::Composing: state.composing = event.text; return;
        case InputEventKind::Touch: state.pointer = event.position; break;
        default: break;
    }
    state.arrived.push_back(event);
}
void Input::InjectKey(Key key, bool isDown) { Inject(InputEvent::OfKey(key, isDown)); }
void Input::InjectTouch(int fingerId, TouchPhase phase, Vector2 position) {
    Inject(InputEvent::OfTouch(fingerId, phase, position));
}
void Input::InjectText(std::string text) { Inject(InputEvent::OfText(std::move(text))); }

void Input::Start() { state = {}; }

void Input::BeginFrame() {
    state.current = &state.frame;
    state.forFrame.insert(state.forFrame.end(), state.arrived.begin(), state.arrived.end());
    state.forStep.insert(state.forStep.end(), state.arrived.begin(), state.arrived.end());
    state.arrived.clear();
    ApplyAll(state.frame, state.forFrame);
    // Ten frames without a fixed step are let pass; from the eleventh on, the step's view is
    // replaced by the frame's in every frame until BeginFixedStep sets the count back to 0.
    if (++state.framesSinceStep <= 10) return;
    // Steps stand still (a pause): they go on with how things are then, not with what was done meanwhile.
    state.forStep.clear();
    state.step = state.frame;
    state.step.Age();
}

void Input::BeginFixedStep() {
    state.framesSinceStep = 0;
    state.current = &state.step;
    // A second step in the same frame finds only events that had to wait, so the edges of the
    // first are aged away and not seen twice.
    ApplyAll(state.step, state.forStep);
}
void Input::EndFixedStep() { state.current = &state.frame; }

// The remainder keeps the unchecked bitset index in range; Key::Count itself becomes 0, a key that
// Apply never sets.
bool Input::IsHeld(Key key) { return state.current->held[size_t(key) % keyCount]; }
bool Input::WentDown(Key key) { return state.current->wentDown[size_t(key) % keyCount]; }
bool Input::WentUp(Key key) { return state.current->wentUp[size_t(key) % keyCount]; }
const std::vector<Touch>& Input::Touches() { return state.current->touches; }
const Touch* Input::FindTouch(int fingerId) { return Find(state.current->touches, fingerId); }
Vector2 Input::PointerPosition() { return state.pointer; }
bool Input::HasMouse() { return state.hasMouse; }
Vector2 Input::WheelDelta() { return state.current->wheel; }
const std::string& Input::TypedText() { return state.current->typed; }
const std::string& Input::ComposingText() { return state.composing; }

std::string Input::Clipboard() { return Window::IsOpen() ? Window::Clipboard() : state.clipboard; }
void Input::SetClipboard(const std::string& text) {
    state.clipboard = text;
    if (Window::IsOpen()) Window::SetClipboard(text);
}

Vector3 Input::Acceleration() { return {0, -1, 0}; }
bool Input::IsFocused() { return state.isFocused; }

void Touch::Describe(ClassDescription<Touch>& about) {
    about.ForScripts();
    about.Field("fingerId", &Touch::fingerId);
    about.Field("phase", &Touch::phase);
    about.Field("position", &Touch::position);
    about.Field("deltaPosition", &Touch::deltaPosition);
}

void Input::Describe(ClassDescription<Input>& about) {
    about.ForScripts();
    about.StaticProperty("touchCount", &Input::TouchCount);
    about.StaticProperty("mousePosition", &Input::PointerPosition);
    about.StaticProperty("acceleration", &Input::Acceleration);
    // Returns a copy, which later frames do not change. A negative index turns into a huge size_t,
    // so at() throws for it as for one past the end.
    about.StaticOperation("GetTouch", [](int index) { return Touches().at(size_t(index)); });
    about.StaticOperation("GetKey", &Input::IsHeld);
    about.StaticOperation("GetKeyDown", &Input::WentDown);
    about.StaticOperation("GetKeyUp", &Input::WentUp);
}

}  // namespace engine

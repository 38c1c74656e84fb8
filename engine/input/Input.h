// What the player's hands do: keys, fingers, wheel, typed text. The left mouse button is finger 0.
//
// Within a frame nothing changes. A key edge or a touch phase is seen by exactly one frame and by exactly one fixed
// step: a step that runs gets all that happened since the last one, however many frames that took.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/input/Key.h"

namespace engine {

struct InputEvent;
template <class>
class ClassDescription;

enum class TouchPhase { Began = 0, Moved = 1, Stationary = 2, Ended = 3, Canceled = 4 };

struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;       ///< pixels, origin at the lower left
    Vector2 deltaPosition;  ///< since the last frame, or the last fixed step inside one
    Vector2 startPosition;  ///< where the finger came down

    static void Describe(ClassDescription<Touch>& about);
};

class Input {
public:
    static void Describe(ClassDescription<Input>& about);

    // keys
    static bool IsHeld(Key key);
    static bool WentDown(Key key);
    static bool WentUp(Key key);

    // fingers, in the order in which they came down; one that ended is still listed while its end is new
    static const std::vector<Touch>& Touches();
    static int TouchCount() { return int(Touches().size()); }
    static const Touch* FindTouch(int fingerId);  ///< null when there is none

    // mouse
    static Vector2 PointerPosition();  ///< pixels, origin at the lower left; the last touch where there is no mouse
    static bool HasMouse();            ///< one has moved
    static Vector2 WheelDelta();       ///< notches in this frame, up is positive

    // text for the selected input field
    static const std::string& TypedText();      ///< finished characters of this frame
    static const std::string& ComposingText();  ///< being composed, not yet part of the text

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

    static Vector3 Acceleration();  ///< in g; a desktop has no such sensor and reads (0, -1, 0)
    static bool HasAccelerometer() { return false; }
    static bool IsFocused();  ///< false while another window has the keyboard

    /// Like the same event from the window: for tests and scripted play. It counts in the next frame.
    static void Inject(const InputEvent& event);
    static void InjectKey(Key key, bool isDown);
    static void InjectTouch(int fingerId, TouchPhase phase, Vector2 position);
    static void InjectText(std::string text);

    // for the frame loop
    static void Start();
    static void BeginFrame();      ///< takes in what arrived since the last one
    static void BeginFixedStep();  ///< until EndFixedStep the questions above answer for the step
    static void EndFixedStep();
};

}  // namespace engine

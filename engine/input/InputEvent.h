// One thing that the window, or a test, tells the program's input.
#pragma once

#include <string>

#include "engine/base/Math.h"
#include "engine/input/Input.h"

namespace engine {

enum class InputEventKind { Key, Touch, Pointer, Wheel, Text, Composing, Focus };

struct InputEvent {
    InputEventKind kind = InputEventKind::Key;
    Key key = Key::None;
    bool isDown = false;  ///< key pressed; of Focus: this window has the keyboard
    int finger = 0;       ///< the left mouse button is finger 0
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;  ///< pixels, origin at the lower left; of Wheel: notches, up is positive
    std::string text;  ///< typed, or being composed

    static InputEvent OfKey(Key key, bool isDown) {
        return {.kind = InputEventKind::Key, .key = key, .isDown = isDown};
    }
    static InputEvent OfTouch(int finger, TouchPhase phase, Vector2 position) {
        return {.kind = InputEventKind::Touch, .finger = finger, .phase = phase, .position = position};
    }
    static InputEvent OfPointer(Vector2 position) { return {.kind = InputEventKind::Pointer, .position = position}; }
    static InputEvent OfWheel(Vector2 notches) { return {.kind = InputEventKind::Wheel, .position = notches}; }
    static InputEvent OfText(std::string text) { return {.kind = InputEventKind::Text, .text = std::move(text)}; }
    static InputEvent OfComposing(std::string text) {
        return {.kind = InputEventKind::Composing, .text = std::move(text)};
    }
    static InputEvent OfFocus(bool hasFocus) { return {.kind = InputEventKind::Focus, .isDown = hasFocus}; }
};

}  // namespace engine

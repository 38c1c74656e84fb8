/*
 * Translates SDL key codes into the engine's Key values: letters, digits and F1 to F12 by
 * arithmetic, the rest through a table, with Key::None for whatever is in neither.
 */
#include "engine/platform/WindowKeys.h"

#include <utility>

namespace engine {

Key KeyOf(SDL_Keycode code) {
    // Holds only while Key lists A to Z in one unbroken run, as SDL's codes do: SDLK_c is two past
    // SDLK_a and gives Key::A + 2.
    if (code >= SDLK_a && code <= SDLK_z) return Key(int(Key::A) + code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Digit0) + code - SDLK_0);
    if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + code - SDLK_F1);
    // Escape and the back button of a phone both end up as Key::Back.
    static constexpr std::pair<SDL_Keycode, Key> others[] = {
        {SDLK_LEFT, Key::Left},
        {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},
        {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},
        {SDLK_PAGEUP, Key::PageUp},
        {SDLK_PAGEDOWN, Key::PageDown},
        {SDLK_SPACE, Key::Space},
        {SDLK_RETURN, Key::Enter},
        {SDLK_TAB, Key::Tab},
        {SDLK_BACKSPACE, Key::Backspace},
        {SDLK_DELETE, Key::Delete},
        {SDLK_ESCAPE, Key::Back},
        {SDLK_AC_BACK, Key::Back},
        {SDLK_LSHIFT, Key::LeftShift},
        {SDLK_RSHIFT, Key::RightShift},
        {SDLK_LCTRL, Key::LeftControl},
        {SDLK_RCTRL, Key::RightControl},
        {SDLK_LALT, Key::LeftAlt},
        {SDLK_RALT, Key::RightAlt},
        {SDLK_KP_PLUS, Key::KeypadPlus},
        {SDLK_KP_MINUS, Key::KeypadMinus},
        {SDLK_KP_ENTER, Key::KeypadEnter},
    };
    for (auto [from, to] : others)
        if (from == code) return to;
    return Key::None;
}

}  // namespace engine

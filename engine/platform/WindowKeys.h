// From the window library's keys to ours.
#pragma once

#include <SDL_keycode.h>

#include "engine/input/Key.h"

namespace engine {

Key KeyOf(SDL_Keycode code);  ///< None for a key without a name here

}  // namespace engine

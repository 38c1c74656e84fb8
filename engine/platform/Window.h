// The window, or a picture in memory where there is no screen. What hands do in it goes to Input.
#pragma once

#include <string>

#include "engine/base/Math.h"

namespace engine {

class Window {
public:
    /// Opens it with an OpenGL context; false when there is none to be had.
    static bool Open(const std::string& title, int width, int height, bool isHeadless, int samples);
    static void Close();
    static bool IsOpen();

    static Vector2 Size();                               ///< pixels
    static void ShowTextInput(bool isOn, Rect at = {});  ///< an input field has the caret: composed texts appear there
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

    // for the frame loop
    static void ReadEvents();  ///< into Input; closing the window ends the program
    static void Show();        ///< what was drawn
};

}  // namespace engine

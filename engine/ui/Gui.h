// Plain boxes, texts and switches for debugging, drawn over everything by whoever calls these inside its OnGui. Nothing
// is kept between frames: what is not called again is gone.
#pragma once

#include <string>

#include "engine/base/Math.h"

namespace engine {

template <class>
class ClassDescription;

struct GuiStyle {
    int fontSize = 20;  ///< pixels
    Color color;
    static void Describe(ClassDescription<GuiStyle>& about);
};

class Gui {
public:
    static void Describe(ClassDescription<Gui>& about);

    // in a rectangle of pixels, counted from the window's upper left corner
    static void Box(Rect place, const std::string& text = {});
    static void TextField(Rect place, const std::string& text, const GuiStyle& style);

    // below each other at the left edge
    static void Label(const std::string& text);
    static bool Toggle(bool isOn, const std::string& text);  ///< the value after a click on it

    // for the frame loop
    static void Begin();
    static void End();  ///< hands over what was drawn
    static void Stop();
};

}  // namespace engine

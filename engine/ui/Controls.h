// The house look of the interface, and whole controls in it: dark translucent panels, one accent colour, round corners.
// In a view an Image names them as its "picture", and the bundle ui/controls has the same controls as templates to use.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class Button;
class Dropdown;
class Image;
class InputField;
class RawImage;
class ScrollView;
class Slider;
class Sprite;
class Text;
class Toggle;
class Transform;

namespace look {
constexpr Color accent{1.0f, 0.62f, 0.11f, 1};
constexpr Color panel{0.09f, 0.12f, 0.19f, 0.9f};
constexpr Color field{0.26f, 0.33f, 0.48f, 1};     ///< what takes input
constexpr Color button{0.21f, 0.27f, 0.40f, 1};    ///< ordinary buttons; the one that matters most has the accent
constexpr Color onAccent{0.13f, 0.07f, 0.01f, 1};  ///< text on the accent colour
constexpr Color text{0.95f, 0.97f, 1, 1};
constexpr Color faintText{0.62f, 0.69f, 0.8f, 1};

/// White pictures to be coloured: "panel", "button", "field", "frame", "pill", "round", "ring", "check", "cross",
/// "checked", "arrow", "glow", "white", and the black "shade" for below panels. Null for another name.
std::shared_ptr<Sprite> Picture(const std::string& name);
}  // namespace look

/// Each makes an object below `parent`, in its middle.
class Controls {
public:
    static Image& MakePanel(Transform& parent, const std::string& name, Vector2 size);
    static Image& MakeImage(Transform& parent, const std::string& name, Vector2 size);
    static RawImage& MakeRawImage(Transform& parent, const std::string& name, Vector2 size);
    static Text& MakeText(Transform& parent, const std::string& name, const std::string& text, int fontSize);
    static Button& MakeButton(Transform& parent, const std::string& name, const std::string& label);
    static void MakePrimary(Button& button);  ///< gives it the accent colour
    static Toggle& MakeToggle(Transform& parent, const std::string& name, const std::string& label);
    static Slider& MakeSlider(Transform& parent, const std::string& name);
    static InputField& MakeInputField(Transform& parent, const std::string& name, const std::string& placeholder);
    static Dropdown& MakeDropdown(Transform& parent, const std::string& name, const std::vector<std::string>& options);
    static ScrollView& MakeScrollView(Transform& parent, const std::string& name, Vector2 size);
};

}  // namespace engine

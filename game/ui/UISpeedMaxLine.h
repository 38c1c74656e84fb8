#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Texture;
}

/// Rising marks for speeds up to the highest there is, in one colour up to a car's own top speed and in another above.
class UISpeedMaxLine final : public Component {
public:
    static void Describe(ClassDescription<UISpeedMaxLine>& about);

    Color colorLineReach{1, 0, 0, 1}, colorLineUnreach{0, 1, 0, 1};
    int LineCount = 10;  ///< steps over the full scale, at least 1

    void ResetLine(float speedMax, float totalSpeedMax);  ///< in the same unit
    void DrawLine(Vector2 from, Vector2 to, Color32 color);  ///< into the pixels, without the last one

private:
    void Init();

    std::shared_ptr<Texture> bgTexture;  ///< made at the first drawing, in the size that the control has then
    int widthPixels = 0, heightPixels = 0;
    std::vector<Color32> pixelsDrawLine;
};

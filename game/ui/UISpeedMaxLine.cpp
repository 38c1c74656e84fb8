/*
 * Draws the marks into an array of pixels in memory and then hands the whole array to a texture
 * that the control's RawImage shows. ResetLine makes the texture on its first call, clears the
 * pixels and has DrawLine set them for one mark after another. The texture changes only with
 * SetPixels at the end.
 */
#include "game/ui/UISpeedMaxLine.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RawImage.h"

void UISpeedMaxLine::Describe(ClassDescription<UISpeedMaxLine>& about) {
    about.ForScripts();
    about.Field("colorLineReach", &UISpeedMaxLine::colorLineReach);
    about.Field("colorLineUnreach", &UISpeedMaxLine::colorLineUnreach);
    about.Field("LineCount", &UISpeedMaxLine::LineCount);
    about.Operation("ResetLine", &UISpeedMaxLine::ResetLine);
}

void UISpeedMaxLine::Init() {
    Vector2 size = Owner().Rect().Size();
    // At least one pixel each way, so that a control without size still gets a texture.
    widthPixels = std::max(1, int(size.x)), heightPixels = std::max(1, int(size.y));
    bgTexture = std::make_shared<Texture>(widthPixels, heightPixels);
    bgTexture->hasMipMaps = bgTexture->isRepeated = false;
    if (Ref<RawImage> image = GetComponent<RawImage>()) image->SetTexture(bgTexture);
}

void UISpeedMaxLine::ResetLine(float speedMax, float totalSpeedMax) {
    if (!bgTexture) Init();
    pixelsDrawLine.assign(size_t(widthPixels) * heightPixels, {0, 0, 0, 0});
    float step = totalSpeedMax / std::max(1, LineCount);
    // Counting instead of adding up: the last mark must not depend on rounding.
    for (int i = 0; i * step < totalSpeedMax - 0.1f; ++i) {
        // With 10 steps up to 300, mark 3 stands for 90 and lies at 0.3 of the width, 0.3 of the
        // height tall. The last one drawn is 270; the loop's limit leaves out 300 itself.
        float mark = i * step, x = mark / totalSpeedMax * widthPixels;
        DrawLine({x, 0}, {x, mark / totalSpeedMax * heightPixels},
                 mark <= speedMax ? colorLineReach : colorLineUnreach);
    }
    bgTexture->SetPixels(pixelsDrawLine);
}

void UISpeedMaxLine::DrawLine(Vector2 from, Vector2 to, Color32 color) {
    bool isFlat = std::fabs(to.x - from.x) > std::fabs(to.y - from.y);
    // Runs along the longer side, so that steep lines have no gaps; for these x and y are swapped
    // here and swapped back for the index.
    if (!isFlat) std::swap(from.x, from.y), std::swap(to.x, to.y);
    int step = to.x >= from.x ? 1 : -1;
    for (int along = int(from.x); along != int(to.x); along += step) {
        int across = int(std::nearbyint(from.y + (along - from.x) * (to.y - from.y) / (to.x - from.x)));
        int x = isFlat ? along : across, y = isFlat ? across : along;
        int index = std::clamp(x + y * widthPixels, 0, int(pixelsDrawLine.size()) - 1);
        pixelsDrawLine[index] = color;
        if (index != 0) continue;
        auto text = [isFlat](Vector2 point) {
            if (!isFlat) std::swap(point.x, point.y);
            return "(" + Fixed(point.x, 1) + ", " + Fixed(point.y, 1) + ")";
        };
        Log::Info("from is:" + text(from) + ", to is:" + text(to));
    }
}

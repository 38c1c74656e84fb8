// One texture for everything small that views are full of: glyphs, the pictures of the house look, plain white. Views
// drawn from one texture need few draw calls.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class Texture;

class UiAtlas {
public:
    static constexpr int size = 2048;

    /// Pixels, rows from the bottom. An area without a size when nothing fits any more; the atlas then starts anew with
    /// the next frame, and everything that holds an area must ask again.
    static Rect Add(int width, int height, const std::vector<Color32>& pixels);
    /// Grows when areas given out before hold no longer.
    static uint32_t Generation();

    static Rect Uv(Rect area) { return {area.x / size, area.y / size, area.width / size, area.height / size}; }
    static Vector2 WhiteUv();  ///< of a white pixel; (0, 0) shows nothing
    static const std::shared_ptr<engine::Texture>& Texture();

    // for the frame loop
    static void Stop();
    static void RenewIfFull();
};

}  // namespace engine

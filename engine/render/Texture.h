// Pictures for materials and the interface: 8 bits per channel, rows from the bottom. A picture six times as wide as
// high is a cube map: right, left, up, down, front, back.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"
#include "engine/render/DeviceCopy.h"

namespace engine {

template <class>
class ClassDescription;

class Texture : public Asset {
public:
    static void Describe(ClassDescription<Texture>& about);

    Texture() = default;
    Texture(int width, int height, Color32 fill = {});
    static std::shared_ptr<Texture> FromPicture(const std::string& bytes);  ///< PNG, JPEG, TGA; null when it is none
    static const std::shared_ptr<Texture>& White();

    int Width() const { return width; }
    int Height() const { return height; }
    bool IsCube() const { return width == height * 6 && height > 0; }

    // pixels; a change shows from the next draw on
    const std::vector<Color32>& Pixels() const { return pixels; }
    Color32 Pixel(int x, int y) const;
    void SetPixel(int x, int y, Color32 color);
    void SetPixels(std::vector<Color32> all);
    void SetPixels(int newWidth, int newHeight, std::vector<Color32> all);
    std::vector<Color32> Block(int x, int y, int blockWidth,
                               int blockHeight) const;  ///< (x, y) is the lower left corner
    bool LoadPicture(const std::string& bytes);         ///< takes on the picture's size; false leaves all as it was
    std::string ToPng() const;

    bool isSmooth = true;    ///< blends between pixels
    bool isRepeated = true;  ///< beyond 0 .. 1; otherwise the border goes on
    bool hasMipMaps = true;

    // for the renderer
    uint32_t Version() const { return version; }
    struct DirtyRows {
        int first = 0, end = 0;
    };
    mutable DirtyRows dirty;  ///< changed since the renderer's copy was made
    mutable DeviceCopy copy;
    virtual bool IsTarget() const { return false; }

protected:
    void MarkRows(int first, int end);

    int width = 0, height = 0;
    std::vector<Color32> pixels;
    uint32_t version = 1;
};

}  // namespace engine

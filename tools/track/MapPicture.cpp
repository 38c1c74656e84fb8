#include "tools/track/MapPicture.h"

#include "engine/render/Texture.h"

namespace track {

using namespace engine;

std::string DrawMap(const Roads& roads, float width, float depth) {
    constexpr int longest = 1024;
    float metresPerPixel = std::max(width, depth) / longest;
    int columns = std::max(8, int(width / metresPerPixel)), rows = std::max(8, int(depth / metresPerPixel));
    // On the map a road is drawn wider than it is, or one would not see it.
    float inner = std::max(roads.Main().width * 0.75f, 9.0f), rim = inner + 3;
    std::vector<float> away(size_t(columns) * size_t(rows), 1e9f);
    for (const Road& road : roads.All())
        for (const RoadFrame& frame : road.line.Frames()) {
            float x = (frame.position.x + width / 2) / metresPerPixel, y = (frame.position.z + depth / 2) / metresPerPixel;
            int reach = int(rim / metresPerPixel) + 2;
            for (int row = std::max(0, int(y) - reach); row <= std::min(rows - 1, int(y) + reach); ++row)
                for (int column = std::max(0, int(x) - reach); column <= std::min(columns - 1, int(x) + reach); ++column) {
                    float distance = std::hypot(float(column) + 0.5f - x, float(row) + 0.5f - y) * metresPerPixel;
                    float& least = away[size_t(row) * columns + column];
                    least = std::min(least, distance);
                }
        }
    std::vector<Color32> pixels;
    for (float distance : away) {
        float isRoad = Clamp01((inner - distance) / metresPerPixel + 0.5f), isShown = Clamp01((rim - distance) / metresPerPixel + 0.5f);
        float light = 0.12f + 0.86f * isRoad;
        pixels.push_back(Color{light, light, light * 1.02f, isShown * (0.55f + 0.45f * isRoad)});
    }
    Texture picture;
    picture.SetPixels(columns, rows, std::move(pixels));
    return picture.ToPng();
}

}  // namespace track

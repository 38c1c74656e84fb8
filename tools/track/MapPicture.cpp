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
            float x = (frame.position.x + width / 2) / metresPerPixel,
                  y = (frame.position.z + depth / 2) / metresPerPixel;
            int reach = int(rim / metresPerPixel) + 2;
            for (int row = std::max(0, int(y) - reach); row <= std::min(rows - 1, int(y) + reach); ++row)
                for (int column = std::max(0, int(x) - reach); column <= std::min(columns - 1, int(x) + reach);
                     ++column) {
                    float distance = std::hypot(float(column) + 0.5f - x, float(row) + 0.5f - y) * metresPerPixel;
                    float& least = away[size_t(row) * columns + column];
                    least = std::min(least, distance);
                }
        }
    std::vector<Color32> pixels;
    for (float distance : away) {
        float isRoad = Clamp01((inner - distance) / metresPerPixel + 0.5f),
              isShown = Clamp01((rim - distance) / metresPerPixel + 0.5f);
        float light = 0.12f + 0.86f * isRoad;
        pixels.push_back(Color{light, light, light * 1.02f, isShown * (0.55f + 0.45f * isRoad)});
    }
    Texture picture;
    picture.SetPixels(columns, rows, std::move(pixels));
    return picture.ToPng();
}

std::string DrawSurroundings(int number) {
    constexpr int size = 64;
    auto colorOf = [&](Vector3 way) {
        float hills = 0.07f + 0.04f * std::sin(std::atan2(way.x, way.z) * 5 + float(number)) +
                      0.02f * std::sin(std::atan2(way.x, way.z) * 13);
        if (way.y < 0) return Lerp(Color{0.46f, 0.55f, 0.34f, 1}, Color{0.30f, 0.31f, 0.33f, 1}, -way.y * 2.2f);
        if (way.y < hills) return Color{0.50f, 0.62f, 0.60f, 1};
        Color sky = Lerp(Color{0.95f, 0.95f, 0.90f, 1}, Color{0.36f, 0.62f, 0.90f, 1}, std::sqrt(way.y));
        bool isCloud = std::sin(way.x * 9 + float(number)) * std::sin(way.z * 11) + way.y > 0.95f;
        return isCloud ? Lerp(sky, Color{1, 1, 1, 1}, 0.6f) : sky;
    };
    std::vector<Color32> pixels(size_t(size) * size * 6);
    for (int side = 0; side < 6; ++side)
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                float u = (float(x) + 0.5f) / size * 2 - 1, v = (float(y) + 0.5f) / size * 2 - 1;
                const Vector3 ways[] = {{1, v, -u}, {-1, v, u}, {u, 1, -v}, {u, -1, v}, {u, v, 1}, {-u, v, -1}};
                pixels[size_t(y) * size * 6 + side * size + x] = colorOf(ways[side].Normalized());
            }
    Texture picture;
    picture.SetPixels(size * 6, size, std::move(pixels));
    return picture.ToPng();
}

}  // namespace track

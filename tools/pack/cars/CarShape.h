// A car as its file `NAME.car.json` describes it. All lengths are metres; the car stands on y = 0 and looks along +z.
// Points of the body are [forward, outward, upward], because that is how one draws a car: one half, from nose to tail.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/classes/Describe.h"

namespace cars {

using engine::ClassDescription;
using engine::Color;
using engine::Vector2;
using engine::Vector3;

/// One line along the body from nose to tail. Lines are listed from the sill up to the middle of the car.
struct CarLine {
    static void Describe(ClassDescription<CarLine>& about);
    std::vector<Vector3> points;
};

/// A window post, from the body up to the roof. The pane between it and the next one is "glass", "paint" or "trim".
struct CarPost {
    static void Describe(ClassDescription<CarPost>& about);
    Vector3 base, top;
    std::string pane = "glass";
};

struct CarWheelShape {
    static void Describe(ClassDescription<CarWheelShape>& about);
    float front = 1.3f, rear = -1.3f;  ///< where the axles lie
    float track = 0.85f;               ///< half of it, as the car's template has it
    float face = 0.93f;                ///< how far out the tyres reach
    float radius = 0.33f, width = 0.23f, arch = 0.39f;
};

/// A set of wheels to choose from.
struct CarRim {
    static void Describe(ClassDescription<CarRim>& about);
    int spokes = 5;
    float spokeWidth = 0.06f;  ///< at the hub; outside it is `flare` times as wide
    float flare = 1;
    float gap = 0;        ///< between the halves of a double spoke
    float dish = 0.045f;  ///< how deep the hub lies
    float size = 0.72f;   ///< share of the tyre's radius
    Color color{0.78f, 0.79f, 0.82f, 1}, lip{0.62f, 0.63f, 0.66f, 1};
};

/// Something that is put on: mirrors, wings, pipes.
struct CarDetail {
    static void Describe(ClassDescription<CarDetail>& about);
    std::string shape = "box";  ///< "box", "tube" (along z), "plate" (`points` [forward, up], stretched across the car)
    Vector3 at, size{0.1f, 0.1f, 0.1f}, rotation;
    Vector2 taper{1, 1};  ///< of a box: width and length of its top
    float bevel = 0;
    std::vector<Vector2> points;
    Color color{0.05f, 0.05f, 0.06f, 1};
    float gloss = 0.5f;
    bool isPainted = false;     ///< in the car's colour
    bool isMirrored = true;     ///< once on each side, when it stands off the middle
    bool isFarVisible = false;  ///< also on the model for the distance
};
/// One choice of bonnet or spoiler.
struct CarVariant {
    static void Describe(ClassDescription<CarVariant>& about);
    std::vector<CarDetail> details;
};

/// Drawn on the body: lamps, grilles, gaps between panels. Views are "side" [forward, up], "front" and "rear" [outward,
/// up], "top" [forward, outward]. A shape is closed and filled, or a line when it has a width.
struct CarStroke {
    static void Describe(ClassDescription<CarStroke>& about);
    std::string view = "side";
    std::vector<Vector2> points;
    float round = 0;  ///< radius of the corners
    float width = 0;
    Color color{0.03f, 0.03f, 0.035f, 1};
    bool isTint = false;  ///< darkens or lightens the paint instead of covering it
    bool glows = false;   ///< seen on the glass of a drifting car
};

/// A decal to choose from.
struct CarDecal {
    static void Describe(ClassDescription<CarDecal>& about);
    std::vector<CarStroke> strokes;
};

struct CarShape {
    static void Describe(ClassDescription<CarShape>& about);

    CarWheelShape wheel;
    std::vector<Color> paint;  ///< the colour it has before anybody chooses one, and that of its edges
    std::vector<CarLine> lines;
    int topLine = 5;             ///< from this line on the body is seen from above
    Vector2 bonnet{1.9f, 0.9f};  ///< from and to, along the car; the bonnet is a part of its own
    int bonnetLine = 5;
    std::vector<CarPost> posts;  ///< from the middle of the windscreen round to the middle of the rear window
    float windowBulge = 0.02f, roofCrown = 0.03f;
    float crease = 32;  ///< degrees from which on an edge is sharp

    std::vector<CarDetail> mirrors, trim;
    std::vector<CarVariant> covers, spoilers;
    std::vector<CarRim> rims;
    std::vector<CarStroke> paintwork;
    std::vector<CarDecal> decals;
    engine::OrderedMap<std::string, Vector3> mounts;  ///< where effects hang, see CarFiles.cpp
};

CarShape ReadCarShape(const std::string& text);

}  // namespace cars

// Triangles on their way to a car's meshes. Normals come last, over all parts at once, so that a bonnet and the body
// around it shine as one.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/Mesh.h"

namespace cars {

using engine::Color32;
using engine::Vector2;
using engine::Vector3;

enum class CarPiece { Body, Cover, Spoiler, Mirror, Glass, Trim, Wheel, Count };

struct CarTriangle {
    std::array<Vector3, 3> at;
    CarPiece piece = CarPiece::Body;
    Color32 tint;       ///< alpha is the gloss of trim
    int smoothing = 0;  ///< triangles of one group shine as one surface
    std::array<Vector3, 3> normals{};
};

class CarTriangles {
public:
    void Add(Vector3 a, Vector3 b, Vector3 c);  ///< clockwise seen from outside; flat ones are dropped
    void AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d) { Add(a, b, c), Add(a, c, d); }
    /// The same on the other side of the car, seen from outside as well.
    void AddBothSides(Vector3 a, Vector3 b, Vector3 c, Vector3 d);

    void Smooth(float creaseDegrees);
    std::shared_ptr<engine::Mesh> MakeMesh(CarPiece piece) const;  ///< without triangles: null
    int Count() const { return int(all.size()); }

    CarPiece piece = CarPiece::Body;  ///< what the next ones belong to
    Color32 tint;
    int smoothing = 0;
    std::vector<CarTriangle> all;
};

/// Where a point of the body lies in the picture that is drawn on it.
enum class CarView { Side, Top, Front, Rear };
CarView ViewOf(Vector3 normal);
Vector2 PlaceInPicture(CarView view, Vector3 point);

}  // namespace cars

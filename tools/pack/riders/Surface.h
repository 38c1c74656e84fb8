// The skin of a figure's part: tubes made of rings (limbs, clothes, fingers, strands of hair), and what is drawn on
// them.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/Mesh.h"

namespace riders {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

/// A ring across a tube; `front` and `back` lie on both sides of its middle.
struct Ring {
    Vector3 at;
    float side = 0.05f, front = 0.05f, back = 0.05f;
    Color color;       ///< up to the next ring; alpha is the gloss
    float square = 2;  ///< 2 is an ellipse, higher ones are boxes with round corners
};
inline Ring Round(Vector3 at, float radius, Color color) { return {at, radius, radius, radius, color}; }

enum class Ends { Open, Flat, Round };

/// From where something is drawn: `right` and up are the picture's directions.
struct View {
    Vector3 right, from;
    float beyond = 0;  ///< only what lies further right than this or, below 0, further left
};

/// What two convex shapes share.
std::vector<Vector2> Common(std::vector<Vector2> a, const std::vector<Vector2>& b);

class Surface {
public:
    /// `outside` is any direction away from the body, and need not be exact.
    void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 outside, Color color);
    void AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outside, Color color);
    /// `front` is the side to which the rings' fronts look.
    void AddTube(std::vector<Ring> rings, int sides, Ends begin, Ends end, Vector3 front = Vector3::Forward());
    void Add(const Surface& finished);  ///< smoothed and drawn on
    void Mirror();                      ///< left becomes right
    void Move(Vector3 by);
    void Turn(engine::Quaternion by);

    /// Edges sharper than this stay edges. Call it once all bodies are there, and draw afterwards.
    void Smooth(float creaseDegrees);
    /// Lays a convex shape on everything that it meets.
    void Draw(const std::vector<Vector2>& shape, Color color, const View& view);
    /// `widths`: one for all points, or one for each.
    void DrawLine(const std::vector<Vector2>& points, const std::vector<float>& widths, Color color, const View& view);

    std::shared_ptr<engine::Mesh> MakeMesh(float scale) const;
    size_t Count() const { return faces.size(); }

private:
    struct Face {
        std::array<Vector3, 3> at, normals;
        Color color;
    };
    std::vector<Face> faces;
    size_t drawnFrom = 0;  ///< number of faces of the bodies themselves
    int layer = 0;         ///< later drawings lie on earlier ones
};

}  // namespace riders

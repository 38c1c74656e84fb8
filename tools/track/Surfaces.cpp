/*
 * Turns the roads of a track into meshes to look at and meshes to drive against. BuildSurfaces
 * runs one Paver per road, and each appends its pieces to the same SurfaceMeshes; CapWedges then
 * adds the pointed barriers to the last piece, so it has to come after the paving. A Paver walks
 * along its road row by row, keeping the current row in `row`, `from` and `to`, from which its
 * helpers work out their corners. Where roads overlap, branches are lowered or left out and walls
 * are opened. BoardShape stands apart and builds a single jump ramp in its own space.
 */
#include "tools/track/Surfaces.h"

namespace track {

using namespace engine;

namespace {

constexpr float rowLength = 4;      ///< m; also of a dash and of a kerb's stone
constexpr float pieceLength = 120;  ///< m

const Color asphalt{0.40f, 0.40f, 0.45f, 1}, white{0.98f, 0.97f, 0.93f, 1};
const Color grass{0.50f, 0.67f, 0.31f, 1}, bankGrass{0.45f, 0.61f, 0.29f, 1};
const Color kerbRed{0.86f, 0.22f, 0.17f, 1}, kerbWhite{0.96f, 0.95f, 0.92f, 1};
const Color railWhite{0.95f, 0.94f, 0.90f, 1}, railFoot{0.62f, 0.63f, 0.66f, 1};
const Color accents[] = {{0.96f, 0.55f, 0.16f, 1}, {0.13f, 0.62f, 0.64f, 1}};

/// One road, row by row.
class Paver {
public:
    Paver(const Roads& roads, const TrackPlan& plan, size_t index, SurfaceMeshes& meshes)
        : roads(roads), plan(plan), index(index), road(roads.All()[index]), meshes(meshes) {}

    // Cuts the road into equal pieces and each piece into equal rows, so that the last row ends
    // exactly at the road's end. With 1000 m, 1000 / 120 gives 8 pieces of 125 m, and 125 / 4
    // gives 31 rows of about 4.03 m. A very short road still gets one piece with one row.
    void Pave() {
        float length = road.line.Length();
        int pieces = std::max(1, int(std::round(length / pieceLength))),
            rows = std::max(1, int(std::round(length / pieces / rowLength)));
        for (int piece = 0; piece < pieces; ++piece) {
            // All five lists grow together, even if a mesh stays empty, so one index means the
            // same piece in each of them.
            for (auto* list : {&meshes.road, &meshes.sides, &meshes.solidRoad, &meshes.solidVerge, &meshes.solidWalls})
                list->emplace_back();
            for (int i = 0; i < rows; ++i) {
                // Counts on across pieces, so that dashes and kerb colours don't start afresh at
                // each seam.
                row = piece * rows + i;
                // A row's end and the next one's start come from the same expression, so their
                // corners match to the bit and no cracks open.
                from = length * float(row) / float(pieces * rows), to = length * float(row + 1) / float(pieces * rows);
                PaveRow();
            }
        }
    }

private:
    struct Edge {
        Vector3 near, far;
    };
    // The two ends of a line along the current row, `side` metres from the middle (negative is
    // left), raised along the road's own up and not the world's.
    Edge EdgeAt(float side, float height = 0) const {
        auto lifted = [&](float station) {
            return roads.Surface(index, station, side) + road.line.At(station).up * height;
        };
        return {lifted(from), lifted(to)};
    }
    // One end over the other road is enough. With a single road there is nothing to ask.
    bool IsOnOther(const Edge& edge, float margin) const {
        return roads.All().size() > 1 &&
               (roads.IsOnOther(index, edge.near, margin) || roads.IsOnOther(index, edge.far, margin));
    }

    /// Where the outer walls of two roads cross, both go on a little; where they meet in a point, neither gets there.
    bool IsWallGone(float side) const {
        if (roads.All().size() == 1) return false;
        // Tests the wall's foot at both ends of the row. One end in a wedge removes the whole row,
        // but a mouth must hold both ends: a row that only begins in a mouth still stands.
        Edge foot = EdgeAt(side * road.wall);
        Roads::Opening a = roads.OpeningAt(index, foot.near, side), b = roads.OpeningAt(index, foot.far, side);
        return a == Roads::Opening::Wedge || b == Roads::Opening::Wedge ||
               (a == Roads::Opening::Mouth && b == Roads::Opening::Mouth);
    }

    void PaveRow() {
        // The columns run from left to right, each up to the start of the next. With a width of 10
        // m the right half has asphalt from 0.11 to 4.43, the edge line to 4.65 and asphalt again
        // to 5.
        float half = road.width / 2, line = 0.22f, inset = 0.35f;
        // Tighter than a radius of 160 m, measured in the middle of the row. Decides on kerbs and
        // on the colours of the barrier.
        bool isCurve = std::fabs(road.line.At((from + to) / 2).curvature) > 1 / 160.0f;
        // One row in three is painted: about 4 m of dash, then 8 m of gap.
        bool isDash = row % 3 == 0;
        Color center = isDash ? white : asphalt;
        // A side is open where its edge lies on another road. There the edge line is painted as
        // asphalt, and Verge leaves out kerb and grass.
        bool leftIsOpen = IsOnOther(EdgeAt(-half), plan.verge), rightIsOpen = IsOnOther(EdgeAt(half), plan.verge);
        Color left = leftIsOpen ? asphalt : white, right = rightIsOpen ? asphalt : white;
        float middle = std::max(half - inset - line, 0.5f);
        const std::pair<float, Color> columns[] = {{-half, asphalt},       {-half + inset, left}, {-middle, asphalt},
                                                   {-line / 2, center},    {line / 2, asphalt},   {middle, right},
                                                   {half - inset, asphalt}};
        for (size_t i = 0; i < std::size(columns); ++i) {
            float until = i + 1 < std::size(columns) ? columns[i + 1].first : half;
            Strip(columns[i].first, until, columns[i].second);
        }
        Solid(meshes.solidRoad.back(), -half, 0);
        Solid(meshes.solidRoad.back(), 0, half);
        for (float side : {-1.0f, 1.0f}) {
            bool isOpen = side < 0 ? leftIsOpen : rightIsOpen;
            Verge(side, isOpen, isCurve);
            Wall(side, isCurve);
        }
    }

    /// Part of a branch below the main road's surface, which covers it.
    void Sink(Edge& edge) const {
        // The main road keeps its height; only branches give way. Each corner is tested for
        // itself, so a row on the border slopes down instead of leaving a step.
        if (index == 0) return;
        for (Vector3* corner : {&edge.near, &edge.far})
            if (roads.IsOnOther(index, *corner, plan.verge)) corner->y -= 0.08f;
    }

    void Strip(float fromSide, float toSide, Color color) {
        Edge a = EdgeAt(fromSide), b = EdgeAt(toSide);
        // Leaves out what lies wholly under another road. The margin is 0.3 m more than in Sink,
        // so a strip has already been lowered before it may vanish, and no gap shows at the
        // border: with a verge of 3 m, corners sink from 3 m inside the other's walls and strips
        // go from 3.3 m.
        if (index > 0 && roads.IsOnOther(index, a.near, plan.verge + 0.3f) &&
            roads.IsOnOther(index, a.far, plan.verge + 0.3f) && roads.IsOnOther(index, b.near, plan.verge + 0.3f) &&
            roads.IsOnOther(index, b.far, plan.verge + 0.3f))
            return;
        Sink(a), Sink(b);
        // Neighbouring rows take the same normal at their common station, so the shading runs
        // smoothly over hills.
        Vector3 nearUp = road.line.At(from).up, farUp = road.line.At(to).up;
        // The picture shows the whole width of a road: wheel tracks, patches, seams.
        auto across = [&](float side) { return side / road.width + 0.5f; };
        // The picture advances by one whole height every 32 m. Stations count from the road's
        // start, so it runs on across rows and pieces.
        float near = from / 32, far = to / 32;
        meshes.road.back().Quad(
            {a.near, a.far, b.far, b.near}, {nearUp, farUp, farUp, nearUp},
            {{across(fromSide), near}, {across(fromSide), far}, {across(toSide), far}, {across(toSide), near}}, color);
    }

    // Wants fromSide < toSide, or the face would look down. Unlike Strip it leaves nothing out:
    // under another road the collider is lowered but stays.
    void Solid(Shape& shape, float fromSide, float toSide) {
        Edge a = EdgeAt(fromSide), b = EdgeAt(toSide);
        Sink(a), Sink(b);
        shape.Quad(a.near, a.far, b.far, b.near, {});
    }

    /// A kerb in curves, then grass up to the barrier and down to the land behind it.
    void Verge(float side, bool isOpen, bool isCurve) {
        float half = road.width / 2;
        Edge inner = EdgeAt(side * half);
        // Each strip starts where the last one ended, as `inner` moves outwards with every call.
        // The corner order depends on the side, so that both verges face up.
        auto strip = [&](float until, float height, Color color) {
            Edge outer = EdgeAt(side * until, height);
            if (side > 0) meshes.sides.back().Quad(inner.near, inner.far, outer.far, outer.near, color);
            else meshes.sides.back().Quad(outer.near, outer.far, inner.far, inner.near, color);
            inner = outer;
        };
        if (!isOpen) {
            // Kerb stones change colour from row to row and take the first 0.9 m; the grass then
            // begins behind them.
            if (isCurve) strip(half + 0.9f, 0, row % 2 ? kerbRed : kerbWhite);
            strip(road.wall, 0, grass);
            // Reaches 1 m behind the wall's foot, so the ground does not end right at the barrier.
            if (side > 0) Solid(meshes.solidVerge.back(), half, road.wall + 1);
            else Solid(meshes.solidVerge.back(), -road.wall - 1, -half);
        }
        if (IsWallGone(side)) return;
        // On an open side no strip has moved `inner` out to the wall yet, so it is set afresh
        // here.
        inner = EdgeAt(side * road.wall);
        // The bank falls 3.2 m over 9 m, measured from the wall.
        strip(road.wall + 9, -3.2f, bankGrass);
    }

    void Wall(float side, bool isCurve) {
        if (IsWallGone(side)) return;
        float thick = side * 0.8f;
        // Upright in banked curves as well, or cars would climb them.
        auto at = [&](float beside, float height) {
            Edge edge = EdgeAt(side * road.wall);
            auto outwards = [&](float station) {
                // Level and at right angles to the road, pointing right; `beside` therefore
                // carries the sign of the side.
                return Cross(Vector3::Up(), road.line.At(station).forward).Normalized() * beside;
            };
            return Edge{edge.near + outwards(from) + Vector3::Up() * height,
                        edge.far + outwards(to) + Vector3::Up() * height};
        };
        // A strip from `bottom` at `fromSide` to `top` at `toSide`. With equal sides it stands
        // upright and faces the road; the corner order is swapped on the left for that.
        auto face = [&](Shape& shape, float bottom, float top, float fromSide, float toSide, Color color) {
            Edge a = at(fromSide, bottom), b = at(toSide, top);
            if (side > 0) shape.Quad(a.near, a.far, b.far, b.near, color);
            else shape.Quad(b.near, b.far, a.far, a.near, color);
        };
        // Red and white change every two rows in curves; on straights the accents change every 16
        // rows, about 64 m.
        Color accent = isCurve ? (row / 2 % 2 ? kerbRed : kerbWhite) : accents[row / 16 % 2];
        Shape& shown = meshes.sides.back();
        face(shown, 0, 0.28f, 0, 0, railFoot);
        face(shown, 0.28f, 0.72f, 0, 0, railWhite);
        face(shown, 0.72f, 0.98f, 0, 0, accent);
        // The back: from the top edge it slants down to 0.3 m below the foot, 0.8 m further out,
        // so no separate top is needed.
        face(shown, 0.98f, -0.3f, 0, thick, accent);
        // The second one stops what a hard hit has pushed through the first.
        for (float behind : {0.0f, side * 1.2f})
            face(meshes.solidWalls.back(), -1.5f, plan.wallHeight, behind, behind, {});
    }

    const Roads& roads;
    const TrackPlan& plan;
    size_t index;
    const Road& road;
    SurfaceMeshes& meshes;
    int row = 0;
    // Stations at which the current row begins and ends. Pave sets them before PaveRow; EdgeAt and
    // the walls read them.
    float from = 0, to = 0;
};

/// Where the walls of two roads begin or end beside each other, a pointed barrier turns cars to one side or the other.
void CapWedges(const Roads& roads, const TrackPlan& plan, SurfaceMeshes& meshes) {
    for (size_t i = 1; i < roads.All().size(); ++i) {
        const Road& branch = roads.All()[i];
        const Road& main = roads.Main();
        for (bool isFork : {true, false}) {
            // A fork is searched forwards from the branch's start, a junction backwards from its
            // end, in steps of 0.25 m.
            float step = isFork ? 0.25f : -0.25f, at = isFork ? 0 : branch.line.Length();
            // The first place at which the branch's inner wall stands.
            float side = 0;
            Vector3 branchEnd;
            for (;; at += step) {
                if (at < 0 || at > branch.line.Length()) return;
                RoadLine::Near center = main.line.NearestTo(branch.line.At(at).position);
                side = center.side > 0 ? 1.0f : -1.0f;
                // The inner wall is the one towards the main road, hence the opposite side: a
                // branch to the right has it on its left.
                branchEnd = roads.Surface(i, at, -side * branch.wall);
                if (roads.OpeningAt(i, branchEnd, -side) == Roads::Opening::None) break;
            }
            RoadLine::Near near = main.line.NearestTo(branchEnd);
            Vector3 mainEnd = roads.Surface(0, near.station, side * main.wall);
            // Both runs of barrier may begin a row later: the cap reaches in front of them and closes the gaps.
            Vector3 along = main.line.At(near.station).forward * (isFork ? 1.0f : -1.0f);
            Vector3 up{0, 1, 0}, a = mainEnd - along * 0.5f, b = branchEnd - along * 0.5f;
            float reach = rowLength + 1.5f;
            // A fork with the branch on the right has the main wall on the left. Where they join
            // one looks backwards, so the same branch swaps the two. The winding of the faces
            // depends on this.
            bool mainIsLeft = (side > 0) == isFork;  // seen against the wedge
            // Makes the cap 7 cm wider on each side, so its faces don't lie in those of the
            // barriers.
            Vector3 left = mainIsLeft ? a : b, right = mainIsLeft ? b : a, wider = (right - left).Normalized() * 0.07f;
            left -= wider, right += wider;
            Vector3 tip = (a + b) * 0.5f - along * 3.5f;
            // Starts 1 m below the wall ends, so uneven ground leaves no slit. The end behind and
            // the underside have no faces.
            auto box = [&](Shape& shape, float height, Color color) {
                Vector3 low = up * -1.0f, high = up * height;
                shape.Quad(left + low, left + high, tip + high, tip + low, color);
                shape.Quad(tip + low, tip + high, right + high, right + low, color);
                shape.Triangle(tip + high, left + high, right + high, color);
                shape.Quad(right + low, right + high, right + high + along * reach, right + low + along * reach, color);
                shape.Quad(left + low + along * reach, left + high + along * reach, left + high, left + low, color);
                shape.Quad(left + high, left + high + along * reach, right + high + along * reach, right + high, color);
            };
            // Caps of all branches go into the last piece, wherever they stand. The one shown is
            // 1.1 m high, the solid one as high as the walls.
            box(meshes.sides.back(), 1.1f, {0.98f, 0.78f, 0.16f, 1});
            box(meshes.solidWalls.back(), plan.wallHeight, {});
        }
    }
}

}  // namespace

SurfaceMeshes BuildSurfaces(const Roads& roads, const TrackPlan& plan) {
    SurfaceMeshes meshes;
    for (size_t i = 0; i < roads.All().size(); ++i) Paver(roads, plan, i, meshes).Pave();
    CapWedges(roads, plan, meshes);
    return meshes;
}

// The solid version has one plain face for the deck; the shown one cuts it into bands. Sides and
// back are the same in both.
Shape BoardShape(const BoardPlan& board, bool isSolid) {
    Shape shape;
    float half = board.width / 2, slope = 1.2f;
    Vector3 a{-half, 0, 0}, b{half, 0, 0}, c{half, board.rise, board.length}, d{-half, board.rise, board.length};
    const Color deck{0.98f, 0.72f, 0.18f, 1}, stripe{0.16f, 0.17f, 0.22f, 1}, side{0.85f, 0.45f, 0.12f, 1};
    if (isSolid) {
        shape.Quad(a, d, c, b, deck);
    } else {
        // Arrows point the way up.
        int bands = std::max(2, int(board.length / 2));
        for (int i = 0; i < bands; ++i) {
            float from = float(i) / float(bands), to = float(i + 1) / float(bands);
            shape.Quad(Lerp(a, d, from), Lerp(a, d, to), Lerp(b, c, to), Lerp(b, c, from), i % 2 ? stripe : deck);
        }
    }
    // The sides lean outwards: nothing at the foot of the ramp, 1.2 m at its high end. The back
    // below that edge is upright, so from behind the board is a wall.
    Vector3 footLeft{-half - slope, 0, board.length}, footRight{half + slope, 0, board.length};
    shape.Triangle(a, footLeft, d, side);
    shape.Triangle(b, c, footRight, side);
    shape.Quad(footRight, c, d, footLeft, stripe);
    return shape;
}

}  // namespace track

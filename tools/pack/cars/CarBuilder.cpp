// The body: a grid between the car's lines and stations along it. Stations stand closely at the wheels, where the sides are
// cut out in a circle.
#include "tools/pack/cars/CarBuilder.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace cars {

namespace {

// z grows towards the nose, and the stations are laid out from nose to tail, so it falls from one
// to the next.
struct Station {
    float z;
    int arch = -1;  ///< 0 front, 1 rear wheel whose arch cuts the sides here
};

/// A curve through points that never swings beyond them.
class Line {
public:
    explicit Line(const CarLine& line) {
        // Shapes store a point as length, width, height, here it becomes x across, y up, z along:
        // (1.5, 0.8, 0.6) turns into x 0.8, y 0.6, z 1.5. A line needs at least two points.
        for (Vector3 p : line.points) points.push_back({p.y, p.z, p.x});
        std::sort(points.begin(), points.end(), [](Vector3 a, Vector3 b) { return a.z > b.z; });
        // Only after sorting, because SlopeAt compares neighbours from front to rear.
        slopes.resize(points.size());
        for (size_t i = 0; i < points.size(); ++i) slopes[i] = {SlopeAt(i, &Vector3::x), SlopeAt(i, &Vector3::y), 0};
    }
    float Front() const { return points.front().z; }
    float Rear() const { return points.back().z; }
    Vector3 At(float z) const {
        // Beyond its ends a line stays at its first or last point.
        z = std::clamp(z, Rear(), Front());
        size_t i = 1;
        while (i + 1 < points.size() && points[i].z > z) ++i;
        const Vector3 &a = points[i - 1], &b = points[i];
        // t is 0 at a and 1 at b. Two points at the same z would divide by zero, so t stays 0
        // there.
        float span = a.z - b.z, t = span > 0 ? (a.z - z) / span : 0;
        // Cubic Hermite blend: the slopes are per metre, so they are multiplied by the span. With
        // flat slopes, t = 0.25 weighs a with 0.84 and b with 0.16.
        auto blend = [&](float Vector3::*axis) {
            float t2 = t * t, t3 = t2 * t;
            return a.*axis * (2 * t3 - 3 * t2 + 1) + slopes[i - 1].*axis * span * (t3 - 2 * t2 + t) + b.*axis * (3 * t2 - 2 * t3) +
                   slopes[i].*axis * span * (t3 - t2);
        };
        return {blend(&Vector3::x), blend(&Vector3::y), z};
    }

private:
    /// Change per metre towards the tail.
    float SlopeAt(size_t i, float Vector3::*axis) const {
        // The distance counts as at least 1 mm, so points at the same z don't divide by zero.
        auto step = [&](size_t from) { return (points[from + 1].*axis - points[from].*axis) / std::max(points[from].z - points[from + 1].z, 0.001f); };
        if (points.size() == 2) return step(0);
        // An end has one neighbour, so its slope is carried on from the next two steps: 0.2 and
        // 0.4 give 0.3 - 0.2 = 0.1. If the steps run in opposite directions, the second is left
        // out.
        if (i == 0) return step(0) * 1.5f - step(1) * 0.5f * float(step(0) * step(1) > 0);
        if (i + 1 == points.size()) return step(i - 1) * 1.5f - step(i - 2) * 0.5f * float(step(i - 1) * step(i - 2) > 0);
        float before = step(i - 1), after = step(i);
        // At a peak or dip the slope must be flat, or the curve would shoot past the point.
        if (before * after <= 0) return 0;
        // The harmonic mean leans to the flatter side: steps of 1 and 3 give 1.5 instead of 2,
        // which keeps the curve between its points.
        return 2 * before * after / (before + after);
    }
    std::vector<Vector3> points, slopes;
};

// Builds the body as a grid: grid[j][k] is line k at station j, with the stations from nose to
// tail and the lines from the lowest up, as CutArch and AddFloor expect. The constructor computes
// the whole grid, the other steps only add triangles from it. Shape and target are held by
// reference and must outlive the builder.
class BodyBuilder {
public:
    BodyBuilder(const CarShape& shape, CarDetailLevel level, CarTriangles& to) : shape(shape), level(level), to(to) {
        for (const CarLine& line : shape.lines) lines.emplace_back(line);
        // Needs the lines for the length of the car, and sets noseEnd and tailEnd, which Section
        // needs in turn.
        SetStations();
        for (const Station& station : stations) grid.push_back(Section(station));
    }

    void Build() {
        for (size_t j = 0; j + 1 < grid.size(); ++j)
            for (size_t k = 0; k + 1 < lines.size(); ++k) AddPanel(j, k);
        AddEnd(0, true);
        AddEnd(grid.size() - 1, false);
        AddArches();
        AddFloor();
    }
    void BuildBonnet() {
        for (size_t j = 0; j + 1 < grid.size(); ++j)
            for (size_t k = 0; k + 1 < lines.size(); ++k)
                if (IsBonnet(j, k)) AddPanel(j, k);
    }

private:
    float Front() const {
        float z = lines[0].Front();
        for (const Line& line : lines) z = std::max(z, line.Front());
        return z;
    }
    float Rear() const {
        float z = lines[0].Rear();
        for (const Line& line : lines) z = std::min(z, line.Rear());
        return z;
    }

    // The stations must come out with z never rising, since neighbours become panels. Race has 4
    // for the nose, 11 for each arch, 4 between and 4 for the tail, 34 in all; Far has 19 and
    // Garage 49.
    void SetStations() {
        const CarWheelShape& wheel = shape.wheel;
        int archSteps = level == CarDetailLevel::Far ? 4 : level == CarDetailLevel::Race ? 8 : 12;
        int endSteps = level == CarDetailLevel::Far ? 2 : level == CarDetailLevel::Race ? 4 : 6;
        int middleSteps = level == CarDetailLevel::Far ? 2 : level == CarDetailLevel::Race ? 5 : 8;
        noseEnd = wheel.front + wheel.arch, tailEnd = wheel.rear - wheel.arch;
        auto addArch = [&](float z, int which) {
            // Both edges of an arch get two stations at the same z, one uncut and one cut, so the
            // opening starts upright and not with a slanted panel.
            stations.push_back({z + wheel.arch, -1});
            // The cosine packs the stations at the edges, where the circle is steep: with 8 steps
            // and an arch of 0.4 m the first gap is 0.03 m, those at the middle 0.15 m.
            for (int i = 0; i <= archSteps; ++i) stations.push_back({z + wheel.arch * std::cos(pi * float(i) / float(archSteps)), which});
            stations.push_back({z - wheel.arch, -1});
        };
        for (int i = 0; i < endSteps; ++i) {  // closer together towards the very end, where the car is round
            // With 4 steps, the shares of the way from noseEnd to the tip are 1, 0.94, 0.75 and
            // 0.44. Share 0 is left to the arch, which has a station there.
            float t = 1 - float(i) / float(endSteps);
            stations.push_back({noseEnd + (Front() - noseEnd) * (1 - (1 - t) * (1 - t))});
        }
        addArch(wheel.front, 0);
        // Without both ends, as the arches bring these stations.
        for (int i = 1; i < middleSteps; ++i)
            stations.push_back({Lerp(wheel.front - wheel.arch, wheel.rear + wheel.arch, float(i) / float(middleSteps))});
        addArch(wheel.rear, 1);
        // The nose's steps in reverse, from the arch out to the tip.
        for (int i = endSteps - 1; i >= 0; --i) {
            float t = 1 - float(i) / float(endSteps);
            stations.push_back({tailEnd + (Rear() - tailEnd) * (1 - (1 - t) * (1 - t))});
        }
    }

    /// All lines at one station. Nose and tail slant: there each line keeps its own length.
    std::vector<Vector3> Section(const Station& station) const {
        std::vector<Vector3> section;
        for (const Line& line : lines) {
            float z = station.z;
            // Squeezes the part before the arch so that all lines reach their tips at the first
            // station. With noseEnd 1.8, the car's front at 2.2 and a line that ends at 2.0, the
            // station at 2.0 reads that line at 1.9.
            if (z > noseEnd) z = noseEnd + (z - noseEnd) * (line.Front() - noseEnd) / (Front() - noseEnd);
            if (z < tailEnd) z = tailEnd + (z - tailEnd) * (line.Rear() - tailEnd) / (Rear() - tailEnd);
            section.push_back(line.At(z));
        }
        if (station.arch >= 0) CutArch(section, station);
        return section;
    }

    void CutArch(std::vector<Vector3>& section, const Station& station) const {
        float away = station.z - (station.arch == 0 ? shape.wheel.front : shape.wheel.rear);
        // A circle around the axle, which lies one wheel radius up. With radius 0.33 and arch 0.4
        // the opening is 0.73 high in the middle and 0.65 at 0.24 m from it. Rounding at the rim
        // could make the root's argument negative, hence the 0.
        float height = shape.wheel.radius + std::sqrt(std::max(shape.wheel.arch * shape.wheel.arch - away * away, 0.0f));
        size_t above = 0;
        while (above + 1 < section.size() && section[above].y < height) ++above;
        if (above == 0) return;
        const Vector3 &low = section[above - 1], &high = section[above];
        Vector3 edge = Lerp(low, high, (height - low.y) / std::max(high.y - low.y, 0.001f));
        for (size_t k = 0; k < above; ++k) section[k] = edge;
    }

    bool IsBonnet(size_t j, size_t k) const {
        // The middle of the panel decides, so a panel belongs wholly to the bonnet or not at all.
        // bonnet.x is the front limit, bonnet.y the rear one.
        float z = (stations[j].z + stations[j + 1].z) / 2;
        return int(k) >= shape.bonnetLine && z < shape.bonnet.x && z > shape.bonnet.y;
    }
    /// Below the cabin nothing is seen.
    bool IsUnderCabin(Vector3 p) const {
        float front = shape.posts.front().base.x, rear = shape.posts.back().base.x;
        // Stays 5 cm within the outer posts, so the body still reaches a little under the cabin.
        if (p.z > front - 0.05f || p.z < rear + 0.05f) return false;
        for (size_t i = 0; i + 1 < shape.posts.size(); ++i) {
            const Vector3 &a = shape.posts[i].base, &b = shape.posts[i + 1].base;
            if (a.x < p.z || b.x > p.z) continue;
            // Half the cabin's width between two posts, less 2 cm: with 0.8 and 1.0 at the posts,
            // points halfway count as hidden below 0.88.
            return p.x < Lerp(a.y, b.y, (a.x - p.z) / std::max(a.x - b.x, 0.001f)) - 0.02f;
        }
        return false;
    }

    void AddPanel(size_t j, size_t k) {
        Vector3 a = grid[j][k], b = grid[j][k + 1], c = grid[j + 1][k + 1], d = grid[j + 1][k];
        // One visible corner is enough to keep the panel, otherwise gaps would show along the
        // cabin.
        if (IsUnderCabin(a) && IsUnderCabin(b) && IsUnderCabin(c) && IsUnderCabin(d)) return;
        // Piece, tint and smoothing are state of the target and hold for what is added next, so
        // each step sets them anew.
        to.piece = IsBonnet(j, k) ? CarPiece::Cover : CarPiece::Body;
        to.tint = {};
        to.smoothing = 0;
        to.AddBothSides(a, d, c, b);
    }

    /// Closes nose or tail: below the top line, rows that follow the curve of its edge seen from above.
    void AddEnd(size_t station, bool isNose) {
        const std::vector<Vector3>& edge = grid[station];
        // The lines from topLine up serve as columns here: they run over the top edge of the end.
        size_t top = size_t(shape.topLine), columns = lines.size() - top;
        auto point = [&](size_t k, size_t column) {
            // The top row takes the grid's own points, so it meets the panels without a gap.
            if (k == top) return edge[top + column];
            // The lower rows copy the top edge in proportion: if the top line is 0.8 wide and a
            // column lies at 0.4, each lower line has that column at half its width.
            float share = edge[top].x > 0.001f ? edge[top + column].x / edge[top].x : 0;
            return Vector3{edge[k].x * share, edge[k].y, edge[k].z + edge[top + column].z - edge[top].z};
        };
        to.piece = CarPiece::Body;
        to.tint = {};
        to.smoothing = 0;
        for (size_t k = 0; k < top; ++k)
            for (size_t column = 0; column + 1 < columns; ++column) {
                Vector3 a = point(k, column), b = point(k + 1, column), c = point(k + 1, column + 1), d = point(k, column + 1);
                // Nose and tail face opposite ways, so the corners go round in opposite order.
                if (isNose) to.AddBothSides(a, b, c, d);
                else to.AddBothSides(a, d, c, b);
            }
    }

    /// The dark inside of the wheel arches.
    void AddArches() {
        to.piece = CarPiece::Trim;
        to.tint = {10, 10, 12, 0};
        to.smoothing = 1;
        // The inner wall stands 12 cm further in than the inner side of the wheel.
        float inner = shape.wheel.face - shape.wheel.width - 0.12f;
        for (size_t j = 0; j + 1 < grid.size(); ++j) {
            if (stations[j].arch != stations[j + 1].arch) {  // the upright end of the opening
                bool isEntry = stations[j].arch < 0;
                Vector3 low = grid[isEntry ? j : j + 1][0], high = grid[isEntry ? j + 1 : j][0];
                Vector3 c{inner, high.y, high.z}, d{inner, low.y, low.z};
                if (isEntry) to.AddBothSides(low, d, c, high);
                else to.AddBothSides(high, c, d, low);
                continue;
            }
            if (stations[j].arch < 0) continue;
            // First the roof of the arch from the rim inwards, then the inner wall from there down
            // to the floor.
            Vector3 a = grid[j][0], b = grid[j + 1][0], c{inner, b.y, b.z}, d{inner, a.y, a.z};
            to.AddBothSides(d, c, b, a);
            float floor = shape.lines[0].points[0].z;
            to.AddBothSides({inner, floor, d.z}, {inner, floor, c.z}, c, d);
        }
    }
    void AddFloor() {
        to.piece = CarPiece::Trim;
        to.tint = {12, 12, 14, 0};
        to.smoothing = 2;
        float inner = shape.wheel.face - shape.wheel.width - 0.12f;
        for (size_t j = 0; j + 1 < grid.size(); ++j) {
            // Half the floor's width: up to the inner wall within an arch, otherwise out to the
            // lowest line.
            auto out = [&](size_t at) { return stations[at].arch >= 0 ? inner : grid[at][0].x; };
            float y = shape.lines[0].points[0].z;
            bool isArch = stations[j].arch >= 0 && stations[j + 1].arch >= 0;
            Vector3 a{isArch ? inner : out(j), isArch ? y : grid[j][0].y, grid[j][0].z};
            Vector3 b{isArch ? inner : out(j + 1), isArch ? y : grid[j + 1][0].y, grid[j + 1][0].z};
            // Spans the car from one side to the other, so it must not be mirrored.
            to.AddQuad(a, {-a.x, a.y, a.z}, {-b.x, b.y, b.z}, b);
        }
    }

    const CarShape& shape;
    CarDetailLevel level;
    CarTriangles& to;
    std::vector<Line> lines;
    std::vector<Station> stations;
    // One section for each station, under the same index.
    std::vector<std::vector<Vector3>> grid;
    float noseEnd = 0, tailEnd = 0;
};

}  // namespace

// Covers and spoilers come from the first variant of each. Smoothing comes last, when all pieces
// are there.
CarTriangles BuildCar(const CarShape& shape, CarDetailLevel level) {
    CarTriangles car;
    BodyBuilder(shape, level, car).Build();
    AddCabin(car, shape, level);
    for (const CarDetail& detail : shape.mirrors)
        if (level != CarDetailLevel::Far) AddDetail(car, detail, CarPiece::Mirror);
    for (const CarDetail& detail : shape.trim)
        if (level != CarDetailLevel::Far || detail.isFarVisible) AddDetail(car, detail, CarPiece::Trim);
    if (!shape.covers.empty())
        for (const CarDetail& detail : shape.covers[0].details) AddDetail(car, detail, CarPiece::Cover);
    if (!shape.spoilers.empty())
        for (const CarDetail& detail : shape.spoilers[0].details) AddDetail(car, detail, CarPiece::Spoiler);
    car.Smooth(shape.crease);
    return car;
}

// For a bonnet the result holds the rest of the body, too, so the caller must pick out the piece
// it wants, as CarFiles does through MakeMesh.
CarTriangles BuildVariant(const CarShape& shape, CarDetailLevel level, CarPiece piece, const CarVariant& variant) {
    CarTriangles all, made;
    if (piece == CarPiece::Cover) BodyBuilder(shape, level, all).Build();  // its neighbours give the edge its normals
    for (const CarDetail& detail : variant.details) AddDetail(all, detail, piece);
    all.Smooth(shape.crease);
    return all;
}

std::vector<Vector3> OutlineOf(const CarTriangles& car) {
    // Heights start at 10 because the lowest point lies above 0 and would be lost otherwise.
    // Across and along, the car lies on both sides of 0.
    Vector3 low{0, 10, 0}, high;
    for (const CarTriangle& face : car.all)
        for (Vector3 p : face.at) low = Min(low, p), high = Max(high, p);
    // narrower at the top and at nose and tail
    std::vector<Vector3> corners;
    // Gives 16 corners, 8 on each side, both from the right side's width. For a body from 0.2 to
    // 1.2 m high the rows lie at 0.35, 0.82 and 1.2.
    for (float side : {-1.0f, 1.0f}) {
        for (float z : {low.z + 0.15f, high.z - 0.15f}) corners.push_back({side * high.x, Lerp(low.y, high.y, 0.15f), z});
        for (float z : {low.z, high.z}) corners.push_back({side * high.x * 0.75f, Lerp(low.y, high.y, 0.15f), z});
        for (float z : {low.z + 0.1f, high.z - 0.25f}) corners.push_back({side * high.x * 0.9f, Lerp(low.y, high.y, 0.62f), z});
        for (float z : {Lerp(low.z, high.z, 0.25f), Lerp(low.z, high.z, 0.6f)}) corners.push_back({side * high.x * 0.6f, high.y, z});
    }
    return corners;
}

}  // namespace cars

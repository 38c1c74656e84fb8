#include "tools/track/Roads.h"

#include <limits>

#include "tools/track/Fields.h"

namespace track {

using namespace engine;

namespace {

MapPlace PlaceOn(const RoadLine& line, float station) {
    RoadFrame frame = line.At(station);
    return {frame.position.x, frame.position.z, std::atan2(frame.forward.x, frame.forward.z) * radiansToDegrees};
}

float Soft(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}

/// The road's plane at a place beside its middle.
float HeightOf(const RoadFrame& frame, float side) {
    float flat = std::hypot(frame.right.x, frame.right.z);
    return frame.position.y + side * frame.right.y / std::max(flat, 0.1f);
}

std::string Metres(float m) { return Fixed(m, 0) + " m"; }

}  // namespace

Roads::Roads(const TrackPlan& plan) : lineAt(plan.lineAt), startAt(plan.startAt) {
    Road main;
    main.line = RoadLine(plan.main, {}, 0, plan.isLoop);
    main.width = plan.width;
    main.wall = plan.width / 2 + plan.verge;
    main.planLine = plan.line;
    roads.push_back(std::move(main));
    for (const BranchPlan& branch : plan.branches) AddBranch(plan, branch);
    FindSplits();
    CheckOverlaps();
    Center();
}

void Roads::AddBranch(const TrackPlan& plan, const BranchPlan& branch) {
    const RoadLine& main = roads[0].line;
    if (branch.from < 0 || branch.to > main.Length())
        Fail(branch.line, "a branch leaves the main road's " + Metres(main.Length()));
    MapPlace start = PlaceOn(main, branch.from), end = PlaceOn(main, branch.to);
    std::vector<RoadPiece> pieces = branch.pieces;
    float radius = 1000, rise = 0;  // of its own: it follows the main road's heights
    for (const RoadPiece& piece : pieces) {
        if (piece.turn != 0) radius = std::min(radius, piece.Radius());
        rise -= piece.rise;
    }
    std::vector<RoadPiece> rest = Connect(EndOf(pieces, start), end, std::min(radius, 200.0f));
    if (rest.empty()) Fail(branch.line, "a branch does not come back to the main road");
    float length = 0;
    for (const RoadPiece& piece : rest) length += piece.length;
    for (RoadPiece& piece : rest) {
        piece.rise = rise * piece.length / length;
        pieces.push_back(piece);
    }
    Road road;
    road.line = RoadLine(pieces, start, 0, false);
    std::vector<float> heights;
    for (const RoadFrame& frame : road.line.Frames())
        heights.push_back(frame.position.y + main.At(main.NearestTo(frame.position).station).position.y);
    road.line.SetHeights(heights);
    road.width = branch.width;
    road.wall = branch.width / 2 + plan.verge;
    road.leaves = branch.from, road.joins = branch.to;
    road.weight = branch.weight, road.planLine = branch.line;

    // Beginning and end of the part on which walls stand between the two.
    float needed = roads[0].wall + road.wall + 1;
    auto isApart = [&](float station) { return main.NearestTo(road.line.At(station).position).distance > needed; };
    float from = 0, to = road.line.Length();
    while (from < to && !isApart(from)) from += 1;
    while (to > from && !isApart(to)) to -= 1;
    if (to - from < 20) Fail(branch.line, "a branch never gets away from the main road");
    road.apartFrom = from, road.apartTo = to;
    for (float station = from; station < to; station += 2)
        if (!isApart(station)) Fail(branch.line, "a branch touches the main road again after " + Metres(station));
    roads.push_back(std::move(road));
}

void Roads::FindSplits() {
    const RoadLine& main = roads[0].line;
    splits.clear();
    for (size_t i = 1; i < roads.size(); ++i) {
        const Road& road = roads[i];
        // Cars on either road pass the same waypoint while the middles are this close.
        float together = std::min(roads[0].width, road.width) * 0.25f;
        auto sideOf = [&](float station) { return std::fabs(main.NearestTo(road.line.At(station).position).side); };
        float first = 0, last = road.line.Length();
        while (first < road.apartFrom && sideOf(first) < together) first += 1;
        while (last > road.apartTo && sideOf(last) < together) last -= 1;
        auto station = [&](float at, float after) {
            float found = main.NearestTo(road.line.At(at).position).station;
            return found < after - 1 ? found + main.Length() : found;
        };
        float from = station(first, 0), apart = station(road.apartFrom, from);
        splits.push_back({from, apart + 2});
        float back = station(road.apartTo, apart), joined = station(last, back);
        splits.push_back({back - 2, joined});
    }
}

/// Two places of the same road that are far apart on it must not lie on each other.
void Roads::CheckOverlaps() const {
    for (size_t i = 0; i < roads.size(); ++i)
        for (size_t j = i; j < roads.size(); ++j) {
            const Road &a = roads[i], &b = roads[j];
            if (i == 0 && j > 0) continue;  // AddBranch has looked at these
            float reach = a.wall + b.wall, length = a.line.Length();
            for (float at = 0; at < length; at += 5)
                for (float other = i == j ? at + reach * 1.6f : 0; other < b.line.Length(); other += 5) {
                    if (i == j && a.line.IsLoop() && at + length - other < reach * 1.6f) continue;
                    Vector3 between = a.line.At(at).position - b.line.At(other).position;
                    if (std::fabs(between.y) > 7 || std::hypot(between.x, between.z) > reach) continue;
                    Fail(b.planLine, "roads overlap at the same height, at " + Metres(at) + " and " + Metres(other));
                }
        }
}

/// The map shows the track around the origin.
void Roads::Center() {
    Vector3 low = roads[0].line.Frames()[0].position, high = low;
    for (const Road& road : roads)
        for (const RoadFrame& frame : road.line.Frames())
            low = Min(low, frame.position), high = Max(high, frame.position);
    Vector3 middle = (low + high) * 0.5f;
    for (Road& road : roads) road.line.Move({-middle.x, 0, -middle.z});
}

Roads Roads::Reversed() const {
    Roads other = *this;
    float length = Main().line.Length();
    for (Road& road : other.roads) {
        float own = road.line.Length();
        road.line = road.line.Reversed();
        std::swap(road.leaves, road.joins);
        road.leaves = length - road.leaves, road.joins = length - road.joins;
        std::swap(road.apartFrom, road.apartTo);
        road.apartFrom = own - road.apartFrom, road.apartTo = own - road.apartTo;
    }
    other.lineAt = length - lineAt;
    other.startAt = other.lineAt + (startAt - lineAt);
    other.FindSplits();
    return other;
}

Vector3 Roads::Surface(size_t index, float station, float side) const {
    const Road& road = roads[index];
    Vector3 point = road.line.At(station).At(side);
    if (index == 0 || (station > road.apartFrom + 30 && station < road.apartTo - 30)) return point;
    const Road& main = roads[0];
    RoadLine::Near near = main.line.NearestTo(point);
    float own = Soft((std::fabs(near.side) - main.width / 2) / 22);
    point.y = engine::Lerp(HeightOf(main.line.At(near.station), near.side), point.y, own);
    return point;
}

bool Roads::IsOnOther(size_t index, Vector3 point, float margin) const {
    for (size_t i = 0; i < roads.size(); ++i) {
        if (i == index) continue;
        RoadLine::Near near = roads[i].line.NearestTo(point);
        bool isBeyondEnd = !roads[i].line.IsLoop() && near.distance > std::fabs(near.side) + 0.5f;
        if (!isBeyondEnd && std::fabs(near.side) < roads[i].wall - margin) return true;
    }
    return false;
}

Roads::Opening Roads::OpeningAt(size_t index, Vector3 point, float side) const {
    for (size_t i = 0; i < roads.size(); ++i) {
        if (i == index) continue;
        RoadLine::Near near = roads[i].line.NearestTo(point);
        if (!roads[i].line.IsLoop() && near.distance > std::fabs(near.side) + 0.5f) continue;
        bool isWedge = side * near.side < 0;  // the other road's wall there faces this one
        if (std::fabs(near.side) < roads[i].wall + (isWedge ? 1.0f : 0.0f))
            return isWedge ? Opening::Wedge : Opening::Mouth;
    }
    return Opening::None;
}

Roads::Near Roads::NearestTo(Vector3 point) const {
    Near best{0, 0, 0, std::numeric_limits<float>::infinity(), 0};
    for (size_t i = 0; i < roads.size(); ++i) {
        RoadLine::Near near = roads[i].line.NearestTo(point);
        float outside = near.distance - roads[i].wall;
        if (outside >= best.outside) continue;
        best = {i, near.station, near.side, outside, 0};
    }
    float side = std::clamp(best.side, -roads[best.road].wall, roads[best.road].wall);
    best.height = Surface(best.road, best.station, side).y;
    return best;
}

}  // namespace track

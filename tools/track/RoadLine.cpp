#include "tools/track/RoadLine.h"

#include <limits>

namespace track {

using namespace engine;

namespace {

Vector3 Ahead(float heading) {
    float angle = heading * degreesToRadians;
    return {std::sin(angle), 0, std::cos(angle)};
}
Vector3 Beside(float heading) { return Ahead(heading + 90); }

MapPlace Advance(MapPlace from, const RoadPiece& piece, float distance) {
    Vector3 moved;
    if (piece.turn == 0) {
        moved = Ahead(from.heading) * distance;
    } else {
        float radius = piece.Radius() * (piece.turn > 0 ? 1.0f : -1.0f);
        float heading = from.heading + piece.turn * distance / piece.length;
        moved = (Beside(from.heading) - Beside(heading)) * radius;
        from.heading = heading;
    }
    from.x += moved.x, from.z += moved.z;
    return from;
}

/// Averages over `reach` metres to both sides, twice: slopes and banks then begin and end softly.
std::vector<float> Smooth(std::vector<float> values, int reach, bool isLoop) {
    int count = int(values.size()) - 1;  // the last one is the first one again, or the end
    if (count < 2) return values;
    float gain = isLoop ? values.back() - values.front() : 0;  // a loop that does not come back keeps its step
    auto at = [&](const std::vector<float>& from, int i) {
        if (!isLoop) return from[std::clamp(i, 0, count)];
        int rounds = i < 0 ? -1 : i >= count ? 1 : 0;
        return from[i - rounds * count] + float(rounds) * gain;
    };
    reach = std::min(reach, count / 2);
    for (int round = 0; round < 2; ++round) {
        std::vector<float> smooth(values.size());
        for (int i = 0; i <= count; ++i) {
            int own = isLoop ? reach : std::min({reach, i, count - i});  // ends stay where they are
            double sum = 0;
            for (int k = -own; k <= own; ++k) sum += at(values, i + k);
            smooth[i] = float(sum / (2 * own + 1));
        }
        values = std::move(smooth);
    }
    return values;
}

}  // namespace

MapPlace EndOf(const std::vector<RoadPiece>& pieces, MapPlace start) {
    for (const RoadPiece& piece : pieces) start = Advance(start, piece, piece.length);
    return start;
}

RoadLine::RoadLine(const std::vector<RoadPiece>& pieces, MapPlace start, float height, bool isLoop) : isLoop(isLoop) {
    for (const RoadPiece& piece : pieces) {
        float curvature = piece.turn == 0 ? 0 : (piece.turn > 0 ? 1 : -1) / piece.Radius();
        if (!stretches.empty() && std::fabs(stretches.back().curvature - curvature) < 1e-5f)
            stretches.back().to = length + piece.length;
        else stretches.push_back({length, length + piece.length, curvature});
        length += piece.length;
    }
    int count = std::max(int(std::round(length)), 2);
    step = length / float(count);
    std::vector<float> heights, banks;
    size_t index = 0;
    float pieceStart = 0;
    for (int i = 0; i <= count; ++i) {
        float station = step * float(i);
        while (index + 1 < pieces.size() && station > pieceStart + pieces[index].length) {
            pieceStart += pieces[index].length;
            height += pieces[index].rise;
            start = Advance(start, pieces[index], pieces[index].length);
            ++index;
        }
        const RoadPiece& piece = pieces[index];
        float inside = std::min(station - pieceStart, piece.length);
        MapPlace place = Advance(start, piece, inside);
        RoadFrame frame;
        frame.position = {place.x, 0, place.z};
        frame.curvature = piece.turn == 0 ? 0 : (piece.turn > 0 ? 1 : -1) / piece.Radius();
        frames.push_back(frame);
        heights.push_back(height + piece.rise * inside / piece.length);
        banks.push_back(piece.turn >= 0 ? piece.bank : -piece.bank);
    }
    if (isLoop) banks.back() = banks.front();  // the ring's last curve may lean, its first straight doesn't
    banks = Smooth(std::move(banks), 14, isLoop);
    for (size_t i = 0; i < frames.size(); ++i) frames[i].bank = banks[i];
    SetHeights(Smooth(std::move(heights), 22, isLoop));
}

void RoadLine::SetHeights(const std::vector<float>& heights) {
    for (size_t i = 0; i < frames.size(); ++i) frames[i].position.y = heights[i];
    FindDirections();
}

void RoadLine::FindDirections() {
    size_t last = frames.size() - 1;
    for (size_t i = 0; i <= last; ++i) {
        Vector3 before = frames[i > 0 ? i - 1 : isLoop ? last - 1 : 0].position;
        Vector3 after = frames[i < last ? i + 1 : isLoop ? 1 : last].position;
        RoadFrame& frame = frames[i];
        frame.forward = (after - before).Normalized();
        Vector3 level = Cross(Vector3::Up(), frame.forward).Normalized();
        frame.right = Quaternion::AngleAxis(-frame.bank, frame.forward) * level;
        frame.up = Cross(frame.forward, frame.right).Normalized();
    }
}

float RoadLine::Wrap(float station) const {
    if (!isLoop) return std::clamp(station, 0.0f, length);
    return Repeat(station, length);
}

RoadFrame RoadLine::At(float station) const {
    float at = Wrap(station) / step;
    size_t index = std::min(size_t(at), frames.size() - 2);
    float t = at - float(index);
    const RoadFrame &a = frames[index], &b = frames[index + 1];
    RoadFrame frame;
    frame.position = Lerp(a.position, b.position, t);
    frame.forward = Lerp(a.forward, b.forward, t).Normalized();
    frame.right = Lerp(a.right, b.right, t).Normalized();
    frame.up = Cross(frame.forward, frame.right).Normalized();
    frame.curvature = t < 0.5f ? a.curvature : b.curvature;
    frame.bank = engine::Lerp(a.bank, b.bank, t);
    return frame;
}

RoadLine::Near RoadLine::Refine(Vector3 point, size_t nearest) const {
    float station = step * float(nearest);
    for (int round = 0; round < 3; ++round) {
        RoadFrame frame = At(station);
        Vector3 flat{frame.forward.x, 0, frame.forward.z};
        float moved = Dot(point - frame.position, flat.Normalized());
        station = isLoop ? Wrap(station + moved) : std::clamp(station + moved, 0.0f, length);
    }
    RoadFrame frame = At(station);
    Vector3 away = point - frame.position;
    away.y = 0;
    float side = Dot(away, Vector3{frame.right.x, 0, frame.right.z}.Normalized());
    return {station, side, away.Length()};
}

RoadLine::Near RoadLine::NearestTo(Vector3 point) const {
    size_t best = 0;
    float least = std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < frames.size(); i += 4) {
        float x = frames[i].position.x - point.x, z = frames[i].position.z - point.z, distance = x * x + z * z;
        if (distance < least) least = distance, best = i;
    }
    return Refine(point, best);
}

RoadLine::Near RoadLine::NearestTo(Vector3 point, float aroundStation, float reach) const {
    float best = aroundStation, least = std::numeric_limits<float>::infinity();
    for (float station = aroundStation - reach; station <= aroundStation + reach; station += 4) {
        Vector3 away = At(station).position - point;
        away.y = 0;
        if (away.SquaredLength() < least) least = away.SquaredLength(), best = station;
    }
    return Refine(point, size_t(Wrap(best) / step));
}

void RoadLine::Move(Vector3 by) {
    for (RoadFrame& frame : frames) frame.position += by;
}

RoadLine RoadLine::Reversed() const {
    RoadLine other = *this;
    other.frames.assign(frames.rbegin(), frames.rend());
    for (RoadFrame& frame : other.frames) frame.curvature = -frame.curvature, frame.bank = -frame.bank;
    other.stretches.clear();
    for (auto stretch = stretches.rbegin(); stretch != stretches.rend(); ++stretch)
        other.stretches.push_back({length - stretch->to, length - stretch->from, -stretch->curvature});
    other.FindDirections();
    return other;
}

// --- joining two places ---------------------------------------------------------------------------------------------

std::vector<RoadPiece> Connect(MapPlace from, MapPlace to, float radius) {
    std::vector<RoadPiece> best;
    float shortest = std::numeric_limits<float>::infinity();
    Vector3 start{from.x, 0, from.z}, end{to.x, 0, to.z};
    // First and last arc to the right (1) or to the left (-1); the straight touches both circles.
    for (float first : {1.0f, -1.0f})
        for (float last : {1.0f, -1.0f}) {
            Vector3 centers =
                end + Beside(to.heading) * (last * radius) - start - Beside(from.heading) * (first * radius);
            float distance = centers.Length(), offset = (last - first) * radius;  // to the right of the straight
            if (offset == 0 && distance < 0.05f) {                                // one arc does it
                float angle = Repeat((to.heading - from.heading) * first, 360);
                if (angle > 0.05f && angle < 215)
                    return {{.length = angle * degreesToRadians * radius, .turn = angle * first}};
            }
            if (distance < std::fabs(offset) + 0.01f) continue;
            float straight = std::sqrt(distance * distance - offset * offset);
            float heading = (std::atan2(centers.x, centers.z) - std::atan2(offset, straight)) * radiansToDegrees;
            auto turn = [](float by, float side) {
                float angle = Repeat(by * side, 360);
                return angle > 359.9f ? 0 : angle;
            };
            float firstTurn = turn(heading - from.heading, first), lastTurn = turn(to.heading - heading, last);
            float length = straight + (firstTurn + lastTurn) * degreesToRadians * radius;
            if (std::max(firstTurn, lastTurn) > 215 || length >= shortest) continue;
            shortest = length;
            best.clear();
            if (firstTurn > 0.05f)
                best.push_back({.length = firstTurn * degreesToRadians * radius, .turn = firstTurn * first});
            if (straight > 0.05f) best.push_back({.length = straight});
            if (lastTurn > 0.05f)
                best.push_back({.length = lastTurn * degreesToRadians * radius, .turn = lastTurn * last});
        }
    return best;
}

}  // namespace track

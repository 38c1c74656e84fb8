/*
 * Parses the JSON text of a track into a TrackPlan and checks lengths, slopes and joints on the
 * way, with the source line at hand for the message. The constructor at the end drives the work:
 * it wraps the text in a Fields reader and passes nested objects to the helpers above it, which
 * fill their plans from that reader. Road pieces are lists instead of objects, so they are read by
 * position. The loop flag and the line have to be set before the roads are read, because joining
 * and checking the ring depend on them. Values that are not given keep the defaults of the plan
 * structs in most places.
 */
#include "tools/track/TrackPlan.h"

#include <optional>

#include "engine/assets/Json.h"
#include "tools/track/Fields.h"

namespace track {

namespace {

// Position 0 holds the kind, so numbers start at 1. A failed conversion is caught here and
// reported again with the line of the piece, which the conversion itself is not given.
float NumberIn(const engine::ListData& list, size_t position, const char* what) {
    if (position >= list.items.size()) Fail(list.line, std::string("a piece of road without its ") + what);
    try {
        return engine::Convert<float>::From(list.items[position], nullptr);
    } catch (const std::exception&) {
        Fail(list.line, std::string("the ") + what + " of a piece of road is no number");
    }
}

/// ["s", length], ["l", radius, degrees], ["r", radius, degrees], each with { "rise": m, "bank": degrees } behind it.
RoadPiece ReadPiece(const engine::ListData& list, const std::string& kind) {
    RoadPiece piece;
    piece.line = list.line;
    // Index at which the optional object with rise and bank may stand: behind one number for a
    // straight, behind two for a curve.
    size_t extra = 2;
    if (kind == "s") {
        piece.length = NumberIn(list, 1, "length");
    } else if (kind == "l" || kind == "r") {
        float radius = NumberIn(list, 1, "radius"), degrees = NumberIn(list, 2, "degrees");
        if (radius < 15) Fail(list.line, "a curve with a radius of less than 15 m");
        if (degrees <= 0 || degrees > 300) Fail(list.line, "a curve turns by more than 0 and at most 300 degrees");
        // The sign carries the direction, right positive and left negative, while the length uses
        // the plain degrees and stays positive. ["l", 50, 90] gives a turn of -90 and an arc of 50
        // * 1.571 = 78.5 m.
        piece.turn = kind == "r" ? degrees : -degrees;
        piece.length = radius * degrees * engine::degreesToRadians;
        extra = 3;
    } else {
        Fail(list.line, "there is no piece of road \"" + kind + "\", only s, l, r and, at the end, close");
    }
    // Written as a negated comparison so that a length that is not a number fails too; `length <
    // 1` would let it through.
    if (!(piece.length >= 1)) Fail(list.line, "a piece of road is shorter than 1 m");
    if (list.items.size() > extra) {
        Fields fields(list.items[extra], "a piece of road", list.line);
        piece.rise = fields.Get("rise", 0.0f);
        piece.bank = fields.Get("bank", 0.0f);
        fields.Done();
    }
    // Rise counts over the length of the piece, up or down: a straight of 100 m may change its
    // height by 16 m at most.
    if (std::fabs(piece.rise) > piece.length * 0.16f) Fail(list.line, "the road is steeper than 16 %");
    return piece;
}

/// What ["close", { "radius": m, "bank": degrees }] says about the last curves of a road, which others compute.
struct Closing {
    float radius = 0;  ///< m; 0: as narrow as the narrowest curve there is so far
    float bank = 0;    ///< degrees
};

/// The pieces of a road. `close` is there when the last one was ["close"].
std::vector<RoadPiece> ReadRoad(const Value& value, int line, std::optional<Closing>& close) {
    const engine::ListData* list = ListIn(value);
    if (!list) Fail(line, "a road is a list of pieces");
    std::vector<RoadPiece> pieces;
    for (const Value& item : list->items) {
        const engine::ListData* piece = ListIn(item);
        // Null for an entry that is no list, for an empty list and for a first item that is no
        // text, so that one check covers the three cases.
        auto* kind = piece && !piece->items.empty() ? piece->items[0].As<std::string>() : nullptr;
        if (!kind) Fail(piece ? piece->line : list->line, "a piece of road begins with its kind");
        // Stands before the kind is looked at, so a second "close" is refused as well.
        if (close) Fail(piece->line, "nothing follows \"close\"");
        if (*kind != "close") {
            pieces.push_back(ReadPiece(*piece, *kind));
            continue;
        }
        // A bare ["close"] leaves both values at 0, which means the narrowest radius so far and no
        // bank.
        close.emplace();
        if (piece->items.size() < 2) continue;
        Fields fields(piece->items[1], "the last piece of road", piece->line);
        close->radius = fields.Get("radius", 0.0f);
        close->bank = fields.Get("bank", 0.0f);
        // 0 has to pass, as it asks for the computed radius. Negative values fail.
        if (close->radius != 0 && close->radius < 15) fields.Fail("a curve with a radius of less than 15 m");
        fields.Done();
    }
    // Callers may take back() of the result without a check. A road of nothing but "close" ends
    // here too.
    if (pieces.empty()) Fail(list->line, "a road without pieces");
    return pieces;
}

/// Joins the last piece of a ring to its first.
void Close(std::vector<RoadPiece>& pieces, const Closing& closing, int line) {
    // 1000 m is the upper limit as well as the start value: a road of straights alone is closed
    // with curves of 1000 m.
    float radius = 1000, rise = 0;
    for (const RoadPiece& piece : pieces) {
        if (piece.turn != 0) radius = std::min(radius, piece.Radius());
        // Ends up as the height that is still missing to get back to the start, so a road that
        // climbs 6 m in sum leaves -6.
        rise -= piece.rise;
    }
    if (closing.radius > 0) radius = closing.radius;
    // The ring begins at the default place, so the connection runs from the end of the pieces back
    // to there.
    std::vector<RoadPiece> rest = Connect(EndOf(pieces, {}), {}, radius);
    if (rest.empty())
        Fail(line,
             "the road does not come back to where it should end with curves of " + engine::ToText(int(radius)) + " m");
    float length = 0;
    for (const RoadPiece& piece : rest) length += piece.length;
    if (std::fabs(rise) > length * 0.16f)
        Fail(line, "the last stretch would have to rise by " + engine::Fixed(rise, 1) + " m on " +
                       engine::Fixed(length, 0) + " m");
    for (RoadPiece& piece : rest) {
        // Shared out by length, which gives the whole connection one even slope. With -6 m over
        // pieces of 40 and 60 m they get -2.4 and -3.6 m, so the check of the total above holds
        // for each piece.
        piece.rise = rise * piece.length / length;
        if (piece.turn != 0) piece.bank = closing.bank;
        // Computed pieces have no text of their own; they carry the line passed in for later
        // messages.
        piece.line = line;
        pieces.push_back(piece);
    }
}

void ReadRoads(Fields& all, TrackPlan& plan) {
    std::optional<Closing> close;
    plan.main = ReadRoad(all.Find("main"), plan.line, close);
    // Taken before Close() appends its pieces, and used for the messages about the whole road.
    int last = plan.main.back().line;
    if (close && !plan.isLoop) Fail(last, "a track that is no loop is not closed");
    if (close) Close(plan.main, *close, last);
    // Checks rings closed by hand and by Close() alike. The road starts at the origin with heading
    // 0 and height 0, so what is left at its end is the gap; 0.5 m, 0.5 degrees and 0.1 m are
    // tolerated.
    if (plan.isLoop) {
        MapPlace end = EndOf(plan.main, {});
        float rise = 0;
        for (const RoadPiece& piece : plan.main) rise += piece.rise;
        float turned = engine::DeltaAngle(0, end.heading);
        if (std::hypot(end.x, end.z) > 0.5f || std::fabs(turned) > 0.5f || std::fabs(rise) > 0.1f)
            Fail(last, "the ring does not close: " + engine::Fixed(std::hypot(end.x, end.z), 1) + " m, " +
                           engine::Fixed(turned, 1) + " degrees and " + engine::Fixed(rise, 1) +
                           " m of height are missing");
    }
}

// `from` and `to` are read without a default; width and weight fall back to those of BranchPlan.
BranchPlan ReadBranch(Fields& fields) {
    BranchPlan branch;
    branch.from = fields.Get<float>("from");
    branch.to = fields.Get<float>("to");
    branch.width = fields.Get("width", branch.width);
    branch.weight = fields.Get("weight", branch.weight);
    branch.line = fields.Line();
    std::optional<Closing> close;  // a branch always joins the road again by itself
    branch.pieces = ReadRoad(fields.Find("road"), branch.line, close);
    if (branch.to <= branch.from) fields.Fail("it joins the road before it leaves it");
    return branch;
}

BoardPlan ReadBoard(Fields& fields) {
    BoardPlan board;
    board.at = fields.Get<float>("at");
    board.side = fields.Get("side", board.side);
    board.length = fields.Get("length", board.length);
    board.width = fields.Get("width", board.width);
    board.rise = fields.Get("rise", board.rise);
    board.gain = fields.Get("gain", board.gain);
    board.line = fields.Line();
    // The limit follows the length: a board of 12 m may rise by up to 6 m. A flat or falling one
    // is refused.
    if (board.length < 3 || board.rise <= 0 || board.rise > board.length * 0.5f)
        fields.Fail("it is 3 m long at least, and rises by at most half its length");
    return board;
}

PropPlan ReadProp(Fields& fields) {
    PropPlan prop;
    prop.model = fields.Get<std::string>("model");
    if (fields.Has("every")) {
        float every = fields.Get<float>("every");
        // Also keeps the loop below going forward; a step of zero or less would never bring it
        // past `to`.
        if (every < 2) fields.Fail("props stand at least 2 m apart");
        // Both ends count: every 10 from 0 to 35 gives copies at 0, 10, 20 and 30. If `from` lies
        // beyond `to`, the prop has no stations.
        for (float at = fields.Get<float>("from"), to = fields.Get<float>("to"); at <= to; at += every)
            prop.stations.push_back(at);
    } else {
        prop.stations.push_back(fields.Get<float>("at"));
    }
    prop.side = fields.Get("side", 0.0f);
    prop.up = fields.Get("up", 0.0f);
    prop.turn = fields.Get("turn", 0.0f);
    prop.scale = fields.Get("scale", 1.0f);
    prop.isOnGround = fields.Get("ground", true);
    prop.line = fields.Line();
    return prop;
}

void ReadLand(Fields& fields, LandPlan& land) {
    land.seed = fields.Get("seed", land.seed);
    land.hills = fields.Get("hills", land.hills);
    land.mountains = fields.Get("mountains", land.mountains);
    land.water = fields.Get("water", land.water);
    land.trees = fields.Get("trees", land.trees);
    land.houses = fields.Get("houses", land.houses);
    // Direction and distance are read without defaults here, unlike the other fields of the land.
    fields.In("sea", "the sea", [&](Fields& sea) {
        land.seaToward = sea.Get<float>("toward");
        land.seaFrom = sea.Get<float>("from");
    });
}

}  // namespace

TrackPlan::TrackPlan(const std::string& text) {
    Fields all(engine::ParseJson(text), "a track", 1);
    line = all.Line();
    scene = all.Get<std::string>("scene");
    isLoop = all.Get("loop", isLoop);
    // A track that is no loop has one lap, and its "laps" field is not even read.
    laps = isLoop ? all.Get("laps", laps) : 1;
    if (laps < 1) all.Fail("a race has at least one lap");
    all.In("road", "the road", [&](Fields& road) {
        width = road.Get("width", width);
        verge = road.Get("verge", verge);
        wallHeight = road.Get("wall", wallHeight);
        spacing = road.Get("spacing", spacing);
        surface = road.Get("surface", surface);
        if (width < 6 || width > 60) road.Fail("a road is 6 to 60 m wide");
        if (spacing < 10) road.Fail("waypoints stand at least 10 m apart, or cars seem to turn back between them");
    });
    // Needs `line` and `isLoop` from above.
    ReadRoads(all, *this);
    all.ForEach("branches", "a branch", [&](Fields& fields) { branches.push_back(ReadBranch(fields)); });
    all.In("start", "the start", [&](Fields& start) {
        startAt = start.Get("at", startAt);
        lineAt = start.Get("line", lineAt);
        start.In("grid", "the grid", [&](Fields& grid) {
            gridRows = grid.Get("rows", gridRows);
            gridGap = grid.Get("gap", gridGap);
        });
    });
    all.ForEach("looks", "a look", [&](Fields& fields) {
        // Filled by position, so the order has to match the members of LookPlan, with the line
        // before the glare. A missing glare stays zero, for which HasGlare() is false.
        looks.push_back({fields.Get<float>("from"), fields.Get<float>("to"), fields.Get("cube", std::string()),
                         fields.Get("weather", false), fields.Line(), fields.Get("glare", engine::Vector2())});
    });
    all.ForEach("boards", "a jump board", [&](Fields& fields) { boards.push_back(ReadBoard(fields)); });
    all.ForEach("props", "a prop", [&](Fields& fields) { props.push_back(ReadProp(fields)); });
    all.ForEach("details", "a prop", [&](Fields& fields) { details.push_back(ReadProp(fields)); });
    all.In("dead", "the dead zone", [&](Fields& dead) {
        deadBelow = dead.Get("below", deadBelow);
        deadWait = dead.Get("wait", deadWait);
    });
    all.In("land", "the land", [&](Fields& fields) { ReadLand(fields, land); });
    // These four are kept as raw values, without a check of what is inside them.
    environment = all.Find("environment");
    sun = all.Find("sun");
    levels = all.Find("levels");
    guides = all.Find("guides");
    // Comes after the last read; a new field of the track has to be read above it.
    all.Done();
}

}  // namespace track

#include "tools/track/Guides.h"

#include "tools/track/Fields.h"

namespace track {

using namespace engine;

namespace {

constexpr float driftRadius = 100;   ///< m; narrower curves want a drift
constexpr float driftDelay = 12;     ///< m into the curve, or onto the straight
constexpr float nitroStraight = 80;  ///< m; longer ones want nitro

/// One mark every few metres of the first lap, on the inside of narrow curves.
Value MarksText(const Roads& roads, float every) {
    const RoadLine& line = roads.Main().line;
    std::vector<Value> marks;
    float inside = 0;
    for (float driven = 30; driven < line.Length() - 10; driven += every) {
        RoadFrame frame = line.At(roads.startAt + driven), ahead = line.At(roads.startAt + driven + 25);
        bool isDrift = std::fabs(frame.curvature) > 1 / driftRadius;
        float wanted =
            std::fabs(ahead.curvature) < 1e-4f ? 0 : (ahead.curvature > 0 ? 0.22f : -0.22f) * roads.Main().width;
        inside += (wanted - inside) * 0.18f;
        marks.push_back(MapOf({{"position", Numbers(frame.At(inside))},
                               {"normal", FineNumbers(frame.up)},
                               {"forward", FineNumbers(frame.forward)},
                               {"currentDrivingDistance", Number(driven)},
                               {"flagType", isDrift ? "Road_Drift" : "Road_Guide"},
                               {"intensity", 1},
                               {"id", int(marks.size())}}));
    }
    return ListOf(marks);
}

/// Steering into each narrow curve, held for its length, with a touch of the brake for the drift; nitro on long straights.
Value OperationsText(const Roads& roads) {
    const RoadLine& line = roads.Main().line;
    std::vector<Value> operations;
    auto expect = [&](float at, const char* button, const char* voice, float length) {
        operations.push_back(MapOf({{"appearDist", Number(at)},
                                    {"opBtn", button},
                                    {"op", length > 0 ? "Dash" : "Dot"},
                                    {"voice", voice},
                                    {"continueDist", Number(length)}}));
    };
    for (const RoadLine::Stretch& stretch : line.Stretches()) {
        float from = line.IsLoop() ? line.Wrap(stretch.from - roads.startAt) : stretch.from - roads.startAt;
        float length = stretch.to - stretch.from;
        if (from < 20) continue;
        if (std::fabs(stretch.curvature) >= 1 / driftRadius) {
            bool isRight = stretch.curvature > 0;
            expect(from, isRight ? "RightSteer" : "LeftSteer", isRight ? "RightBrake" : "LeftBrake", length * 0.6f);
            expect(from + driftDelay, "Brake", "Null", 0);
        } else if (stretch.curvature == 0 && length >= nitroStraight) {
            expect(from + driftDelay, "Nitro", "Nitro", 0);
        }
    }
    return ListOf(operations);
}

}  // namespace

ObjectText BuildGuide(const std::string& name, const Value& given, const Roads& roads, const TrackPlan& plan) {
    Fields fields(given, "the guide " + name, plan.line);
    float every = fields.Get("every", 8.0f), width = fields.Get("width", 2.4f);
    bool hasOperations = fields.Get("operations", true);
    fields.Done();
    if (every < 2) fields.Fail("marks lie at least 2 m apart");

    // The indicator comes up at the first waypoint, and goes when the car comes by again: it knows one lap.
    RoadFrame start = roads.Main().line.At(roads.startAt + 5);
    ObjectText area("Indicator");
    area.At(start.position, start.Rotation()).Set("tag", "AreaTrigger");
    area.Component(
        "BoxCollider",
        {{"isTrigger", true}, {"size", Numbers({2 * roads.Main().wall, 8, 6})}, {"center", Numbers({0, 3, 0})}});
    auto event = [](const char* what, int times, int lap) {
        return MapOf({{"cond", "Enter"},
                      {"host", "LocalPlayer"},
                      {"totalTriggerCount", times},
                      {"lap", lap},
                      {"mAreaTriggerType", what}});
    };
    area.Component(
        "LevelAreaTrigger",
        {{"triggerEvents", ListOf({event("ActiveOperateIndicate", 1, 0), event("UnActiveOperateIndicate", 0, 1)})}});

    ObjectText guide(name);
    guide.Component(
        "OperateManager",
        {{"showOperateIndicateBar", hasOperations},
         {"operates", hasOperations ? OperationsText(roads) : ListOf({})},
         {"triggerAreas", ListOf({"Indicator"})},
         {"lineDataSet", MarksText(roads, every)},
         {"guideInitHelp", MapOf({{"markWidth", Number(width)}, {"alphaBlendLength", 22}})},
         {"lineObjectPrefab", ListOf({MapOf({{"objPrefab", "levels:GuideMark"}, {"flagType", "Road_Guide"}})})}});
    guide.Child(area);
    return guide;
}

}  // namespace track

#include "tools/pack/riders/RiderFiles.h"

#include <cmath>
#include <set>

#include "engine/assets/Json.h"
#include "engine/base/Curve.h"
#include "engine/render/MeshFile.h"
#include "tools/pack/riders/RiderBuilder.h"
#include "tools/track/SceneText.h"

using namespace engine;
using track::ListOf;
using track::MapOf;
using track::ObjectText;

namespace riders {

namespace {

constexpr float keysPerSecond = 15;

/// An arm's objects have their hinge along z: then no movement of an arm comes near the place where Euler angles jump.
const Quaternion toHinge = Quaternion::Euler(0, -90, 0);

/// How one arm's joints are turned, each seen from the one before.
struct ArmTurns {
    Quaternion shoulder, elbow, wrist;
};

ArmTurns Solve(const RiderArm& arm, Vector3 shoulder) {
    constexpr float upper = RiderJoints::upperArm, lower = RiderJoints::forearm;
    Vector3 way = arm.hand - shoulder;
    float length = std::min(way.Length(), upper + lower - 0.0005f);
    way = way.Normalized();
    float along = (upper * upper + length * length - lower * lower) / (2 * length);
    Vector3 bend = ProjectOnPlane(arm.elbow, way).Normalized();
    Vector3 elbow = way * along + bend * std::sqrt(std::max(0.0f, upper * upper - along * along));
    Vector3 first = elbow.Normalized(), second = (way * length - elbow).Normalized();
    Quaternion above = Quaternion::LookRotation(ProjectOnPlane(-bend, first), -first);
    Quaternion below = Quaternion::LookRotation(ProjectOnPlane(-bend, second), -second);
    Vector3 fingers = arm.fingers.Normalized();
    Quaternion hand = Quaternion::LookRotation(ProjectOnPlane(arm.thumb, fingers), -fingers);
    Quaternion back = toHinge.Inverse();
    return {above * back, toHinge * above.Inverse() * below * back, toHinge * below.Inverse() * hand};
}

Quaternion Mirrored(Quaternion q) { return {q.x, -q.y, -q.z, q.w}; }

/// All numbers of a pose but its grips.
std::vector<float*> NumbersOf(RiderPose& pose) {
    std::vector<float*> numbers;
    for (Vector3* v : {&pose.chest, &pose.head, &pose.left.hand, &pose.left.elbow, &pose.left.fingers, &pose.left.thumb,
                       &pose.right.hand, &pose.right.elbow, &pose.right.fingers, &pose.right.thumb})
        for (float* number : {&v->x, &v->y, &v->z}) numbers.push_back(number);
    return numbers;
}

class RiderFiles {
public:
    RiderFiles(const SourceFile& source, RiderShape& shape)
        : bundle(source.bundle),
          name(source.name.substr(0, source.name.find('.'))),
          shape(shape),
          joints(shape),
          size(shape.height / 1.75f) {}

    std::vector<PackedFile> Make() {
        FindGrips();
        for (size_t i = 0; i < shape.gestures.size(); ++i) AddGesture(shape.gestures[i], ClipName(i));
        AddBreathing();
        PutMesh(name + "_Head", BuildHead(shape), joints.neck);
        PutMesh(name + "_Hair", BuildHair(shape), joints.neck);
        for (const RiderClothes& clothes : shape.clothes) AddModel(clothes);
        return std::move(files);
    }

private:
    std::string ClipName(size_t gesture) const { return name + "_StandShow0" + std::to_string(gesture + 1); }
    void Put(const std::string& file, std::string bytes) { files.push_back({bundle, file, std::move(bytes)}); }
    void PutMesh(const std::string& file, Surface surface, Vector3 joint, bool isMirrored = false) {
        surface.Move(-joint);
        if (isMirrored) surface.Mirror();
        Put(file + ".mesh", WriteMesh(*surface.MakeMesh(size)));
    }

    // --- movement ---

    void FindGrips() {
        for (bool isLeft : {false, true}) {
            auto gripOf = [&](RiderPose& pose) -> std::string& { return (isLeft ? pose.left : pose.right).grip; };
            grips[isLeft].insert(gripOf(shape.stance));
            for (RiderGesture& gesture : shape.gestures)
                for (RiderPose& pose : gesture.poses) {
                    RiderArm& arm = isLeft ? pose.left : pose.right;
                    if (arm.hand == Vector3()) arm = isLeft ? shape.stance.left : shape.stance.right;
                    grips[isLeft].insert(arm.grip);
                }
        }
    }

    struct Turned {
        std::string object;
        Quaternion turn;
    };
    std::vector<Turned> Turns(const RiderPose& pose) const {
        std::vector<Turned> turns = {{"Breath/Chest", Quaternion::Euler(pose.chest)},
                                     {"Breath/Chest/Look/Head", Quaternion::Euler(pose.head)}};
        for (bool isLeft : {false, true}) {
            ArmTurns arm = Solve(isLeft ? pose.left : pose.right, joints.shoulder);
            std::string path = std::string("Breath/Chest/Arm_") + (isLeft ? "L" : "R");
            for (auto [part, turn] :
                 {std::pair{"", arm.shoulder}, {"/Forearm", arm.elbow}, {"/Forearm/Hand", arm.wrist}})
                turns.push_back({path + part, isLeft ? Mirrored(turn) : turn});
        }
        return turns;
    }

    void AddGesture(const RiderGesture& gesture, const std::string& clip) {
        std::vector<RiderPose> poses = {shape.stance};
        poses.insert(poses.end(), gesture.poses.begin(), gesture.poses.end());
        poses.push_back(shape.stance);
        poses.back().time = gesture.length;
        std::vector<Curve> curves;
        for (size_t i = 0; i < NumbersOf(poses[0]).size(); ++i) {
            std::vector<CurveKey> keys;
            for (RiderPose& pose : poses) keys.push_back({pose.time, *NumbersOf(pose)[i]});
            curves.push_back(Curve::Smooth(keys));
        }
        int count = int(std::ceil(gesture.length * keysPerSecond));
        std::vector<std::vector<Value>> keys;
        std::vector<Vector3> last;
        std::vector<Turned> turns;
        for (int k = 0; k <= count; ++k) {
            float time = gesture.length * float(k) / float(count);
            RiderPose pose;
            auto numbers = NumbersOf(pose);
            for (size_t i = 0; i < numbers.size(); ++i) *numbers[i] = curves[i].Evaluate(time);
            turns = Turns(pose);
            keys.resize(turns.size()), last.resize(turns.size());
            for (size_t i = 0; i < turns.size(); ++i) {
                Vector3 angles = turns[i].turn.EulerAngles();
                last[i] +=
                    {DeltaAngle(last[i].x, angles.x), DeltaAngle(last[i].y, angles.y), DeltaAngle(last[i].z, angles.z)};
                keys[i].push_back(ListOf({track::Number(time), track::Number(last[i].x), track::Number(last[i].y),
                                          track::Number(last[i].z)}));
            }
        }
        std::vector<Value> tracks;
        for (size_t i = 0; i < turns.size(); ++i)
            tracks.push_back(MapOf({{"object", turns[i].object}, {"drives", "rotation"}, {"keys", ListOf(keys[i])}}));
        for (bool isLeft : {false, true})
            for (const std::string& grip : grips[isLeft]) {
                if (grips[isLeft].size() < 2) break;
                std::vector<Value> shown;
                for (size_t i = 0; i < poses.size(); ++i) {  // changes on the way from one pose to the next
                    float time = i == 0 ? 0 : (poses[i - 1].time + poses[i].time) / 2;
                    shown.push_back(
                        ListOf({track::Number(time), (isLeft ? poses[i].left : poses[i].right).grip == grip ? 1 : 0}));
                }
                tracks.push_back(MapOf(
                    {{"object", std::string("Breath/Chest/Arm_") + (isLeft ? "L" : "R") + "/Forearm/Hand/" + grip},
                     {"drives", "active"},
                     {"shape", "step"},
                     {"keys", ListOf(shown)}}));
            }
        Put(clip + ".clip.json", WriteJson(MapOf({{"length", gesture.length}, {"tracks", ListOf(tracks)}})));
    }

    /// What never stops: breath, and a look around.
    void AddBreathing() {
        std::vector<Value> breath, look;
        constexpr float length = 12;
        float height = joints.waist.y * size;
        for (int i = 0; i <= 6; ++i)
            breath.push_back(
                ListOf({2.0 * i, track::Number(shape.hipShift * size), i % 2 ? height + 0.0035 : height, 0}));
        for (auto [time, x, y] : {std::tuple{0.0, 0, 0},
                                  {3.0, 0, 0},
                                  {4.2, 1, -7},
                                  {6.4, 1, -6},
                                  {7.4, -1, 5},
                                  {9.4, -1, 4},
                                  {10.6, 0, 0},
                                  {12.0, 0, 0}})
            look.push_back(ListOf({time, x, y, 0}));
        Put(name + "_Breath.clip.json",
            WriteJson(MapOf(
                {{"length", length},
                 {"isLooping", true},
                 {"tracks",
                  ListOf(
                      {MapOf({{"object", "Breath"}, {"drives", "position"}, {"keys", ListOf(breath)}}),
                       MapOf({{"object", "Breath/Chest/Look"}, {"drives", "rotation"}, {"keys", ListOf(look)}})})}})));
    }

    // --- model ---

    static ObjectText Joint(const std::string& object) { return ObjectText(object).Set("layer", "Role"); }
    static ObjectText Shown(const std::string& object, const std::string& mesh) {
        return Joint(object)
            .Component("MeshHolder", {{"mesh", mesh}})
            .Component("MeshRenderer", {{"sharedMaterials", ListOf({"Rider"})}});
    }

    void AddModel(const RiderClothes& clothes) {
        const std::string& model = clothes.name;
        PutMesh(model + "_Legs", BuildLegs(shape, clothes), {});
        PutMesh(model + "_Chest", BuildChest(shape, clothes), joints.waist);
        std::vector<Turned> turns = Turns(shape.stance);
        auto turnOf = [&](const std::string& path) {
            for (Turned& entry : turns)
                if (entry.object == path) return entry.turn;
            return Quaternion();
        };
        ObjectText chest = Shown("Chest", model + "_Chest").At({}, turnOf("Breath/Chest"));
        for (bool isLeft : {false, true}) {
            std::string side = isLeft ? "_L" : "_R", path = "Breath/Chest/Arm" + side;
            Surface upper = BuildUpperArm(shape, clothes), lower = BuildForearm(shape, clothes);
            upper.Turn(toHinge), lower.Turn(toHinge);
            PutMesh(model + "_Arm" + side, upper, {}, isLeft);
            PutMesh(model + "_Forearm" + side, lower, {}, isLeft);
            ObjectText hand =
                Joint("Hand").At(Vector3{0, -RiderJoints::forearm, 0} * size, turnOf(path + "/Forearm/Hand"));
            for (const std::string& grip : grips[isLeft]) {
                std::string mesh = model + "_Hand" + side + "_" + grip;
                PutMesh(mesh, BuildHand(shape, clothes, grip), {}, isLeft);
                hand.Child(
                    Shown(grip, mesh).Set("active", grip == (isLeft ? shape.stance.left : shape.stance.right).grip));
            }
            Vector3 shoulder = joints.shoulder - Vector3{0, joints.waist.y, 0};
            if (isLeft) shoulder.x = -shoulder.x;
            chest.Child(Shown("Arm" + side, model + "_Arm" + side)
                            .At(shoulder * size, turnOf(path))
                            .Child(Shown("Forearm", model + "_Forearm" + side)
                                       .At(Vector3{0, -RiderJoints::upperArm, 0} * size, turnOf(path + "/Forearm"))
                                       .Child(hand)));
        }
        ObjectText head =
            Shown("Head", name + "_Head").At({}, turnOf("Breath/Chest/Look/Head")).Child(Shown("Hair", name + "_Hair"));
        chest.Child(Joint("Look").At((joints.neck - joints.waist) * size).Child(head));

        auto state = [](const std::string& title, const std::string& clip, int layer, std::vector<Value> transitions) {
            std::vector<std::pair<std::string, Value>> fields = {
                {"name", title}, {"layer", layer}, {"transitions", ListOf(std::move(transitions))}};
            if (!clip.empty()) fields.emplace_back("clip", clip);
            return MapOf(std::move(fields));
        };
        std::vector<Value> starts, states;
        for (const char* show : {"StandShow01", "StandShow02"}) starts.push_back(MapOf({{"to", show}, {"when", show}}));
        states.push_back(state("Stand", "", 0, starts));
        for (size_t i = 0; i < 2; ++i)
            states.push_back(state("StandShow0" + std::to_string(i + 1), ClipName(i), 0,
                                   {MapOf({{"to", "Stand"}, {"atEnd", true}})}));
        states.push_back(state("Breath", name + "_Breath", 1, {}));
        ObjectText figure = Joint("Figure").Component("Animator", {{"states", ListOf(states)}});
        figure.Child(Shown("Legs", model + "_Legs"));
        figure.Child(Joint("Shadow")
                         .At({shape.hipShift * size, 0.008f, 0.03f}, Quaternion::Euler(90, 0, 0))
                         .Set("scale", ListOf({0.8, 0.62, 1}))
                         .Component("MeshHolder", {{"mesh", "builtin:shapes/Quad"}})
                         .Component("MeshRenderer", {{"sharedMaterials", ListOf({"RiderShadow"})},
                                                     {"castsShadows", false},
                                                     {"receivesShadows", false}}));
        figure.Child(Joint("Breath").At(joints.waist * size).Child(chest));
        Put(model + ".json", WriteJson(Joint(model).Child(figure).Text()));
    }

    std::string bundle, name;
    RiderShape& shape;
    RiderJoints joints;
    float size;
    std::set<std::string> grips[2];  ///< of the right and the left hand
    std::vector<PackedFile> files;
};

}  // namespace

std::vector<PackedFile> ConvertRider(const SourceFile& source) {
    RiderShape shape = ReadRiderShape(source.bytes);
    return RiderFiles(source, shape).Make();
}

}  // namespace riders

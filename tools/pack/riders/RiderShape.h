// A rider as the file `NAME.rider.json` describes him or her. Lengths are metres of a person 1.75 m tall; the whole
// figure is then scaled to its `height`. Riders stand on y = 0 and look along +z.
//
// What comes in pairs is described once: its points are [outward, upward, forward], and the other side mirrors them.
// Places on the head are shares of its height: 0 is the chin, 1 the crown.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/classes/Describe.h"

namespace riders {

using engine::ClassDescription;
using engine::Color;
using engine::Vector2;
using engine::Vector3;

/// Half the widths of the body, and how strong it is.
struct RiderBuild {
    static void Describe(ClassDescription<RiderBuild>& about);
    float shoulders = 0.17f, chest = 0.15f, waist = 0.125f, hips = 0.16f;
    float depth = 1, bust = 0, belly = 0;  ///< factor; m more at the front
    float limbs = 1, neck = 1, head = 1;   ///< factors
};

struct RiderFace {
    static void Describe(ClassDescription<RiderFace>& about);
    Color skin{0.93f, 0.74f, 0.6f, 1}, eyes{0.3f, 0.2f, 0.13f, 1}, brows{0.15f, 0.1f, 0.08f, 1},
        lips{0.75f, 0.42f, 0.38f, 1};
    float jaw = 1, chin = 1;                                     ///< widths, as factors
    float eyeSize = 1, lashes = 1, browWidth = 1, browTilt = 0;  ///< tilt: how much higher the outer end lies
    float nose = 1, smile = 1;
    Color glasses{0, 0, 0, 0};  ///< see-through: none
};

/// A tapering strand: tails, locks, a bun. Points are shares of the head's height around the middle of the chin's
/// level.
struct RiderStrand {
    static void Describe(ClassDescription<RiderStrand>& about);
    std::vector<Vector3> points;
    std::vector<float> widths;
    float flat = 1;  ///< thickness as a factor of the width
    bool isMirrored = false;
    Color color{0, 0, 0, 0};  ///< see-through: the hair's
};

/// Hair covers the skull from the crown down to an edge, given at the forehead, temple, ear and nape.
struct RiderHair {
    static void Describe(ClassDescription<RiderHair>& about);
    Color color{0.15f, 0.1f, 0.08f, 1};
    std::vector<float> edge{0.8f, 0.66f, 0.45f, 0.1f};
    std::vector<float> volume{0.05f, 0.05f, 0.04f, 0.05f};  ///< thickness at the same places
    float top = 0.05f;                                      ///< thickness on the crown
    float part = 0;                                         ///< the forehead's edge rises towards this side
    float locks = 0.012f;                                   ///< how much the surface is divided into locks
    std::vector<RiderStrand> strands;
    float beard = 0;         ///< thickness
    float beardEdge = 0.3f;  ///< where it ends on the cheeks
};

/// Drawn on clothes: seams, stripes, pockets. A closed convex shape, or a line when it has a width.
struct RiderStroke {
    static void Describe(ClassDescription<RiderStroke>& about);
    std::string on = "chest";    ///< "chest", "legs", "arm", "forearm"
    std::string view = "front";  ///< "front", "back", "side" (from outside)
    std::vector<Vector2>
        points;  ///< [outward, upward], from the side [forward, upward]; along an arm 0 is its upper joint
    float width = 0;
    Color color;
    float gloss = 0.1f;
    bool isMirrored = true;
};

/// One set of clothes; a template of this name is made from it.
struct RiderClothes {
    static void Describe(ClassDescription<RiderClothes>& about);
    std::string name;
    // above
    Color top, sleeves, cuffs, collar;
    float hem = 0.93f, loose = 0.008f, flare = 0;  ///< height; distance to the body, and more of it at the hem
    float sleeveEnd = 2;                           ///< 1 is the elbow, 2 the wrist
    float collarHeight = 0.03f, collarWidth = 0.012f;
    bool hasHood = false;
    // below
    Color trousers;
    float trouserEnd = 0.075f, trouserWidth = 0.008f;
    // hands and feet
    Color gloves{0, 0, 0, 0};  ///< see-through: bare hands
    Color shoes, soles{0.9f, 0.9f, 0.88f, 1}, shafts;
    float shaftHeight = 0.1f;
    float gloss = 0.12f;
    std::vector<RiderStroke> strokes;
};

/// Where one arm is: `hand` is the wrist. In a gesture, an arm without a place for its hand is at ease.
struct RiderArm {
    static void Describe(ClassDescription<RiderArm>& about);
    Vector3 hand;
    Vector3 elbow{0.5f, 0, -1};  ///< the side to which the elbow points
    Vector3 fingers{0, -1, 0.08f}, thumb{-0.25f, 0, 1};
    std::string grip = "relaxed";  ///< "relaxed", "open", "fist", "thumb"
};

struct RiderPose {
    static void Describe(ClassDescription<RiderPose>& about);
    float time = 0;  ///< s from the beginning of the gesture
    RiderArm left, right;
    Vector3 chest, head;  ///< degrees about x, y, z
};

struct RiderFoot {
    static void Describe(ClassDescription<RiderFoot>& about);
    Vector2 at{0.1f, 0};  ///< outward, forward
    float turn = 10;      ///< degrees outward
};

/// Each gesture begins and ends in the stance; its poses are what lies between.
struct RiderGesture {
    static void Describe(ClassDescription<RiderGesture>& about);
    float length = 3;
    std::vector<RiderPose> poses;
};

struct RiderShape {
    static void Describe(ClassDescription<RiderShape>& about);
    float height = 1.75f;
    RiderBuild build;
    RiderFace face;
    RiderHair hair;
    RiderFoot leftFoot, rightFoot;
    float hipShift = 0;  ///< to the right, over the leg that carries
    RiderPose stance;
    std::vector<RiderClothes> clothes;
    std::vector<RiderGesture> gestures;  ///< two: "StandShow01" and "StandShow02"
};

RiderShape ReadRiderShape(const std::string& text);

}  // namespace riders

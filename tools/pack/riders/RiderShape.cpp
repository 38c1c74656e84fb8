#include "tools/pack/riders/RiderShape.h"

#include "engine/assets/Json.h"

using namespace engine;

namespace riders {

void RiderBuild::Describe(ClassDescription<RiderBuild>& about) {
    about.Field("shoulders", &RiderBuild::shoulders);
    about.Field("chest", &RiderBuild::chest);
    about.Field("waist", &RiderBuild::waist);
    about.Field("hips", &RiderBuild::hips);
    about.Field("depth", &RiderBuild::depth);
    about.Field("bust", &RiderBuild::bust);
    about.Field("belly", &RiderBuild::belly);
    about.Field("limbs", &RiderBuild::limbs);
    about.Field("neck", &RiderBuild::neck);
    about.Field("head", &RiderBuild::head);
}
void RiderFace::Describe(ClassDescription<RiderFace>& about) {
    about.Field("skin", &RiderFace::skin);
    about.Field("eyes", &RiderFace::eyes);
    about.Field("brows", &RiderFace::brows);
    about.Field("lips", &RiderFace::lips);
    about.Field("jaw", &RiderFace::jaw);
    about.Field("chin", &RiderFace::chin);
    about.Field("eyeSize", &RiderFace::eyeSize);
    about.Field("lashes", &RiderFace::lashes);
    about.Field("browWidth", &RiderFace::browWidth);
    about.Field("browTilt", &RiderFace::browTilt);
    about.Field("nose", &RiderFace::nose);
    about.Field("smile", &RiderFace::smile);
    about.Field("glasses", &RiderFace::glasses);
}
void RiderStrand::Describe(ClassDescription<RiderStrand>& about) {
    about.Field("points", &RiderStrand::points);
    about.Field("widths", &RiderStrand::widths);
    about.Field("flat", &RiderStrand::flat);
    about.Field("mirrored", &RiderStrand::isMirrored);
    about.Field("color", &RiderStrand::color);
}
void RiderHair::Describe(ClassDescription<RiderHair>& about) {
    about.Field("color", &RiderHair::color);
    about.Field("edge", &RiderHair::edge);
    about.Field("volume", &RiderHair::volume);
    about.Field("top", &RiderHair::top);
    about.Field("part", &RiderHair::part);
    about.Field("locks", &RiderHair::locks);
    about.Field("strands", &RiderHair::strands);
    about.Field("beard", &RiderHair::beard);
    about.Field("beardEdge", &RiderHair::beardEdge);
}
void RiderStroke::Describe(ClassDescription<RiderStroke>& about) {
    about.Field("on", &RiderStroke::on);
    about.Field("view", &RiderStroke::view);
    about.Field("points", &RiderStroke::points);
    about.Field("width", &RiderStroke::width);
    about.Field("color", &RiderStroke::color);
    about.Field("gloss", &RiderStroke::gloss);
    about.Field("mirrored", &RiderStroke::isMirrored);
}
void RiderClothes::Describe(ClassDescription<RiderClothes>& about) {
    about.Field("name", &RiderClothes::name);
    about.Field("top", &RiderClothes::top);
    about.Field("sleeves", &RiderClothes::sleeves);
    about.Field("cuffs", &RiderClothes::cuffs);
    about.Field("collar", &RiderClothes::collar);
    about.Field("hem", &RiderClothes::hem);
    about.Field("loose", &RiderClothes::loose);
    about.Field("flare", &RiderClothes::flare);
    about.Field("sleeveEnd", &RiderClothes::sleeveEnd);
    about.Field("collarHeight", &RiderClothes::collarHeight);
    about.Field("collarWidth", &RiderClothes::collarWidth);
    about.Field("hood", &RiderClothes::hasHood);
    about.Field("trousers", &RiderClothes::trousers);
    about.Field("trouserEnd", &RiderClothes::trouserEnd);
    about.Field("trouserWidth", &RiderClothes::trouserWidth);
    about.Field("gloves", &RiderClothes::gloves);
    about.Field("shoes", &RiderClothes::shoes);
    about.Field("soles", &RiderClothes::soles);
    about.Field("shafts", &RiderClothes::shafts);
    about.Field("shaftHeight", &RiderClothes::shaftHeight);
    about.Field("gloss", &RiderClothes::gloss);
    about.Field("strokes", &RiderClothes::strokes);
}
void RiderArm::Describe(ClassDescription<RiderArm>& about) {
    about.Field("hand", &RiderArm::hand);
    about.Field("elbow", &RiderArm::elbow);
    about.Field("fingers", &RiderArm::fingers);
    about.Field("thumb", &RiderArm::thumb);
    about.Field("grip", &RiderArm::grip);
}
void RiderPose::Describe(ClassDescription<RiderPose>& about) {
    about.Field("time", &RiderPose::time);
    about.Field("left", &RiderPose::left);
    about.Field("right", &RiderPose::right);
    about.Field("chest", &RiderPose::chest);
    about.Field("head", &RiderPose::head);
}
void RiderFoot::Describe(ClassDescription<RiderFoot>& about) {
    about.Field("at", &RiderFoot::at);
    about.Field("turn", &RiderFoot::turn);
}
void RiderGesture::Describe(ClassDescription<RiderGesture>& about) {
    about.Field("length", &RiderGesture::length);
    about.Field("poses", &RiderGesture::poses);
}
void RiderShape::Describe(ClassDescription<RiderShape>& about) {
    about.Field("height", &RiderShape::height);
    about.Field("build", &RiderShape::build);
    about.Field("face", &RiderShape::face);
    about.Field("hair", &RiderShape::hair);
    about.Field("leftFoot", &RiderShape::leftFoot);
    about.Field("rightFoot", &RiderShape::rightFoot);
    about.Field("hipShift", &RiderShape::hipShift);
    about.Field("stance", &RiderShape::stance);
    about.Field("clothes", &RiderShape::clothes);
    about.Field("gestures", &RiderShape::gestures);
}

RiderShape ReadRiderShape(const std::string& text) {
    RegisterClass<RiderBuild>("RiderBuild");
    RegisterClass<RiderFace>("RiderFace");
    RegisterClass<RiderStrand>("RiderStrand");
    RegisterClass<RiderHair>("RiderHair");
    RegisterClass<RiderStroke>("RiderStroke");
    RegisterClass<RiderClothes>("RiderClothes");
    RegisterClass<RiderArm>("RiderArm");
    RegisterClass<RiderPose>("RiderPose");
    RegisterClass<RiderFoot>("RiderFoot");
    RegisterClass<RiderGesture>("RiderGesture");
    RegisterClass<RiderShape>("RiderShape");
    Value parsed = ParseJson(text);
    RiderShape shape;
    FillFields(ClassInfo::Of<RiderShape>(), &shape, WantMap(parsed), nullptr);
    for (RiderArm* arm : {&shape.stance.left, &shape.stance.right})
        if (arm->hand == Vector3())
            arm->hand = {shape.build.shoulders + 0.066f, 0.889f - 0.05f * shape.build.limbs, 0.03f};
    if (shape.clothes.empty()) throw Error("a rider wants clothes");
    if (shape.gestures.size() != 2) throw Error("a rider wants two gestures");
    if (shape.hair.edge.size() != 4 || shape.hair.volume.size() != 4)
        throw Error("\"edge\" and \"volume\" of hair want four numbers: forehead, temple, ear, nape");
    for (const RiderStrand& strand : shape.hair.strands)
        if (strand.points.size() < 2 || strand.points.size() != strand.widths.size())
            throw Error("a strand wants as many widths as points, at least two");
    return shape;
}

}  // namespace riders

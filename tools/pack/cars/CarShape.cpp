/*
 * Turns the JSON text of a car into a CarShape. Each Describe ties the keys of the file to the
 * members of one struct, and ReadCarShape registers these structs, parses the text, fills a
 * default CarShape and then checks it. The checks cover the counts and the index that building the
 * meshes depends on; anything wrong there ends in an Error instead of a half-built car. Names of
 * panes, shapes and views are plain strings that get their meaning only where they are used.
 */
#include "tools/pack/cars/CarShape.h"

#include "engine/assets/Json.h"

using namespace engine;

namespace cars {

void CarLine::Describe(ClassDescription<CarLine>& about) { about.Field("points", &CarLine::points); }
void CarPost::Describe(ClassDescription<CarPost>& about) {
    about.Field("base", &CarPost::base);
    about.Field("top", &CarPost::top);
    // Not checked on reading: AddCabin treats an unknown name as body.
    about.Field("pane", &CarPost::pane);
}
void CarWheelShape::Describe(ClassDescription<CarWheelShape>& about) {
    about.Field("front", &CarWheelShape::front);
    about.Field("rear", &CarWheelShape::rear);
    about.Field("track", &CarWheelShape::track);
    about.Field("face", &CarWheelShape::face);
    about.Field("radius", &CarWheelShape::radius);
    about.Field("width", &CarWheelShape::width);
    about.Field("arch", &CarWheelShape::arch);
}
void CarRim::Describe(ClassDescription<CarRim>& about) {
    about.Field("spokes", &CarRim::spokes);
    about.Field("spokeWidth", &CarRim::spokeWidth);
    about.Field("flare", &CarRim::flare);
    about.Field("gap", &CarRim::gap);
    about.Field("dish", &CarRim::dish);
    about.Field("size", &CarRim::size);
    about.Field("color", &CarRim::color);
    about.Field("lip", &CarRim::lip);
}
void CarDetail::Describe(ClassDescription<CarDetail>& about) {
    // An unknown name is no error, AddDetail makes a box of it.
    about.Field("shape", &CarDetail::shape);
    about.Field("at", &CarDetail::at);
    about.Field("size", &CarDetail::size);
    about.Field("rotation", &CarDetail::rotation);
    about.Field("taper", &CarDetail::taper);
    about.Field("bevel", &CarDetail::bevel);
    about.Field("points", &CarDetail::points);
    about.Field("color", &CarDetail::color);
    about.Field("gloss", &CarDetail::gloss);
    // From here on the keys differ from the member names, so renaming a member does not touch the
    // car files, but renaming a key does.
    about.Field("painted", &CarDetail::isPainted);
    about.Field("mirrored", &CarDetail::isMirrored);
    about.Field("far", &CarDetail::isFarVisible);
}
void CarVariant::Describe(ClassDescription<CarVariant>& about) { about.Field("details", &CarVariant::details); }
void CarStroke::Describe(ClassDescription<CarStroke>& about) {
    // A wrong view is noticed only when the stroke is drawn, where InPicture throws.
    about.Field("view", &CarStroke::view);
    about.Field("points", &CarStroke::points);
    about.Field("round", &CarStroke::round);
    about.Field("width", &CarStroke::width);
    about.Field("color", &CarStroke::color);
    about.Field("tint", &CarStroke::isTint);
    about.Field("glows", &CarStroke::glows);
}
void CarDecal::Describe(ClassDescription<CarDecal>& about) { about.Field("strokes", &CarDecal::strokes); }
void CarShape::Describe(ClassDescription<CarShape>& about) {
    about.Field("wheel", &CarShape::wheel);
    about.Field("lines", &CarShape::lines);
    about.Field("topLine", &CarShape::topLine);
    about.Field("bonnet", &CarShape::bonnet);
    about.Field("bonnetLine", &CarShape::bonnetLine);
    about.Field("posts", &CarShape::posts);
    about.Field("windowBulge", &CarShape::windowBulge);
    about.Field("roofCrown", &CarShape::roofCrown);
    about.Field("crease", &CarShape::crease);
    about.Field("mirrors", &CarShape::mirrors);
    about.Field("trim", &CarShape::trim);
    about.Field("covers", &CarShape::covers);
    about.Field("spoilers", &CarShape::spoilers);
    about.Field("rims", &CarShape::rims);
    about.Field("paintwork", &CarShape::paintwork);
    about.Field("decals", &CarShape::decals);
    about.Field("mounts", &CarShape::mounts);
}

CarShape ReadCarShape(const std::string& text) {
    // Structs that others hold are registered before their holders, and CarShape last; all of them
    // come before FillFields. A new struct used in the file needs its line here as well as a
    // Describe.
    RegisterClass<CarLine>("CarLine");
    RegisterClass<CarPost>("CarPost");
    RegisterClass<CarWheelShape>("CarWheelShape");
    RegisterClass<CarRim>("CarRim");
    RegisterClass<CarDetail>("CarDetail");
    RegisterClass<CarVariant>("CarVariant");
    RegisterClass<CarStroke>("CarStroke");
    RegisterClass<CarDecal>("CarDecal");
    RegisterClass<CarShape>("CarShape");
    Value parsed = ParseJson(text);
    CarShape shape;
    FillFields(ClassInfo::Of<CarShape>(), &shape, WantMap(parsed), nullptr);
    if (shape.lines.size() < 4) throw Error("a car wants at least four lines");
    for (const CarLine& line : shape.lines)
        if (line.points.size() < 2) throw Error("each line wants at least two points");
    if (shape.topLine < 1 || shape.topLine >= int(shape.lines.size())) throw Error("\"topLine\" names no line");
    // AddCabin takes the first and last post and AddSeats the one at half the count, so three is
    // the least that gives a post between the ends.
    if (shape.posts.size() < 3) throw Error("a car wants at least three posts");
    return shape;
}

}  // namespace cars

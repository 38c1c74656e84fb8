/*
 * Turns a map with one entry into a mesh: the key picks the maker, the value gives the size.
 */
#include "engine/assets/ShapeFile.h"

#include "engine/assets/Json.h"
#include "engine/classes/Convert.h"
#include "engine/render/MeshShapes.h"

namespace engine {

std::shared_ptr<Mesh> ReadShape(std::string_view text) {
    Value parsed = ParseJson(text);
    const Container& map = WantMap(parsed);
    if (map.Count() != 1) throw Error("a shape is one of box, sphere, cylinder, quad and ground");
    std::string kind = *map.KeyAt(0).As<std::string>();
    Value size = map.At(0);
    if (kind == "box") return MakeBox(Convert<Vector3>::From(size, nullptr));
    if (kind == "sphere") return MakeSphere(float(NumberOf(size)));
    // Whatever is neither box nor sphere must carry two numbers, even a kind that fails below.
    Vector2 two = Convert<Vector2>::From(size, nullptr);
    // A radius of 2 still passes 16, one of 2.5 passes 64.
    if (kind == "cylinder") return MakeCylinder(two.x, two.y, two.x > 2 ? 64 : 16);
    if (kind == "quad") return MakeQuad(two.x, two.y);
    if (kind == "ground") return MakeGround(two.x, two.y, 8);
    throw Error("there is no shape " + kind);
}

}  // namespace engine

// How surfaces and screen passes are computed. One file holds numbered passes; each set of keywords is compiled once.
//
//     @queue 3000                      // opaque below 3000
//     @blend alpha                     // off, alpha, add, premultiplied, multiply; or two numbers
//     @depthwrite off
//     @keywords WETNESS_ON             // each becomes a #define while a material has it on
//     uniform vec4 _Color; // = 1 1 1 1
//     uniform sampler2D _MainTex;      // = white
//     @pass
//     @fragment
//     void main() { color = texture(_MainTex, uv) * _Color; }
//
// What stands before the first pass belongs to all. `@vertex` may be left out: then the mesh is drawn where its object
// stands. The declared uniforms are the properties that materials can ask for. Prelude.glsl names what is always there.
// The renderer itself sets the keywords PLAIN, where a material has no "_MainTex", and LIGHT_MAP.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"
#include "engine/render/DeviceCopy.h"

namespace engine {

template <class>
class ClassDescription;

enum class BlendFactor {
    Zero = 0,
    One = 1,
    DestinationColor = 2,
    SourceColor = 3,
    SourceAlpha = 5,
    OneMinusSourceColor = 6,
    OneMinusSourceAlpha = 10
};
enum class CullMode { None = 0, Front = 1, Back = 2 };

struct DrawState {
    int queue = 2000;
    BlendFactor source = BlendFactor::One, destination = BlendFactor::Zero;
    bool writesDepth = true, testsDepth = true;
    CullMode cull = CullMode::Back;
    float depthOffset = 0;  ///< positive pulls surfaces that lie on others towards the camera
};

class Shader final : public Asset {
public:
    static void Describe(ClassDescription<Shader>& about);

    struct Property {
        int id;
        std::string name, type;
        Vector4 value;        ///< unless a material sets its own
        std::string texture;  ///< "white", "black", "gray", "bump"
    };
    struct Pass {
        std::string vertex, fragment;  ///< without the common part; an empty vertex part means the usual one
        DrawState state;
        std::map<std::string, std::string> tags;
    };

    /// By the name it was added under, "Unlit/Transparent"; null when there is none.
    static std::shared_ptr<Shader> Find(std::string_view name);
    static std::shared_ptr<Shader> FromText(std::string name, const std::string& text);
    static void Add(std::shared_ptr<Shader> shader);

    bool HasProperty(std::string_view property) const;
    uint32_t KeywordBit(std::string_view keyword) const;  ///< 0 when it knows no such keyword
    int PassCount() const { return int(passes.size()); }
    bool IsSupported() const;  ///< compiles here

    // as read from the file
    std::string common;
    std::vector<Property> properties;
    std::vector<std::string> keywords;  ///< at most 32
    std::vector<Pass> passes;

    mutable DeviceCopy copy;
};

/// Names of material values as small numbers.
int PropertyId(std::string_view name);
const std::string& PropertyName(int id);

}  // namespace engine

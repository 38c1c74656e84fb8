/*
 * Reads shader texts, keeps the shaders by name and numbers the names of their properties.
 * FromText goes through a text once: lines that start with `@` change the state, the tags or the
 * piece being filled, and the others are added to that piece and searched for uniforms. Find fills
 * an empty table with the built-in shaders, then looks there, and at last tries the assets. The
 * tables live inside functions, so they exist at the first use, whatever the order of static
 * initialisation.
 */
#include "engine/render/Shader.h"

#include <unordered_map>

#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/BuiltInShaders.h"
#include "engine/render/Device.h"

namespace engine {

namespace {
// An id is the index into `names`, whose pointers lead to the keys of `ids`. An unordered_map
// doesn't move its keys when it grows, so they stay valid as long as nothing is erased.
struct Names {
    std::unordered_map<std::string, int, KeyHash<std::string>, std::equal_to<>> ids;
    std::vector<const std::string*> names;
};
Names& AllNames() {
    static Names names;
    return names;
}

std::map<std::string, std::shared_ptr<Shader>, std::less<>>& Added() {
    static std::map<std::string, std::shared_ptr<Shader>, std::less<>> shaders;
    return shaders;
}

std::vector<std::string> Words(std::string_view line) {
    std::vector<std::string> words;
    // Several spaces in a row leave no empty words, so the word counts tested by the callers hold.
    for (std::string& word : Split(line, ' '))
        if (!Trim(word).empty()) words.push_back(Trim(word));
    return words;
}

void ReadBlend(DrawState& state, const std::vector<std::string>& words) {
    struct Named {
        const char* name;
        BlendFactor source, destination;
    };
    static constexpr Named known[] = {
        {"off", BlendFactor::One, BlendFactor::Zero},
        {"alpha", BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha},
        {"add", BlendFactor::SourceAlpha, BlendFactor::One},
        {"premultiplied", BlendFactor::One, BlendFactor::OneMinusSourceAlpha},
        {"multiply", BlendFactor::DestinationColor, BlendFactor::Zero},
    };
    // Two numbers are values of BlendFactor: `@blend 5 10` is the same as `@blend alpha`. What
    // can't be read as a number becomes One for the source and Zero for the destination.
    if (words.size() == 3) {
        state.source = BlendFactor(ParseInt(words[1]).value_or(1));
        state.destination = BlendFactor(ParseInt(words[2]).value_or(0));
    }
    // An unknown name matches nothing and leaves the state as it was.
    for (const Named& named : known)
        if (words.size() == 2 && words[1] == named.name)
            state.source = named.source, state.destination = named.destination;
}

/// "uniform vec4 _Color; // = 1 1 1 1"
std::optional<Shader::Property> ReadProperty(const std::string& line) {
    std::vector<std::string> words = Words(line);
    // The type must be the second word and the name the third; a word between `uniform` and the
    // type would be taken for the type.
    if (words.size() < 3 || words[0] != "uniform") return {};
    Shader::Property property;
    property.type = words[1];
    // Cuts off what follows the name: `_Color;` gives `_Color` and `_Points[4]` gives `_Points`.
    property.name = words[2].substr(0, words[2].find_first_of("; ["));
    property.id = PropertyId(property.name);
    if (size_t at = line.find("// ="); at != std::string::npos) {
        std::vector<std::string> values = Words(std::string_view(line).substr(at + 4));
        // Fills x, y, z and w through one pointer, which needs them to lie in this order without
        // gaps. `// = 1 0.5` sets x and y only; `// = white` stops at its first word and names a
        // texture.
        float* to = &property.value.x;
        for (size_t i = 0; i < values.size() && i < 4; ++i) {
            auto number = ParseNumber(values[i]);
            if (!number) {
                property.texture = values[i];
                break;
            }
            to[i] = float(*number);
        }
    }
    return property;
}

void ReadState(DrawState& state, const std::vector<std::string>& words) {
    // Only `what` is a reference; `value` is a string of its own. `words` must not be empty.
    const std::string &what = words[0], value = words.size() > 1 ? words[1] : "";
    if (what == "@queue") state.queue = int(ParseInt(value).value_or(2000));
    if (what == "@blend") ReadBlend(state, words);
    if (what == "@depthwrite") state.writesDepth = value != "off";
    if (what == "@depthtest") state.testsDepth = value != "off";
    // Anything but `off` and `front` culls the back.
    if (what == "@cull")
        state.cull = value == "off" ? CullMode::None : value == "front" ? CullMode::Front : CullMode::Back;
    if (what == "@depthoffset") state.depthOffset = float(ParseNumber(value).value_or(0));
}
}  // namespace

int PropertyId(std::string_view name) {
    Names& all = AllNames();
    // A name keeps its number while the program runs, in whichever shader it appears. Numbers
    // follow the order of first use, 0, 1, 2, so they may differ in the next run and shouldn't be
    // stored.
    if (auto known = all.ids.find(name); known != all.ids.end()) return known->second;
    auto added = all.ids.emplace(name, int(all.names.size())).first;
    all.names.push_back(&added->first);
    return added->second;
}
// An id that was never given out, negative ones included, makes `at` throw.
const std::string& PropertyName(int id) { return *AllNames().names.at(size_t(id)); }

void Shader::Describe(ClassDescription<Shader>& about) {
    about.ForScripts();
    about.Property("name", [](Shader& self) { return self.name; });
    about.Property("isSupported", &Shader::IsSupported);
    about.StaticOperation("Find", [](std::string name) { return Find(name); });
}

std::shared_ptr<Shader> Shader::FromText(std::string name, const std::string& text) {
    auto shader = std::make_shared<Shader>();
    shader->name = std::move(name);
    // `state` and `tags` collect what stands before the first pass. Each pass starts with a copy,
    // so `@blend add` inside one pass doesn't touch the next.
    DrawState state;
    std::map<std::string, std::string> tags;
    // Points to the piece that receives the lines. Adding a pass may move the earlier ones in
    // memory, so it must be set anew after each push_back.
    std::string* into = &shader->common;
    // Line numbers stay those of the file in every piece, so that the compiler's messages point there.
    int number = 0;
    for (const std::string& line : Split(text, '\n')) {
        ++number;
        // Only an `@` in the first column counts; an indented one is source text.
        std::vector<std::string> words = line.starts_with('@') ? Words(line) : std::vector<std::string>();
        if (words.empty()) {
            *into += line + '\n';
            if (auto property = ReadProperty(Trim(line))) shader->properties.push_back(*property);
            continue;
        }
        bool isInPass = !shader->passes.empty();
        // Takes the rest of the line behind the five characters of `@name`, so a name may contain
        // spaces.
        if (words[0] == "@name" && words.size() > 1) shader->name = Trim(line.substr(5));
        else if (words[0] == "@keywords")
            shader->keywords.insert(shader->keywords.end(), words.begin() + 1, words.end());
        else if (words[0] == "@tag" && words.size() > 2)
            (isInPass ? shader->passes.back().tags : tags)[words[1]] = words[2];
        else if (words[0] == "@pass") {
            shader->passes.push_back({.state = state, .tags = tags});
            // Source right after `@pass` is fragment code until `@vertex` or `@fragment` says
            // otherwise.
            into = &shader->passes.back().fragment;
        } else if (words[0] == "@vertex" || words[0] == "@fragment") {
            // Without a `@pass` before it, the first piece opens a pass itself. Later pieces go
            // into the newest pass.
            if (!isInPass) shader->passes.push_back({.state = state, .tags = tags});
            Pass& pass = shader->passes.back();
            into = words[0] == "@vertex" ? &pass.vertex : &pass.fragment;
            *into = "#line " + std::to_string(number + 1) + "\n";
            continue;
        } else ReadState(isInPass ? shader->passes.back().state : state, words);
        *into += '\n';
    }
    // KeywordBit gives each keyword a bit of a 32-bit number, so a 33rd would have none.
    if (shader->keywords.size() > 32) throw Error("shader \"" + shader->name + "\" has more than 32 keywords");
    if (shader->passes.empty()) throw Error("shader \"" + shader->name + "\" has no pass");
    return shader;
}

void Shader::Add(std::shared_ptr<Shader> shader) {
    // A shader of the same name is replaced in the table; those who hold the old one keep it.
    if (shader) Added()[shader->name] = shader;
}

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
    auto& added = Added();
    if (added.empty())
        for (const BuiltInShader& built : BuiltInShaders()) Add(FromText(built.name, built.text));
    if (auto found = added.find(name); found != added.end()) return found->second;
    std::shared_ptr<Shader> loaded;
    Guarded("loading a shader", [&] { loaded = Assets::LoadBuiltIn<Shader>("shaders/" + std::string(name)); });
    // A failure isn't remembered, so the next Find for this name tries to load again. A success is
    // kept under the name asked for, whatever the shader calls itself.
    if (loaded) added[std::string(name)] = loaded;
    return loaded;
}

bool Shader::HasProperty(std::string_view property) const {
    for (const Property& own : properties)
        if (own.name == property) return true;
    return false;
}

uint32_t Shader::KeywordBit(std::string_view keyword) const {
    for (size_t i = 0; i < keywords.size(); ++i)
        if (keywords[i] == keyword) return 1u << i;
    return 0;
}

bool Shader::IsSupported() const {
    Device* device = CurrentDevice();
    // Without a device nothing can be compiled, and the shader counts as supported, so
    // CheckMaterial still makes materials.
    return !device || device->Compiles(*this);
}

}  // namespace engine

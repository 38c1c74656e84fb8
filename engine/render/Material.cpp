/*
 * Joins a shader with the values, keywords, tags and queue that a material sets over it. Values
 * lie in a list searched by property id; the setters go through Slot, which adds a missing entry,
 * and the vector getters fall back to the defaults that the shader declares. State lays the
 * material's queue, blending and depth writing over those of a pass. KeywordBits turns keyword
 * names into a mask in the order of the shader's list and keeps it until the keywords or the
 * shader change.
 */
#include "engine/render/Material.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/render/Texture.h"

namespace engine {

void Material::Describe(ClassDescription<Material>& about) {
    about.ForScripts();
    about.Property(
        "name", [](Material& self) { return self.name; }, [](Material& self, std::string name) { self.name = name; });
    // This and "mainTexture" work on the entries "_Color" and "_MainTex", so scripts see the same
    // values here as through GetColor and GetTexture.
    about.Property("color", &Material::MainColor, &Material::SetMainColor);
    about.Property("mainTexture", &Material::MainTexture, &Material::SetMainTexture);
    about.Property("shader", &Material::Shader, &Material::SetShader);
    about.Property("renderQueue", &Material::RenderQueue, &Material::SetRenderQueue);
    about.Operation("HasProperty", [](Material& self, std::string name) { return self.HasProperty(name); });
    about.Operation("GetFloat", [](Material& self, std::string name) { return self.GetFloat(name); });
    about.Operation("GetInt", [](Material& self, std::string name) { return self.GetInt(name); });
    about.Operation("GetColor", [](Material& self, std::string name) { return self.GetColor(name); });
    about.Operation("GetVector", [](Material& self, std::string name) { return self.GetVector(name); });
    about.Operation("GetTexture", [](Material& self, std::string name) { return self.GetTexture(name); });
    about.Operation("SetFloat", [](Material& self, std::string name, float value) { self.SetFloat(name, value); });
    about.Operation("SetInt", [](Material& self, std::string name, int value) { self.SetInt(name, value); });
    about.Operation("SetColor", [](Material& self, std::string name, Color value) { self.SetColor(name, value); });
    about.Operation("SetVector", [](Material& self, std::string name, Vector4 value) { self.SetVector(name, value); });
    about.Operation("SetTexture", [](Material& self, std::string name, std::shared_ptr<Texture> value) {
        self.SetTexture(name, value);
    });
    about.Operation("EnableKeyword", [](Material& self, std::string keyword) { self.SetKeyword(keyword, true); });
    about.Operation("DisableKeyword", [](Material& self, std::string keyword) { self.SetKeyword(keyword, false); });
    about.Operation("IsKeywordEnabled", [](Material& self, std::string keyword) { return self.HasKeyword(keyword); });
}

Material::Material(std::shared_ptr<engine::Shader> shader) : shader(std::move(shader)) {
    // Needs `this->`: the parameter of the same name has been moved from and is empty by now.
    if (this->shader) name = this->shader->name;
}

// Each call gives a new material, so its values can be changed without touching others. With an
// unknown shader the material also takes the name of the substitute.
std::shared_ptr<Material> Material::Make(std::string_view shaderName) {
    auto found = engine::Shader::Find(shaderName);
    if (!found) {
        Log::Warning("no shader \"" + std::string(shaderName) + "\"");
        found = engine::Shader::Find("Unlit/Texture");
    }
    return std::make_shared<Material>(found);
}

std::shared_ptr<Material> Material::MakePlainUi() { return Make("UI/Default"); }

// The copy shares the shader and the textures, but later changes to its values do not reach this
// one.
std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>(shader);
    copy->name = name;
    copy->CopyValuesFrom(*this);
    return copy;
}

void Material::CopyValuesFrom(const Material& other) {
    entries = other.entries;
    // Copying the entries copied just pointers. Textures stay shared, while matrices are
    // duplicated here.
    for (Entry& entry : entries)
        if (entry.matrix) entry.matrix = std::make_shared<Matrix4>(*entry.matrix);
    keywords = other.keywords;
    tags = other.tags;
    renderQueue = other.renderQueue;
    // The mask was computed from the keywords that have just been replaced.
    areBitsKnown = false;
}

void Material::SetShader(std::shared_ptr<engine::Shader> newShader) {
    shader = std::move(newShader);
    // Bits are numbered by the shader's own list, so the same keywords can give another mask now.
    // Values and keywords stay.
    areBitsKnown = false;
}

// The pointer leads into the vector: adding an entry, as the setters may, can make it invalid.
const Material::Entry* Material::Find(int id) const {
    for (const Entry& entry : entries)
        if (entry.id == id) return &entry;
    return nullptr;
}

// Use the reference at once, as the setters do; the next new entry may move the list.
Material::Entry& Material::Slot(std::string_view valueName) {
    int id = PropertyId(valueName);
    for (Entry& entry : entries)
        if (entry.id == id) return entry;
    return entries.emplace_back(Entry{.id = id});
}

// Floats, ints and colours are read through here too: a float is the x of its vector. The order is
// own entry, shader default, empty vector.
Vector4 Material::GetVector(std::string_view valueName) const {
    int id = PropertyId(valueName);
    if (const Entry* entry = Find(id)) return entry->value;
    if (shader)
        for (const engine::Shader::Property& property : shader->properties)
            if (property.id == id) return property.value;
    return {};
}
Color Material::GetColor(std::string_view valueName) const {
    Vector4 v = GetVector(valueName);
    return {v.x, v.y, v.z, v.w};
}
// Has no fallback to the shader: a texture that was not set is null.
std::shared_ptr<Texture> Material::GetTexture(std::string_view valueName) const {
    const Entry* entry = Find(PropertyId(valueName));
    return entry ? entry->texture : nullptr;
}

void Material::SetVector(std::string_view valueName, Vector4 value) { Slot(valueName).value = value; }
void Material::SetMatrix(std::string_view valueName, const Matrix4& value) {
    Slot(valueName).matrix = std::make_shared<Matrix4>(value);
}
void Material::SetTexture(std::string_view valueName, std::shared_ptr<Texture> texture) {
    Slot(valueName).texture = std::move(texture);
}

bool Material::HasKeyword(std::string_view keyword) const {
    return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}
void Material::SetKeyword(std::string_view keyword, bool isOn) {
    // Keeps a keyword from being listed twice, and spares the mask when nothing changes.
    if (HasKeyword(keyword) == isOn) return;
    if (isOn) keywords.emplace_back(keyword);
    else std::erase(keywords, keyword);
    areBitsKnown = false;
}

// Bit i stands for the shader's keyword i: with A, B and C declared and A and C on, the mask is 1
// + 4 = 5. Keywords that the shader does not declare add nothing. The mask has room for 32.
uint32_t Material::KeywordBits() const {
    if (areBitsKnown || !shader) return keywordBits;
    keywordBits = 0;
    for (size_t i = 0; i < shader->keywords.size(); ++i)
        if (HasKeyword(shader->keywords[i])) keywordBits |= 1u << i;
    areBitsKnown = true;
    return keywordBits;
}

// An own tag wins even when its text is empty; after that the first pass that has the tag decides.
std::string Material::Tag(const std::string& tag) const {
    if (auto own = tags.find(tag); own != tags.end()) return own->second;
    if (!shader) return {};
    for (const engine::Shader::Pass& pass : shader->passes)
        if (auto found = pass.tags.find(tag); found != pass.tags.end()) return found->second;
    return {};
}

// Any override from 0 up counts. Otherwise the first pass speaks for the whole shader, which must
// have one; without a shader it is 2000.
int Material::RenderQueue() const {
    return renderQueue >= 0 ? renderQueue : shader ? shader->passes[0].state.queue : 2000;
}

// Needs a shader and a pass number within its list.
DrawState Material::State(int pass) const {
    // Looked up once and then compared as numbers, which spares a search by name at each call.
    static const int source = PropertyId("_SrcBlend"), destination = PropertyId("_DstBlend"),
                     depthWrite = PropertyId("_ZWrite");
    DrawState state = shader->passes[size_t(pass)].state;
    state.queue = RenderQueue();
    // These settings arrive as floats in x: the blend factors are cut to whole numbers, and depth
    // is written above 0.5.
    for (const Entry& entry : entries) {
        if (entry.id == source) state.source = BlendFactor(int(entry.value.x));
        else if (entry.id == destination) state.destination = BlendFactor(int(entry.value.x));
        else if (entry.id == depthWrite) state.writesDepth = entry.value.x > 0.5f;
    }
    return state;
}

}  // namespace engine

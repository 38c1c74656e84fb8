/*
 * Teaches Assets to make textures, shaders and materials from the bytes of bundle files.
 * AddRenderAssetReaders registers a reader for each file extension, and it has to run before the
 * first such asset is loaded. The reader of materials hands over to ReadMaterial, which asks
 * Assets in turn for the shader and textures that the JSON names, so loading one material can set
 * off further loads.
 */
#include "engine/render/AssetReaders.h"

#include <nlohmann/json.hpp>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace engine {

namespace {
template <class T>
std::shared_ptr<T> FromBundle(const std::string& bundle, const std::string& asset) {
    // "scenes/harbour:sky" is cut at the first colon into bundle "scenes/harbour" and asset "sky".
    // Without a colon the asset is sought in the bundle of the file that names it, or among the
    // built-in ones when that bundle is empty.
    size_t colon = asset.find(':');
    if (colon != std::string::npos) return Assets::Load<T>(asset.substr(0, colon), asset.substr(colon + 1));
    return bundle.empty() ? Assets::LoadBuiltIn<T>(asset) : Assets::Load<T>(bundle, asset);
}

// A lone 0.8 becomes (0.8, 0, 0, 0). Array entries after the fourth are ignored, and writing
// through a pointer to x needs Vector4 to keep its floats side by side.
Vector4 NumbersOf(const nlohmann::json& value) {
    if (!value.is_array()) return {value.get<float>(), 0, 0, 0};
    Vector4 numbers;
    float* to = &numbers.x;
    for (size_t i = 0; i < value.size() && i < 4; ++i) to[i] = value[i].get<float>();
    return numbers;
}
}  // namespace

std::shared_ptr<Material> ReadMaterial(const std::string& bundle, const std::string& name, const std::string& text) {
    try {
        // The last argument lets material files contain comments.
        nlohmann::json file = nlohmann::json::parse(text, nullptr, true, true);
        std::string shaderName = file.value("shader", "World");
        // A shader already known by name wins over an asset of the same name in the bundle.
        auto shader = Shader::Find(shaderName);
        if (!shader) shader = FromBundle<Shader>(bundle, shaderName);
        if (!shader) throw Error("there is no shader \"" + shaderName + "\"");
        auto material = std::make_shared<Material>(shader);
        material->name = name;
        for (auto& [property, value] : file.value("values", nlohmann::json::object()).items()) material->SetVector(property, NumbersOf(value));
        for (auto& [property, texture] : file.value("textures", nlohmann::json::object()).items()) {
            auto found = FromBundle<Texture>(bundle, texture.get<std::string>());
            if (!found) throw Error("there is no texture \"" + texture.get<std::string>() + "\"");
            material->SetTexture(property, found);
        }
        for (auto& keyword : file.value("keywords", nlohmann::json::array())) material->SetKeyword(keyword.get<std::string>(), true);
        for (auto& [tag, value] : file.value("tags", nlohmann::json::object()).items()) material->SetOverrideTag(tag, value.get<std::string>());
        if (file.contains("queue")) material->SetRenderQueue(file["queue"].get<int>());
        return material;
    } catch (const std::exception& problem) {
        throw Error("material " + bundle + ":" + name + ": " + problem.what());
    }
}

void AddRenderAssetReaders() {
    for (const char* extension : {".png", ".jpg", ".tga"})
        Assets::AddReader(extension, ClassInfo::Of<Texture>(), [](const std::string& bundle, const std::string& name, std::string bytes) {
            auto texture = Texture::FromPicture(bytes);
            if (!texture) throw Error("picture " + bundle + ":" + name + " can't be read");
            texture->name = name;
            return texture;
        });
    Assets::AddReader(".shader", ClassInfo::Of<Shader>(), [](const std::string&, const std::string& name, std::string bytes) {
        return Shader::FromText(name, bytes);
    });
    Assets::AddReader(".material", ClassInfo::Of<Material>(), [](const std::string& bundle, const std::string& name, std::string bytes) {
        return ReadMaterial(bundle, name, bytes);
    });
}

}  // namespace engine

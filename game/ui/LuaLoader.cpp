#include "game/ui/LuaLoader.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "game/core/Logger.h"

namespace {
constexpr const char* folderOfScripts = "lua/lua";
constexpr const char* lastResort = "lua/game";
}  // namespace

std::optional<std::string> LuaLoader::ReadFile(const std::string& name) const {
    size_t slash = name.rfind('/');
    bool hasFolder = slash != std::string::npos && slash >= 1;
    std::string bundle = folderOfScripts, file = name;
    if (hasFolder) {
        bundle += "_" + ReplaceAll(ToLower(name.substr(0, slash)), "/", "_");
        file = name.substr(slash + 1);
    }
    if (!file.ends_with(".lua")) file += ".lua";

    auto text = ReadAsset(bundle, file);
    if (!text) text = ReadAsset(lastResort, name);
    if (!text) Logger::Logs("lua file:" + name + " load failed!", LogType::Error);
    return text;
}

std::optional<std::string> LuaLoader::ReadAsset(const std::string& assetBundle, const std::string& assetName) {
    if (!Assets::HasBundle(assetBundle)) return std::nullopt;
    auto asset = Assets::Load<TextAsset>(assetBundle, assetName);
    return asset ? std::optional(asset->bytes) : std::nullopt;
}

void LuaLoader::UnloadBundles() const {
    for (const char* bundle : {"lua/lua", "lua/lua_game", lastResort}) Assets::Unload(bundle);
}

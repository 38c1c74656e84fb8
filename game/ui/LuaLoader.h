#pragma once

#include <optional>
#include <string>

/// Finds script text in the bundles. "game/LoadingConfig" is LoadingConfig.lua of the bundle lua/lua_game, "Main" is
/// Main.lua of lua/lua; what is not there is tried under its exact name in lua/game.
class LuaLoader {
public:
    bool beZip = true;  ///< scripts come from bundles

    std::optional<std::string> ReadFile(const std::string& name) const;
    /// Nothing, without a log line, when there is no such asset.
    static std::optional<std::string> ReadAsset(const std::string& assetBundle, const std::string& assetName);
    void UnloadBundles() const;  ///< those that scripts were read from
};

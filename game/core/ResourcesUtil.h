#pragma once

#include <memory>
#include <string>

#include "engine/assets/Assets.h"

namespace engine {
class Texture;
}

/// Built-in resources: always there, outside the bundles. Missing ones are null.
class ResourcesUtil {
public:
    static std::string GetCarPrefabPathByID(int carID) { return "Cars/prefabs/" + std::to_string(carID); }
    static std::shared_ptr<engine::Texture> LoadTexture(const std::string& strPath);
    static std::shared_ptr<engine::Template> LoadPrefab(const std::string& strPath);
    static std::shared_ptr<engine::TextAsset> LoadTextAsset(const std::string& strPath);
    static std::shared_ptr<engine::AssetLoad> LoadSceneAsync(const std::string& strPath);  ///< an asset of any kind
    /// From a bundle after all; null when a name is empty.
    static std::shared_ptr<engine::Template> LoadPrefabBundle(const std::string& assetBundleName,
                                                              const std::string& assetName);

    /// Runs a program with its own arguments, without a shell, and waits for its end. True when it ended well.
    static bool processCommand(const std::string& command, const std::string& workDir, const std::string& argument);
};

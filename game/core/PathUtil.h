#pragma once

#include <string>

/// Folders of the program, and how the names of its bundles begin.
class PathUtil {
public:
    static std::string GetStreamingAssetsPath();  ///< read only
    static std::string GetPersistentDataPath();   ///< the player's own
    static std::string GetConfigPath() { return GetStreamingAssetsPath() + "/Config/"; }
    static std::string GetSettingPath() { return GetPersistentDataPath() + "/Setting/"; }
    static std::string GetAppAssetBundlePath() { return GetPersistentDataPath() + "/AssetBundles/"; }
    static std::string GetDeviceAssetBundlePath() { return GetAppAssetBundlePath(); }

    static std::string GetUIAssetBundlePath() { return "ui/"; }
    static std::string GetUITextureAssetBundlePath() { return "ui/texture/"; }
    static std::string GetUISpriteAssetBundlePath() { return "ui/images/"; }
    static std::string GetTextureAssetBundlePath() { return "texture/"; }
    static std::string GetCarAssetBundlePath() { return "car/"; }
    static std::string GetConfigAssetBundlePath() { return "config/"; }
    static std::string GetSceneAssetBundlePath() { return "scenes/"; }
};

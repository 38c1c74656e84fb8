// The one door through which the game loads assets from bundles.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/Assets.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

namespace engine {
class Scene;
}

enum class AssetType { UI = 0, UITEXTURE = 1, TEXTURE = 2, CAR = 3, CONFIG = 4, SCENE = 5, DEFAULT = 6, SPRITE = 7 };

class AssetManager final : public Singleton<AssetManager> {
public:
    template <class T>
    using LoadResDoneCallback = std::function<void(const std::string& resName, std::shared_ptr<T> resObj)>;
    using OnLoadFinished = Delegate<std::shared_ptr<Asset>>;
    using OnSceneLoaded = std::function<void(const std::string& levelName, Scene& scene)>;

    static void Describe(ClassDescription<AssetManager>& about);

    void Init();
    static void CheckCollect();

    /// Calls back exactly once, on a later frame; at once with null when there is no such bundle. Gives null then, else
    /// something that a routine can wait for.
    template <class T>
    static std::shared_ptr<AssetLoad> LoadAssetAsync(const std::string& assetBundleName, const std::string& assetName,
                                                     LoadResDoneCallback<T> callback) {
        return Assets::LoadLater<T>(assetBundleName, assetName,
                                    [assetName, callback = std::move(callback)](std::shared_ptr<T> asset) {
                                        if (callback) callback(assetName, std::move(asset));
                                    });
    }
    /// Null when it is missing.
    template <class T>
    static std::shared_ptr<T> LoadAsset(const std::string& assetBundleName, const std::string& assetName) {
        return Assets::Load<T>(assetBundleName, assetName);
    }
    static void UnLoadAssetBundle(const std::string& assetBundleName) { Assets::Unload(assetBundleName); }
    /// The callback may be missing; it is not called when there is no such scene.
    static void LoadScene(const std::string& assetBundleName, const std::string& levelName, bool isAdditive,
                          OnSceneLoaded callback);

    // for scripts, which name the kind of asset: "GameObject", "Texture2D", "Texture", "TextAsset", "Material", "Shader"
    static void LoadAssetAsync(const std::string& assetBundleName, const std::string& assetName,
                               const std::string& type, OnLoadFinished callback);
    static std::shared_ptr<Asset> LoadAsset(const std::string& assetBundleName, const std::string& assetName,
                                            const std::string& type);
    static const ClassInfo& GetAssetTypeByName(const std::string& strName);  ///< any asset for an unknown name

    static std::string GetAssetBundlePath(AssetType type);
    static std::string GetWholeAssetBundlePath();

private:
    static inline double collectTime = 0;
};

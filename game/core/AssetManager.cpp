#include "game/core/AssetManager.h"

#include "engine/classes/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/core/PathUtil.h"
#include "game/core/SceneHost.h"

void AssetManager::Describe(ClassDescription<AssetManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &AssetManager::instance);
    about.Operation("Init", &AssetManager::Init);
    about.StaticOperation("CheckCollect", &AssetManager::CheckCollect);
    about.StaticOperation("UnLoadAssetBundle", &AssetManager::UnLoadAssetBundle);
    about.StaticOperation("LoadAssetAsync",
                          [](const std::string& bundle, const std::string& asset, const std::string& type,
                             OnLoadFinished callback) { LoadAssetAsync(bundle, asset, type, std::move(callback)); });
    about.StaticOperation("LoadAsset", [](const std::string& bundle, const std::string& asset,
                                          const std::string& type) { return LoadAsset(bundle, asset, type); });
    about.StaticOperation("GetAssetTypeByName", [](const std::string& name) { return GetAssetTypeByName(name).name; });
    about.StaticOperation("GetWholeAssetBundlePath", &AssetManager::GetWholeAssetBundlePath);
}

namespace {

constexpr double collectSeconds = 60;

/// Null for a name outside the kinds that scripts may ask for.
const ClassInfo* AssetTypeOf(const std::string& name) {
    if (name == "GameObject") return &ClassInfo::Of<Template>();
    if (name == "Texture2D" || name == "Texture") return &ClassInfo::Of<Texture>();
    if (name == "TextAsset") return &ClassInfo::Of<TextAsset>();
    if (name == "Material") return &ClassInfo::Of<Material>();
    if (name == "Shader") return &ClassInfo::Of<Shader>();
    return nullptr;
}

Routine WaitForScene(std::shared_ptr<SceneLoad> load, AssetManager::OnSceneLoaded callback) {
    co_await load;
    if (callback) callback(load->SceneName(), Scenes::Active());
}

}  // namespace

void AssetManager::Init() { collectTime = Time::RealTime(); }

void AssetManager::CheckCollect() {
    if (Time::RealTime() - collectTime > collectSeconds) collectTime = Time::RealTime();
}

void AssetManager::LoadScene(const std::string& /*assetBundleName*/, const std::string& levelName, bool /*isAdditive*/,
                             OnSceneLoaded callback) {
    if (auto load = Scenes::Load(levelName))
        SceneHost::Instance()->StartRoutine(WaitForScene(load, std::move(callback)));
}

void AssetManager::LoadAssetAsync(const std::string& assetBundleName, const std::string& assetName,
                                  const std::string& type, OnLoadFinished callback) {
    const ClassInfo* known = AssetTypeOf(type);
    if (!Assets::HasBundle(assetBundleName)) {
        Log::Error("AssetBundle load failed! AssetBundleName : " + assetBundleName + ", AssetName : " + assetName);
        return callback(nullptr);
    }
    Assets::LoadLater(assetBundleName, assetName, GetAssetTypeByName(type),
                      [=](std::shared_ptr<Asset> asset) { callback(known ? std::move(asset) : nullptr); });
}

std::shared_ptr<Asset> AssetManager::LoadAsset(const std::string& assetBundleName, const std::string& assetName,
                                               const std::string& type) {
    const ClassInfo* known = AssetTypeOf(type);
    return known ? Assets::Load(assetBundleName, assetName, *known) : nullptr;
}

const ClassInfo& AssetManager::GetAssetTypeByName(const std::string& strName) {
    const ClassInfo* known = AssetTypeOf(strName);
    return known ? *known : ClassInfo::Of<Asset>();
}

std::string AssetManager::GetAssetBundlePath(AssetType type) {
    switch (type) {
        case AssetType::UI: return PathUtil::GetUIAssetBundlePath();
        case AssetType::UITEXTURE: return PathUtil::GetUITextureAssetBundlePath();
        case AssetType::TEXTURE: return PathUtil::GetTextureAssetBundlePath();
        case AssetType::CAR: return PathUtil::GetCarAssetBundlePath();
        case AssetType::CONFIG: return PathUtil::GetConfigAssetBundlePath();
        case AssetType::SCENE: return PathUtil::GetSceneAssetBundlePath();
        case AssetType::SPRITE: return PathUtil::GetUISpriteAssetBundlePath();
        case AssetType::DEFAULT: break;
    }
    return "";
}

std::string AssetManager::GetWholeAssetBundlePath() {
    return PathUtil::GetStreamingAssetsPath() + "/AssetBundles/Linux";
}

// Builds templates and scenes from their authored form; content/README.md describes it.
#pragma once

#include <memory>
#include <string>

#include "engine/assets/Assets.h"

namespace engine {

/// A scene's objects below one root, and what surrounds them.
class SceneAsset final : public Asset {
public:
    std::shared_ptr<Template> objects;
    std::shared_ptr<Container> environment;  ///< fields of Environment; may be null
    std::string bundle;
};

std::shared_ptr<Template> ReadTemplate(const std::string& bundle, const std::string& name, const std::string& text);
std::shared_ptr<SceneAsset> ReadScene(const std::string& bundle, const std::string& name, const std::string& text);

/// Finds assets for fields that name them: "asset" in `bundle`, "bundle:asset" in another.
class AssetResolver : public Resolver {
public:
    explicit AssetResolver(std::string bundle) : bundle(std::move(bundle)) {}
    Object* FindObject(const std::string& path, const ClassInfo& type) const override;
    std::shared_ptr<void> FindAsset(const std::string& name, const ClassInfo& type) const override;

private:
    std::string bundle;
};

}  // namespace engine

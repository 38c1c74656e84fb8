// Stands in until the assets are built, so that everything that loads something links: every load fails at once. All of
// it is weak and gives way; to be removed with the arrival of the real ones.
#include "engine/assets/Assets.h"

namespace engine {

__attribute__((weak)) std::shared_ptr<Asset> Assets::Load(const std::string&, const std::string&, const ClassInfo&) {
    return nullptr;
}

__attribute__((weak)) std::shared_ptr<AssetLoad> Assets::LoadLater(const std::string&, const std::string&,
                                                                   const ClassInfo&,
                                                                   std::function<void(std::shared_ptr<Asset>)> done) {
    if (done) done(nullptr);
    return nullptr;
}

__attribute__((weak)) std::shared_ptr<Asset> Assets::LoadBuiltIn(const std::string&, const ClassInfo&) {
    return nullptr;
}

__attribute__((weak)) void Assets::Unload(const std::string&) {}

}  // namespace engine

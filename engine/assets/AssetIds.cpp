#include "engine/assets/Assets.h"

namespace engine {

// Stands in until bundles can be read; whoever adds that removes this file. An archive with a weak and a strong
// definition in two object files may link the weak one.
__attribute__((weak)) int Asset::NextId() {
    static int last = 0;
    return ++last;
}
__attribute__((weak)) std::shared_ptr<Asset> Assets::Load(const std::string&, const std::string&, const ClassInfo&) { return nullptr; }
__attribute__((weak)) std::shared_ptr<Asset> Assets::LoadBuiltIn(const std::string&, const ClassInfo&) { return nullptr; }
__attribute__((weak)) std::shared_ptr<AssetLoad> Assets::LoadLater(const std::string&, const std::string&, const ClassInfo&,
                                                                   std::function<void(std::shared_ptr<Asset>)> done) {
    if (done) done(nullptr);
    return nullptr;
}
__attribute__((weak)) void Assets::Unload(const std::string&) {}
__attribute__((weak)) void Assets::AddReader(const std::string&, const ClassInfo&, Reader) {}

}  // namespace engine

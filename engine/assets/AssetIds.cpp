#include "engine/assets/Assets.h"

namespace engine {

// Weak: gives way to the one that comes with the rest of the assets.
__attribute__((weak)) int Asset::NextId() {
    static int last = 0;
    return ++last;
}
__attribute__((weak)) std::shared_ptr<Asset> Assets::Load(const std::string&, const std::string&, const ClassInfo&) { return nullptr; }
__attribute__((weak)) std::shared_ptr<Asset> Assets::LoadBuiltIn(const std::string&, const ClassInfo&) { return nullptr; }
__attribute__((weak)) void Assets::AddReader(const std::string&, const ClassInfo&, Reader) {}

}  // namespace engine

/*
 * Makes textures to draw into and lends temporary ones from one pool. GetTemporary takes a
 * matching entry out of it or makes a new texture; ReleaseTemporary puts it back with the current
 * frame number, and DropUnused lets go of entries that waited too long. Clearing and freeing need
 * a current device and do nothing without one.
 */
#include "engine/render/RenderTexture.h"

#include "engine/classes/Describe.h"
#include "engine/render/Device.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {
struct Pooled {
    std::shared_ptr<RenderTexture> texture;
    int frame;  ///< when it came back
};
std::vector<Pooled> pool;
constexpr int framesKept = 120;
}  // namespace

void RenderTexture::Describe(ClassDescription<RenderTexture>& about) {
    about.Base<Texture>();
    about.ForScripts();
    about.Operation("Clear", &RenderTexture::Clear);
    about.Operation("Destroy", &RenderTexture::Destroy);
}

RenderTexture::RenderTexture(int width, int height, int depthBits, TargetFormat format)
    : depthBits(depthBits), format(format) {
    // A width of 0 becomes 1, and 10000 becomes 8192.
    this->width = std::clamp(width, 1, 8192);
    this->height = std::clamp(height, 1, 8192);
    isRepeated = hasMipMaps = false;
}

std::shared_ptr<RenderTexture> RenderTexture::GetTemporary(int width, int height, int depthBits, TargetFormat format) {
    for (size_t i = 0; i < pool.size(); ++i) {
        const RenderTexture& candidate = *pool[i].texture;
        if (candidate.width != width || candidate.height != height || candidate.depthBits != depthBits ||
            candidate.format != format)
            continue;
        // The entry leaves the pool with its texture, so the next caller can't be given the same
        // one.
        auto found = std::move(pool[i].texture);
        pool.erase(pool.begin() + i);
        return found;
    }
    return std::make_shared<RenderTexture>(width, height, depthBits, format);
}

void RenderTexture::ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture) {
    if (!texture) return;
    // A second entry for one texture would hand it to two callers at once.
    for (const Pooled& pooled : pool)
        if (pooled.texture == texture) return;
    // The last user may have changed these, and GetTemporary hands the texture on as it is.
    texture->isSmooth = true;
    texture->isRepeated = texture->hasMipMaps = false;
    pool.push_back({texture, Time::FrameCount()});
}

void RenderTexture::DropUnused() {
    // A texture released in frame 100 survives a call in frame 220 and goes in frame 221.
    std::erase_if(pool, [](const Pooled& pooled) { return Time::FrameCount() - pooled.frame > framesKept; });
}
void RenderTexture::DropPool() { pool.clear(); }

void RenderTexture::Clear(Color color) {
    Device* device = CurrentDevice();
    if (!device) return;
    device->SetTarget({this, nullptr, {0, 0, float(width), float(height)}});
    device->Clear(color, true);
}

void RenderTexture::Discard() {}  // a hint: the next clear does the work

void RenderTexture::Destroy() {
    if (HasDevice()) CurrentDevice()->Free(*this);
}

std::shared_ptr<Texture> RenderTexture::ReadBack() const {
    auto picture = std::make_shared<Texture>(width, height);
    picture->hasMipMaps = false;
    picture->isRepeated = false;
    if (Device* device = CurrentDevice()) picture->SetPixels(device->Read(this, width, height));
    return picture;
}

}  // namespace engine

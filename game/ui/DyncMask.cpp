#include "game/ui/DyncMask.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <cstdlib>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/classes/Describe.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RawImage.h"

namespace {

constexpr auto pollingPeriod = std::chrono::milliseconds(50);

/// Shared by all masks.
struct Wipe {
    std::atomic<float> target = 0;   ///< the share asked for
    std::atomic<int> version = 0;    ///< grows with each new picture
    std::mutex lock;                 ///< guards the two below
    std::vector<Color32> pixels = std::vector<Color32>(DyncMask::size * DyncMask::size);
    float percent = 0;               ///< the share that they show
    std::jthread worker;
    int maskCount = 0;  ///< the last one ends the worker
};

Wipe& Shared() {
    static Wipe wipe;
    return wipe;
}

void Compute(Wipe& wipe) {
    std::scoped_lock guard(wipe.lock);
    wipe.percent = wipe.target;
    for (int i = 0; i < DyncMask::size; ++i)
        for (int j = 0; j < DyncMask::size; ++j)
            wipe.pixels[i * DyncMask::size + j] = DyncMask::IsLit(i, j, wipe.percent) ? Color32(255, 255, 255, 255) : Color32(0, 0, 0, 0);
    ++wipe.version;
}

void Work(std::stop_token stop) {
    Wipe& wipe = Shared();
    std::mutex sleeping;
    std::condition_variable_any alarm;
    while (!stop.stop_requested()) {
        if (wipe.percent != wipe.target) Compute(wipe);
        std::unique_lock guard(sleeping);
        alarm.wait_for(guard, stop, pollingPeriod, [] { return false; });
    }
}

}  // namespace

void DyncMask::Describe(ClassDescription<DyncMask>& about) { about.Operation("ReCalcMask", &DyncMask::ReCalcMask); }

void DyncMask::OnCreate() {
    maskTex = std::make_shared<Texture>(size, size, Color32(0, 0, 0, 0));
    maskTex->hasMipMaps = maskTex->isRepeated = false;
    if (Ref<RawImage> image = GetComponent<RawImage>()) image->SetTexture(maskTex);
    ++Shared().maskCount;
}

void DyncMask::OnEnabled() {
    if (!Shared().worker.joinable()) Shared().worker = std::jthread(Work);
}

void DyncMask::ReCalcMask(float curpercent) {
    if (maskTex) Shared().target = curpercent;
}

void DyncMask::OnFrame() {
    Wipe& wipe = Shared();
    if (shownVersion == wipe.version) return;
    std::scoped_lock guard(wipe.lock);
    shownVersion = wipe.version;
    maskTex->SetPixels(wipe.pixels);
}

void DyncMask::OnDestroyed() {
    if (--Shared().maskCount == 0) Shared().worker = {};  // asks it to stop and waits for it
}

bool DyncMask::IsLit(int row, int column, float percent) {
    constexpr int middle = size / 2;
    float angle = percent * 360;
    if (percent == 0) return false;
    if (percent == 1 || (row == middle && column == middle)) return true;
    if (angle < 90 && (column > middle || row >= middle)) return false;
    if (angle < 180 && column >= middle) return false;
    if (angle < 270 && row <= middle && column > middle) return false;
    float across = std::abs(column - middle), up = std::abs(row - middle);
    float at = std::atan(row < middle ? across / up : up / across) * 57.29578f;
    if (row > middle && column < middle) at += 90;
    if (row > middle && column > middle) at = 270 - at;
    if (row < middle && column > middle) at = 360 - at;
    return at >= 0 && at <= angle;
}

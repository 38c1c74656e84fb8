#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Camera;
class RenderTexture;
}  // namespace engine

/// Photos of cars for the garage's lists.
class ShotPhoto {
public:
    static void AddTexture() {}  ///< looks for the photos of all cars
    static Ref<Camera> GetShotCamera() { return nullptr; }
    static void UploadPNG(const std::shared_ptr<RenderTexture>& /*picture*/, int /*carType*/) {
    }  ///< keeps and saves it

    static inline std::vector<RoutineHandle> saveShotCoroutine;  ///< photos being taken
};

#pragma once

#include <memory>
#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

namespace engine {
class Camera;
class Texture;
}  // namespace engine

/// Keeps what the main camera sees, without any view, as a picture in the data folder.
class CameraScreenshot final : public Singleton<CameraScreenshot> {
public:
    static void Describe(ClassDescription<CameraScreenshot>& about);
    static std::string File();

    std::string Capture();                                              ///< gives the file, or nothing when it failed
    std::shared_ptr<Texture> CaptureCamera(Camera& camera, Rect rect);  ///< pixels; null when it can't be kept
};

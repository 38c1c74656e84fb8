// For the renderer: tells every hook that a camera is about to draw its object.
#pragma once

namespace engine {

class Camera;
void TellDrawHooks(Camera& camera);

}  // namespace engine

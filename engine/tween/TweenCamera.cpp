#include "engine/render/Camera.h"
#include "engine/tween/PropertyTween.h"

namespace engine {

Tween::Handle Tweens::FieldOfView(Camera& camera, float toDegrees, float seconds) {
    return Make<float, Camera>(
        camera, [](Camera& c) { return c.fieldOfView; }, [](Camera& c, float degrees) { c.fieldOfView = degrees; },
        toDegrees, seconds);
}

}  // namespace engine

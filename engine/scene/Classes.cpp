#include "engine/EngineClasses.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"

namespace engine {

void RegisterSceneClasses() {
    RegisterClass<Curve>("Curve");
    RegisterClass<Object>("Object");
    RegisterClass<SceneObject>("SceneObject");
    RegisterClass<Transform>("Transform");
    RegisterClass<RectTransform>("RectTransform");
    RegisterClass<Component>("Component");
}

}  // namespace engine

/*
 * Enters the scene types into the class registry under fixed names and describes which static
 * members of Time scripts can reach.
 */
#include "engine/EngineClasses.h"
#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {

void Time::Describe(ClassDescription<Time>& about) {
    // The strings are what scripts see, so renaming a C++ method leaves scripts working as long as
    // its string stays. Apart from scale, the properties come with a getter only.
    about.ForScripts();
    about.StaticProperty("frameTime", &Time::FrameTime);
    about.StaticProperty("unscaledFrameTime", &Time::UnscaledFrameTime);
    about.StaticProperty("gameTime", &Time::GameTime);
    about.StaticProperty("realTime", &Time::RealTime);
    about.StaticProperty("frameCount", &Time::FrameCount);
    about.StaticProperty("scale", &Time::Scale, &Time::SetScale);
    about.StaticOperation("SetPaused", &Time::SetPaused);
}

void RegisterSceneClasses() {
    RegisterClass<Curve>("Curve");
    RegisterClass<Object>("Object");
    RegisterClass<SceneObject>("SceneObject");
    RegisterClass<Transform>("Transform");
    RegisterClass<RectTransform>("RectTransform");
    RegisterClass<Component>("Component");
    RegisterClass<Time>("Time");
}

}  // namespace engine

#include "game/appearance/CarGlassReflection.h"

void CarGlassReflection::Init(SceneObject&) {}
void CarGlassReflection::Update() {}
void CarGlassReflection::ToggleDynamicEnvMap(bool) {}
void CarGlassReflection::Clear() {}

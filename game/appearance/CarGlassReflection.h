#pragma once

namespace engine { class SceneObject; }

class CarGlassReflection {
public:
    void Init(engine::SceneObject&) {}
    void Update() {}
    void Clear() {}
    void ToggleDynamicEnvMap(bool) {}
};

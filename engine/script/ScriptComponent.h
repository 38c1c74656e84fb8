// A component written in Lua. The module gives a table; each component gets an instance of it:
//
//     local Spinner = { speed = 90 }
//     function Spinner:OnFrame(seconds)
//         self.transform.localEulerAngles = self.transform.localEulerAngles + Vector3(0, self.speed * seconds, 0)
//     end
//     return Spinner
//
// `self.object`, `self.transform` and `self.component` are there from the start. Functions that are missing are skipped.
#pragma once

#include <memory>
#include <string>

#include "engine/classes/Value.h"
#include "engine/scene/Component.h"

namespace engine {

class ScriptState;

class ScriptComponent final : public Component {
public:
    static void Describe(ClassDescription<ScriptComponent>& about);

    std::string module;  ///< as for `require`; must be set before the object becomes active

    Value Self() const { return self ? Value(self) : Value(); }  ///< the instance's table; none before creation
    /// Calls a function of the instance; none when it is missing.
    Value Call(const std::string& function, std::vector<Value> arguments = {});

    /// The state that components run in: the first that was made.
    static ScriptState* state;

    void OnCreate() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    std::shared_ptr<ScriptValue> self, onFixedStep, onFrame, onLateFrame;
};

}  // namespace engine

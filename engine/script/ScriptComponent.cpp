/*
 * Ties a component's life to an instance table in Lua. `OnCreate` loads the module, builds the
 * instance and looks up the functions for steps and frames; it needs `state` and `module` to be
 * set. Other events go by name through `Call`, and `OnDestroyed` lets go of everything.
 */
#include "engine/script/ScriptComponent.h"

#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"
#include "engine/script/ScriptState.h"

namespace engine {

ScriptState* ScriptComponent::state = nullptr;

void ScriptComponent::Describe(ClassDescription<ScriptComponent>& about) {
    about.Field("module", &ScriptComponent::module);
    about.ForScripts();
    about.Property("self", &ScriptComponent::Self);
}

Value ScriptComponent::Call(const std::string& function, std::vector<Value> arguments) {
    if (!self) return {};
    // The function is looked up in the instance's `class` each time, so one replaced there takes
    // effect at the next call.
    auto found = Convert<std::shared_ptr<ScriptValue>>::From(self->Get("class"), nullptr);
    Value called = found ? found->Get(function) : Value();
    auto* script = called.As<std::shared_ptr<ScriptValue>>();
    if (!script) return {};
    // The instance goes first, as in a call with a colon.
    arguments.insert(arguments.begin(), Value(self));
    return (*script)->Call(arguments);
}

void ScriptComponent::OnCreate() {
    if (!state) throw Error("no scripts run, so " + module + " cannot either");
    Value type = state->Require(module);
    auto* table = type.As<std::shared_ptr<ScriptValue>>();
    if (!table || (*table)->IsFunction()) throw Error("the module " + module + " gives no table");
    // The instance falls back on the module's table for what it lacks, so defaults are shared
    // until an instance sets its own.
    Value make = state
                     ->Run(R"(return function(class, component)
        local self = { class = class, component = component, object = component.object, transform = component.transform }
        return setmetatable(self, { __index = class })
    end)",
                           "component")
                     .front();
    Value arguments[] = {type, Ref<Object>(this)};
    self = *state->Call(make, arguments).front().As<std::shared_ptr<ScriptValue>>();

    auto function = [&](const char* name) {
        return Convert<std::shared_ptr<ScriptValue>>::From((*table)->Get(name), nullptr);
    };
    // These are looked up once to spare a search every frame; replacing them in the module later
    // does not affect this component.
    onFixedStep = function("OnFixedStep");
    onFrame = function("OnFrame");
    onLateFrame = function("OnLateFrame");
    Call("OnCreate");
}

void ScriptComponent::OnEnabled() { Call("OnEnabled"); }
void ScriptComponent::OnStart() { Call("OnStart"); }
void ScriptComponent::OnFixedStep() {
    if (onFixedStep) onFixedStep->Call({Value(self), double(Time::FixedStep())});
}
void ScriptComponent::OnFrame() {
    if (onFrame) onFrame->Call({Value(self), double(Time::FrameTime())});
}
void ScriptComponent::OnLateFrame() {
    if (onLateFrame) onLateFrame->Call({Value(self), double(Time::FrameTime())});
}
void ScriptComponent::OnDisabled() { Call("OnDisabled"); }
void ScriptComponent::OnDestroyed() {
    Call("OnDestroyed");
    // From here on `Call` gives none and the step functions do nothing.
    self = onFixedStep = onFrame = onLateFrame = nullptr;
}

}  // namespace engine

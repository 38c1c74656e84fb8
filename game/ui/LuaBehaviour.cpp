#include "game/ui/LuaBehaviour.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/core/AudioCommon.h"
#include "game/core/RaceState.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

using AudioSounds::AudioCommon;

namespace {

/// The object's control of that kind. Null, with a log line, when a script addresses something else.
template <class T>
T* ControlOf(SceneObject* go, const LuaBehaviour::Function& fn, const char* operation) {
    if (!go || !fn || fn->IsGone()) return nullptr;
    if (Ref<T> control = go->GetComponent<T>()) return control.Get();
    Log::Error(std::string(operation) + ": " + go->Name() + " has no " + ClassInfo::Of<T>().name);
    return nullptr;
}

/// Hands on what an event brings, with the control's object first.
template <class... Args>
auto Handler(SceneObject* go, LuaBehaviour::Function fn) {
    return [object = Ref<Object>(go), fn](Args... args) {
        fn->Call({Value(object), Convert<std::decay_t<Args>>::To(args, Value())...});
    };
}

template <class Functions>
void ReleaseAll(Functions& functions) {
    for (auto& [id, fn] : functions) fn->Release();
    functions.clear();
}

}  // namespace

void LuaBehaviour::CallModule(const char* function, std::vector<Value> arguments) const {
    ScriptState* lua = LuaManager::instance()->GetLuaState();
    if (lua) lua->Call(lua->Find(moduleName + "." + function), arguments);
}

void LuaBehaviour::OnCreate() {
    moduleName = Owner().Name();
    CallModule("Awake", {Ref<Object>(&Owner())});
    AudioCommon::PlaySoundOnObj(&Owner());
}

void LuaBehaviour::OnStart() { CallModule("Start"); }

void LuaBehaviour::OnEnabled() {
    CallModule("OnEnable");
    UIManager::instance()->PlayUiBgmMusic(moduleName, false);
}

void LuaBehaviour::OnDisabled() {
    CallModule("OnDisable");
    if (RaceState::Current()) UIManager::instance()->StopUiBgmMusic();
}

void LuaBehaviour::OnDestroyed() {
    ClearClick();
    Guarded("OnDestroy of a view", [&] { CallModule("OnDestroy"); });
    Log::Info("~" + moduleName + " was destroy!");
}

void LuaBehaviour::AddClick(SceneObject* go, Function fn) {
    Button* button = ControlOf<Button>(go, fn, "AddClick");
    if (!button) return;
    if (!buttons.emplace(go->InstanceId(), fn).second)
        throw Error("AddClick: " + go->Name() + " already has a click function");
    button->onClick.Add(Handler<>(go, fn));
}

void LuaBehaviour::RemoveClick(SceneObject* go) {
    auto found = go ? buttons.find(go->InstanceId()) : buttons.end();
    if (found == buttons.end()) return;
    found->second->Release();
    buttons.erase(found);
    if (Ref<Button> button = go->GetComponent<Button>()) button->onClick.Clear();
}

void LuaBehaviour::ClearClick() { ReleaseAll(buttons); }

void LuaBehaviour::AddValueChanged(SceneObject* go, Function fn) {
    Toggle* control = ControlOf<Toggle>(go, fn, "AddValueChanged");
    if (!control) return;
    toggle[go->InstanceId()] = fn;
    control->onValueChanged.Add(Handler<bool>(go, fn));
}

void LuaBehaviour::ClearToggleListener(const std::vector<Ref<SceneObject>>& objects) {
    for (const Ref<SceneObject>& go : objects) {
        auto found = go ? toggle.find(go->InstanceId()) : toggle.end();
        if (found == toggle.end()) continue;
        found->second->Release();
        toggle.erase(found);
        if (Ref<Toggle> control = go->GetComponent<Toggle>()) control->onValueChanged.Clear();
    }
}

void LuaBehaviour::ClearAllToggleListener() { ReleaseAll(toggle); }

void LuaBehaviour::AddDropdownValueChanged(SceneObject* go, Function fn) {
    if (auto* control = ControlOf<Dropdown>(go, fn, "AddDropdownValueChanged"))
        control->onValueChanged.Add(Handler<int>(go, fn));
}

void LuaBehaviour::AddSliderValueChanged(SceneObject* go, Function fn) {
    if (auto* control = ControlOf<Slider>(go, fn, "AddSliderValueChanged"))
        control->onValueChanged.Add(Handler<float>(go, fn));
}

void LuaBehaviour::RemoveSliderValueChanged(SceneObject* go) {
    if (Ref<Slider> control = go ? go->GetComponent<Slider>() : nullptr) control->onValueChanged.Clear();
}

void LuaBehaviour::AddInputOnValueChanged(SceneObject* go, Function fn) {
    auto* control = ControlOf<InputField>(go, fn, "AddInputOnValueChanged");
    if (control) control->onValueChanged.Add(Handler<const std::string&>(go, fn));
}

void LuaBehaviour::RemoveInputOnValueChanged(SceneObject* go) {
    if (Ref<InputField> control = go ? go->GetComponent<InputField>() : nullptr) control->onValueChanged.Clear();
}

void LuaBehaviour::AddInputFieldOnEndEdit(SceneObject* go, Function fn) {
    auto* control = ControlOf<InputField>(go, fn, "AddInputFieldOnEndEdit");
    if (control) control->onEndEdit.Add(Handler<const std::string&>(go, fn));
}

void LuaBehaviour::AddBeginDrag(SceneObject* go, Function fn) {
    AddPointerEvent(go, PointerEventKind::BeginDrag, fn, true);
}
void LuaBehaviour::AddDrag(SceneObject* go, Function fn) { AddPointerEvent(go, PointerEventKind::Drag, fn, true); }
void LuaBehaviour::AddEndDrag(SceneObject* go, Function fn) {
    AddPointerEvent(go, PointerEventKind::EndDrag, fn, true);
}
void LuaBehaviour::AddPointDown(SceneObject* go, Function fn) {
    AddPointerEvent(go, PointerEventKind::PointerDown, fn, false);
}
void LuaBehaviour::AddPointUp(SceneObject* go, Function fn) {
    AddPointerEvent(go, PointerEventKind::PointerUp, fn, false);
}

void LuaBehaviour::AddPointerEvent(SceneObject* go, PointerEventKind kind, Function fn, bool hasPosition) {
    if (!go || !fn || fn->IsGone()) return;
    EventTrigger& trigger = go->GetOrAddComponent<EventTrigger>();
    if (trigger.FindEntry(kind)) return;
    trigger.AddListener(kind, [object = Ref<Object>(go), fn, hasPosition](PointerData& data) {
        if (hasPosition) fn->Call({Value(object), data.position});
        else fn->Call({Value(object)});
    });
}

void LuaBehaviour::LuaInvoke(Function fn, float time) {
    luaInvokeFunc = std::move(fn);
    CallLater("RunLuaInvoke", time);
}

void LuaBehaviour::RunLuaInvoke() {
    if (Function fn = std::exchange(luaInvokeFunc, nullptr)) fn->Call({});
}

void LuaBehaviour::Describe(ClassDescription<LuaBehaviour>& about) {
    about.Operation("RunLuaInvoke", &LuaBehaviour::RunLuaInvoke);
    about.ForScripts();
    about.Property("moduleName", &LuaBehaviour::ModuleName);
    about.Operation("AddClick", &LuaBehaviour::AddClick);
    about.Operation("RemoveClick", &LuaBehaviour::RemoveClick);
    about.Operation("ClearClick", &LuaBehaviour::ClearClick);
    about.Operation("AddValueChanged", &LuaBehaviour::AddValueChanged);
    about.Operation("ClearToggleListener", &LuaBehaviour::ClearToggleListener);
    about.Operation("ClearAllToggleListener", &LuaBehaviour::ClearAllToggleListener);
    about.Operation("AddDropdownValueChanged", &LuaBehaviour::AddDropdownValueChanged);
    about.Operation("AddSliderValueChanged", &LuaBehaviour::AddSliderValueChanged);
    about.Operation("RemoveSliderValueChanged", &LuaBehaviour::RemoveSliderValueChanged);
    about.Operation("AddInputOnValueChanged", &LuaBehaviour::AddInputOnValueChanged);
    about.Operation("RemoveInputOnValueChanged", &LuaBehaviour::RemoveInputOnValueChanged);
    about.Operation("AddInputFieldOnEndEdit", &LuaBehaviour::AddInputFieldOnEndEdit);
    about.Operation("AddBeginDrag", &LuaBehaviour::AddBeginDrag);
    about.Operation("AddDrag", &LuaBehaviour::AddDrag);
    about.Operation("AddEndDrag", &LuaBehaviour::AddEndDrag);
    about.Operation("AddPointDown", &LuaBehaviour::AddPointDown);
    about.Operation("AddPointUp", &LuaBehaviour::AddPointUp);
    about.Operation("LuaInvoke", &LuaBehaviour::LuaInvoke);
}

// Binds a view to the script module of the same name: its life goes to the module's functions, and the module attaches
// functions to the view's controls. The view manager adds one to every view, after naming the view's object.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/classes/Value.h"
#include "engine/ui/PointerData.h"
#include "game/core/Game.h"

class LuaBehaviour final : public Component {
public:
    using Function = std::shared_ptr<ScriptValue>;

    static void Describe(ClassDescription<LuaBehaviour>& about);

    const std::string& ModuleName() const { return moduleName; }

    // Adders do nothing without an object or function, and log when the object lacks the control. The function gets the
    // object first, then the new value.
    void AddClick(SceneObject* go, Function fn);  ///< throws when the control already has a function
    void RemoveClick(SceneObject* go);            ///< with every click handler of the button
    void ClearClick();                            ///< handlers stay, their functions are released
    void AddValueChanged(SceneObject* go, Function fn);
    void ClearToggleListener(const std::vector<Ref<SceneObject>>& objects);
    void ClearAllToggleListener();
    void AddDropdownValueChanged(SceneObject* go, Function fn);
    void AddSliderValueChanged(SceneObject* go, Function fn);
    void RemoveSliderValueChanged(SceneObject* go);  ///< also the handlers of others
    void AddInputOnValueChanged(SceneObject* go, Function fn);
    void RemoveInputOnValueChanged(SceneObject* go);  ///< also the handlers of others
    void AddInputFieldOnEndEdit(SceneObject* go, Function fn);
    // The first function for a kind of event stays; later ones are not used.
    void AddBeginDrag(SceneObject* go, Function fn);
    void AddDrag(SceneObject* go, Function fn);
    void AddEndDrag(SceneObject* go, Function fn);
    void AddPointDown(SceneObject* go, Function fn);
    void AddPointUp(SceneObject* go, Function fn);

    /// Calls fn once, after some seconds of game time. A later one takes the place of one that still waits.
    void LuaInvoke(Function fn, float time);

    void OnCreate() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void CallModule(const char* function, std::vector<Value> arguments = {}) const;
    void AddPointerEvent(SceneObject* go, PointerEventKind kind, Function fn, bool hasPosition);
    void RunLuaInvoke();

    std::string moduleName;
    std::unordered_map<int, Function> buttons, toggle;  ///< by the control object's instance id
    Function luaInvokeFunc;
};

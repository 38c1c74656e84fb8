#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/ui/LuaBehaviour.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIEventTriggerListener.h"

void RegisterUiClasses() {
    RegisterEnum<LuaFncState>("LuaFncState", {{"Enable", LuaFncState::Enable}, {"Delete", LuaFncState::Delete}});
    RegisterClass<LuaFncInfo>("LuaFncInfo");
    RegisterClass<LuaManager>("LuaManager");
    RegisterClass<LuaBehaviour>("LuaBehaviour");
    RegisterClass<UIEventTriggerListener>("UIEventTriggerListener");
}

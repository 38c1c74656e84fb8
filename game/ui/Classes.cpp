#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/ui/LuaBehaviour.h"
#include "game/ui/LuaGameInterface.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIDepth.h"
#include "game/ui/UIEventTriggerListener.h"
#include "game/ui/UILanguageText.h"
#include "game/ui/UIManager.h"

void RegisterUiClasses() {
    RegisterEnum<LuaFncState>("LuaFncState", {{"Enable", LuaFncState::Enable}, {"Delete", LuaFncState::Delete}});
    RegisterClass<LuaFncInfo>("LuaFncInfo");
    RegisterClass<LuaManager>("LuaManager");
    RegisterClass<LuaBehaviour>("LuaBehaviour");
    RegisterClass<LuaGameInterface>("LuaGameInterface");
    RegisterClass<UIEventTriggerListener>("UIEventTriggerListener");
    RegisterEnum<GameLayer>("GameLayer", {{"PANEL", GameLayer::PANEL}, {"DIALOG", GameLayer::DIALOG}, {"MASK", GameLayer::MASK},
                                          {"GUIDE", GameLayer::GUIDE}, {"TIP", GameLayer::TIP}, {"CONSOLE", GameLayer::CONSOLE}});
    RegisterEnum<CrashType>("UIManager.CrashType", {{"NOTUICAR", CrashType::NOTUICAR}, {"CARTYPR", CrashType::CARTYPR},
                                                    {"UITYPE", CrashType::UITYPE}});
    RegisterClass<UIManager>("UIManager");
    RegisterClass<UIDepth>("UIDepth");
    RegisterClass<UILanguageText>("UILanguageText");
}

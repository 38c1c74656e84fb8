#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/net/ScriptMessages.h"
#include "game/ui/AwardMgr.h"
#include "game/ui/DirtyTextFilter.h"
#include "game/ui/DyncMask.h"
#include "game/ui/LuaBehaviour.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/MessageBoxAni.h"
#include "game/ui/MouseEnterExit.h"
#include "game/ui/RegionButton.h"
#include "game/ui/ReversalMask.h"
#include "game/ui/ScrollLoopCellWidget.h"
#include "game/ui/ScrollScaleWidget.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/ServerTimeoutPanel.h"
#include "game/ui/SwipeControls.h"
#include "game/ui/TextRich.h"
#include "game/ui/TipsOnGetItemsPanel.h"
#include "game/ui/UIBoostCircleProgress.h"
#include "game/ui/UIDepth.h"
#include "game/ui/UIEventTriggerListener.h"
#include "game/ui/UILanguageText.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIRadar.h"
#include "game/ui/UIScene.h"
#include "game/ui/UISceneWidget.h"
#include "game/ui/UISpeedMaxLine.h"
#include "game/ui/UISwitchButton.h"
#include "game/ui/UIV2ALine.h"

namespace {

void RegisterScripting() {
    RegisterEnum<LuaFncState>("LuaFncState", {{"Enable", LuaFncState::Enable}, {"Delete", LuaFncState::Delete}});
    RegisterClass<DirtyTextFilter>("DirtyTextFilter");
    RegisterClass<LuaFncInfo>("LuaFncInfo");
    RegisterClass<LuaManager>("LuaManager");
    RegisterClass<LuaBehaviour>("LuaBehaviour");
    RegisterClass<UIEventTriggerListener>("UIEventTriggerListener");
}

void RegisterViews() {
    RegisterEnum<GameLayer>("GameLayer", {{"PANEL", GameLayer::PANEL},
                                          {"DIALOG", GameLayer::DIALOG},
                                          {"MASK", GameLayer::MASK},
                                          {"GUIDE", GameLayer::GUIDE},
                                          {"TIP", GameLayer::TIP},
                                          {"CONSOLE", GameLayer::CONSOLE}});
    RegisterEnum<CrashType>(
        "UIManager.CrashType",
        {{"NOTUICAR", CrashType::NOTUICAR}, {"CARTYPR", CrashType::CARTYPR}, {"UITYPE", CrashType::UITYPE}});
    RegisterClass<UIManager>("UIManager");
    RegisterClass<MessageBox::msgInfo>("MessageBox.msgInfo");
    RegisterClass<MessageBox>("MessageBox");
    RegisterClass<MessageBoxAni>("MessageBoxAni");
    RegisterClass<ServerTimeoutHandler>("ServerTimeoutHandler");
    RegisterClass<ServerTimeoutPanel>("ServerTimeoutPanel");
    RegisterClass<TipsOnGetItemsPanel>("TipsOnGetItemsPanel");
    RegisterClass<AwardMgr>("AwardMgr");
    RegisterClass<AwardBgAnimationEvent>("AwardBgAnimationEvent");
}

void RegisterWidgets() {
    RegisterClass<UIDepth>("UIDepth");
    RegisterClass<UILanguageText>("UILanguageText");
    RegisterEnum<TextTouchType>("TextTouchType", {{"Href", TextTouchType::Href}, {"Image", TextTouchType::Image}});
    RegisterClass<TextTouchInfo>("TextTouchInfo");
    RegisterClass<TextRich>("TextRich");
    RegisterEnum<eLayoutType>(
        "ScrollLoopCellWidget.eLayoutType",
        {{"Grid", eLayoutType::Grid}, {"Horizontal", eLayoutType::Horizontal}, {"Vertical", eLayoutType::Vertical}});
    RegisterClass<ScrollLoopCellWidget>("ScrollLoopCellWidget");
    RegisterClass<ScrollScaleWidget>("ScrollScaleWidget");
    RegisterClass<ScrollControl>("ScrollControl");
    RegisterClass<PosterDragEvent>("PosterDragEvent");
    RegisterClass<MouseEvent>("MouseEvent");
    RegisterClass<DealePosterDragEvent>("DealePosterDragEvent");
    RegisterClass<MouseEnterExit>("MouseEnterExit");
    RegisterClass<UIV2ALine>("UIV2ALine");
    RegisterClass<UISpeedMaxLine>("UISpeedMaxLine");
    RegisterClass<UIRadar::PointColor>("UIRadar.PointColor");
    RegisterClass<UIRadar>("UIRadar");
    RegisterClass<UIBoostCircleProgress>("UIBoostCircleProgress");
    RegisterClass<DyncMask>("DyncMask");
    RegisterEnum<UISwitchButton::Status>("UISwitchButton.Status", {{"Normal", UISwitchButton::Status::Normal},
                                                                   {"Select", UISwitchButton::Status::Select}});
    RegisterClass<UISwitchButton>("UISwitchButton");
    RegisterClass<RegionButton>("RegionButton");
    RegisterClass<ReversalMask>("ReversalMask");
    RegisterClass<ReversalImage>("ReversalImage");
    RegisterEnum<ESceneType>("ESceneType", {{"Main", ESceneType::Main},
                                            {"Nomal", ESceneType::Nomal},
                                            {"Popup", ESceneType::Popup},
                                            {"Announce", ESceneType::Announce}});
    RegisterClass<UIScene>("UIScene");
    RegisterClass<UISceneWidget>("UISceneWidget");
}

}  // namespace

void RegisterUiClasses() {
    RegisterScripting();
    RegisterViews();
    RegisterWidgets();
    LuaManager::ModulesWanted().Remove(&ScriptMessages::AddModule);
    LuaManager::ModulesWanted().Add(&ScriptMessages::AddModule);
}

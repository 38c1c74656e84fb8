/*
 * Turns horizontal drags into page changes by calling methods of Lua panels. SwipeTrigger holds
 * the gesture: the start of a drag arms it and records the press point, further events measure
 * from there, and the first that is long enough and allowed by MayTurn disarms it and calls Turn.
 * The subclasses choose the Lua method, and ScrollControl also refuses to turn while the guide is
 * up.
 */
#include "game/ui/SwipeControls.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

uint32_t SwipeTrigger::ReceivedEvents() const {
    using enum PointerEventKind;
    return EventTrigger::ReceivedEvents() | EventBit(BeginDrag) | EventBit(Drag) | EventBit(EndDrag);
}

void SwipeTrigger::OnBeginDrag(PointerData& data) {
    EventTrigger::OnBeginDrag(data);
    bEnableDrag = true;
    // Measured from the press, so movement before the drag was recognised counts too.
    position = data.pressPosition;
}

void SwipeTrigger::OnEndDrag(PointerData& data) {
    EventTrigger::OnEndDrag(data);
    bEnableDrag = true;
}

void SwipeTrigger::OnDrag(PointerData& data) {
    touchPos = data.position;
    // Positive when the finger went left: 300 to 270 gives 30 and turns to the next page, while
    // 300 to 320 gives -20, which is not yet enough.
    float distance = position.x - touchPos.x;
    if (!bEnableDrag || std::abs(distance) <= swipeLength || !MayTurn(data)) return;
    // Reached only after MayTurn agrees, so a refused swipe stays armed and can still turn within
    // the same drag.
    bEnableDrag = false;
    Turn(distance > 0);
}

bool ScrollControl::MayTurn(const PointerData&) const {
    Ref<GameConfig> config = GameConfig::Instance();
    Ref<SceneObject> guide = UIManager::instance()->GetUI("UIGuidePanel");
    return !(config && config->enableUseNoobGuide && guide && guide->IsActiveSelf());
}

void ScrollControl::Turn(bool isToNext) {
    // Whatever panel is current, if not this one, the call goes to ChapterPanel.
    if (UIManager::instance()->GetCurPanelName() == "SelectCarPanel")
        LuaManager::CallMethod("SelectCarPanel", isToNext ? "OnNextCarsPanel" : "OnLastCarsPanel");
    else LuaManager::CallMethod("ChapterPanel", isToNext ? "OnNextChapter" : "OnLastChapter");
}

void PosterDragEvent::Turn(bool isToNext) {
    LuaManager::CallMethod("PierPanel", isToNext ? "PosterToRight" : "PosterToLeft");
}

void MouseEvent::Turn(bool isToNext) {
    Log::Info(isToNext ? "加载下一页" : "加载上一页");
    LuaManager::CallMethod("SelectCarPanel", isToNext ? "ShowNextPage" : "ShowLastPage");
}

void DealePosterDragEvent::Turn(bool isToNext) {
    LuaManager::CallMethod("DealerPanel", isToNext ? "PosterToRight" : "PosterToLeft");
}

void ScrollControl::Describe(ClassDescription<ScrollControl>& about) { about.Base<EventTrigger>(); }
void PosterDragEvent::Describe(ClassDescription<PosterDragEvent>& about) { about.Base<EventTrigger>(); }
void MouseEvent::Describe(ClassDescription<MouseEvent>& about) {
    about.Base<EventTrigger>();
    about.ForScripts();
    about.State("bEnableDrag", &MouseEvent::bEnableDrag);
    about.State("position", &MouseEvent::position);
    about.State("touchPos", &MouseEvent::touchPos);
}
void DealePosterDragEvent::Describe(ClassDescription<DealePosterDragEvent>& about) { about.Base<EventTrigger>(); }

/*
 * Registers the widget on top of its base's description and fetches an object's widget, adding one
 * if needed.
 */
#include "game/ui/UISceneWidget.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

void UISceneWidget::Describe(ClassDescription<UISceneWidget>& about) { about.Base<EventTrigger>(); }
UISceneWidget& UISceneWidget::Get(SceneObject& object) { return object.GetOrAddComponent<UISceneWidget>(); }

/*
 * Keeps a screen's widgets in a map from object name to widget. OnCreate walks the tree to fill
 * it, and GetWidget searches again only for names that the map lacks.
 */
#include "game/ui/UIScene.h"

#include "engine/classes/Describe.h"
#include "game/ui/UISceneWidget.h"

void UIScene::Describe(ClassDescription<UIScene>& about) {
    about.Field("mUIName", &UIScene::mUIName);
    about.Field("type", &UIScene::type);
}

bool UIScene::IsVisible() const { return Owner().IsActiveSelf(); }
void UIScene::SetVisible(bool visible) { Owner().SetActive(visible); }

void UIScene::FindChildWidgets(Transform& t) {
    if (Ref<UISceneWidget> widget = t.Owner().GetComponent<UISceneWidget>(); widget && !mUIWidgets.Find(t.Owner().Name()))
        mUIWidgets.Set(t.Owner().Name(), widget);
    for (Transform* child : t.Children()) FindChildWidgets(*child);
}

Ref<UISceneWidget> UIScene::GetWidget(const std::string& name) {
    if (const Ref<UISceneWidget>* known = mUIWidgets.Find(name)) return *known;
    Ref<SceneObject> child = Place().Find(name);
    Ref<UISceneWidget> widget = child ? child->GetComponent<UISceneWidget>() : nullptr;
    // Filed under the object's own name, not the one asked for: a request by path, such as "A/B",
    // stores "B" and is searched for anew next time.
    if (widget && !mUIWidgets.Find(child->Name())) mUIWidgets.Set(child->Name(), widget);
    return widget;
}

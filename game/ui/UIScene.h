#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"

class UISceneWidget;

enum class ESceneType { Main = 0, Nomal = 1, Popup = 2, Announce = 3 };

/// Base of a screen: finds its widgets by name, and is shown or hidden as a whole.
class UIScene : public Component {
public:
    static void Describe(ClassDescription<UIScene>& about);

    std::string mUIName;
    ESceneType type = ESceneType::Nomal;

    virtual bool IsVisible() const;  ///< its own flag
    virtual void SetVisible(bool visible);

    Ref<UISceneWidget> GetWidget(const std::string& name);  ///< empty when there is none
    /// A component of the oldest object of that name, in any loaded scene.
    template <class T>
    static Ref<T> GetWidget(const std::string& name) {
        Ref<SceneObject> found = SceneObject::Find(name);
        return found ? found->template GetComponent<T>() : nullptr;
    }
    void FindChildWidgets(Transform& t);  ///< the first of a name wins

    void OnCreate() override { FindChildWidgets(Place()); }

private:
    OrderedMap<std::string, Ref<UISceneWidget>> mUIWidgets;
};

// A thing in a scene: a name, a place and components.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/classes/ClassInfo.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class RectTransform;
class Scene;

class SceneObject final : public Object {
public:
    static void Describe(ClassDescription<SceneObject>& about);

    // making; a parent makes it stand at the parent with local pose zero
    static Ref<SceneObject> Create(std::string name, Transform* parent = nullptr);
    static Ref<SceneObject> CreateRect(std::string name, Transform* parent = nullptr);  ///< with a RectTransform
    /// Copies the whole tree with all values; references inside it point into the copy. Without a parent the copy
    /// stands at the root of the active scene. The local pose is kept.
    static Ref<SceneObject> Instantiate(SceneObject& original, Transform* parent = nullptr);
    static Ref<SceneObject> Instantiate(SceneObject& original, Vector3 position, Quaternion rotation);

    // ending
    void Destroy();        ///< at the end of this frame
    void DestroyAtOnce();  ///< callbacks run now and handles are empty; the memory stays until nobody can be in it
    static void Destroy(Component& component);
    static void DestroyAtOnce(Component& component);
    void KeepAcrossScenes();  ///< moves it to the root, where scene loads leave it alone

    // finding, in all loaded scenes: active objects only, oldest first
    static Ref<SceneObject> Find(std::string_view name);  ///< a name, or a path from a root object
    static Ref<SceneObject> FindByTag(std::string_view tag);
    static std::vector<Ref<SceneObject>> FindAllByTag(std::string_view tag);
    template <class T>
    static Ref<T> FindAny() {
        return Ref<Object>(FindAny(ClassInfo::Of<T>())).template As<T>();
    }
    template <class T>
    static std::vector<Ref<T>> FindAll() {
        return Cast<T>(FindAll(ClassInfo::Of<T>()));
    }

    // state
    const std::string& Name() const { return name; }
    void SetName(std::string newName) { name = std::move(newName); }
    bool IsActiveSelf() const { return isActiveSelf; }  ///< its own flag
    bool IsActive() const { return isActive; }          ///< in the hierarchy
    void SetActive(bool active);
    int Layer() const { return layer; }
    void SetLayer(int newLayer);  ///< this object only; a negative one changes nothing
    void SetLayerOfTree(int newLayer);
    const std::string& Tag() const { return tag; }
    void SetTag(std::string newTag) { tag = std::move(newTag); }
    Transform& Place() const { return *place; }
    RectTransform& Rect() const;  ///< throws when the object has none
    Scene* InScene() const { return scene; }

    // components
    template <class T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(ClassInfo::Of<T>()));
    }
    Component& AddComponent(const ClassInfo& type);
    template <class T>
    Ref<T> GetComponent() const {
        return static_cast<T*>(GetComponent(ClassInfo::Of<T>()));
    }
    Component* GetComponent(const ClassInfo& type) const;
    template <class T>
    T& GetOrAddComponent() {
        Ref<T> found = GetComponent<T>();
        return found ? *found : AddComponent<T>();
    }
    /// The object itself first, then depth first; active objects only.
    template <class T>
    Ref<T> GetComponentInTree() const {
        return static_cast<T*>(GetComponentInTree(ClassInfo::Of<T>(), false));
    }
    template <class T>
    Ref<T> GetComponentInWholeTree() const {
        return static_cast<T*>(GetComponentInTree(ClassInfo::Of<T>(), true));
    }
    template <class T>
    std::vector<Ref<T>> GetComponentsInTree() const {
        return Cast<T>(GetComponentsInTree(ClassInfo::Of<T>(), false));
    }
    template <class T>
    std::vector<Ref<T>> GetComponentsInWholeTree() const {
        return Cast<T>(GetComponentsInTree(ClassInfo::Of<T>(), true));
    }
    template <class T>
    Ref<T> GetComponentInParents() const {
        return static_cast<T*>(GetComponentInParents(ClassInfo::Of<T>()));
    }
    const std::vector<Component*>& Components() const { return components; }

    Component* GetComponentInTree(const ClassInfo& type, bool withInactive) const;
    Component* GetComponentInParents(const ClassInfo& type) const;
    std::vector<Component*> GetComponentsInTree(const ClassInfo& type, bool withInactive) const;

    /// Calls an operation by name on every component that has it.
    void SendMessage(std::string_view operation, std::span<const Value> arguments = {});

    // layers by name
    static void NameLayer(int layer, std::string name);
    static int LayerByName(std::string_view name);  ///< -1 for an unknown one
    static const std::string& LayerName(int layer);

private:
    friend class SceneStore;
    friend class Transform;
    friend class Component;

    SceneObject() = default;
    ~SceneObject() override;
    static Component* FindAny(const ClassInfo& type);
    static std::vector<Component*> FindAll(const ClassInfo& type);
    template <class T>
    static std::vector<Ref<T>> Cast(const std::vector<Component*>& found) {
        std::vector<Ref<T>> result;
        for (Component* component : found) result.push_back(static_cast<T*>(component));
        return result;
    }
    void ApplyActive(bool parentIsActive);

    std::string name, tag;
    std::unique_ptr<Transform> place;
    std::vector<Component*> components;
    Scene* scene = nullptr;  ///< null for templates, which take part in nothing
    int layer = 0;
    bool isActiveSelf = true, isActive = false;
};

template <class T>
Ref<T> Component::GetComponent() const {
    return owner->GetComponent<T>();
}

/// One bit per layer; an unknown layer (-1) reads as 31, as in every mask of the game.
inline uint32_t LayerBit(int layer) { return 1u << (layer & 31); }

}  // namespace engine

// Weak handles to scene objects, components and everything else that can be destroyed while others still hold it.
#pragma once

#include <cstdint>
#include <functional>
#include <type_traits>

#include "engine/base/Log.h"

namespace engine {

class ClassInfo;

/// Where an object's handles look it up. Cells are reused, so a handle also remembers the generation it was made in.
struct LifeCell {
    class Object* target = nullptr;
    uint32_t generation = 0;
};

/// Root of everything that a Ref can point to. Main thread only.
class Object {
public:
    Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    bool IsAlive() const { return cell != nullptr; }
    int InstanceId() const { return instanceId; }  ///< never reused within a run
    const ClassInfo& Class() const { return *classInfo; }

protected:
    /// From here on every handle reads as empty; the memory stays until nobody can be running in it.
    void EndLife();

private:
    template <class>
    friend class Ref;
    friend class ClassInfo;
    friend class SceneStore;

    LifeCell* cell;
    int instanceId;
    const ClassInfo* classInfo;
};

[[noreturn]] void ThrowMissingReference(const char* type);

/// A handle that compares equal to null from the moment its target is destroyed. Cheap to copy. Using an empty one
/// throws MissingReference.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(const T* target) {
        if (!target) return;
        const Object* object = target;
        cell = object->cell;
        generation = cell ? cell->generation : 0;
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : cell(other.cell), generation(other.generation) {}

    T* Get() const { return cell && cell->generation == generation ? static_cast<T*>(cell->target) : nullptr; }
    explicit operator bool() const { return cell && cell->generation == generation; }
    T* operator->() const {
        if (T* target = Get()) return target;
        ThrowMissingReference(typeid(T).name());
    }
    T& operator*() const { return *operator->(); }

    /// The same object as another class; empty when it is none. `U` must be registered.
    template <class U>
    Ref<U> As() const;

    friend bool operator==(const Ref& a, const Ref& b) {
        bool hasA = bool(a), hasB = bool(b);
        return hasA == hasB && (!hasA || a.cell == b.cell);
    }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    template <class>
    friend class Ref;
    friend struct std::hash<Ref<T>>;

    LifeCell* cell = nullptr;
    uint32_t generation = 0;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const noexcept {
        return std::hash<const void*>()(ref.cell) * 31 + ref.generation;
    }
};

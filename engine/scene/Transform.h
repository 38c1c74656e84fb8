// Where a scene object stands, and its place among parent and children.
#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class SceneObject;
template <class>
class ClassDescription;

class Transform : public Object {
public:
    static void Describe(ClassDescription<Transform>& about);

    SceneObject& Owner() const { return *owner; }

    // pose in the world
    Vector3 Position() const { return Update().position; }
    Quaternion Rotation() const { return Update().rotation; }
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    Vector3 Right() const { return Rotation() * Vector3::Right(); }
    Vector3 Up() const { return Rotation() * Vector3::Up(); }
    Vector3 Forward() const { return Rotation() * Vector3::Forward(); }
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetPose(Vector3 position, Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    void SetForward(Vector3 forward) { SetRotation(Quaternion::LookRotation(forward)); }
    void SetUp(Vector3 up) { SetRotation(Quaternion::FromTo(Vector3::Up(), up)); }
    void SetRight(Vector3 right) { SetRotation(Quaternion::FromTo(Vector3::Right(), right)); }
    void LookAt(Vector3 point, Vector3 up = Vector3::Up());

    // pose below the parent
    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalEulerAngles() const { return localRotation.EulerAngles(); }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 scale);

    // points and directions between this object's space and the world; a scale is undone as well
    const Matrix4& LocalToWorld() const;
    Vector3 PointToWorld(Vector3 local) const { return LocalToWorld().Point(local); }
    Vector3 PointToLocal(Vector3 world) const;
    Vector3 DirectionToWorld(Vector3 local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(Vector3 world) const { return Rotation().Inverse() * world; }
    Vector3 WorldScale() const;  ///< exact as long as no parent is both turned and scaled unevenly

    // family
    Transform* Parent() const { return parent; }
    /// Keeps the pose in the world. Null puts the object at the root of the active scene.
    void SetParent(Transform* newParent);
    /// Keeps position, rotation and scale below the parent.
    void SetParentKeepLocal(Transform* newParent);
    int ChildCount() const { return int(children.size()); }
    Transform& Child(int index) const;
    const std::vector<Transform*>& Children() const { return children; }
    /// "a/b/c" from here, inactive ones included; empty when there is none.
    Ref<SceneObject> Find(std::string_view path) const;
    bool IsBelow(const Transform& other) const;  ///< true for the object itself as well
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFirst() { SetSiblingIndex(0); }
    void MoveToLast() { SetSiblingIndex(1 << 30); }

    /// Grows with every change of this pose or a parent's: whoever caches something compares it.
    uint32_t Version() const { return Update().version; }
    virtual bool IsRect() const { return false; }

    // for those who have to follow: whoever watches learns once per step what has moved or changed its layer
    void Watch() { isWatched = true; }
    static std::vector<Ref<Transform>> TakeWatchedMoves();
    bool TakeLayerChange() { return std::exchange(hasLayerChanged, false); }

protected:
    friend class SceneObject;
    friend class SceneStore;

    virtual void OnFamilyChanged() {}  ///< parent, order or children changed
    void MarkMoved();

    struct World {
        Matrix4 matrix;  ///< worked out when it is first asked for: most poses serve without
        bool hasMatrix = false;
        Vector3 position;
        Quaternion rotation;
        uint32_t version = 0;
    };
    const World& Update() const {
        if (isMoved) Compute();
        return world;
    }
    void Compute() const;
    void Attach(Transform* newParent);

    SceneObject* owner = nullptr;
    Transform* parent = nullptr;
    std::vector<Transform*> children;
    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
    void NoteWatchedMove();

    mutable World world;
    mutable bool isMoved = true;
    bool isWatched = false, hasLayerChanged = false;
};

}  // namespace engine

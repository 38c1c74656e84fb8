/*
 * Holds the pose below the parent as the truth and works out the world pose from it on demand.
 * Setters write local values and call MarkMoved, which passes the mark down to the children; the
 * next read runs Compute, which brings the parents up to date first. So below a marked transform
 * everything is marked too, and that lets MarkMoved stop early. Changes of parent all go through
 * Attach, which keeps the child lists, the scene roots and the active state in step.
 */
#include "engine/scene/Transform.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneStore.h"

namespace engine {

void Transform::Describe(ClassDescription<Transform>& about) {
    about.ForScripts();
    about.Property("position", &Transform::Position, &Transform::SetPosition);
    about.Property("rotation", &Transform::Rotation, &Transform::SetRotation);
    about.Property("eulerAngles", &Transform::EulerAngles, &Transform::SetEulerAngles);
    about.Property("localPosition", &Transform::LocalPosition, &Transform::SetLocalPosition);
    about.Property("localRotation", &Transform::LocalRotation, &Transform::SetLocalRotation);
    about.Property("localEulerAngles", &Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles);
    about.Property("localScale", &Transform::LocalScale, &Transform::SetLocalScale);
    about.Property("forward", &Transform::Forward, &Transform::SetForward);
    about.Property("right", &Transform::Right, &Transform::SetRight);
    about.Property("up", &Transform::Up, &Transform::SetUp);
    about.Property("parent", &Transform::Parent);
    about.Property("childCount", &Transform::ChildCount);
    about.Property("object", &Transform::Owner);
    about.Operation("GetChild", &Transform::Child);
    about.Operation("Find", [](Transform& self, std::string path) -> Transform* {
        Ref<SceneObject> found = self.Find(path);
        return found ? &found->Place() : nullptr;
    });
    about.Operation("SetParent", &Transform::SetParent);
    about.Operation("SetParent", [](Transform& self, Transform* parent, bool keepWorldPose) {
        keepWorldPose ? self.SetParent(parent) : self.SetParentKeepLocal(parent);
    });
    about.Operation("SetSiblingIndex", &Transform::SetSiblingIndex);
    about.Operation("GetSiblingIndex", &Transform::SiblingIndex);
    about.Operation("SetAsFirstSibling", &Transform::MoveToFirst);
    about.Operation("SetAsLastSibling", &Transform::MoveToLast);
}

void Transform::Compute() const {
    world.position = parent ? parent->LocalToWorld().Point(localPosition) : localPosition;
    world.rotation = parent ? parent->Rotation() * localRotation : localRotation;
    world.hasMatrix = false;
    // Counts recomputations, not setter calls: ten changes followed by one read raise it by one.
    // Version() updates before it answers, so a pending change is never missed.
    ++world.version;
    isMoved = false;
}

const Matrix4& Transform::LocalToWorld() const {
    // Update has to run before the flag is looked at, since a recompute clears hasMatrix and
    // thereby discards the old matrix.
    if (Update().hasMatrix) return world.matrix;
    world.matrix = Matrix4::Pose(localPosition, localRotation, localScale);
    if (parent) world.matrix = parent->LocalToWorld() * world.matrix;
    world.hasMatrix = true;
    return world.matrix;
}

void Transform::MarkMoved() {
    if (isMoved) return;  // then everything below is marked already
    isMoved = true;
    // Reached only on the way from unmarked to marked, so a watched transform is noted once
    // however often it is set, and again only after its pose has been read in between.
    if (isWatched) NoteWatchedMove();
    for (Transform* child : children) child->MarkMoved();
}

namespace {
std::vector<Ref<Transform>> watchedMoves;
}
void Transform::NoteWatchedMove() { watchedMoves.push_back(this); }
std::vector<Ref<Transform>> Transform::TakeWatchedMoves() { return std::exchange(watchedMoves, {}); }

void Transform::SetPosition(Vector3 position) { SetLocalPosition(parent ? parent->PointToLocal(position) : position); }

void Transform::SetRotation(Quaternion rotation) {
    SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::SetPose(Vector3 position, Quaternion rotation) {
    localPosition = parent ? parent->PointToLocal(position) : position;
    localRotation = parent ? parent->Rotation().Inverse() * rotation : rotation;
    MarkMoved();
}

void Transform::LookAt(Vector3 point, Vector3 up) { SetRotation(Quaternion::LookRotation(point - Position(), up)); }

void Transform::SetLocalPosition(Vector3 position) {
    localPosition = position;
    MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    localRotation = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale) {
    localScale = scale;
    MarkMoved();
}

namespace {
// An axis scaled to zero has no inverse; it gives 0 here instead of infinity, which would spread
// through every pose below.
float Undo(float value, float scale) { return std::fabs(scale) < 1e-12f ? 0 : value / scale; }
}  // namespace

// Undoes the parents first, from the root down, then this object's offset, turn and scale, the
// reverse of how they are applied. With localPosition.x = 1, no turn and a scale of 2, x = 5
// becomes (5 - 1) / 2 = 2.
Vector3 Transform::PointToLocal(Vector3 point) const {
    Vector3 inside = parent ? parent->PointToLocal(point) : point;
    Vector3 turned = localRotation.Inverse() * (inside - localPosition);
    return {Undo(turned.x, localScale.x), Undo(turned.y, localScale.y), Undo(turned.z, localScale.z)};
}

Vector3 Transform::WorldScale() const {
    const Matrix4& m = LocalToWorld();
    Quaternion back = Rotation().Inverse();
    // Each axis is sent through the matrix and turned back by the world rotation, so its own
    // component holds the scale: 2 on the parent and 3 here give 6 when nothing is turned.
    return {(back * m.Direction(Vector3::Right())).x, (back * m.Direction(Vector3::Up())).y,
            (back * m.Direction(Vector3::Forward())).z};
}

void Transform::Attach(Transform* newParent) {
    // Checked before anything is changed, so a refused move leaves the tree as it was. IsBelow
    // counts the object itself, which rules out being one's own parent too.
    if (newParent && newParent->IsBelow(*this)) throw Error(owner->Name() + " cannot go below itself");
    SceneStore::Detach(*owner);
    parent = newParent;
    if (newParent) {
        newParent->children.push_back(this);
        newParent->OnFamilyChanged();
        SceneStore::Adopt(*owner, newParent->owner->scene);
    } else if (owner->scene) {
        owner->scene->roots.push_back(owner);
    }
    MarkMoved();
    OnFamilyChanged();
    if (owner->scene) owner->ApplyActive(!newParent || newParent->owner->IsActive());
}

void Transform::SetParent(Transform* newParent) {
    if (newParent == parent) return;
    // The world pose must be read before Attach, which changes what the local values mean. A world
    // scale of 2 below a parent of scale 4 then becomes a local 0.5. Writing localScale directly
    // is enough, because SetPose marks the transform afterwards.
    Vector3 position = Position(), scale = WorldScale();
    Quaternion rotation = Rotation();
    Attach(newParent);
    Vector3 above = newParent ? newParent->WorldScale() : Vector3::One();
    localScale = {Undo(scale.x, above.x), Undo(scale.y, above.y), Undo(scale.z, above.z)};
    SetPose(position, rotation);
}

void Transform::SetParentKeepLocal(Transform* newParent) {
    if (newParent != parent) Attach(newParent);
}

Transform& Transform::Child(int index) const {
    if (index < 0 || index >= ChildCount())
        throw MissingReference(owner->Name() + " has no child number " + std::to_string(index));
    return *children[index];
}

Ref<SceneObject> Transform::Find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (Transform* child : children) {
        if (child->owner->Name() != first) continue;
        if (slash == std::string_view::npos) return child->owner;
        // Siblings may share a name, so a miss deeper down goes on to the next one: "a/b" finds b
        // in the second a when the first has none.
        if (auto found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

bool Transform::IsBelow(const Transform& other) const {
    for (const Transform* at = this; at; at = at->parent)
        if (at == &other) return true;
    return false;
}

int Transform::SiblingIndex() const {
    if (parent)
        return int(std::find(parent->children.begin(), parent->children.end(), this) - parent->children.begin());
    // Outside every scene a transform without a parent is in no list, so there is no position to
    // look up.
    if (!owner->scene) return 0;
    auto& roots = owner->scene->roots;
    return int(std::find(roots.begin(), roots.end(), owner) - roots.begin());
}

void Transform::SetSiblingIndex(int index) {
    auto move = [index](auto& family, auto* self) {
        // The index counts in the list without the object itself: moving A to 1 in A, B, C gives
        // B, A, C. Clamping to the shortened size lets MoveToLast pass a huge number and land at
        // the end.
        std::erase(family, self);
        family.insert(family.begin() + std::clamp(index, 0, int(family.size())), self);
    };
    if (parent) {
        move(parent->children, this);
        parent->OnFamilyChanged();
    } else if (owner->scene) {
        move(owner->scene->roots, owner);
    }
}

}  // namespace engine

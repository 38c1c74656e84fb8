/*
 * Holds the single physical world: which colliders and bodies exist, the step that pushes boxes
 * out of triangles and out of each other, the callbacks, and the ray and box queries. A collider
 * with a body is reached through that body's list; one without stands either in the still world as
 * triangles or among the movers as a box. A step takes over moved colliders, gathers solids as
 * boxes, places the bodies, lets the free ones move, finds what stands in triggers and calls the
 * components last. Touches are kept as pairs stamped with the step number, and the stamp decides
 * between enter, stay and exit. The static Physics functions forward to this world, so it must
 * have been started before them.
 */
#include "engine/physics/PhysicsWorld.h"

#include <algorithm>

#include "engine/physics/FreeBodies.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Sweep.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

/// A body that scrapes along something leaves it for a moment now and then: only after so many steps is it a new hit.
constexpr int stepsApart = 3;
constexpr float touchMargin = 0.01f;  ///< m; keeps a car that slides along a wall in touch with it
// PushApart rewinds a fast body until it stands about this deep in the other, and chooses the side
// to push from there.
constexpr float meetingDepth = 0.2f;  ///< m
PhysicsWorld* world = nullptr;

// Colliders of one body share its id. A body of five boxes on a wall thus makes one contact pair,
// which goes on when another of its boxes takes over the touch.
int KeyOf(const Collider& collider) {
    return collider.AttachedBody() ? collider.AttachedBody()->InstanceId() : collider.InstanceId();
}

// Cuts the ray with the three pairs of parallel faces: it is inside the box between the last entry
// and the first exit. With half size 1 and the centre 5 ahead, enter is 4 and leave is 6.
// `distance` comes in as the limit and goes out as the hit; after a miss it is unchanged, but
// `normal` may have been written.
bool RayMeetsBox(Vector3 origin, Vector3 direction, const OrientedBox& box, float& distance, Vector3& normal) {
    float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
    const float half[] = {box.half.x, box.half.y, box.half.z};
    for (int i = 0; i < 3; ++i) {
        float from = Dot(box.center - origin, box.axis[i]), speed = Dot(direction, box.axis[i]);
        // A ray parallel to these faces would divide by zero. It either runs outside them and
        // misses, or they put no limit on it.
        if (std::fabs(speed) < 1e-9f) {
            if (std::fabs(from) > half[i]) return false;
            continue;
        }
        float a = (from - half[i]) / speed, b = (from + half[i]) / speed;
        // The latest entry decides the face that is met. A ray going along the axis enters by the
        // face on its negative side, so the normal points against the ray.
        if (std::min(a, b) > enter) enter = std::min(a, b), normal = speed > 0 ? -box.axis[i] : box.axis[i];
        leave = std::min(leave, std::max(a, b));
    }
    if (enter < 0 || enter > leave || enter > distance) return false;  // below 0 the ray starts inside or has passed
    distance = enter;
    return true;
}
}  // namespace

PhysicsWorld& PhysicsWorld::Get() {
    if (!world) throw Error("the engine is not running");
    return *world;
}
void PhysicsWorld::Start() { world = new PhysicsWorld; }
// The pointer is cleared before the world is destroyed, so Get() throws during the destruction
// instead of handing out a half-dead world. A second call deletes null, which does nothing.
void PhysicsWorld::Stop() { delete std::exchange(world, nullptr); }
PhysicsWorld::PhysicsWorld() : freeBodies(std::make_unique<FreeBodies>(*this)) {}
PhysicsWorld::~PhysicsWorld() = default;

// --- who is there ---------------------------------------------------------------------------------------------------

void PhysicsWorld::Add(Collider& collider) {
    auto* body = static_cast<RigidBody*>(collider.Owner().GetComponentInParents(ClassInfo::Of<RigidBody>()));
    // A disabled body counts as none: the collider then stands in the still world.
    collider.body = body && body->IsEnabled() ? body : nullptr;
    // A trigger is listed twice: here with its box for FindTriggers, and below like other
    // colliders, because rays meet triggers too.
    if (collider.isTrigger)
        triggers.push_back(
            {&collider, collider.WorldBox(), collider.WorldBounds(), collider.AttachedBody() != nullptr});
    if (collider.AttachedBody()) {
        body->colliders.push_back(&collider);
        // Set at once, since MeetMoving skips layers that are not in this mask; a ray cast before
        // the next GatherSolids would otherwise miss the collider.
        movingLayers |= LayerBit(collider.Owner().Layer());
        freeBodies->Forget(*body);  // its shape changed
        return;
    }
    still.Add(collider);
    collider.Place().Watch();
}

void PhysicsWorld::Remove(Collider& collider) {
    DropPairsOf(collider);
    std::erase_if(triggers, [&](const Trigger& trigger) { return trigger.collider == &collider; });
    if (RigidBody* body = collider.AttachedBody()) {
        std::erase(body->colliders, &collider);
        freeBodies->Forget(*body);
    } else if (!still.Remove(collider)) {
        std::erase(moving, &collider);
    }
    // Cleared last, because the attached body decides above which list the collider is taken from.
    collider.body = nullptr;
}

void PhysicsWorld::Add(RigidBody& body) {
    bodies.push_back(&body);
    // Colliders that already run were added without this body. They are taken out and added again,
    // so that Add looks up the body anew; those that have a body keep it.
    for (auto& collider : body.Owner().GetComponentsInTree<Collider>()) {
        if (!collider->IsRunning() || collider->AttachedBody()) continue;
        Remove(*collider);  // stood still until now
        Add(*collider);
    }
}

// The colliders may outlive their body. Those that still run on an active object go back to the
// still world as obstacles.
void PhysicsWorld::Remove(RigidBody& body) {
    std::erase(bodies, &body);
    freeBodies->Forget(body);
    auto colliders = body.colliders;
    for (Collider* collider : colliders) {
        // These pairs carry the body's id as their key. From now on KeyOf gives the collider's own
        // id, so a touch that goes on begins as a new pair.
        DropPairsOf(*collider);
        collider->body = nullptr;
        for (Trigger& trigger : triggers)
            if (trigger.collider == collider) trigger.isOnBody = false;
        if (!collider->IsRunning() || !body.Owner().IsActive()) continue;
        still.Add(*collider);
        collider->Place().Watch();
    }
    body.colliders.clear();
}

/// Still colliders whose object was moved, or put on another layer, since the last step.
void PhysicsWorld::FollowMoves() {
    for (Ref<Transform>& place : Transform::TakeWatchedMoves()) {
        if (!place) continue;
        place->Version();  // worked out, so that the next move is noticed
        bool hasNewLayer = place->TakeLayerChange();
        for (Component* component : place->Owner().Components()) {
            if (!component->Class().DerivesFrom(ClassInfo::Of<Collider>())) continue;
            auto& collider = static_cast<Collider&>(*component);
            if (!collider.IsRunning() || collider.AttachedBody()) continue;
            if (still.Remove(collider)) {
                // Being put in its place, or on a layer, makes nothing a mover; going on and on does. Only convex ones
                // can be told by their box.
                bool keepsMoving = !hasNewLayer && step - collider.lastMove < 30 && collider.IsConvex();
                // Moved at step 100 and again at 120, a convex collider goes to the movers, as 20
                // is below 30; moved again only at 130, it goes back to the still world. A mover
                // stays one, since still.Remove no longer finds it.
                if (keepsMoving) moving.push_back(&collider);
                else still.Add(collider);
                collider.lastMove = step;
            }
            // Outside the condition above, so that triggers among the movers are followed as well.
            // FindTriggers refreshes only the boxes of triggers on bodies.
            for (Trigger& trigger : triggers)
                if (trigger.collider == &collider)
                    trigger.box = collider.WorldBox(), trigger.bounds = trigger.box.AxisBounds();
        }
    }
}

bool PhysicsWorld::Collide(const Collider& a, const Collider& b) const {
    // Asking in one direction is enough, because IgnoreLayers sets both. The pair of ids below is
    // sorted for the same reason: (7, 3) and (3, 7) are one entry.
    if (ignoredLayers[a.Owner().Layer()] & LayerBit(b.Owner().Layer())) return false;
    if (ignoredColliders.empty()) return true;
    return !ignoredColliders.count(std::minmax(a.InstanceId(), b.InstanceId()));
}

// --- a step ---------------------------------------------------------------------------------------------------------

void PhysicsWorld::Step(float seconds) {
    // Counted up first: a pair stamped during this step then equals `step` when the callbacks are
    // told.
    ++step;
    FollowMoves();
    GatherSolids();
    PlaceBodies();
    // The boxes were taken before the free bodies moved, so they are gathered again for the
    // triggers.
    if (freeBodies->Step(seconds, bodies)) GatherSolids();
    FindTriggers();
    // Cleared after both gatherings, which read it. A body that is not swept again has no way in
    // the next step.
    for (RigidBody* body : bodies) body->isSwept = false;
    // Callbacks run when nothing more in this step reads the solids. These hold plain pointers,
    // which a callback that removes a collider would leave stale.
    TellContacts();
    TellTriggers();
}

void PhysicsWorld::PrepareFreeBodies() { freeBodies->FollowStillWorld(); }

void PhysicsWorld::GatherSolids() {
    solids.clear();
    movingLayers = 0;
    for (RigidBody* body : bodies) {
        // How far the body came in this step. Without a sweep it is zero, and the body is tested
        // only where it stands.
        Vector3 way = body->isSwept ? body->Position() - body->sweepStart : Vector3{};
        for (Collider* collider : body->colliders) {
            movingLayers |= LayerBit(collider->Owner().Layer());
            // Skipped only after its layer was noted: triggers push nothing, but rays must still
            // find them.
            if (collider->isTrigger) continue;
            Solid solid{collider, body, collider->WorldBox(), way, {}};
            // The box stands at the end of the way, so the bounds are extended backwards. An end
            // from 9 to 11 after a way of 10 gives -1 to 11.
            solid.swept = solid.box.AxisBounds();
            solid.swept.Include(solid.swept.min - way);
            solid.swept.Include(solid.swept.max - way);
            solids.push_back(solid);
        }
    }
    for (Collider* collider : moving) {
        movingLayers |= LayerBit(collider->Owner().Layer());
        if (collider->isTrigger) continue;
        OrientedBox box = collider->WorldBox();
        // A mover has no body and no way: it pushes others from where it stands and never gives
        // way itself.
        solids.push_back({collider, nullptr, box, {}, box.AxisBounds()});
    }
}

// Moves all boxes of the body along, so that the pairs tested later see its new place. The solid
// must have a body.
void PhysicsWorld::MoveSolid(Solid& solid, Vector3 by) {
    for (Solid& part : solids)
        if (part.body == solid.body) part.box.center += by;
    solid.body->Place().SetPosition(solid.body->Position() + by);
}

void PhysicsWorld::PlaceBodies() {
    // Kinematic bodies are moved by the game and free ones by the dynamics library, so neither is
    // pushed out of walls here.
    for (Solid& solid : solids)
        if (solid.body && !solid.body->IsKinematic() && !solid.body->IsFree()) PushOutOfStillWorld(solid);
    // Each pair is tested once. Parts of one body are left out, and so are two movers, whose
    // bodies are both null.
    for (size_t i = 0; i < solids.size(); ++i)
        for (size_t j = i + 1; j < solids.size(); ++j)
            if (solids[i].body != solids[j].body && solids[i].swept.Overlaps(solids[j].swept))
                PushApart(solids[i], solids[j]);
}

namespace {

/// How deep a box stands in a triangle's front side, at most, and where. Nothing when they are apart by more than the
/// margin, or when the box's centre lies behind the triangle.
struct TriangleTouch {
    // Negative, down to -touchMargin, when there is a small gap.
    float depth;
    Vector3 point;
};
/// What moved a box out of a wall.
struct Push {
    // Points into `nearby`, which must not change while the pushes are in use.
    const StillTriangle* by;
    TriangleTouch touch;
};

// A box that reaches 0.5 towards the plane, with its centre 0.3 in front of it, is 0.2 deep. At
// 0.505 the depth is -0.005 and still counts as a touch; at 0.52 it does not. A centre behind the
// plane is no touch, so a box is never pushed out through the back.
bool TouchTriangle(const OrientedBox& box, const StillTriangle& triangle, TriangleTouch& touch) {
    float distance = Dot(triangle.normal, box.center - triangle.a);
    float depth = box.Radius(triangle.normal) - distance;
    if (distance < 0 || depth < -touchMargin) return false;
    // The plane test above allows for the margin, so the box is grown by it too; a box just short
    // of the triangle would otherwise fail the overlap test.
    OrientedBox grown = box;
    grown.half += Vector3::One() * touchMargin;
    Sweep overlap;
    if (!SweepTriangle(grown, {}, triangle.a, triangle.b, triangle.c, overlap)) return false;

    // The middle of what the triangle covers of the box, on the triangle's plane.
    Vector3 a = triangle.a - box.center, b = triangle.b - box.center, c = triangle.c - box.center, point = box.center;
    const float half[] = {box.half.x, box.half.y, box.half.z};
    for (int i = 0; i < 3; ++i) {
        float pa = Dot(a, box.axis[i]), pb = Dot(b, box.axis[i]), pc = Dot(c, box.axis[i]);
        // The triangle's extent along this axis, cut to the box. From -10 to 0.2 against a half
        // size of 0.5 leaves -0.5 to 0.2, with its middle at -0.15.
        float low = std::max(std::min({pa, pb, pc}), -half[i]), high = std::min(std::max({pa, pb, pc}), half[i]);
        point += box.axis[i] * ((low + high) / 2);
    }
    // The point so far is a middle in the box's axes and may lie off the plane, so its distance
    // from the plane is taken away.
    touch = {depth, point - triangle.normal * Dot(triangle.normal, point - triangle.a)};
    return true;
}

}  // namespace

void PhysicsWorld::PushOutOfStillWorld(Solid& solid) {
    float size = std::min({solid.box.half.x, solid.box.half.y, solid.box.half.z});
    // Asked once for the whole way; the small steps below all work on this list.
    still.FindNear(solid.box, solid.way, touchMargin, nearby);
    std::erase_if(nearby, [&](const StillTriangle& triangle) { return !Collide(*solid.collider, *triangle.collider); });
    if (nearby.empty()) return;

    // In steps shorter than the body is thick, so that it cannot stand behind a wall before it has touched its front.
    int steps = 1 + int(solid.way.Length() / std::max(size, 0.05f));
    Vector3 end = solid.box.center, pushed;
    std::vector<Push> pushes;
    for (int i = 1; i <= steps; ++i) {
        OrientedBox box = solid.box;
        // Place after step i. Earlier pushes are carried along, so a box held up by a wall in one
        // step does not start the next one inside it.
        box.center = end - solid.way * (1 - float(i) / float(steps)) + pushed;
        // A push out of one triangle can leave the box in another, as in a corner, so it is tested
        // again up to four times.
        for (int round = 0; round < 4; ++round) {
            Push nearest{nullptr, {std::numeric_limits<float>::infinity(), {}}};
            for (const StillTriangle& triangle : nearby) {
                TriangleTouch touch;
                // The shallowest push goes first, since it moves the box least and may free it
                // from the others too. Depths up to 0.0001 are taken as resting on the surface and
                // would only use up rounds.
                if (TouchTriangle(box, triangle, touch) && touch.depth > 0.0001f && touch.depth < nearest.touch.depth)
                    nearest = {&triangle, touch};
            }
            if (!nearest.by) break;
            Vector3 out = nearest.by->normal * nearest.touch.depth;
            box.center += out;
            pushed += out;
            pushes.push_back(nearest);
        }
    }
    if (pushed.SquaredLength() > 0) MoveSolid(solid, pushed);
    // MoveSolid has already shifted solid.box, so touches are measured where the body ends up. A
    // depth of 0.02 is told as a separation of -0.02.
    for (const StillTriangle& triangle : nearby) {
        TriangleTouch touch;
        // A triangle's plane may have pushed the box further than the triangle itself reaches: it was touched all the same.
        auto push = std::find_if(pushes.begin(), pushes.end(), [&](const Push& each) { return each.by == &triangle; });
        if (TouchTriangle(solid.box, triangle, touch))
            Touch(*solid.collider, *triangle.collider, touch.point, triangle.normal, -touch.depth);
        else if (push != pushes.end())
            Touch(*solid.collider, *triangle.collider, push->touch.point, triangle.normal, 0);
    }
}

void PhysicsWorld::PushApart(Solid& a, Solid& b) {
    auto isPlaced = [](const Solid& solid) {
        return solid.body && !solid.body->IsKinematic() && !solid.body->IsFree();
    };
    // Two bodies, neither of them placed here. With a mover, which has no body, the test goes on.
    if (a.body && b.body && !isPlaced(a) && !isPlaced(b)) return;  // the laws of physics answer these
    // The lighter one gives way; what only the game moves gives none.
    auto yields = [](const Solid& solid) {
        return solid.body && !solid.body->IsKinematic() ? 1 / solid.body->Mass() : 0;
    };
    float yieldsA = yields(a), yieldsB = yields(b);
    // Neither can give way, as with a kinematic body and a mover: no push, and no touch is told.
    if (yieldsA + yieldsB <= 0) return;
    if (!Collide(*a.collider, *b.collider)) return;
    // Which sides meet is decided soon after they met: by where the step ends, a fast one stands so deep in a slow one
    // that it would press it into the ground, or has passed it.
    Vector3 way = a.way - b.way, past;
    // The motion of `a` as seen from `b`, so that one sweep covers both ways.
    OrientedBox start = a.box;
    start.center -= way;
    Sweep sweep;
    if (SweepBoxes(start, way, b.box, sweep)) {
        // With a relative way of 3 m that meets at 0.5, the rewind is 1.5 - 0.2 = 1.3 m. An
        // overlap from the start has a negative `enter` and counts as met at 0.
        float length = way.Length() * (1 - std::max(sweep.enter, 0.0f)) - meetingDepth;
        if (length > 0) past = way.Normalized() * length;
    }
    // From `b` to `a` at the rewound moment. When the sweep finds nothing, `past` is zero and the
    // end of the step is used.
    Vector3 between = a.box.center - past - b.box.center, normal;
    float smallest = std::numeric_limits<float>::infinity();
    // Two boxes are apart if they are apart along any axis tested. Otherwise the axis with the
    // least overlap becomes the normal, turned to point from `b` to `a`.
    auto test = [&](Vector3 axis) {
        float distance = Dot(axis, between), depth = a.box.Radius(axis) + b.box.Radius(axis) - std::fabs(distance);
        if (depth < smallest) smallest = depth, normal = distance < 0 ? -axis : axis;
        return depth >= -touchMargin;
    };
    for (int i = 0; i < 3; ++i)
        if (!test(a.box.axis[i]) || !test(b.box.axis[i])) return;
    // Edge against edge: these axes can only show that the boxes are apart. They never become the
    // normal, so a push goes along a face.
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            Vector3 axis = Cross(a.box.axis[i], b.box.axis[j]);
            // Nearly parallel edges give a cross product too short to normalise, and the face axes
            // already cover that direction.
            if (axis.SquaredLength() < 1e-6f) continue;
            axis = axis.Normalized();
            if (a.box.Radius(axis) + b.box.Radius(axis) - std::fabs(Dot(axis, between)) < -touchMargin) return;
        }
    // The depth was measured at the rewound place; this brings it to the end of the step. A depth
    // of 0.2 after a rewind of 1.3 m straight against the normal becomes 1.5. Where `a` has moved
    // off along the normal it shrinks, and below zero nothing is pushed.
    smallest -= Dot(normal, past);
    if (smallest > 0) {
        // Shared by inverse mass: at 1000 and 3000 the lighter one takes three quarters, so 0.3 of
        // a depth of 0.4.
        if (yieldsA > 0) MoveSolid(a, normal * (smallest * yieldsA / (yieldsA + yieldsB)));
        if (yieldsB > 0) MoveSolid(b, -normal * (smallest * yieldsB / (yieldsA + yieldsB)));
    }
    // The middle of the part that both cover, seen along the other box's axes.
    Vector3 point = b.box.center;
    const float half[] = {b.box.half.x, b.box.half.y, b.box.half.z};
    for (int i = 0; i < 3; ++i) {
        // Both boxes are read after the push. With `a` at 1.5 reaching 1 and a half size of 1 for
        // `b`, the common part is 0.5 to 1 and its middle 0.75.
        float at = Dot(a.box.center - b.box.center, b.box.axis[i]), reach = a.box.Radius(b.box.axis[i]);
        point += b.box.axis[i] * ((std::max(at - reach, -half[i]) + std::min(at + reach, half[i])) / 2);
    }
    // The separation here is the depth before the push, while touches with the still world are
    // measured after it.
    Touch(*a.collider, *b.collider, point, normal, -smallest);
}

// --- what touches what ----------------------------------------------------------------------------------------------

void PhysicsWorld::Touch(Collider& a, Collider& b, Vector3 point, Vector3 normalToA, float separation) {
    // Each side gets a pair of its own, with the normal pointing towards it, so that both hear of
    // the touch.
    AddTouch(a, b, {point, normalToA, separation, &a, &b});
    AddTouch(b, a, {point, -normalToA, separation, &b, &a});
}

void PhysicsWorld::AddTouch(Collider& own, Collider& other, const ContactPoint& point) {
    int ownKey = KeyOf(own), otherKey = KeyOf(other);
    for (ContactPair& pair : contactPairs) {
        if (!pair.own || pair.ownKey != ownKey || pair.otherKey != otherKey) continue;
        // The first touch of a step drops the points of the last one; further touches in the same
        // step add theirs.
        if (pair.lastStep != step) pair.points.clear();
        pair.lastStep = step;
        pair.own = &own, pair.other = &other;
        pair.points.push_back(point);
        return;
    }
    contactPairs.push_back({&own, &other, ownKey, otherKey, step, true, {point}});
}

namespace {
/// The components that hear of a collider: on its own object and on its body's.
template <class Call>
void TellObjects(Collider& collider, uint32_t callback, Call&& call) {
    auto tell = [&](SceneObject& object) {
        // The size is read anew each time, because a callback may add or remove components.
        for (size_t i = 0; i < object.Components().size(); ++i) {
            Component* component = object.Components()[i];
            if (component->Class().callbacks & callback && component->IsRunning())
                Guarded("physics callback", [&] { call(*component); });
        }
    };
    // A callback may destroy the collider or its body, so both are held by references that can be
    // checked before the body's object is told. That object is skipped when it is the collider's
    // own, which would hear twice.
    Ref<RigidBody> body = collider.AttachedBody();
    Ref<Collider> alive = &collider;
    tell(collider.Owner());
    if (alive && body && &body->Owner() != &collider.Owner()) tell(body->Owner());
}
}  // namespace

namespace {
// Lets a contact end at once when the two are clearly apart, without waiting out stepsApart. A gap
// of 0.4 m between their bounds is not yet far.
bool AreFarApart(const Collider& a, const Collider& b) {
    Bounds near = a.WorldBox().AxisBounds();
    constexpr float reach = 0.5f;  // m
    near.Include(near.min - Vector3::One() * reach);
    near.Include(near.max + Vector3::One() * reach);
    return !near.Overlaps(b.WorldBox().AxisBounds());
}
}  // namespace

void PhysicsWorld::TellContacts() {
    size_t count = contactPairs.size();
    for (size_t i = 0; i < count; ++i) {  // a callback may end others: they are marked, not removed
        ContactPair& pair = contactPairs[i];
        if (!pair.own) continue;
        bool isApart = pair.lastStep != step;
        // Last touched at step 100, a pair is silent at 101 to 103 and gets its exit at 104,
        // unless the two are far apart sooner. Touched again at 103, it goes on with a stay and no
        // second enter.
        bool isOver = isApart && (step - pair.lastStep > stepsApart || AreFarApart(*pair.own, *pair.other));
        if (isApart && !isOver) continue;
        bool isNew = std::exchange(pair.isNew, false);
        Contact contact;
        contact.otherBody = pair.other->AttachedBody();
        contact.otherObject = contact.otherBody ? &contact.otherBody->Owner() : &pair.other->Owner();
        if (!isOver) contact.points = pair.points;
        Collider& own = *pair.own;
        if (isOver) pair.own = nullptr;
        TellObjects(own, hasContacts, [&](Component& component) {
            if (isOver) component.OnContactExit(contact);
            else if (isNew) component.OnContactEnter(contact);
            else component.OnContactStay(contact);
        });
    }
    std::erase_if(contactPairs, [](const ContactPair& pair) { return !pair.own; });
}

void PhysicsWorld::FindTriggers() {
    for (Trigger& trigger : triggers)
        if (trigger.isOnBody) trigger.box = trigger.collider->WorldBox(), trigger.bounds = trigger.box.AxisBounds();
    for (const Solid& solid : solids)
        for (const Trigger& trigger : triggers) {
            // A body does not set off its own triggers. As null equals null, a trigger without a
            // body does not notice movers without one either.
            if (!trigger.bounds.Overlaps(solid.swept) || trigger.collider->AttachedBody() == solid.body) continue;
            if (!Collide(*trigger.collider, *solid.collider)) continue;
            // Unlike contacts, these pairs go by collider and not by body: a body of three boxes
            // can enter the same trigger three times.
            int triggerId = trigger.collider->InstanceId(), otherId = solid.collider->InstanceId();
            auto known = std::find_if(triggerPairs.begin(), triggerPairs.end(), [&](const TriggerPair& pair) {
                return pair.trigger && pair.triggerId == triggerId && pair.otherId == otherId;
            });
            bool isKnown = known != triggerPairs.end();
            // Who is new may have come and gone on the way of this step; who was inside is asked where it ended.
            bool isInside = trigger.box.Contains(solid.box.center);
            if (!isInside) {
                OrientedBox start = solid.box;
                // A box that crosses a 2 m trigger in a step of 10 m is found on its way and told
                // to enter. In the next step it is known, is tested only where it ended, and gets
                // its exit.
                if (!isKnown) start.center -= solid.way;
                Sweep sweep;
                if (!SweepBoxes(start, isKnown ? Vector3{} : solid.way, trigger.box, sweep)) continue;
            }
            if (isKnown) known->lastStep = step;
            else triggerPairs.push_back({trigger.collider, solid.collider, triggerId, otherId, step, true});
        }
}

void PhysicsWorld::TellTriggers() {
    size_t count = triggerPairs.size();
    for (size_t i = 0; i < count; ++i) {
        // A copy, because the entry in the list is changed before the callbacks, which still need
        // the old `isNew` and the trigger pointer. One step without a find is enough for the exit.
        TriggerPair pair = triggerPairs[i];
        if (!pair.trigger) continue;
        bool isOver = pair.lastStep != step;
        triggerPairs[i].isNew = false;
        if (isOver) triggerPairs[i].trigger = nullptr;
        auto tell = [&](Collider& told, Collider& about) {
            TellObjects(told, hasTriggers, [&](Component& component) {
                if (isOver) component.OnTriggerExit(about);
                else if (pair.isNew) component.OnTriggerEnter(about);
                else component.OnTriggerStay(about);
            });
        };
        Ref<Collider> trigger = pair.trigger, other = pair.other;
        tell(*pair.trigger, *pair.other);
        // The first call may have destroyed either collider, so the other side is told only when
        // both are left.
        if (trigger && other) tell(*pair.other, *pair.trigger);
    }
    std::erase_if(triggerPairs, [](const TriggerPair& pair) { return !pair.trigger; });
}

/// Nobody hears that something left because it is gone.
void PhysicsWorld::DropPairsOf(const Collider& collider) {
    for (ContactPair& pair : contactPairs)
        if (pair.own == &collider || pair.other == &collider) pair.own = nullptr;
    for (TriggerPair& pair : triggerPairs)
        if (pair.trigger == &collider || pair.other == &collider) pair.trigger = nullptr;
}

// --- questions ------------------------------------------------------------------------------------------------------

bool PhysicsWorld::RayCast(Vector3 origin, Vector3 direction, float length, uint32_t mask, RayHit& hit,
                           const RigidBody* asking) {
    // written so that a ray of a pose that is no number meets nothing
    if (!(length > 0) || !(direction.SquaredLength() > 0.5f) || !origin.IsFinite()) return false;
    // The still world goes first, and its hit shortens the ray for the movers: these replace it
    // only when they are no farther away.
    bool isHit = still.RayCast(origin, direction, length, mask, hit);
    return MeetMoving(origin, direction, isHit ? hit.distance : length, mask, hit, asking) || isHit;
}

std::array<RayHit, 4> PhysicsWorld::RayCast4(const std::array<Vector3, 4>& origins, Vector3 direction, float length,
                                             uint32_t mask) {
    std::array<RayHit, 4> hits;
    if (!(length > 0) || !(direction.SquaredLength() > 0.5f)) return hits;
    still.RayCast4(origins, direction, length, mask, hits);
    for (size_t i = 0; i < 4; ++i)
        if (origins[i].IsFinite())
            MeetMoving(origins[i], direction, hits[i].collider ? hits[i].distance : length, mask, hits[i], nullptr);
    return hits;
}

/// Whether something that moves is nearer than `distance`.
bool PhysicsWorld::MeetMoving(Vector3 origin, Vector3 direction, float distance, uint32_t mask, RayHit& hit,
                              const RigidBody* asking) {
    // The mask may still hold the layer of something removed since the last step; that costs time
    // but gives no false hit.
    if (!(mask & movingLayers)) return false;  // most rays ask for the road
    bool isHit = false;
    auto test = [&](Collider* collider) {
        if (!(mask & LayerBit(collider->Owner().Layer()))) return;
        Vector3 normal;
        // Each hit shortens `distance`, so whatever is met later must be at least as near, and the
        // nearest one remains.
        if (!RayMeetsBox(origin, direction, collider->WorldBox(), distance, normal)) return;
        hit = {origin + direction * distance, normal, distance, collider};
        isHit = true;
    };
    for (Collider* collider : moving) test(collider);
    for (RigidBody* body : bodies)
        if (body != asking)
            for (Collider* collider : body->colliders) test(collider);
    return isHit;
}

// `way` is the whole motion, and a sweep's `enter` is a fraction of it: 0.25 of 8 m is a distance
// of 2 m.
bool PhysicsWorld::BoxCast(const OrientedBox& box, Vector3 way, uint32_t mask, RayHit& hit, const RigidBody* asking) {
    float nearest = std::numeric_limits<float>::infinity();
    auto take = [&](const Sweep& sweep, Collider* collider) {
        // Below zero the box overlapped at the start, which does not count.
        if (sweep.enter < 0 || sweep.enter >= nearest) return;
        nearest = sweep.enter;
        hit.collider = collider;
        hit.normal = sweep.normal;
        hit.distance = way.Length() * sweep.enter;
        // Lies on the plane that is met, straight below the box's centre as seen along the normal,
        // and not at the corner that touches.
        hit.point = box.center + way * sweep.enter - sweep.normal * box.Radius(sweep.normal);
    };
    Bounds swept = box.AxisBounds();
    swept.Include(swept.min + way);
    swept.Include(swept.max + way);
    auto testStill = [&](const StillWorld::Piece& piece) {
        if (piece.isTrigger || !(mask & LayerBit(piece.layer)) || !piece.bounds.Overlaps(swept)) return;
        for (size_t i = 0; i < piece.vertices.size(); i += 3) {
            const Vector3* v = &piece.vertices[i];
            Sweep sweep;
            // A triangle counts only when its front faces the motion, so a box can leave a volume
            // through the back of its sides.
            bool isFront = Dot(Cross(v[1] - v[0], v[2] - v[0]), way) < 0;
            if (isFront && SweepTriangle(box, way, v[0], v[1], v[2], sweep)) take(sweep, piece.collider);
        }
    };
    if (still.HasLayers(mask))
        for (auto& piece : still.Pieces()) testStill(*piece);
    auto test = [&](Collider* collider) {
        Sweep sweep;
        if (!collider->isTrigger && mask & LayerBit(collider->Owner().Layer()) &&
            SweepBoxes(box, way, collider->WorldBox(), sweep))
            take(sweep, collider);
    };
    for (Collider* collider : moving) test(collider);
    for (RigidBody* body : bodies)
        if (body != asking)
            for (Collider* collider : body->colliders) test(collider);
    return nearest <= 1;
}

// --- the public side ------------------------------------------------------------------------------------------------

bool Physics::RayCast(Vector3 origin, Vector3 direction, float length, uint32_t mask, RayHit& hit,
                      const RigidBody* asking) {
    return PhysicsWorld::Get().RayCast(origin, direction, length, mask, hit, asking);
}

std::array<RayHit, 4> Physics::RayCast4(const std::array<Vector3, 4>& origins, Vector3 direction, float length,
                                        uint32_t mask) {
    return PhysicsWorld::Get().RayCast4(origins, direction, length, mask);
}

bool Physics::BoxCast(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, float length,
                      uint32_t mask, RayHit& hit, const RigidBody* asking) {
    OrientedBox box{
        center, {rotation * Vector3::Right(), rotation * Vector3::Up(), rotation * Vector3::Forward()}, halfSize};
    // An endless length would turn the zero parts of the direction into values that are no number,
    // so the way is kept finite.
    return PhysicsWorld::Get().BoxCast(box, direction * std::min(length, 100000.0f), mask, hit, asking);
}

void Physics::IgnoreLayers(int a, int b, bool ignored) {
    auto set = [ignored](int from, int to) {
        // Masked to 0 to 31, one entry for each bit of a layer mask.
        uint32_t& mask = PhysicsWorld::Get().ignoredLayers[from & 31];
        mask = ignored ? mask | LayerBit(to) : mask & ~LayerBit(to);
    };
    set(a, b);
    set(b, a);
}

void Physics::IgnoreColliders(const Collider& a, const Collider& b, bool ignored) {
    // Stored as plain numbers: minmax returns references to the two temporary ids, which end with
    // this statement.
    std::pair<int, int> pair = std::minmax(a.InstanceId(), b.InstanceId());
    if (ignored) PhysicsWorld::Get().ignoredColliders.insert(pair);
    else PhysicsWorld::Get().ignoredColliders.erase(pair);
}

void Physics::PrepareScene() { PhysicsWorld::Get().PrepareFreeBodies(); }

}  // namespace engine

/*
 * Moves free bodies with the Bullet library and carries the results back to the scene. Step brings
 * the still world up to date, lets Enter write each body's pose, speed and force into its Bullet
 * twin, advances once, reads the free ones back and reports the touches. While no body is free
 * none of this runs, and `wasIdle` remembers the pause. Bullet keeps bare pointers to what it
 * simulates, so bodies and still pieces are taken out of its world before they are destroyed.
 */
#include "engine/physics/FreeBodies.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <span>

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {
btVector3 To(Vector3 v) { return {v.x, v.y, v.z}; }
Vector3 From(const btVector3& v) { return {float(v.x()), float(v.y()), float(v.z())}; }
btQuaternion To(Quaternion q) { return {q.x, q.y, q.z, q.w}; }
Quaternion From(const btQuaternion& q) { return {float(q.x()), float(q.y()), float(q.z()), float(q.w())}; }
}  // namespace

namespace {
// A Bullet object's user pointer is a RigidBody for a rigid body and a Collider for a still piece.
// One permitted pair of solid colliders is enough for the two objects to meet.
bool MayTouch(const btCollisionObject* a, const btCollisionObject* b) {
    auto collidersOf = [](const btCollisionObject* object, Collider*& single) -> std::span<Collider* const> {
        if (btRigidBody::upcast(object)) return static_cast<RigidBody*>(object->getUserPointer())->Colliders();
        single = static_cast<Collider*>(object->getUserPointer());
        return {&single, 1};
    };
    Collider *singleA = nullptr, *singleB = nullptr;
    for (Collider* one : collidersOf(a, singleA))
        for (Collider* other : collidersOf(b, singleB))
            if (!one->isTrigger && !other->isTrigger && PhysicsWorld::Get().Collide(*one, *other)) return true;
    return false;
}

/// Asked anew in every step, because the game ignores pairs for a while only. Where both are placed by the game, the
/// world tells their contacts itself.
void MeetUnlessIgnored(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    auto *a = static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject),
         *b = static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    bool isOneFree = !a->isStaticOrKinematicObject() || !b->isStaticOrKinematicObject();
    if (isOneFree && MayTouch(a, b)) {
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    } else if (pair.m_algorithm) {  // it holds the contacts of earlier steps
        // The algorithm was built in memory of the dispatcher, so it is destroyed by hand and the
        // memory given back. The null makes Bullet create a new one when the pair may meet again.
        pair.m_algorithm->~btCollisionAlgorithm();
        dispatcher.freeCollisionAlgorithm(pair.m_algorithm);
        pair.m_algorithm = nullptr;
    }
}

/// A body that slides over a mesh must not stumble over the edges between its triangles. The mesh always comes second.
bool IgnoreInnerEdges(btManifoldPoint& point, const btCollisionObjectWrapper* body, int, int,
                      const btCollisionObjectWrapper* mesh, int part, int triangle) {
    btAdjustInternalEdgeContacts(point, mesh, body, part, triangle);
    return true;
}
}  // namespace

struct FreeBodies::Library {
    Library() {
        // One callback for the whole process; Bullet calls it only for objects with
        // CF_CUSTOM_MATERIAL_CALLBACK, which FollowStillWorld sets on the still pieces.
        gContactAddedCallback = IgnoreInnerEdges;
        dispatcher.setNearCallback(MeetUnlessIgnored);
        // Whole faces rest on the ground at once, however fast they spin.
        world.getDispatchInfo().m_enableSatConvex = true;
    }

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};

    // The shape uses the mesh and the edges, the object uses the shape; declared in this order
    // they are destroyed users first. It must not move in memory once built, hence the unique_ptr
    // around each.
    struct Still {
        uint32_t serial;
        btTriangleMesh mesh;
        btTriangleInfoMap edges;
        std::unique_ptr<btBvhTriangleMeshShape> shape;
        std::unique_ptr<btCollisionObject> object;
    };
    std::vector<std::unique_ptr<Still>> still;

    void ClearStill() {
        for (auto& piece : still) world.removeCollisionObject(piece->object.get());
        still.clear();
    }
};

// A body's twin in the Bullet world. Its members are destroyed from the last up, so the body goes
// before the compound and the compound before its parts; the destructor takes the body out of the
// world first. `centerOfMass` is the one that the shapes were placed for.
struct RigidBody::Simulated {
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    btCompoundShape compound;
    std::unique_ptr<btRigidBody> body;
    btDiscreteDynamicsWorld* world = nullptr;
    Vector3 centerOfMass;

    ~Simulated() {
        if (body && world) world->removeRigidBody(body.get());
    }
};

FreeBodies::FreeBodies(PhysicsWorld& world) : world(world) {}
FreeBodies::~FreeBodies() {
    if (library) library->ClearStill();
}

// The next Enter builds the twin anew. Mass, colliders and their sizes are read only then, so a
// change to them has no effect on an existing twin.
void FreeBodies::Forget(RigidBody& body) { body.simulated.reset(); }

void FreeBodies::FollowStillWorld() {
    if (!library) library = std::make_unique<Library>();
    if (stillVersion == world.Still().Version()) return;
    stillVersion = world.Still().Version();
    auto& pieces = world.Still().Pieces();
    std::erase_if(library->still, [&](auto& known) {
        if (std::any_of(pieces.begin(), pieces.end(), [&](auto& piece) { return piece->serial == known->serial; }))
            return false;
        library->world.removeCollisionObject(known->object.get());
        return true;
    });
    auto isKnown = [&](uint32_t serial) {
        return std::any_of(library->still.begin(), library->still.end(),
                           [&](auto& known) { return known->serial == serial; });
    };
    for (auto& piece : pieces) {
        if (piece->isTrigger || isKnown(piece->serial)) continue;
        auto still = std::make_unique<Library::Still>();
        still->serial = piece->serial;
        for (size_t i = 0; i < piece->vertices.size(); i += 3)
            still->mesh.addTriangle(To(piece->vertices[i]), To(piece->vertices[i + 1]), To(piece->vertices[i + 2]));
        // The search tree is built here from the triangles, so all must have been added before;
        // the edge information below in turn needs the finished shape.
        still->shape = std::make_unique<btBvhTriangleMeshShape>(&still->mesh, true);
        still->object = std::make_unique<btCollisionObject>();
        still->object->setCollisionShape(still->shape.get());
        still->object->setUserPointer(piece->collider);
        btGenerateInternalEdgeInfo(still->shape.get(), &still->edges);
        still->object->setCollisionFlags(still->object->getCollisionFlags() |
                                         btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
        still->object->setFriction(piece->collider->material ? piece->collider->material->friction : 0.6f);
        library->world.addCollisionObject(still->object.get(), btBroadphaseProxy::StaticFilter,
                                          btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
        library->still.push_back(std::move(still));
    }
}

void FreeBodies::Enter(RigidBody& body) {
    if (!body.simulated || !(body.simulated->centerOfMass == body.centerOfMass)) {
        auto made = std::make_unique<RigidBody::Simulated>();
        made->centerOfMass = body.centerOfMass;
        Transform& place = body.Place();
        Quaternion back = place.Rotation().Inverse();
        for (Collider* collider : body.colliders) {
            // Triggers have no part here. ReportTouches counts the solid colliders in the same
            // order to turn a part number back into its collider.
            if (collider->isTrigger) continue;
            OrientedBox box = collider->WorldBox();
            std::unique_ptr<btCollisionShape> shape;
            if (auto* sphere = dynamic_cast<SphereCollider*>(collider)) {
                shape = std::make_unique<btSphereShape>(sphere->radius);
            } else if (dynamic_cast<MeshCollider*>(collider) && collider->IsConvex()) {
                auto hull = std::make_unique<btConvexHullShape>();
                Vector3 center = collider->LocalBounds().Center();
                // Taken from the middle of the bounds, because the offset below places that same
                // point: vertices from x 2 to 4 become -1 to 1.
                for (Vector3 vertex : collider->Triangles()) hull->addPoint(To(vertex - center), false);
                hull->setLocalScaling(To(collider->Place().WorldScale()));
                hull->optimizeConvexHull();
                hull->recalcLocalAabb();
                hull->initializePolyhedralFeatures();
                shape = std::move(hull);
            } else {
                // A mesh that is not convex ends up here too, as its bounding box. The half sizes
                // already contain the scale.
                auto cuboid = std::make_unique<btBoxShape>(To(box.half));
                cuboid->initializePolyhedralFeatures();
                shape = std::move(cuboid);
            }
            // Bullet's origin of a body is its center of mass. With the body at x 3, unturned, the
            // collider's middle at 5 and a center of mass of 0.5, the offset is 1.5.
            Vector3 offset = back * (box.center - place.Position()) - body.centerOfMass;
            made->compound.addChildShape(btTransform(To(back * collider->Place().Rotation()), To(offset)), shape.get());
            made->shapes.push_back(std::move(shape));
        }
        btVector3 inertia(1, 1, 1);
        if (!made->shapes.empty()) made->compound.calculateLocalInertia(body.mass, inertia);
        made->body = std::make_unique<btRigidBody>(body.mass, nullptr, &made->compound, inertia);
        made->body->setUserPointer(&body);
        // Enter writes new values in each step but wakes nobody, so the twin must not fall asleep.
        made->body->setActivationState(DISABLE_DEACTIVATION);
        made->world = &library->world;
        library->world.addRigidBody(made->body.get());
        body.simulated = std::move(made);
    }
    btRigidBody& simulated = *body.simulated->body;
    Quaternion rotation = body.Rotation();
    simulated.setWorldTransform(btTransform(To(rotation), To(body.Position() + rotation * body.centerOfMass)));
    // The library takes a driven body's speed from its way since the last step, and knows of no jumps or pauses.
    if (!body.isSwept || wasIdle) simulated.setInterpolationWorldTransform(simulated.getWorldTransform());
    bool isFree = body.IsFree();
    int flags = simulated.getCollisionFlags() & ~btCollisionObject::CF_KINEMATIC_OBJECT;
    simulated.setCollisionFlags(isFree ? flags : flags | btCollisionObject::CF_KINEMATIC_OBJECT);
    simulated.setLinearVelocity(isFree ? To(body.velocity) : btVector3(0, 0, 0));
    simulated.setAngularVelocity(isFree ? To(body.angularVelocity) : btVector3(0, 0, 0));
    simulated.setDamping(std::min(body.drag, 1.0f), std::min(body.angularDrag, 1.0f));
    // Has to come after addRigidBody, which gives a body the gravity of Bullet's own world.
    simulated.setGravity(body.useGravity ? To(world.gravity) : btVector3(0, 0, 0));
    // A force acts for one step: old ones are cleared first, and the pending one is used up below.
    // That of a kinematic body is dropped.
    simulated.clearForces();
    if (isFree) simulated.applyCentralForce(To(body.pendingForce));
    body.pendingForce = {};
}

bool FreeBodies::Step(float seconds, const std::vector<RigidBody*>& bodies) {
    if (std::none_of(bodies.begin(), bodies.end(), [](RigidBody* body) { return body->IsFree(); })) {
        wasIdle = true;
        return false;
    }
    FollowStillWorld();
    std::vector<RigidBody*> moved;
    for (RigidBody* body : bodies) {
        // Asked before Enter, which empties pendingForce: a body that only a force sets moving
        // would not count as free afterwards.
        if (body->IsFree()) moved.push_back(body);
        Enter(*body);
    }
    wasIdle = false;
    // With 0 substeps Bullet advances once by exactly `seconds` and does not divide the time.
    library->world.stepSimulation(seconds, 0);
    for (RigidBody* body : moved) {
        const btRigidBody& simulated = *body->simulated->body;
        Quaternion rotation = From(simulated.getWorldTransform().getRotation());
        Vector3 position = From(simulated.getWorldTransform().getOrigin()) - rotation * body->centerOfMass;
        // A result that is not finite is dropped; the body keeps its last pose and speeds, and
        // Enter writes those back in the next step.
        if (!position.IsFinite() || !rotation.IsFinite()) continue;
        body->Place().SetPose(position, rotation);
        body->velocity = From(simulated.getLinearVelocity());
        body->angularVelocity = From(simulated.getAngularVelocity());
    }
    ReportTouches();
    return true;
}

void FreeBodies::ReportTouches() {
    auto colliderOf = [](const btCollisionObject* object, int part) -> Collider* {
        auto* rigid = btRigidBody::upcast(object);
        if (!rigid) return static_cast<Collider*>(object->getUserPointer());
        auto* body = static_cast<RigidBody*>(object->getUserPointer());
        std::vector<Collider*> solid;
        for (Collider* collider : body->colliders)
            if (!collider->isTrigger) solid.push_back(collider);
        // A number out of range, also -1 since it becomes huge as size_t, falls back to the first
        // solid collider.
        return solid.empty() ? nullptr : solid[size_t(part) < solid.size() ? part : 0];
    };
    for (int i = 0; i < library->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold* manifold = library->dispatcher.getManifoldByIndexInternal(i);
        for (int p = 0; p < manifold->getNumContacts(); ++p) {
            const btManifoldPoint& point = manifold->getContactPoint(p);
            // Bullet keeps points that are still a little apart; up to 0.01 counts as touching.
            if (point.getDistance() > 0.01f) continue;
            Collider* a = colliderOf(manifold->getBody0(), point.m_index0);
            Collider* b = colliderOf(manifold->getBody1(), point.m_index1);
            if (a && b)
                world.Touch(*a, *b, From(point.getPositionWorldOnB()), From(point.m_normalWorldOnB),
                            point.getDistance());
        }
    }
}

// --- the component --------------------------------------------------------------------------------------------------

RigidBody::RigidBody() = default;
RigidBody::~RigidBody() = default;

// A body without gravity, speed or waiting force is not free: Enter makes it kinematic, so hits do
// not move it until one of these is set.
bool RigidBody::IsFree() const {
    if (isKinematic) return false;
    return useGravity || velocity.SquaredLength() > 0 || angularVelocity.SquaredLength() > 0 ||
           pendingForce.SquaredLength() > 0;
}

}  // namespace engine

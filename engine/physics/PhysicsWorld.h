// Everything that is solid or senses, behind Physics and the components. Only the engine's own folders include this.
#pragma once

#include <set>
#include <utility>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/physics/StillWorld.h"

namespace engine {

class FreeBodies;

class PhysicsWorld {
public:
    static PhysicsWorld& Get();
    static void Start();
    static void Stop();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Add(RigidBody& body);
    void Remove(RigidBody& body);

    /// One fixed step: placed bodies are put right, free ones move, then everybody hears what touched what.
    void Step(float seconds);
    void PrepareFreeBodies();  ///< now rather than in the step in which the first one moves

    bool RayCast(Vector3 origin, Vector3 direction, float length, uint32_t mask, RayHit& hit, const RigidBody* asking);
    std::array<RayHit, 4> RayCast4(const std::array<Vector3, 4>& origins, Vector3 direction, float length,
                                   uint32_t mask);
    bool BoxCast(const OrientedBox& box, Vector3 way, uint32_t mask, RayHit& hit, const RigidBody* asking);

    bool Collide(const Collider& a, const Collider& b) const;
    uint32_t ignoredLayers[32] = {};
    std::set<std::pair<int, int>> ignoredColliders;  ///< instance ids, the smaller one first
    static constexpr Vector3 gravity{0, -9.81f, 0};

    /// Notes a touch of this step; both sides hear of it.
    void Touch(Collider& a, Collider& b, Vector3 point, Vector3 normalToA, float separation);
    StillWorld& Still() { return still; }

private:
    bool MeetMoving(Vector3 origin, Vector3 direction, float distance, uint32_t mask, RayHit& hit,
                    const RigidBody* asking);
    PhysicsWorld();
    ~PhysicsWorld();

    /// A solid collider that moves, where it is now, and the way on which it came there.
    struct Solid {
        Collider* collider;
        RigidBody* body;  ///< null when the game moves the collider itself
        OrientedBox box;
        Vector3 way;  ///< from the old to the new place
        Bounds swept;
    };
    struct Trigger {
        Collider* collider;
        OrientedBox box;
        Bounds bounds;
        bool isOnBody;
    };
    struct TriggerPair {
        Collider *trigger, *other;
        int triggerId, otherId;
        int lastStep;
        bool isNew;
    };
    /// One body, one other object: all points of a step.
    struct ContactPair {
        Collider *own, *other;
        int ownKey, otherKey;  ///< instance ids of the two bodies or still colliders
        int lastStep = 0;
        bool isNew = true;
        std::vector<ContactPoint> points;
    };

    void FollowMoves();
    void GatherSolids();
    void PlaceBodies();
    void PushOutOfStillWorld(Solid& solid);
    void PushApart(Solid& a, Solid& b);
    void MoveSolid(Solid& solid, Vector3 by);
    void FindTriggers();
    void TellTriggers();
    void TellContacts();
    void AddTouch(Collider& own, Collider& other, const ContactPoint& point);
    void DropPairsOf(const Collider& collider);

    StillWorld still;
    std::vector<Collider*> moving;  ///< colliders without a body that the game moves
    std::vector<RigidBody*> bodies;
    uint32_t movingLayers = 0;  ///< what these were on in the last step
    std::vector<Trigger> triggers;
    std::vector<Solid> solids;
    std::vector<TriggerPair> triggerPairs;
    std::vector<ContactPair> contactPairs;
    std::vector<StillTriangle> nearby;
    std::unique_ptr<FreeBodies> freeBodies;
    int step = 0;
};

}  // namespace engine

// Bodies that move by the laws of physics: what was knocked over, what falls. The dynamics library only runs while there
// is one; placed bodies stand in its world as obstacles.
#pragma once

#include <memory>
#include <vector>

namespace engine {

class PhysicsWorld;
class RigidBody;

class FreeBodies {
public:
    explicit FreeBodies(PhysicsWorld& world);
    ~FreeBodies();

    /// Takes over what stands still and is new: 10 ms for a whole track. A step in which something moves begins with it.
    void FollowStillWorld();
    /// True when anything moved.
    bool Step(float seconds, const std::vector<RigidBody*>& bodies);
    void Forget(RigidBody& body);  ///< it is gone, or its shape changed

private:
    struct Library;
    void Enter(RigidBody& body);
    void ReportTouches();

    PhysicsWorld& world;
    std::unique_ptr<Library> library;
    bool wasIdle = true;  ///< in the last step
    uint32_t stillVersion = 0;
};

}  // namespace engine

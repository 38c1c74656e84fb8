/*
 * Checks collisions, ray and box casts, triggers and body movement by building small scenes,
 * running frames and comparing the outcome with worked numbers. Objects come from Box, which makes
 * colliders without a body, and Car, which makes bodies with gravity off. An Ear on each car
 * writes its callbacks into one shared list, and Heard() empties that list as it reads it, so an
 * expectation covers what happened since the previous reading. The engine is started and stopped
 * around each test, and movement takes effect when Steps runs frames.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

// Shared by every Ear in the scene, so the order of entries is the order of the callbacks across
// objects.
std::vector<std::string> heard;

class Ear : public Component {
public:
    void OnTriggerEnter(Collider& other) override { heard.push_back("enter " + other.Owner().Name()); }
    void OnTriggerExit(Collider& other) override { heard.push_back("exit " + other.Owner().Name()); }
    // Needs a contact with at least one point. The position is noted during the callback, so that
    // a test can tell whether the body had already been pushed out by then.
    void OnContactEnter(const Contact& contact) override {
        heard.push_back("touch " + contact.otherObject->Name());
        normal = contact.points[0].normal;
        positionAtTouch = Place().Position();
    }
    // The number of stays adds up over the whole test, while the number of points is that of the
    // latest call.
    void OnContactStay(const Contact& contact) override { ++stays, points = contact.points.size(); }
    void OnContactExit(const Contact& contact) override { heard.push_back("leave " + contact.otherObject->Name()); }
    Vector3 normal, positionAtTouch;
    int stays = 0;
    size_t points = 0;
};

struct PhysicsTest : testing::Test {
    // With a constant step the results depend on the number of frames and not on the speed of the
    // machine. The tests count sixty frames as one second.
    void SetUp() override {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterClass<Ear>("Ear");
        heard.clear();
    }
    void TearDown() override { Engine::Stop(); }

    static BoxCollider& Box(const char* name, Vector3 center, Vector3 size) {
        auto object = SceneObject::Create(name);
        object->Place().SetPosition(center);
        auto& box = object->AddComponent<BoxCollider>();
        object->SetActive(false);  // the collider takes its size when it is switched on
        box.size = size;
        object->SetActive(true);
        return box;
    }
    /// Stands where the game puts it: 2 m wide, 1 m high, 4 m long.
    static RigidBody& Car(const char* name, Vector3 center) {
        // Position, size and Ear are set while the object is switched off, so that physics first
        // meets it complete.
        auto object = SceneObject::Create(name);
        object->SetActive(false);
        object->Place().SetPosition(center);
        auto& body = object->AddComponent<RigidBody>();
        body.SetUseGravity(false);
        // Half of this is {1, 0.5, 2}, from which the expected places follow: a car stops 2 m in z
        // or 1 m in x before a surface, and rests 0.5 m above a floor.
        object->AddComponent<BoxCollider>().size = {2, 1, 4};
        object->AddComponent<Ear>();
        object->SetActive(true);
        return body;
    }
    // The exchange leaves an empty list behind, so a later "" means that nothing new was heard.
    static std::string Heard() { return Join(std::exchange(heard, {}), ", "); }
    static void Steps(int count) {
        for (int i = 0; i < count; ++i) Engine::RunFrame();
    }
};

// The number after the length is a mask with one bit for each layer: 1 stands for layer 0, 1 << 3
// for layer 3.
TEST_F(PhysicsTest, RaysSeeFrontSidesOfTheirLayersOnly) {
    auto& floor = Box("floor", {0, -0.5f, 0}, {100, 1, 100});
    auto& wall = Box("wall", {10, 1, 0}, {1, 2, 20});
    wall.Owner().SetLayer(3);
    auto& volume = Box("volume", {5, 1, 0}, {2, 2, 2});
    volume.Owner().SetLayer(4);
    Steps(1);
    RayHit hit;
    // The top of the floor lies at -0.5 + 0.5 = 0, so a ray from height 5 meets it after 5 m, and
    // the next one, 4 m long, ends above it.
    ASSERT_TRUE(Physics::RayCast({0, 5, 0}, {0, -1, 0}, 100, 1, hit));
    EXPECT_EQ(hit.collider, &floor);
    EXPECT_NEAR(hit.distance, 5, 1e-4);
    EXPECT_EQ(hit.normal, Vector3(0, 1, 0));
    EXPECT_FALSE(Physics::RayCast({0, 5, 0}, {0, -1, 0}, 4, 1, hit));
    EXPECT_FALSE(Physics::RayCast({0, -0.5f, 0}, {0, -1, 0}, 100, 1, hit));  // from inside
    // The volume begins at x = 4 and the wall at 9.5. With both layers in the mask the nearer
    // volume wins; with layer 3 alone the ray passes through it to the wall.
    ASSERT_TRUE(Physics::RayCast({0, 1, 0}, {1, 0, 0}, 100, 1 << 3 | 1 << 4, hit));
    EXPECT_EQ(hit.collider, &volume);
    ASSERT_TRUE(Physics::RayCast({0, 1, 0}, {1, 0, 0}, 100, 1 << 3, hit));
    EXPECT_EQ(hit.collider, &wall);
    // After a step the old layer's bit must miss the wall and the new one must find it.
    wall.Owner().SetLayer(5);
    Steps(1);
    EXPECT_FALSE(Physics::RayCast({0, 1, 0}, {1, 0, 0}, 100, 1 << 3, hit));
    EXPECT_TRUE(Physics::RayCast({0, 1, 0}, {1, 0, 0}, 100, 1 << 5, hit));
    // A direction of length zero hits nothing, even with all layers in the mask.
    EXPECT_FALSE(Physics::RayCast({0, 1, 0}, {0, 0, 0}, 100, ~0u, hit));

    // The wall's face is at 9.5 and the cast box reaches 1 m ahead of its centre, so it travels
    // 9.5 - 1 = 8.5 m.
    ASSERT_TRUE(Physics::BoxCast({0, 1, 0}, {1, 0.5f, 1}, {}, {1, 0, 0}, 100, 1 << 5, hit));
    EXPECT_NEAR(hit.distance, 8.5f, 1e-3);
    EXPECT_FALSE(
        Physics::BoxCast({9, 1, 0}, {1, 0.5f, 1}, {}, {1, 0, 0}, 100, 1 << 5, hit));  // overlaps from the start

    auto& car = Car("car", {3, 1, 0});
    Steps(1);
    // The four rays start above the floor, above the car, inside the floor and at a place that is
    // not a number. The last two must miss without spoiling the first two.
    auto hits = Physics::RayCast4({Vector3{0, 5, 0}, {3, 5, 0}, {0, -0.5f, 0}, {NAN, 5, 0}}, {0, -1, 0}, 100, 1);
    EXPECT_EQ(hits[0].collider, &floor);
    EXPECT_NEAR(hits[0].distance, 5, 1e-4);
    EXPECT_EQ(hits[0].normal, Vector3(0, 1, 0));
    ASSERT_TRUE(hits[1].collider);
    EXPECT_EQ(hits[1].collider->AttachedBody(), &car);
    EXPECT_FALSE(hits[2].collider);
    EXPECT_FALSE(hits[3].collider);
}

// The wall's face is at z = 5, so the car has to end at 5 - 2 = 3.
TEST_F(PhysicsTest, PlacedBodyIsPushedOutBeforeItHears) {
    Box("wall", {0, 1, 5.5f}, {20, 2, 1});
    auto& car = Car("car", {0, 1, 0});
    Steps(1);
    EXPECT_EQ(Heard(), "");
    car.MoveTo({0, 1, 3.6f}, {});  // 0.6 m into the wall
    Steps(1);
    EXPECT_EQ(Heard(), "touch wall");
    Ear& ear = *car.GetComponent<Ear>();
    // The normal points from the wall towards the car that hears the contact.
    EXPECT_EQ(ear.normal, Vector3(0, 0, -1));
    // The callback must see the corrected 3 and not the 3.6 that was asked for.
    EXPECT_NEAR(ear.positionAtTouch.z, 3, 0.001f);
    // The 30 steps of 0.2 m cover 6 m, so the car stays within the wall's half width of 10 m. Odd
    // steps also press 0.1 m into the wall. Each step has to count as one stay, with no leave and
    // touch in between.
    for (int i = 0; i < 30; ++i) {  // sliding along it never lets go
        car.MoveTo(car.Position() + Vector3{0.2f, 0, i % 2 ? 0.1f : 0}, {});
        Steps(1);
    }
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(ear.stays, 30);
    size_t points = ear.points;
    // A second moving body far away must not change the contact points of the one that stands at
    // the wall.
    Car("falls elsewhere", {0, 500, 0}).SetUseGravity(true);
    Steps(2);
    EXPECT_EQ(ear.points, points);
    car.MoveTo({0, 1, 0}, {});
    Steps(1);
    EXPECT_EQ(Heard(), "leave wall");
}

// The car moves 5 m a step while the fence is 0.2 m thick. From z = 15 its front is at 17, and the
// next target, 20, would put it across the fence, so the move has to end at 20 - 0.1 - 2 = 17.9.
TEST_F(PhysicsTest, FastBodyPassesNoThinWallAndSkipsNoTrigger) {
    Box("fence", {0, 1, 20}, {20, 2, 0.2f});
    auto& gate = Box("gate", {0, 1, 8}, {20, 2, 0.1f});
    // Like the size in Box, the trigger flag is set while the object is switched off.
    gate.Owner().SetActive(false);
    gate.isTrigger = true;
    gate.Owner().SetActive(true);
    auto& car = Car("car", {0, 1, 0});
    Steps(1);
    for (int i = 0; i < 20; ++i) {
        car.MoveTo(car.Position() + Vector3{0, 0, 5}, {});
        Steps(1);
    }
    EXPECT_NEAR(car.Position().z, 20 - 0.1f - 2, 0.01f);
    EXPECT_EQ(Heard(), "enter gate, exit gate, touch fence");
    // Unlike MoveTo, a jump is not stopped by what lies between: the car arrives behind the fence
    // without touching it again.
    car.JumpTo({0, 1, 100}, {});
    Steps(1);
    EXPECT_EQ(Heard(), "leave fence");
    EXPECT_NEAR(car.Position().z, 100, 0.01f);
}

TEST_F(PhysicsTest, PlacedBodiesPushEachOtherApart) {
    auto &a = Car("a", {0, 1, 0}), &b = Car("b", {5, 1, 0});
    // The centres would be 1.4 m apart, but two half widths need 2 m. The distance is checked and
    // not the two places, which leaves open how the push is shared.
    a.MoveTo({3.6f, 1, 0}, {});
    Steps(1);
    EXPECT_NEAR(b.Position().x - a.Position().x, 2, 0.001f);
    EXPECT_EQ(Heard(), "touch b, touch a");
    // With an end of 10 the two boxes coincide, and the shortest way out would be 1 m up or down.
    // The check of y demands that they part along the path instead, 2 + 2 = 4 m apart with b still
    // ahead.
    for (float end : {10.0f, 20.0f}) {  // inside the other one, and past it
        a.JumpTo({0, 1, 0}, {}), b.JumpTo({0, 1, 10}, {});
        a.MoveTo({0, 1, end}, {});
        Steps(1);
        EXPECT_NEAR(b.Position().z - a.Position().z, 4, 0.001f) << end;
        EXPECT_NEAR(b.Position().y, 1, 0.001f) << end;
    }
    a.JumpTo({0, 1, 0}, {}), b.JumpTo({5, 1, 0}, {});
    a.Owner().SetLayer(6);
    // The other car is still on layer 0. At 4.5 the two overlap by 1.5 m and must be left so.
    Physics::IgnoreLayers(6, 0, true);
    a.MoveTo({4.5f, 1, 0}, {});
    Steps(2);
    EXPECT_NEAR(a.Position().x, 4.5f, 0.001f);
}

TEST_F(PhysicsTest, FreeBodyFallsOntoAMeshAndRests) {
    auto ground = SceneObject::Create("ground");
    ground->SetActive(false);
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}};
    // The order of the corners decides which side is the front. For the first triangle the edges
    // give (0, 0, 100) x (100, 0, 100) = (0, 10000, 0), which points up.
    mesh->triangles = {{0, 1, 2, 0, 2, 3}};
    ground->AddComponent<MeshCollider>().mesh = mesh;
    ground->SetActive(true);
    auto& box = Car("box", {0, 3, 0});
    box.SetUseGravity(true);
    // Three seconds are ample: the fall of 2.5 m takes about 0.7 s. A single touch in the list
    // shows that the box did not bounce off again.
    Steps(180);
    EXPECT_NEAR(box.Position().y, 0.5f, 0.06f);
    EXPECT_EQ(Heard(), "touch ground");
    // The impulse acts at the body's own position, so that it lifts the box rather than turning
    // it.
    box.AddImpulse({0, 6, 0}, box.Position());
    EXPECT_NEAR(box.Velocity().y, 6, 0.5f);
    Steps(10);
    EXPECT_GT(box.Position().y, 1);
    box.SetUseGravity(false);
    box.SetVelocity({}), box.SetAngularVelocity({});
    Vector3 stands = box.Position();
    Steps(10);
    EXPECT_EQ(box.Position(), stands);
    box.AddExplosionForce(600, stands - Vector3{0, 1, 0}, 4);
    // The explosion takes effect in the next step, so clearing the velocity here must not cancel
    // it.
    box.SetVelocity({});
    Steps(1);
    EXPECT_GT(box.Velocity().y, 1);
}

// At 55 m/s the box crosses a seam about every two frames, spinning so that its corners dip. A
// seam that caught a corner would throw it up or brake it, which the limits on height and speed
// would show.
TEST_F(PhysicsTest, FreeBodySlidesOverTheSeamsOfAMesh) {
    auto road = SceneObject::Create("road");
    road->SetActive(false);
    auto mesh = std::make_shared<Mesh>();
    mesh->triangles.emplace_back();
    for (int i = 0; i < 100; ++i) {
        float z = float(i) * 2;
        mesh->positions.insert(mesh->positions.end(), {{-5, 0, z}, {-5, 0, z + 2}, {5, 0, z + 2}, {5, 0, z}});
        // Neighbouring quads share no corners, so there is a seam every 2 m. Quad 3, for instance,
        // uses 12, 13, 14, 12, 14, 15.
        for (int corner : {0, 1, 2, 0, 2, 3}) mesh->triangles[0].push_back(i * 4 + corner);
    }
    road->AddComponent<MeshCollider>().mesh = mesh;
    road->SetActive(true);
    auto& box = Car("box", {0, 0.52f, 10});
    box.SetUseGravity(true);
    box.SetVelocity({0, 0, 55});
    box.SetAngularVelocity({4, 3, 0});
    for (int i = 0; i < 100; ++i) {
        Steps(1);
        EXPECT_LT(box.Position().y, 2) << i;
    }
    EXPECT_GT(box.Velocity().z, 40);
}

TEST_F(PhysicsTest, FreeBodyFallsAsFastAsOnEarth) {
    auto& box = Car("box", {0, 100, 0});
    Steps(1);
    box.SetUseGravity(true);
    box.SetAngularDrag(0);
    Steps(60);
    // One second of fall is 9.81 / 2 = 4.905 m. Adding up speed frame by frame gives about 4.99 m,
    // which the tolerance allows.
    EXPECT_NEAR(100 - box.Position().y, 9.81f / 2, 0.15f);
}

TEST_F(PhysicsTest, IgnoredPairsPassThroughEachOther) {
    auto& floor = Box("floor", {0, -0.5f, 0}, {100, 1, 100});
    auto& box = Car("box", {0, 0.6f, 0});
    box.SetUseGravity(true);
    Steps(30);
    EXPECT_EQ(Heard(), "touch floor");
    // The pair is in contact when it is ignored, so the contact has to end and the box has to
    // sink.
    Physics::IgnoreColliders(floor, *box.GetComponent<BoxCollider>(), true);
    Steps(30);
    EXPECT_EQ(Heard(), "leave floor");
    EXPECT_LT(box.Position().y, -0.5f);
}

TEST_F(PhysicsTest, WallsThatTheGameMovesStillStopBodies) {
    auto& wall = Box("wall", {0, 1, 50}, {20, 2, 1});
    auto& car = Car("car", {0, 1, 0});
    Steps(1);
    wall.Place().SetPosition({0, 1, 5.5f});  // put in its place once: stands still there
    Steps(1);
    car.MoveTo({0, 1, 3.5f}, {});
    Steps(1);
    EXPECT_NEAR(car.Position().z, 3, 0.001f);
    // The wall comes 1 m closer in ten steps, its face going from 5 to 4, and pushes the car from
    // 3 to 2. The change of layer halfway must not show up as a leave and a new touch.
    for (int i = 0; i < 10; ++i) {
        wall.Place().SetPosition(wall.Place().Position() - Vector3{0, 0, 0.1f});
        if (i == 5) wall.Owner().SetLayer(7);
        Steps(1);
    }
    EXPECT_NEAR(car.Position().z, 2, 0.001f);
    EXPECT_EQ(Heard(), "touch wall");
    RayHit hit;
    ASSERT_TRUE(Physics::RayCast({0, 1, 0}, {0, 0, 1}, 100, 1 << 7, hit, &car));
    EXPECT_NEAR(hit.distance, 4, 0.001f);
    // The ray that follows must miss at once, without a step in between.
    wall.Owner().DestroyAtOnce();
    EXPECT_FALSE(Physics::RayCast({0, 1, 0}, {0, 0, 1}, 100, 1 << 7, hit, &car));
}

TEST_F(PhysicsTest, TriggersTravelWithTheirBody) {
    auto& car = Car("car", {0, 1, 0});
    auto feeler = SceneObject::Create("feeler", &car.Place());
    feeler->SetActive(false);
    feeler->Place().SetLocalPosition({0, 0, 5});
    feeler->AddComponent<BoxCollider>().isTrigger = true;
    feeler->SetActive(true);
    auto& other = Car("other", {0, 1, 50});
    Steps(1);
    // The feeler reaches z = 49.5, inside the other car, which begins at 48, while this car's own
    // front stays at 46.5. The feeler has no Ear: the Ear beside the body it belongs to hears for
    // it.
    car.MoveTo({0, 1, 44.5f}, {});
    Steps(1);
    EXPECT_EQ(Heard(), "enter other, enter feeler");
    other.Owner().DestroyAtOnce();  // nobody hears that it left
    Steps(2);
    EXPECT_EQ(Heard(), "");
}

class Vanisher : public Component {
public:
    void OnContactEnter(const Contact& contact) override {
        // The other object goes first and the own one last, as nothing of this component or of the
        // contact is used after that.
        contact.otherObject->DestroyAtOnce(), Owner().DestroyAtOnce();
    }
    void OnTriggerEnter(Collider& other) override { other.Owner().DestroyAtOnce(), Owner().DestroyAtOnce(); }
};

TEST_F(PhysicsTest, CallbacksMayDestroyBothSides) {
    RegisterClass<Vanisher>("Vanisher");
    for (bool isTrigger : {false, true}) {
        Ref<RigidBody> a = &Car("a", {0, 1, 0}), b = &Car("b", {5, 1, 0});
        a->Owner().AddComponent<Vanisher>();
        if (isTrigger) {
            b->Owner().SetActive(false);
            b->GetComponent<BoxCollider>()->isTrigger = true;
            b->Owner().SetActive(true);
        }
        a->MoveTo({4, 1, 0}, {});
        // The frames after the collision also have to run without the two bodies. A Ref turns
        // false once its object is destroyed.
        Steps(3);
        EXPECT_FALSE(a);
        EXPECT_FALSE(b);
    }
}

TEST_F(PhysicsTest, TheSameRunTwiceEndsTheSame) {
    // Returns numbers instead of bodies, because the bodies do not outlive the engine that is
    // stopped between the two runs.
    auto run = [] {
        Box("floor", {0, -0.5f, 0}, {100, 1, 100});
        std::vector<RigidBody*> bodies;
        for (int i = 0; i < 8; ++i) {
            // Shifted by 0.3 m each, the boxes land on one another off centre, which gives the run
            // many contacts that could come out differently.
            bodies.push_back(&Car("box", {float(i) * 0.3f, 1 + float(i) * 1.5f, 0}));
            bodies.back()->SetUseGravity(true);
        }
        Steps(200);
        std::vector<float> end;
        for (RigidBody* body : bodies) {
            Vector3 p = body->Position();
            Quaternion q = body->Rotation();
            end.insert(end.end(), {p.x, p.y, p.z, q.x, q.y, q.z, q.w});
        }
        return end;
    };
    std::vector<float> first = run();
    TearDown();
    SetUp();
    // Compares the floats exactly. A tolerance would hide small differences that grow in longer
    // runs.
    EXPECT_EQ(run(), first);
    EXPECT_GT(first[1], 0.4f);  // none fell through the floor
}

}  // namespace

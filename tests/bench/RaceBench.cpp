// How fast a race of six cars runs without a picture, on one core. The yardstick is what no race does without, in the bare
// physics library: a step of the same six bodies on the same track, and seven rays from each of them.
#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

#include <chrono>
#include <cstdio>
#include <memory>

#include "engine/Engine.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameClasses.h"
#include "game/core/GlobalStrings.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/start/DirectRace.h"

namespace {

btVector3 To(Vector3 v) { return {v.x, v.y, v.z}; }
btQuaternion To(Quaternion q) { return {q.x, q.y, q.z, q.w}; }

class BareWorld {
public:
    explicit BareWorld(size_t carCount) {
        for (auto& piece : PhysicsWorld::Get().Still().Pieces())
            for (size_t i = 0; i < piece->vertices.size() && !piece->isTrigger; i += 3)
                triangles.addTriangle(To(piece->vertices[i]), To(piece->vertices[i + 1]), To(piece->vertices[i + 2]));
        track = std::make_unique<btBvhTriangleMeshShape>(&triangles, true);
        ground.setCollisionShape(track.get());
        world.addCollisionObject(&ground);
        for (size_t i = 0; i < carCount; ++i) {
            cars.push_back(std::make_unique<btRigidBody>(1000, nullptr, &box, btVector3(1500, 1500, 500)));
            world.addRigidBody(cars.back().get());
        }
    }
    ~BareWorld() {
        for (auto& car : cars) world.removeRigidBody(car.get());
        world.removeCollisionObject(&ground);
    }

    void Frame(const std::vector<btTransform>& places) {
        for (size_t i = 0; i < cars.size(); ++i) {
            cars[i]->setWorldTransform(places[i]);
            cars[i]->setLinearVelocity(places[i].getBasis() * btVector3(0, 0, 50));
        }
        world.stepSimulation(1.0f / 60, 0);
        for (const btTransform& place : places)
            for (int i = 0; i < 7; ++i) {
                btVector3 from = place * btVector3(i % 2 ? 0.8f : -0.8f, 0, float(i) - 3);
                btVector3 to = from - btVector3(0, 2, 0);
                btCollisionWorld::ClosestRayResultCallback hit(from, to);
                world.rayTest(from, to, hit);
                benchmark::DoNotOptimize(hit);
            }
    }

private:
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    btTriangleMesh triangles;
    std::unique_ptr<btBvhTriangleMeshShape> track;
    btCollisionObject ground;
    btBoxShape box{btVector3(0.9f, 0.5f, 2.2f)};
    std::vector<std::unique_ptr<btRigidBody>> cars;
};

class StopWatch {
public:
    double Seconds() const { return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count(); }

private:
    std::chrono::steady_clock::time_point begin = std::chrono::steady_clock::now();
};

void RaceFrames(benchmark::State& state) {
    Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    RegisterGameClasses();
    Log::SetEnabled(false);
    Scenes::Load(DravikSceneConfig::LOADER);
    DirectRace::Begin({.track = "Race_Ring01", .isDrivenByItself = true, .laps = 99});
    auto race = [] { return RaceMode::instance()->RaceController(); };
    for (int i = 0; i < 6000 && !(race() && race()->isPlaying); ++i) Engine::RunFrame();
    if (!race() || !race()->isPlaying) return state.SkipWithError("the race doesn't begin");

    StopWatch watch;
    for (auto _ : state) Engine::RunFrame();
    double ours = watch.Seconds() / double(state.iterations());

    std::vector<std::vector<btTransform>> ways(2000);
    for (auto& places : ways) {
        Engine::RunFrame();
        for (auto& car : race()->carList)
            places.emplace_back(To(car->Place().Rotation()),
                                To(car->Place().Position() + car->Place().Up() * 0.7f));  // clear of the road
    }
    BareWorld bare(race()->carList.size());
    StopWatch bareWatch;
    for (auto& places : ways) bare.Frame(places);
    double yardstick = bareWatch.Seconds() / double(ways.size());
    std::fprintf(stderr, "race frames per second: %.0f, of the bare library's step and rays: %.0f, ratio %.2f\n",
                 1 / ours, 1 / yardstick, yardstick / ours);
    Engine::Stop();
}
BENCHMARK(RaceFrames)->Iterations(20000)->Unit(benchmark::kMicrosecond);

}  // namespace

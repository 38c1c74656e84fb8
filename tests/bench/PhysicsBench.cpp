// A track of 50,000 triangles, 150 triggers and six placed cars: rays against the bare library, and the fixed step.
#include <benchmark/benchmark.h>
#include <embree3/rtcore.h>

#include "engine/Engine.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

constexpr int rows = 2500, columns = 10;  ///< two triangles each
constexpr uint32_t trackLayer = 8, triggerLayer = 9, carLayer = 10;

std::shared_ptr<Mesh> MakeTrack() {
    auto mesh = std::make_shared<Mesh>();
    mesh->triangles.resize(1);
    for (int z = 0; z <= rows; ++z)
        for (int x = 0; x <= columns; ++x)
            mesh->positions.push_back({float(x) * 2 - columns, std::sin(float(z) * 0.05f) * 3, float(z) * 2});
    for (int z = 0; z < rows; ++z)
        for (int x = 0; x < columns; ++x) {
            uint32_t a = uint32_t(z * (columns + 1) + x), b = a + columns + 1;
            for (uint32_t i : {a, b, b + 1, a, b + 1, a + 1}) mesh->triangles[0].push_back(i);
        }
    return mesh;
}

struct Race {
    Race() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false});
        auto add = [](const char* name, uint32_t layer, Vector3 at, auto&& fill) {
            Ref<SceneObject> object = SceneObject::Create(name);
            object->SetActive(false);
            object->SetLayer(int(layer));
            object->Place().SetPosition(at);
            fill(*object);
            object->SetActive(true);
        };
        add("track", trackLayer, {}, [&](SceneObject& object) { object.AddComponent<MeshCollider>().mesh = track; });
        for (int i = 0; i < 150; ++i)
            add("gate", triggerLayer, {0, 0, float(i) * 33}, [](SceneObject& object) {
                auto& box = object.AddComponent<BoxCollider>();
                box.size = {20, 10, 1};
                box.isTrigger = true;
            });
        for (int i = 0; i < 6; ++i)
            add("car", carLayer, At(i, 0), [&](SceneObject& object) {
                object.AddComponent<RigidBody>().SetUseGravity(false);
                object.AddComponent<BoxCollider>().size = {1.8f, 1, 4};
                cars.push_back(object.GetComponent<RigidBody>());
            });
        Engine::RunFrame();
    }
    ~Race() { Engine::Stop(); }

    /// 0.6 m above the road, so that no car touches it.
    static Vector3 At(int car, int frame) {
        float z = float((frame + car * 20) % 9000) * 0.5f;
        return {float(car % 3) * 4 - 4, std::sin(z / 2 * 0.05f) * 3 + 1.1f, z};
    }

    std::shared_ptr<Mesh> track = MakeTrack();
    std::vector<Ref<RigidBody>> cars;
};

Vector3 RayFrom(int i) { return {float(i % 17) - 8, 10, float(i * 37 % 4900)}; }

void RaysInBareLibrary(benchmark::State& state) {
    std::shared_ptr<Mesh> track = MakeTrack();
    RTCDevice device = rtcNewDevice("threads=1,set_affinity=0");
    RTCScene scene = rtcNewScene(device);
    RTCGeometry geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
    auto& indices = track->triangles[0];
    auto* points = static_cast<float*>(
        rtcSetNewGeometryBuffer(geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, 12, track->positions.size()));
    for (Vector3 p : track->positions) *points++ = p.x, *points++ = p.y, *points++ = p.z;
    std::copy(indices.begin(), indices.end(),
              static_cast<uint32_t*>(rtcSetNewGeometryBuffer(geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3, 12,
                                                             indices.size() / 3)));
    rtcCommitGeometry(geometry);
    rtcAttachGeometry(scene, geometry);
    rtcCommitScene(scene);
    int i = 0;
    for (auto _ : state) {
        Vector3 from = RayFrom(++i);
        RTCIntersectContext context;
        rtcInitIntersectContext(&context);
        RTCRayHit ray{};
        ray.ray.org_x = from.x, ray.ray.org_y = from.y, ray.ray.org_z = from.z;
        ray.ray.dir_y = -1, ray.ray.tfar = 100, ray.ray.mask = ~0u;
        ray.hit.geomID = RTC_INVALID_GEOMETRY_ID;
        rtcIntersect1(scene, &context, &ray);
        benchmark::DoNotOptimize(ray);
    }
    rtcReleaseGeometry(geometry);
    rtcReleaseScene(scene);
    rtcReleaseDevice(device);
}
BENCHMARK(RaysInBareLibrary);

void RaysInRace(benchmark::State& state) {
    Race race;
    uint32_t mask = state.range(0) ? ~0u : 1u << trackLayer;
    int i = 0;
    for (auto _ : state) {
        RayHit hit;
        benchmark::DoNotOptimize(Physics::RayCast(RayFrom(++i), {0, -1, 0}, 100, mask, hit, race.cars[0].Get()));
    }
}
BENCHMARK(RaysInRace)->ArgName("allLayers")->Arg(0)->Arg(1);

void StepOfSixPlacedCars(benchmark::State& state) {
    Race race;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < 6; ++i) {
            race.cars[i]->SetVelocity({});
            Vector3 next = Race::At(i, frame);
            if (next.z < race.cars[i]->Position().z) race.cars[i]->JumpTo(next, {});  // a new lap
            else race.cars[i]->MoveTo(next, {});
        }
        PhysicsWorld::Get().Step(1 / 60.0f);
    }
}
BENCHMARK(StepOfSixPlacedCars);

}  // namespace

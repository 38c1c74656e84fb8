// How long a car takes to drive. Prints the step of one car, with all its rays, and a frame of six cars that drift,
// with the simulation of their bodies.
#include <benchmark/benchmark.h>

#include "tests/DrivingYard.h"

namespace {

/// A mesh of road pieces instead of one box, as tracks have.
void AddRoadMesh() {
    auto mesh = std::make_shared<Mesh>();
    constexpr int count = 100;
    for (int z = 0; z <= count; ++z)
        for (int x = 0; x <= count; ++x)
            mesh->positions.push_back({float(x - count / 2) * 20, 0.02f, float(z - count / 2) * 20});
    mesh->triangles.emplace_back();
    for (uint32_t z = 0; z < count; ++z)
        for (uint32_t x = 0; x < count; ++x) {
            uint32_t a = z * (count + 1) + x, b = a + 1, c = a + count + 1, d = c + 1;
            mesh->triangles[0].insert(mesh->triangles[0].end(), {a, c, b, b, c, d});
        }
    Ref<SceneObject> road = SceneObject::Create("road mesh");
    road->SetActive(false);
    road->SetLayer(GameConfig::LayerTrack);
    road->AddComponent<MeshCollider>().mesh = mesh;
    road->SetActive(true);
}

KeyState Circle(YardDriver&) { return {.rightPressed = true, .throttled = true}; }
KeyState DriftCircle(YardDriver&) { return {.rightPressed = true, .handBraked = true, .throttled = true}; }

void OneCarStep(benchmark::State& state) {
    DrivingYard yard;
    AddRoadMesh();
    YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
    driver.isRecording = false;
    driver.script = Circle;
    yard.Run(5);
    driver.SetEnabled(false);
    bool isDrifting = state.range(0);
    if (isDrifting) driver.script = DriftCircle;
    for (auto _ : state) driver.Step(1.0f / 60);
    if (driver.car->IsCarDrifting() != isDrifting) state.SkipWithError("the car does something else");
}
BENCHMARK(OneCarStep)->ArgName("drifting")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void SixDriftingCars(benchmark::State& state) {
    DrivingYard yard;
    AddRoadMesh();
    for (int i = 0; i < 6; ++i) {
        YardDriver& driver = DrivingYard::Car({float(i) * 60 - 150, 0, 0}, 0, allRounder);
        driver.isRecording = false;
        driver.script = [](YardDriver& self) { return self.time < 5 ? Circle(self) : DriftCircle(self); };
    }
    yard.Run(8);
    for (auto _ : state) Engine::RunFrame();
}
BENCHMARK(SixDriftingCars)->Unit(benchmark::kMicrosecond);

}  // namespace

#include "game/physics/CarSurroundings.h"

#include "game/core/GameConfig.h"

namespace CarSurroundings {
namespace {
/// A scene may stand without a configuration; then everything is as it is by default.
template <class T>
T Setting(T GameConfig::*value, T otherwise) {
    const GameConfig* config = GameConfig::Instance().Get();
    return config ? config->*value : otherwise;
}
}  // namespace

bool UsesForceModel() { return Setting(&GameConfig::useForceForCalculate, false); }
bool MovesBodiesLate() { return Setting(&GameConfig::enableSyncCarInRenderFrame, false); }
bool HasMovingWheels() { return Setting(&GameConfig::enableWheelVibration, false); }
int TargetFrameRate() { return Setting(&GameConfig::targetFrameRate, 60); }

bool IsWaitingForStart() { return false; }
bool IsRaceRunning() { return true; }
bool IsMatchOver(const CarDynamicSystem&) { return false; }
bool IsWhiteBoxTest() { return false; }
const GroundMaterial* GroundMaterialOf(const engine::Collider&) { return nullptr; }
PassedWayPoint LastWayPoint(const CarDynamicSystem&) { return {}; }
void PassOnTriggerEnter(engine::SceneObject&, engine::Collider&) {}
void PassOnContactEnter(engine::SceneObject&, const engine::Contact&) {}
void PassOnContactStay(engine::SceneObject&, const engine::Contact&) {}
void PassOnContactExit(engine::SceneObject&, const engine::Contact&) {}

}  // namespace CarSurroundings

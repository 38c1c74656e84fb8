#include "game/physics/CarSurroundings.h"

namespace CarSurroundings {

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

// What the driving model asks the rest of the game, in one place: it knows races, tracks and materials only from here.
#pragma once

#include "engine/base/Math.h"

namespace engine {
class Collider;
class Contact;
class SceneObject;
class Transform;
}  // namespace engine
class CarDynamicSystem;
struct GroundMaterial;

namespace CarSurroundings {

bool IsWaitingForStart();  ///< a race is set up and its cars are not released yet
bool IsRaceRunning();
bool IsMatchOver(const CarDynamicSystem& car);
bool IsWhiteBoxTest();  ///< test drives, where nobody is turned round

// switches of the scene
bool UsesForceModel();
bool MovesBodiesLate();  ///< with the picture instead of with the step
bool HasMovingWheels();  ///< wheel models follow the ground's height
int TargetFrameRate();

const GroundMaterial* GroundMaterialOf(const engine::Collider& ground);  ///< null for none

/// The way point that a car passed last and its neighbours; `last` is null before the first one.
struct PassedWayPoint {
    engine::Transform *last = nullptr, *previous = nullptr, *next = nullptr;
};
PassedWayPoint LastWayPoint(const CarDynamicSystem& car);

/// What touched a car that is driven by forces, for its car entity.
void PassOnTriggerEnter(engine::SceneObject& car, engine::Collider& other);
void PassOnContactEnter(engine::SceneObject& car, const engine::Contact& contact);
void PassOnContactStay(engine::SceneObject& car, const engine::Contact& contact);
void PassOnContactExit(engine::SceneObject& car, const engine::Contact& contact);

}  // namespace CarSurroundings

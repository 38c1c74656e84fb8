#include "game/appearance/CarShowSystem.h"

#include "engine/classes/Describe.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "game/appearance/CarConfig.h"

class CarMaterial {};

CarShowSystem::CarShowSystem() = default;
CarShowSystem::~CarShowSystem() = default;

Routine CarShowSystem::Init(BaseCar&, bool) { co_return; }
void CarShowSystem::UpdateFrame() {}
void CarShowSystem::OnDestroy() {}
Routine CarShowSystem::SetCarOutlookData(int, int, int, int, int, int, int) { co_return; }
int CarShowSystem::CurOutlookData(int) const { return 0; }
int CarShowSystem::GetCarDefault(int) const { return 0; }
int CarShowSystem::CarMaterLength() const { return 0; }
int CarShowSystem::CarColorLength(int) const { return 0; }
int CarShowSystem::CarWindownLength() const { return 0; }
std::string CarShowSystem::MaterialName(int) { return {}; }
std::string CarShowSystem::ColourName(int, int) { return {}; }
std::string CarShowSystem::GlassName(int) { return {}; }
std::string CarShowSystem::ImageName(int, int) { return {}; }
int CarShowSystem::GetPaintLockId(int, int, int) const { return 0; }
int CarShowSystem::GetSingleCondition(int, int, int) const { return 0; }
void CarShowSystem::GetRandomCarPaint(std::span<int>) const {}
Transform* CarShowSystem::GetCarPartTransform(CarParts, int) const { return nullptr; }
void CarShowSystem::SetGlassReflectionMap(const std::shared_ptr<Texture>&) {}
void CarShowSystem::SetReflectionCubeRotate(float) {}
void CarShowSystem::SetAcceptSpotLight(bool) {}
void CarShowSystem::SetIsGhostCar(bool) {}
void CarShowSystem::SetCarAlphaEnable(bool) {}
void CarShowSystem::SetCarAlphaValue(float) {}
bool CarShowSystem::IsCarAlphaEnable() const { return false; }
void CarShowSystem::SetGlassEmissionTexture(const std::shared_ptr<Texture>&) {}
Light* CarShowSystem::GetSpotLight() const { return nullptr; }
void CarShowSystem::SetSpotLightEnable(bool) {}
void CarShowSystem::Describe(ClassDescription<CarShowSystem>&) {}

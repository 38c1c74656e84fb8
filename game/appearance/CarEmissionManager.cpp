#include "game/appearance/CarEmissionManager.h"

void CarEmissionManager::CreateEmissionEffect() {}
void CarEmissionManager::Update(Transform*) {}
void CarEmissionManager::Clear() {}
std::shared_ptr<Texture> CarEmissionManager::GetEmissionScreenTexture() const { return nullptr; }

#include "game/core/PathUtil.h"

#include "engine/Engine.h"

std::string PathUtil::GetStreamingAssetsPath() { return engine::Engine::Settings().contentFolder; }
std::string PathUtil::GetPersistentDataPath() { return engine::Engine::Settings().dataFolder; }

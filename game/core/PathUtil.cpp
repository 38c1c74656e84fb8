#include "game/core/PathUtil.h"

#include "engine/platform/Files.h"

std::string PathUtil::GetStreamingAssetsPath() { return engine::Files::ContentFolder(); }
std::string PathUtil::GetPersistentDataPath() { return engine::Files::DataFolder(); }

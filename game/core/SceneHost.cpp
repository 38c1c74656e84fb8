#include "game/core/SceneHost.h"

#include "engine/base/Text.h"
#include "engine/scene/Scenes.h"

std::string SceneHost::Bundle() { return "scenes/" + ToLower(Scenes::Active().Name()); }

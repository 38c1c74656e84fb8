// What every header of the game may rely on: the engine's small base types under their own names.
#pragma once

#include "engine/base/Delegate.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

using namespace engine;

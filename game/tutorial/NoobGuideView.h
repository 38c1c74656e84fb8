#pragma once

#include "game/core/Game.h"

/// The hints of the newbie race.
class NoobGuideView final : public Component {};

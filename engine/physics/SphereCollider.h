#pragma once
#include "engine/physics/Collider.h"

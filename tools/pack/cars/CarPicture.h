// The picture that lies on a car's body. Where it is see-through the car's paint shows.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Texture.h"
#include "tools/pack/cars/CarShape.h"

namespace cars {

enum class CarPictureKind { Paintwork, Glow, Decal };

std::shared_ptr<engine::Texture> DrawCarPicture(const std::vector<CarStroke>& strokes, CarPictureKind kind, int size);

}  // namespace cars

// Builds the triangles of a car: body, cabin, wheel arches, wheels and what is put on.
#pragma once

#include "tools/pack/cars/CarShape.h"
#include "tools/pack/cars/CarTriangles.h"

namespace cars {

/// How finely a car is built. `Far` leaves out what nobody sees from 40 m away.
enum class CarDetailLevel { Far, Race, Garage };

CarTriangles BuildCar(const CarShape& shape, CarDetailLevel level);
/// A bonnet or spoiler with the chosen details; the bonnet's own surface is the body's.
CarTriangles BuildVariant(const CarShape& shape, CarDetailLevel level, CarPiece piece, const CarVariant& variant);
/// A left wheel around its middle.
CarTriangles BuildWheel(const CarShape& shape, const CarRim& rim, CarDetailLevel level);
/// A few corners around the whole car, for collisions.
std::vector<Vector3> OutlineOf(const CarTriangles& body);

void AddDetail(CarTriangles& to, const CarDetail& detail, CarPiece piece);
void AddCabin(CarTriangles& to, const CarShape& shape, CarDetailLevel level);

}  // namespace cars

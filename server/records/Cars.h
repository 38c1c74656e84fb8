#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

/// A car that the player owns.
struct OwnedCar {
    std::string id;                                        ///< "c1"
    uint32_t type = 0;                                     ///< row of the car table
    std::array<uint32_t, 7> paint{};                       ///< by slot
    std::map<uint32_t, uint32_t> equipment;                ///< fitted part by slot
    std::array<std::map<uint32_t, uint32_t>, 3> partSets;  ///< parts kept for later, by slot
};

struct CarsRecord {
    std::vector<OwnedCar> owned;
    std::string inUse;
};

#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

/// A look that has to be earned: a colour of a paint, a decal, a tint of the windows.
struct PaintChoice {
    uint32_t module = 0, entry = 0, colour = 0;
    auto operator<=>(const PaintChoice&) const = default;
};

/// A car that the player owns.
struct OwnedCar {
    std::string id;                   ///< "c1"
    uint32_t type = 0;                ///< row of the car table
    std::array<uint32_t, 7> paint{};  ///< by slot
    std::set<PaintChoice> unlockedPaint;
    std::map<uint32_t, uint32_t> equipment;                ///< fitted part by slot
    std::array<std::map<uint32_t, uint32_t>, 3> partSets;  ///< parts kept for later, by slot
};

struct CarsRecord {
    std::vector<OwnedCar> owned;
    std::string inUse;
};

// Random numbers. Each run of the program draws from one shared source, seeded on the command line when a run has to
// repeat; whoever needs numbers of its own makes a source.
#pragma once

#include <cstdint>

#include "engine/base/Math.h"

namespace engine {

class Random {
public:
    explicit Random(uint64_t seed = 1) { Seed(seed); }
    static Random& Shared();

    void Seed(uint64_t seed) { state = seed * 0x9E3779B97F4A7C15ull + 0x1234567; }
    uint32_t Next() {
        uint64_t z = (state += 0x9E3779B97F4A7C15ull);
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
        return uint32_t((z ^ (z >> 31)) >> 32);
    }
    float Value() { return float(Next() >> 8) * (1.0f / 16777215.0f); }  ///< 0 .. 1, both included
    float Range(float low, float high) { return low + (high - low) * Value(); }
    int Range(int low, int highExcluded) {  ///< `low` when the range is empty
        return highExcluded <= low ? low : low + int(uint64_t(Next()) * uint64_t(int64_t(highExcluded) - low) >> 32);
    }
    Vector3 InsideUnitBall() {
        for (;;) {
            Vector3 p{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
            if (p.SquaredLength() <= 1) return p;
        }
    }

private:
    uint64_t state;
};

}  // namespace engine

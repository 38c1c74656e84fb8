#pragma once

/// Parts on the player's cars.
class CarRefitModule {
public:
    void Reset() {}  ///< the shown car or its parts changed
};

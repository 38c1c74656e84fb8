#pragma once

/// Parts on the player's cars.
class CarRefitModule {};

// The seven ways in which a car can be dressed, and the parts that a car model is made of.
#pragma once

/// The parts of a car model; the first six make up the body and follow its movements.
enum class CarParts : int {
    Body = 0,
    Cover = 1,
    Glass = 2,
    Spoiler = 3,
    Mirror = 4,
    Together = 5,
    WheelFL = 6,
    WheelFR = 7,
    WheelBL = 8,
    WheelBR = 9,
    Max = 10,
};

enum class CarMaterialType : int { Paint = 0, Metallic = 1, Matte = 2, Chromed = 3, Max = 4 };

/// The look slots, in the order in which servers store them.
enum class CarPartLength : int {
    Material = 0,
    Color = 1,
    Body = 2,
    Glass = 3,
    Cover = 4,
    Spolier = 5,
    Wheel = 6,
    Max = 7
};

/// A car's present look: each value is a position in the catalogue of its model. A new one counts as changed in colour
/// and decal, whatever is put on first.
struct CarOutlookData {
    int materialType = 0;  ///< CarMaterialType
    int maskColor = -1;
    int bodySkin = -1;  ///< decal; 0 is none
    int coverId = 0, spoilerId = 0, wheelId = 0, glassId = 0;
};

#pragma once

/// How an AI driver uses his means. A decision by percent P fires when a draw of 0 .. 99 is at most P.
struct CarAIStrategy {
    int DriftPrecent = 20;             ///< a drift where the road has no designed points
    int NitroPrecent = 100;            ///< the first level of nitro
    int NitroSecondPrecent = 100;      ///< the second
    float NitroSecondTriggerTime = 3;  ///< s from the first level to the second

    // How he treats the player's car; no driver acts on these yet.
    bool ResistLocalCar = false, HitLocalCar = false, AvoidLocalCar = false;
    float ResistDistance = 10, BehindAttackDistance = 20;  ///< m
};

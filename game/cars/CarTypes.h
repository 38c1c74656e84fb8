// The kinds of cars and the small records that every car carries.
#pragma once

#include "game/core/Game.h"

/// Who drives a car, and so what the race does with it.
enum class CAR_TYPE {
    UNKOWN = -1,
    Local = 0,  ///< the player's own
    AIRacer = 1,
    Remote = 2,     ///< another player's, over the network
    NpcCar = 3,     ///< traffic: takes no part in the race
    RecordCar = 4,  ///< this and the following ones replay a record
    LocalRecordCar = 5,
    AIRecordCar = 6,
    RemoteRecordCar = 7,
    NpcRecordCar = 8,
    GhostCar = 9,  ///< replays a record beside the player and fades near him
    MAX_NUM = 10,
};

/// Key presses that lessons and tests hold for the player; they add to his own.
struct SimInput {
    static void Describe(ClassDescription<SimInput>& about);
    bool simPressLeft = false, simPressRight = false, simPressHandBrake = false, simPressBrake = false;
    bool simPressNitro = false, simPressTurbo = false;
    bool simForceStopOnRoad = false;  ///< the car stands still and takes no input at all
};

/// How a car that died comes back.
struct DeadAndReborn {
    static void Describe(ClassDescription<DeadAndReborn>& about);
    float rebornWaitTime = 1;     ///< s from death to rebirth
    int rebornWayPointID = -1;    ///< where it is put back; -1: the waypoint it passed last
    float rebornCarSpeedKMH = 0;  ///< along its forward direction; 0: at rest
    float rebornCountDown = 0;    ///< s left; runs while above 0
    bool showModel = true;
    bool isInDeadZone = true;         ///< died in a trigger volume and blinks; else it tumbles off a collider
    bool isReverseAlignment = false;  ///< not dead: drove the wrong way too long and is turned round
};

/*
 * Registers the zone's tuning values under string names with the class description; nothing here
 * decides when a car dies or returns.
 */
#include "game/physics/DeadZone.h"

#include "engine/classes/Describe.h"

void DeadZone::Describe(ClassDescription<DeadZone>& about) {
    about.Field("rebornWaitTime", &DeadZone::rebornWaitTime);
    about.Field("rebornWayPointID", &DeadZone::rebornWayPointID);
    about.Field("rebornCarSpeedKMH", &DeadZone::rebornCarSpeedKMH);
    about.Field("explosionForceScale", &DeadZone::explosionForceScale);
    about.Field("explosionRadius", &DeadZone::explosionRadius);
}

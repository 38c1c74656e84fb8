#include "game/track/WaypointGizmos.h"

#include "engine/classes/Describe.h"

void WaypointGizmos::Describe(ClassDescription<WaypointGizmos>& about) {
    about.Field("id", &WaypointGizmos::id);
    about.Field("roadId", &WaypointGizmos::roadId);
    about.Field("nextId", &WaypointGizmos::nextId);
    about.Field("nextBranchIds", &WaypointGizmos::nextBranchIds);
    about.Field("length", &WaypointGizmos::length);
    about.Field("intervalLengthToNext", &WaypointGizmos::intervalLengthToNext);
    about.Field("nextPointAngle", &WaypointGizmos::nextPointAngle);
    about.Field("roadWidth", &WaypointGizmos::roadWidth);
    about.Field("pointRoadType", &WaypointGizmos::pointRoadType);
    about.Field("curveRadius", &WaypointGizmos::curveRadius);
    about.Field("roadAssetPointsSet", &WaypointGizmos::roadAssetPointsSet);
    about.Field("jumpboardLst", &WaypointGizmos::jumpboardLst);
    about.Field("curveTypes", &WaypointGizmos::type);  // "type" names the component in files
    about.Field("matId", &WaypointGizmos::matId);
    about.Field("useWeather", &WaypointGizmos::useWeather);
    about.Field("toneMappingSettig", &WaypointGizmos::toneMappingSettig);
}

const RoadAssetList* WaypointGizmos::GetRoadAssetList(int nextWaypointId) const {
    for (auto& list : roadAssetPointsSet)
        if (list.nextWaypointId == nextWaypointId) return &list;
    return nullptr;
}

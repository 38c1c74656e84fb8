#include "game/track/WayPointTypes.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

void ToneMappingSetting::Describe(ClassDescription<ToneMappingSetting>& about) {
    about.Field("enableTonemapping", &ToneMappingSetting::enableTonemapping);
    about.Field("tonemapperAvgWhiteScale", &ToneMappingSetting::tonemapperAvgWhiteScale);
    about.Field("middleGrey", &ToneMappingSetting::middleGrey);
}

void RoadAssetPoint::Describe(ClassDescription<RoadAssetPoint>& about) {
    about.Field("id", &RoadAssetPoint::id);
    about.Field("curveId", &RoadAssetPoint::curveId);
    about.Field("roadWidth", &RoadAssetPoint::roadWidth);
    about.Field("centerPos", &RoadAssetPoint::centerPos);
    about.Field("leftPos", &RoadAssetPoint::leftPos);
    about.Field("rightPos", &RoadAssetPoint::rightPos);
    about.Field("up", &RoadAssetPoint::up);
    about.Field("right", &RoadAssetPoint::right);
    about.Field("forward", &RoadAssetPoint::forward);
    about.Field("leftForard", &RoadAssetPoint::leftForard);
    about.Field("rightForward", &RoadAssetPoint::rightForward);
    about.Field("curve", &RoadAssetPoint::curve);
    about.Field("curveDist", &RoadAssetPoint::curveDist);
    about.Field("nextRoadType", &RoadAssetPoint::nextRoadType);
    about.Field("roadType", &RoadAssetPoint::roadType);
    about.Field("orgRoadType", &RoadAssetPoint::orgRoadType);
    about.Field("driftStage", &RoadAssetPoint::driftStage);
    about.Field("bRightAir", &RoadAssetPoint::bRightAir);
    about.Field("bLeftAir", &RoadAssetPoint::bLeftAir);
    about.Field("designePos", &RoadAssetPoint::designePos);
    about.Field("nearestCurve", &RoadAssetPoint::nearestCurve);
}

void RoadAssetList::Describe(ClassDescription<RoadAssetList>& about) {
    about.Field("waypointId", &RoadAssetList::waypointId);
    about.Field("nextWaypointId", &RoadAssetList::nextWaypointId);
    about.Field("assetPointLst", &RoadAssetList::assetPointLst);
}

void RoadCurve::Describe(ClassDescription<RoadCurve>& about) {
    about.Field("id", &RoadCurve::id);
    about.Field("curveAssetPointIds", &RoadCurve::curveAssetPointIds);
    about.Field("roadType", &RoadCurve::roadType);
    about.Field("midId", &RoadCurve::midId);
    about.Field("midPlane", &RoadCurve::midPlane);
    about.Field("midPlaneRight", &RoadCurve::midPlaneRight);
}

void RoadJumpboard::Describe(ClassDescription<RoadJumpboard>& about) {
    about.Field("id", &RoadJumpboard::id);
    about.Field("jumbObj", &RoadJumpboard::jumbObj);
    about.Field("bUsable", &RoadJumpboard::bUsable);
}

void WaypointJumpboard::Describe(ClassDescription<WaypointJumpboard>& about) {
    about.Field("waypointId", &WaypointJumpboard::waypointId);
    about.Field("roadJumpBoard", &WaypointJumpboard::roadJumpBoard);
}

void RoadSectionInfo::Describe(ClassDescription<RoadSectionInfo>& about) {
    about.Field("startIndex", &RoadSectionInfo::startIndex);
    about.Field("endIndex", &RoadSectionInfo::endIndex);
    about.Field("branchStartIndex", &RoadSectionInfo::branchStartIndex);
    about.Field("branchEndIndex", &RoadSectionInfo::branchEndIndex);
    about.Field("branchLength", &RoadSectionInfo::branchLength);
    about.Field("mainRoadLength", &RoadSectionInfo::mainRoadLength);
}

void RoadSectionPerformInfo::Describe(ClassDescription<RoadSectionPerformInfo>& about) {
    about.Field("startIndex", &RoadSectionPerformInfo::startIndex);
    about.Field("endIndex", &RoadSectionPerformInfo::endIndex);
    about.Field("matId", &RoadSectionPerformInfo::matId);
    about.Field("useWeather", &RoadSectionPerformInfo::useWeather);
}

void BranchInfo::Describe(ClassDescription<BranchInfo>& about) {
    about.Field("id", &BranchInfo::id);
    about.Field("weight", &BranchInfo::weight);
}

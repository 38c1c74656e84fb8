#include "game/track/LevelTypes.h"

#include "engine/classes/Describe.h"
#include "game/track/OperateData.h"

void OperateData::Describe(ClassDescription<OperateData>& about) {
    about.Field("appearDist", &OperateData::appearDist);
    about.Field("opBtn", &OperateData::opBtn);
    about.Field("op", &OperateData::op);
    about.Field("voice", &OperateData::voice);
    about.Field("continueDist", &OperateData::continueDist);
}

void LevelAICar::Describe(ClassDescription<LevelAICar>& about) {
    about.Field("bornId", &LevelAICar::bornId);
    about.Field("carId", &LevelAICar::carId);
    about.Field("teamId", &LevelAICar::teamId);
    about.Field("carName", &LevelAICar::carName);
    about.Field("headIcon", &LevelAICar::headIcon);
    about.Field("needRandomOutlook", &LevelAICar::needRandomOutlook);
}

void LevelNPCCar::Describe(ClassDescription<LevelNPCCar>& about) {
    about.Field("npcId", &LevelNPCCar::npcId);
    about.Field("carId", &LevelNPCCar::carId);
}

void LevelObj::Describe(ClassDescription<LevelObj>& about) {
    about.Field("objId", &LevelObj::objId);
    about.Field("objName", &LevelObj::objName);
}

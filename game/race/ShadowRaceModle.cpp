#include "game/race/ShadowRaceModle.h"

#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Files.h"
#include "game/cars/RecordModel.h"
#include "game/core/SceneHost.h"
#include "game/race/RaceMode.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/TableRows.h"

void ShadowRaceModle::Describe(ClassDescription<ShadowRaceModle>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("LoadingData", &ShadowRaceModle::LoadingData);
    about.Operation("LoadRecord", &ShadowRaceModle::LoadRecord);
    about.Property("EndRaceTime", &ShadowRaceModle::EndRaceTime);
    about.State("IsUseGhostCar", &ShadowRaceModle::IsUseGhostCar);
    about.State("isLocalPlayerFirst", &ShadowRaceModle::isLocalPlayerFirst);
    about.State("carsRecordFrames", &ShadowRaceModle::carsRecordFrames);
    about.State("RecordDataPool", &ShadowRaceModle::RecordDataPool);
    about.State("sceneName", &ShadowRaceModle::sceneName);
    about.State("stageId", &ShadowRaceModle::stageId);
    about.State("recordTestData", &ShadowRaceModle::recordTestData);
}

bool ShadowRaceModle::LoadingData() {
    auto stage = RaceMode::instance()->CurStageInfo;
    if (CopyRecord(stage ? stage->StageData().m_RecordName : "-1")) return true;
    IsUseGhostCar = false;
    return false;
}

bool ShadowRaceModle::CopyRecord(const std::string& name) {
    bool isName = name != "-1" && !name.empty() && Assets::IsSafeName(name) && name.find('/') == std::string::npos;
    auto record = isName ? Assets::Load<TextAsset>(SceneHost::Bundle(), name + ".txt") : nullptr;
    return record && Files::Write(Files::DataFolder() + "/" + name, record->bytes);
}

bool ShadowRaceModle::LoadRecord(const std::string& fileName) {
    RecordModel& record = *RecordModel::instance();
    bool isRead = record.LoadEarliestRecord(fileName);
    endRaceTime = record.EndRaceTime();
    sceneName = record.SceneName();
    stageId = record.StageID();
    return isRead;
}

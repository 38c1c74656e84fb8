#include "game/track/LineRender.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/core/RaceState.h"

void LineData::Describe(ClassDescription<LineData>& about) {
    about.Field("position", &LineData::position);
    about.Field("normal", &LineData::normal);
    about.Field("forward", &LineData::forward);
    about.Field("currentDrivingDistance", &LineData::currentDrivingDistance);
    about.Field("rotationQua", &LineData::rotationQua);
    about.Field("flagType", &LineData::flagType);
    about.Field("intensity", &LineData::intensity);
    about.Field("id", &LineData::id);
}

void LineRender::Init(const std::map<LineType, LineObjectPrefab>& looks, GuideInitHelp& help) {
    if (!rootNote) rootNote = SceneObject::Create(rootName);
    if (auto look = looks.find(LineType::Road_Guide); look != looks.end())
        guideMarks.Init(*rootNote, look->second, help, maxLineCount);
}

void LineRender::SetLineData(std::shared_ptr<std::vector<LineData>> marks) {
    if (lineDataSet) lineDataSet->clear();
    lineDataSet = std::move(marks);
    lastEnabledIdx = 0;
    AddFirstMarks();
}

void LineRender::TryAgain() {
    lastEnabledIdx = 0;
    guideMarks.Reset();
    AddFirstMarks();
}

void LineRender::AddFirstMarks() {
    for (int i = 0; lineDataSet && i < maxLineCount && i < int(lineDataSet->size()); ++i) AddMark((*lineDataSet)[i]);
}

void LineRender::AddMark(const LineData& mark) {
    guideMarks.AddMark(mark.position, mark.normal, mark.intensity, mark.flagType, mark.currentDrivingDistance);
}

void LineRender::LateUpdate() {
    RaceState* race = RaceState::Current();
    if (!race || !race->localCarScript || race->CurrentRaceStatus() <= RaceStatus::eAwake || !lineDataSet) return;
    float driven = race->localCarScript->GetCarDrivingDistance();
    MoveWindow(driven);
    guideMarks.RefreshSkidMarkMesh();
    guideMarks.UpdateAlphaBlend(disappearLength, driven);
}

void LineRender::MoveWindow(float driven) {
    std::vector<LineData>& marks = *lineDataSet;
    while (lastEnabledIdx < int(marks.size()) - maxLineCount &&
           driven > marks[lastEnabledIdx].currentDrivingDistance - disappearLength) {
        marks[lastEnabledIdx].bEnable = false;
        AddMark(marks[lastEnabledIdx + maxLineCount]);
        ++lastEnabledIdx;
    }
}

void LineRender::OnDestroy() {
    guideMarks.OnDestroy();
    if (rootNote) rootNote->Destroy();
    rootNote = nullptr;
}

// The marks on the road that lie next ahead of the player's car.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/track/GuideMarks.h"

/// One mark.
struct LineData {
    static void Describe(ClassDescription<LineData>& about);

    Vector3 position, normal{0, 1, 0}, forward{0, 0, 1};
    float currentDrivingDistance = 0;  ///< m along the track
    Quaternion rotationQua;
    LineType flagType = LineType::Road_Guide;
    float intensity = 1;
    int id = 0;
    bool bEnable = true;  ///< not passed yet
};

class LineRender {
public:
    explicit LineRender(std::string rootName) : rootName(std::move(rootName)) {}

    void Init(const std::map<LineType, LineObjectPrefab>& looks, GuideInitHelp& help);
    /// Empties the list it held so far, even if that is the one it is given.
    void SetLineData(std::shared_ptr<std::vector<LineData>> marks);
    void TryAgain();
    void LateUpdate();              ///< after all cars have moved
    void MoveWindow(float driven);  ///< takes the passed marks away and adds as many ahead
    void OnDestroy();

    int maxLineCount = 20;
    float disappearLength = 10;  ///< m before a mark at which it goes
    std::shared_ptr<std::vector<LineData>> lineDataSet;
    GuideMarks guideMarks;
    int lastEnabledIdx = 0;  ///< first mark that is shown

private:
    void AddFirstMarks();
    void AddMark(const LineData& mark);

    std::string rootName;
    Ref<SceneObject> rootNote;
};

// How a level guides the player: the operations it expects along the track, and marks on the road ahead of his car.
#pragma once

#include <map>
#include <memory>

#include "game/track/GuideMarks.h"
#include "game/track/LineRender.h"
#include "game/track/OperateData.h"

class OperateManager final : public Component {
public:
    static void Describe(ClassDescription<OperateManager>& about);

    void Init();
    void UpdateGuideTypeMap();
    void TryAgain();
    void Clear();
    void DoLateUpdate();
    void OnDestroyed() override { Clear(); }

    bool showOperateIndicateBar = false;
    bool showGuidLine = true;
    std::vector<OperateData> operates;
    std::vector<Ref<Transform>> triggerAreas;  ///< those that switch the operation indicator
    std::vector<LineData> lineDataSet;         ///< in driving order
    GuideInitHelp guideInitHelp;
    std::vector<LineObjectPrefab> lineObjectPrefab;
    LineRender lineRender{"Road Guide"};
    std::map<LineType, LineObjectPrefab> lineObjMap;
};

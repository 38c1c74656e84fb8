#include "game/track/OperateManager.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/track/LevelAreaTrigger.h"

void OperateManager::Describe(ClassDescription<OperateManager>& about) {
    about.Field("showOperateIndicateBar", &OperateManager::showOperateIndicateBar);
    about.Field("showGuidLine", &OperateManager::showGuidLine);
    about.Field("operates", &OperateManager::operates);
    about.Field("triggerAreas", &OperateManager::triggerAreas);
    about.Field("lineDataSet", &OperateManager::lineDataSet);
    about.Field("guideInitHelp", &OperateManager::guideInitHelp);
    about.Field("lineObjectPrefab", &OperateManager::lineObjectPrefab);
}

void OperateManager::Init() {
    bool hasOperate = false;
    for (auto& area : triggerAreas) {
        Ref<LevelAreaTrigger> trigger = area ? area->Owner().GetComponent<LevelAreaTrigger>() : nullptr;
        if (trigger && trigger->hasOperate()) hasOperate = true;
    }
    showOperateIndicateBar = showOperateIndicateBar && hasOperate && !operates.empty();
    if (!showGuidLine) return;
    UpdateGuideTypeMap();
    lineRender.Init(lineObjMap, guideInitHelp);
    // A copy: the line empties the list it held when the next race sets it up again.
    lineRender.SetLineData(std::make_shared<std::vector<LineData>>(lineDataSet));
}

void OperateManager::UpdateGuideTypeMap() {
    lineObjMap.clear();
    for (size_t i = 0; i < lineObjectPrefab.size(); ++i)
        if (!lineObjMap.emplace(lineObjectPrefab[i].flagType, lineObjectPrefab[i]).second)
            Log::Error("路标类型配置错误，已存在相同类型, id=" + ToText(int(i)));
}

void OperateManager::TryAgain() {
    if (showGuidLine) lineRender.TryAgain();
}

void OperateManager::Clear() {
    if (showGuidLine) lineRender.OnDestroy();
}

void OperateManager::DoLateUpdate() {
    auto look = lineObjMap.find(LineType::Road_Guide);
    if (showGuidLine && look != lineObjMap.end()) lineRender.LateUpdate();
}

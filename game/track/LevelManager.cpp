#include "game/track/LevelManager.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AudioCommon.h"
#include "game/core/SceneHost.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/track/ItemManager.h"
#include "game/track/LevelAreaTrigger.h"
#include "game/track/NpcLogic.h"
#include "game/track/OperateManager.h"
#include "game/track/RoadPath.h"

LevelManager::LevelManager() : itemMgr(std::make_shared<ItemManager>()), startLineMeshInfos(6) {}
LevelManager::~LevelManager() = default;

void LevelManager::MeshInfo::Describe(ClassDescription<MeshInfo>& about) {
    about.Field("verts", &MeshInfo::verts);
    about.Field("uvs", &MeshInfo::uvs);
    about.Field("triangles", &MeshInfo::triangles);
}

void LevelManager::Describe(ClassDescription<LevelManager>& about) {
    about.Order(20);  // after the cars
    about.ForScripts();
    about.Operation("GetCarName", &LevelManager::GetCarName);
    about.NotForScripts();
    about.Field("showCurveIndicator", &LevelManager::showCurveIndicator);
    about.Field("showReverseImg", &LevelManager::showReverseImg);
    about.Field("minimapName", &LevelManager::minimapName);
    about.Field("reversed", &LevelManager::reversed);
    about.Field("raceLaps", &LevelManager::raceLaps);
    about.Field("startPointIndex", &LevelManager::startPointIndex);
    about.Field("endPointIndex", &LevelManager::endPointIndex);
    about.Field("endLine", &LevelManager::endLine);
    about.Field("finishPrefab", &LevelManager::finishPrefab);
    about.Field("endLineMeshInfo", &LevelManager::endLineMeshInfo);
    about.Field("endLineObjName", &LevelManager::endLineObjName);
    about.Field("startLineMeshInfos", &LevelManager::startLineMeshInfos);
    about.Field("startLineObjName", &LevelManager::startLineObjName);
    about.Field("bornPoints", &LevelManager::bornPoints);
    about.Field("npcPoints", &LevelManager::npcPoints);
    about.Field("objPoints", &LevelManager::objPoints);
    about.Field("doodadPoints", &LevelManager::doodadPoints);
    about.Field("triggerAreas", &LevelManager::triggerAreas);
    about.Field("paths", &LevelManager::paths);
    about.Field("lstNPCCars", &LevelManager::lstNPCCars);
    about.Field("lstObjs", &LevelManager::lstObjs);
    about.Field("lstDoodads", &LevelManager::lstDoodads);
    about.Field("lstBranches", &LevelManager::lstBranches);
    about.Field("jumpboardLst", &LevelManager::jumpboardLst);
    about.Field("RoadPathSegLength", &LevelManager::RoadPathSegLength);
    about.Field("MaxSubCurvePoints", &LevelManager::MaxSubCurvePoints);
}

// --- a race's way through the level ---------------------------------------------------------------------------------

void LevelManager::Init(OperateManager* op) {
    // Both request their templates in their first step; the caller closes the bundle right after this call.
    SceneHost::Instance()->StartRoutine(PlaceDoodads(this));
    SceneHost::Instance()->StartRoutine(itemMgr->setItemList(this, lstObjs));
    DestroyLineMeshes();
    CreateEndLineMesh();
    opMgr = op;
    for (auto& area : triggerAreas)
        if (Ref<LevelAreaTrigger> trigger = area ? area->Owner().GetComponent<LevelAreaTrigger>() : nullptr)
            trigger->InitTriggerArea();
    AudioSounds::AudioCommon::LoadBankAssetBundle(AudioSounds::EnumAudioBank::Bank_Object_Interact, false);
    if (opMgr) opMgr->Init();
    aiRandom.Seed(Random::Shared().Next());
}

void LevelManager::InitAfterCarCreated() {
    npcCars.clear();
    for (auto& point : npcPoints)
        if (Ref<NpcLogic> npc = point ? point->Owner().GetComponent<NpcLogic>() : nullptr) {
            npcCars.push_back(npc);
            npc->Init(*this);
        }
}

void LevelManager::OnRaceStart() {
    for (auto& npc : npcCars)
        if (npc) npc->Init(*this);
    for (auto& area : triggerAreas)
        if (Ref<LevelAreaTrigger> trigger = area ? area->Owner().GetComponent<LevelAreaTrigger>() : nullptr)
            trigger->ResetTriggerArea();
    itemMgr->InitItems();
}

void LevelManager::TryAgain() {
    if (opMgr) opMgr->TryAgain();
}

void LevelManager::Clear() {
    npcCars.clear();
    itemMgr->ClearItems();
    if (opMgr) opMgr->Clear();
    AudioSounds::AudioCommon::UnLoadBankAssetBundle(AudioSounds::EnumAudioBank::Bank_Object_Interact);
}

void LevelManager::OnFrame() {
    for (auto& npc : std::vector(npcCars))
        if (npc) npc->UpdateNpc();
    itemMgr->UpdateItems();
}

void LevelManager::OnLateFrame() {
    if (opMgr) opMgr->DoLateUpdate();
}

void LevelManager::OnDestroyed() {
    if (opMgr) opMgr->Owner().Destroy();
    opMgr = nullptr;
}

// --- opponents ------------------------------------------------------------------------------------------------------

void LevelManager::InitListAiCar(int stageId) {
    lstAICars.clear();
    if (const stageBornData* row = ExcelData::Instance()->stageBornDataDic.Find(stageId)) {
        teamMode = TeamMode(row->m_LevelTeamMode);
        if (teamMode > TeamMode::Null) ChapterManager::IsTeamMode = true;
        auto add = [this](int slot, int carId, const std::string& name, const std::string& icon,
                          const std::string& look) {
            if (carId <= 0) return;
            LevelAICar& car = lstAICars.emplace_back();
            car.bornId = slot - 1, car.carId = carId;
            car.carName = name, car.headIcon = icon;
            GetAIOutlook(car, look);
        };
        add(2, row->m_Born2CarID, row->m_Born2CarName, row->m_Born2CarIcon, row->m_Born2CarOutlook);
        add(3, row->m_Born3CarID, row->m_Born3CarName, row->m_Born3CarIcon, row->m_Born3CarOutlook);
        add(4, row->m_Born4CarID, row->m_Born4CarName, row->m_Born4CarIcon, row->m_Born4CarOutlook);
        add(5, row->m_Born5CarID, row->m_Born5CarName, row->m_Born5CarIcon, row->m_Born5CarOutlook);
        add(6, row->m_Born6CarID, row->m_Born6CarName, row->m_Born6CarIcon, row->m_Born6CarOutlook);
    }
    for (size_t i = 0; i < lstAICars.size(); ++i) lstAICars[i].teamId = GetAICarTeamId(int(i));
}

void LevelManager::GetAIOutlook(LevelAICar& car, const std::string& strOutlook) {
    car.needRandomOutlook = strOutlook == "-1";
    if (car.needRandomOutlook) return;
    std::vector<std::string> parts = Split(strOutlook, ',');
    for (size_t i = 0; i < parts.size() && i < car.outLookIds.size(); ++i)
        car.outLookIds[i] = int(ParseInt(parts[i]).value_or(0));
}

int LevelManager::GetAICarTeamId(int idx) const {
    static constexpr int teams[][5] = {{0, 0, 0, 0, 0}, {1, 2, 2, 2, 2}, {1, 1, 2, 2, 2}, {1, 2, 2, 3, 3}};
    bool isKnown = teamMode >= TeamMode::Null && teamMode <= TeamMode::_2v2v2 && idx >= 0 && idx < 5;
    return isKnown ? teams[int(teamMode)][idx] : 0;
}

namespace {
const LevelAICar* FindCar(const std::vector<LevelAICar>& cars, int bornId) {
    for (const LevelAICar& car : cars)
        if (car.bornId == bornId) return &car;
    return nullptr;
}
}  // namespace

std::string LevelManager::GetCarName(int bornId) const {
    const LevelAICar* car = FindCar(lstAICars, bornId);
    return car ? car->carName : "";
}
std::string LevelManager::GetCarHeadIcon(int bornId) const {
    const LevelAICar* car = FindCar(lstAICars, bornId);
    return car ? car->headIcon : "";
}
int LevelManager::GetCarTeam(int bornId, bool isPlayer) const {
    if (teamMode < TeamMode::_2v2) return 0;
    if (isPlayer) return 1;
    const LevelAICar* car = FindCar(lstAICars, bornId);
    return car ? car->teamId : 0;
}

// --- branches -------------------------------------------------------------------------------------------------------

BranchInfo* LevelManager::GetBrachByWaypointId(int wayPointId) {
    for (BranchInfo& branch : lstBranches)
        if (branch.id == wayPointId) return &branch;
    return nullptr;
}

int LevelManager::RandBranch(int waypointId, const std::vector<int>& branchIds) {
    std::vector<int> candidates = branchIds;
    candidates.push_back(waypointId);  // staying on the road comes last

    // Weights are percents of which no more than 100 can be given away; who has none shares what is left.
    std::vector<float> weights;
    int remaining = 100, unweighted = 0;
    for (int id : candidates) {
        BranchInfo* branch = GetBrachByWaypointId(id);
        if (!branch) {
            weights.push_back(-1);
            ++unweighted;
            continue;
        }
        branch->weight = std::clamp(branch->weight, 0, remaining);
        remaining -= branch->weight;
        weights.push_back(float(branch->weight));
    }
    float total = 0;
    int draw = aiRandom.Range(0, 100);
    for (size_t i = 0; i < candidates.size(); ++i) {
        total += weights[i] < 0 ? float(remaining) / float(unweighted) : weights[i];
        if (total >= float(draw) && total > 0) return candidates[i];
    }
    return waypointId;
}

// --- guidance -------------------------------------------------------------------------------------------------------

bool LevelManager::ShowOperateIndicateBar() const { return opMgr && opMgr->showOperateIndicateBar; }
const std::vector<OperateData>* LevelManager::Operates() const { return opMgr ? &opMgr->operates : nullptr; }

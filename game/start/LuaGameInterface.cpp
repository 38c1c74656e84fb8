#include "game/start/LuaGameInterface.h"

#include "engine/base/Random.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/cars/RecordModel.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/GlobalStrings.h"
#include "game/core/Logger.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageMode.h"
#include "game/garage/ViewModels.h"
#include "game/player/PlayerInfo.h"
#include "game/race/CompleteRaceAnim.h"
#include "game/race/GhostSpawnInfoManager.h"
#include "game/race/PVEDialogModule.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/RecordManager.h"
#include "game/services/ProfileCollector.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/UIGuideModule.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

namespace {

constexpr int chinese = 1;

/// A row whose id lies between 0 and the number of rows; null, where nobody could ever be drawn, for a table without one.
template <class Row>
const Row* DrawRow(const OrderedMap<int32_t, Row>& table, Random& random) {
    int count = int(table.Count());
    bool hasRow = false;
    for (auto& [id, row] : table) hasRow |= id >= 0 && id < count;
    if (!hasRow) return nullptr;
    for (;;)
        if (const Row* row = table.Find(random.Range(0, count))) return row;
}

}  // namespace

void LuaGameInterface::LoadAssetAsync(const std::string& assetBundleName, const std::string& assetName,
                                      const std::string& type, Function callback) {
    AssetManager::LoadAssetAsync(assetBundleName, assetName, type, [callback](std::shared_ptr<Asset> asset) {
        if (asset && callback) callback->Call({Convert<std::shared_ptr<Asset>>::To(asset, Value())});
    });
}

void LuaGameInterface::PlayerRecord(int recordIndex) {
    if (!RecordManager::instance()->LoadRecord(recordIndex)) return MessageBox::ShowMsgBox(idNoRecord, {}, {}, 1.5f);
    RaceMode& mode = *RaceMode::instance();
    const RecordModel& record = *RecordModel::instance();
    mode.CurRaceType = RaceType::eRecordRace;
    if (record.StageID() != -1) mode.CurStageInfo = ChapterManager::GetStageInfo(record.StageID());
    if (Scenes::Active().Name() != record.SceneName()) SceneChange::LoadScene(record.SceneName());
    else SceneHost::Instance()->StartRoutine(mode.StartRecordRace());
}

void LuaGameInterface::EnterGarageMode() {
    if (GameMode::Current() != GarageMode::instance()) SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
}

void LuaGameInterface::StartPVEDialogEnd(const std::string& callback, bool isSuccess) {
    PVEDialogModule::instance()->SetLuaCallback(callback);
    PVEDialogModule::instance()->StartEnd(nullptr, isSuccess);
}

void LuaGameInterface::OnPVERecvPrize(bool isRecv) {
    if (Ref<CompleteRaceAnim> animation = CompleteRaceAnim::Instance()) animation->m_isPVERecvPrize = isRecv;
}

bool LuaGameInterface::IsUIGuiding() { return UIGuideModule::instance()->m_isGuiding; }
int LuaGameInterface::GetUIGuideCurState() { return UIGuideModule::instance()->CurState(); }

int LuaGameInterface::GetUIGuideNetState() {
    const PersonClientPart* stored = PlayerInfo::GetPart_Client();
    return stored ? int(stored->mainprocess) : 0;
}

void LuaGameInterface::SetUIGuideNeed2PushWnd(bool isPushWndShow) {
    UIGuideModule::instance()->m_need2WaitPushWnd = isPushWndShow;
}
void LuaGameInterface::SetUIGuideNeed2SignWnd(bool isSignWndShow) {
    UIGuideModule::instance()->need2WaitSignWnd = isSignWndShow;
}

bool LuaGameInterface::IsAtUIGuide() {
    Logger::Logs("检查是否处于界面引导中", LogType::Error);
    Ref<SceneObject> panel = UIManager::instance()->GetUI("UIGuidePanel");  // the module would open one
    return panel && panel->IsActiveSelf();
}

void LuaGameInterface::EnterNoobGuide() { NoobGuideModule::instance()->EnterNoobGuide(); }
int LuaGameInterface::GetNoobGuideRewardCarType() { return NoobGuideModule::instance()->rewardCarType(); }

std::string LuaGameInterface::GetLanguageText(const std::string& text) {
    Ref<GameConfig> config = GameConfig::Instance();
    if (!config || config->language != LanguageType::CN) return "";
    for (auto& [id, row] : ExcelData::Instance()->stringUIDataDic)
        if (row.m_stringTag == text) return row.m_CN;
    return "";
}

std::string LuaGameInterface::GetRandomPlayerName(int languageType) {
    Random random{uint32_t(Time::LocalTicks())};
    std::string name;
    auto add = [&](const auto& table) {
        if (auto* row = DrawRow(table, random)) name += languageType == chinese ? row->m_CN : row->m_EN;
    };
    add(ExcelData::Instance()->namePrefixDataDic);
    add(ExcelData::Instance()->nameStemDataDic);
    add(ExcelData::Instance()->nameSuffixDataDic);
    return name;
}

void LuaGameInterface::WriteProfileLog(const std::string& info) { ProfileCollector::Instance()->WriteLog(info); }

Vector3 LuaGameInterface::GetMousePosition() {
    Vector2 at = Input::PointerPosition();
    return {at.x, at.y, 0};
}

void LuaGameInterface::Describe(ClassDescription<LuaGameInterface>& about) {
    about.ForScripts();
    about.StaticOperation("LoadAssetAsync", &LuaGameInterface::LoadAssetAsync);
    about.StaticOperation("CreateRoomCar", &ViewModels::CreateRoomCar);
    about.StaticOperation("CreateRoomRole", &ViewModels::CreateRoomRole);
    about.StaticOperation("CreateRole", &ViewModels::CreateRole);
    about.StaticOperation("CreateCarByCarProp", &ViewModels::CreateCarByCarProp);
    about.StaticOperation("CreateGarageCar", &ViewModels::CreateGarageCar);
    about.StaticOperation("CreateCarCallback", &ViewModels::CreateCarCallback);
    about.StaticOperation("PlayerRecord", &LuaGameInterface::PlayerRecord);
    about.StaticOperation("EnterGarageMode", &LuaGameInterface::EnterGarageMode);
    about.StaticOperation("StartPVEDialogEnd", &LuaGameInterface::StartPVEDialogEnd);
    about.StaticOperation("OnPVERecvPrize", &LuaGameInterface::OnPVERecvPrize);
    about.StaticOperation("StartPVERace", &LuaGameInterface::StartPVERace);
    about.StaticVariable("GhostTrainMapID", &GhostSpawnInfoManager::mapId);
    about.StaticOperation("GhostSpawn",
                          [](int condition) { GhostSpawnInfoManager::Instance()->AskScripts(condition); });
    about.StaticOperation("AddGhostSpawnInfo", [](const std::string& recordFile, const std::string& carName) {
        GhostSpawnInfoManager::Instance()->AddSpawnInfo(recordFile, carName);
    });
    about.StaticOperation("IsUIGuiding", &LuaGameInterface::IsUIGuiding);
    about.StaticOperation("UIGuide", &LuaGameInterface::UIGuide);
    about.StaticOperation("GetUIGuideCurState", &LuaGameInterface::GetUIGuideCurState);
    about.StaticOperation("GetUIGuideNetState", &LuaGameInterface::GetUIGuideNetState);
    about.StaticOperation("SetUIGuideNeed2PushWnd", &LuaGameInterface::SetUIGuideNeed2PushWnd);
    about.StaticOperation("SetUIGuideNeed2SignWnd", &LuaGameInterface::SetUIGuideNeed2SignWnd);
    about.StaticOperation("IsAtUIGuide", &LuaGameInterface::IsAtUIGuide);
    about.StaticOperation("EnterNoobGuide", &LuaGameInterface::EnterNoobGuide);
    about.StaticOperation("GetNoobGuideRewardCarType", &LuaGameInterface::GetNoobGuideRewardCarType);
    about.StaticOperation("GetLanguageText", &LuaGameInterface::GetLanguageText);
    about.StaticOperation("GetRandomPlayerName", &LuaGameInterface::GetRandomPlayerName);
    about.StaticOperation("WriteProfileLog", &LuaGameInterface::WriteProfileLog);
    about.StaticOperation("GetMousePosition", &LuaGameInterface::GetMousePosition);
}

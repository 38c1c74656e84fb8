// Builds a race in a freshly loaded scene and brings it to the countdown.
#include "engine/assets/Assets.h"
#include "engine/audio/SoundEmitter.h"
#include "engine/base/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/NetSyncInfo.h"
#include "game/cars/RecordModel.h"
#include "game/cars/looks/CarEmissionManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/GlobalStrings.h"
#include "game/core/Logger.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/net/NetMsgService.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/PVEDialogModule.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/TestStart.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/ColorGrading.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/Minimap.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/render/WeatherModule.h"
#include "game/services/ProfileCollector.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/track/LevelManager.h"
#include "game/track/OperateManager.h"
#include "game/track/WayPointManager.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"

using namespace AudioSounds;

namespace {

void LogStep(const char* text) { ProfileCollector::instance()->WriteLogOnStepLoading(text); }
void ShowStep(const char* text) { SceneChange::SetLoadingText(text); }
/// Also one that is switched off, perhaps by an earlier race in the same scene.
Ref<SceneObject> FindRoot(const std::string& name) {
    if (auto found = SceneObject::Find(name)) return found;
    for (auto& root : Scenes::Active().Roots())
        if (root->Name() == name) return root;
    return nullptr;
}
bool HasEffect(GameInterfaceEffect effect) { return EffectSettingModule::instance()->GetEffectState(effect); }

}  // namespace

// --- set-up ---------------------------------------------------------------------------------------------------------

Routine RaceBase::Init() {
    auto self = shared_from_this();
    LogStep(" - 完成加载单局音效，开始执行单局初始化");
    Run(CreateRaceUI());
    ShowStep("初始化赛道……");
    LogStep(" - 加载单局UI");
    co_await NextFrame();

    SetCurrentRaceStatus(RaceStatus::eAwake);
    CountDown = 0, CountDownInt = 0;
    if (HasEffect(GameInterfaceEffect::eLowNone)) {
        co_await CreateLowNone();
        LogStep(" - 加载场景高配显示物件lownone");
    } else if (auto detail = SceneObject::Find("Lownone")) {
        detail->Destroy();
    }
    co_await CreateGroundMaterial();
    LogStep(" - 加载赛道物理材质管理器");
    while (!bLowNoneLoaded || !bGroundMaterialMgrLoaded) co_await NextFrame();

    LogStep(" - 等待赛道材质管理器和高配显示物件加载完成");
    ShowStep("加载赛道配置……");
    co_await InitWayPointAndLevelManager();

    LogStep(" - 加载关卡管理器和路点管理器");
    ShowStep("加载车辆中……");
    if (!TestStart::WHITEBOX_TEST_ENABLE) co_await CreateCars();
    LogStep(" - 完成加载所有车辆");
    if (!carObject && !TestStart::WHITEBOX_TEST_ENABLE) {
        Log::Error("the player's car could not be loaded: the race is left");
        RaceMode::instance()->RequestQuitRace();
        SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
        co_return;
    }
    ShowStep("配置赛道数据……");
    co_await NextFrame();

    if (levelMgr) levelMgr->InitAfterCarCreated();
    LogStep(" - 完成npc车初始化");
    InitRaceCamera();
    CheckDepthSupport();
    InitWeatherFilter();
    if (traceCameraObj)
        if (Ref<CameraEffectMgr> effects = traceCameraObj->GetComponent<CameraEffectMgr>()) effects->InitData();
    LogStep(" - 完成加载单局相机和相机特效管理器");
    BuildRaceMaterials();
    LogStep(" - 完成赛道材质初始化");
    if (HasEffect(GameInterfaceEffect::eWeather)) {
        ShowStep("加载天气模块……");
        co_await NextFrame();
        WeatherModule::instance()->CreateWeatherEffect(nullptr);
        LogStep(" - 完成天气模块加载以及初始化");
    }

    auto& counters = GameConfig::Instance()->syncOption;
    counters.recordFrame = counters.totalFrame = 0;
    counters.recordMemSize = "0";
    PrepareCarsForStart();
    LogStep(" - 完成车辆比赛前的初始设置");
    if (!miniMap) miniMap = std::make_unique<Minimap>();
    if (levelMgr) co_await miniMap->Init(levelMgr->minimapName);
    LogStep(" - 完成小地图初始化");
    ShowStep("加载车辆特效中……");
    co_await NextFrame();

    CarEmissionManager::instance()->CreateEmissionEffect();
    LogStep(" - 完成车辆特效加载和初始化");
    RaceType type = RaceMode::instance()->CurRaceType;
    if (type >= RaceType::eMultiRace && type <= RaceType::eItemMulti) co_await LoadPVPEndAnim();
    if (Ref<Camera> camera = traceCameraObj ? traceCameraObj->GetComponent<Camera>() : nullptr)
        Graphics::PrepareScene(*camera);
    Physics::PrepareScene();
    initCompleted = true;
    OnInitCompleted();
    ShowStep("正在进入赛场……");
    for (double patience = Time::RealTime() + 10; !IsUILoaded(); co_await NextFrame())
        if (Time::RealTime() > patience) {
            Log::Error("a view of the race could not be loaded: the race goes on without it");
            break;
        }
    LogStep(" - 完成赛事初始化");
}

void RaceBase::BuildRaceMaterials() {
    lerpedWayPoint = SceneObject::Find("LerpedWayPoint");
    if (!lerpedWayPoint) lerpedWayPoint = SceneObject::Create("LerpedWayPoint");
    EnableAcceptSpotLight(false);
    EnableRoadWet(false);
    GatherMaterial(lstRoadMaterial, "", "Road");
    lastRoadBlur = -1;  // the last race on this track left them in motion
}

Routine RaceBase::CreateRaceUI() {
    auto show = [](const char* view, GameLayer layer) {
        UIManager::instance()->ShowUI(view, "ui/singlerace", layer, false);
    };
    show("SingleRace", GameLayer::PANEL);
    LogStep(" - 加载SingleRace");
    show("GameResult", GameLayer::DIALOG);
    LogStep(" - 加载GameResult");
    show("PVPResultPanel", GameLayer::DIALOG);
    show("CompleteRacePanel", GameLayer::TIP);
    co_await NextFrame();
}

void RaceBase::ShowRaceUI() {
    UIManager::instance()->ShowUINoAsync("SingleRace", "ui/singlerace", GameLayer::PANEL, true);
    UIManager::instance()->ShowUINoAsync("GameResult", "ui/singlerace", GameLayer::DIALOG, false);
    UIManager::instance()->ShowUINoAsync("PVPResultPanel", "ui/singlerace", GameLayer::DIALOG, false);
}

bool RaceBase::IsUILoaded() const {
    return UIManager::instance()->GetUI("SingleRace") && UIManager::instance()->GetUI("GameResult");
}

// --- level and waypoints --------------------------------------------------------------------------------------------

Routine RaceBase::InitWayPointAndLevelManager() {
    auto stage = RaceMode::instance()->CurStageInfo;
    // Other races borrow a stage for its drivers only, not to be taught.
    bool isTaught = raceType == RaceType::ePVERace || raceType == RaceType::eNoobGuideRace;
    if (stage)
        co_await CreateLevelManager(stage->StageData().m_LevelPrefab,
                                    isTaught ? stage->StageData().m_OperatePrefab : "", stage->StageId());
    else co_await CreateLevelManager("", "", 0);

    bool isReversed = levelMgr && levelMgr->reversed;
    const char* name = isReversed ? WayPointManager::wayPointManagerNameReversed : WayPointManager::wayPointManagerName;
    const char* other =
        isReversed ? WayPointManager::wayPointManagerName : WayPointManager::wayPointManagerNameReversed;
    Ref<SceneObject> graph = FindRoot(name);
    if (graph) graph->SetActive(true);
    else Log::Error(std::string("找不到") + name);
    if (auto unused = SceneObject::Find(other)) unused->SetActive(false);
    wpm = graph ? graph->GetComponent<WayPointManager>() : nullptr;
    if (!wpm) Log::Error("无法获取WayPointManager脚本");
    else if (levelMgr) wpm->SetLevelInfo(levelMgr.Get());

    Ref<SceneObject> sign = SceneObject::FindByTag("Sign");
    Ref<MeshRenderer> board = sign ? sign->GetComponent<MeshRenderer>() : nullptr;
    if (board && !board->sharedMaterials.empty()) {
        Material& material = *board->OwnMaterial();
        material.SetKeyword("_FLIPX_ON", isReversed);
        if (material.HasProperty("_FlipX")) material.SetFloat("_FlipX", isReversed ? 1 : 0);
    }
}

namespace {
/// Replaces a scene object by a template of the active scene's bundle; without the template the scene's own one stays.
bool Replace(Ref<SceneObject>& object, const std::shared_ptr<AssetLoad>& load, const std::string& name) {
    auto made = load ? std::static_pointer_cast<Template>(load->Result()) : nullptr;
    if (!made) return false;
    if (object) object->DestroyAtOnce();
    object = made->Instantiate();
    object->SetName(name);
    return true;
}
}  // namespace

Routine RaceBase::CreateLevelManager(std::string levelPrefab, std::string operatePrefab, int stageId) {
    Ref<SceneObject> level = SceneObject::Find("LevelManager"), operate = SceneObject::Find("OperateManager");
    std::string name = levelPrefab.empty() || levelPrefab == "-1" ? "LevelManager" : levelPrefab;
    std::string bundle = SceneHost::Bundle();
    bool isFromTemplate = false;
    if (!level || level->Name() != name) {
        auto load = Assets::LoadLater<Template>(bundle, name);
        co_await load;
        isFromTemplate = Replace(level, load, name);
    }
    if (!level && name != "LevelManager") {  // without any level nobody counts laps, and the race never ends
        Log::Error("the track has no level " + name);
        co_await CreateLevelManager("", operatePrefab, stageId);
        co_return;
    }
    if (!level) Log::Error("场景中缺少levelMgr对象");
    levelMgr = level ? level->GetComponent<LevelManager>() : nullptr;
    if (!levelMgr) {
        Log::Error("无法获取LevelManager脚本");
        co_return;
    }
    levelMgr->createFromPrefab = isFromTemplate;
    if (int laps = RaceMode::instance()->lapsAskedFor) levelMgr->raceLaps = laps;
    levelMgr->InitListAiCar(stageId);
    if (!operatePrefab.empty() && operatePrefab != "-1") {
        auto load = Assets::LoadLater<Template>(bundle, operatePrefab);
        co_await load;
        Replace(operate, load, "OperateManager");
    }
    levelMgr->Init(operate ? operate->GetComponent<OperateManager>().Get() : nullptr);
    Assets::Unload("levels");
}

void RaceBase::DestroyWayPointAndLevelMgr() {
    if (levelMgr) levelMgr->Clear();  // the reset that follows doesn't know it any more
    if (levelMgr && levelMgr->createFromPrefab) levelMgr->Owner().DestroyAtOnce();
    levelMgr = nullptr;
}

// --- camera and music -----------------------------------------------------------------------------------------------

void RaceBase::InitRaceCamera() {
    traceCameraObj = FindRoot("TraceCamera");
    if (!traceCameraObj) {
        auto made = Assets::LoadBuiltIn<Template>("Prefabs/TraceCamera");
        if (!made) {
            Log::Error("场景里面没有配TraceCamera，并且加载TraceCamera失败！");
            return;
        }
        traceCameraObj = made->Instantiate();
        traceCameraObj->SetName("TraceCamera");
    }
    traceCamera = traceCameraObj->GetComponent<SmoothFollowCamera>();
    if (!traceCamera) return;
    traceCamera->target = carObject ? &carObject->Place() : nullptr;
    traceCamera->Init();
    traceCamera->EnableCamera(false);
}

void RaceBase::InitWeatherFilter() {
    auto stage = RaceMode::instance()->CurStageInfo;
    if (!traceCameraObj || !stage || !HasEffect(GameInterfaceEffect::eColorGrading)) return;
    const weatherFilterData* filter =
        ExcelData::Instance()->weatherFilterDataDic.Find(stage->StageData().m_LevelWeatherFilter);
    if (!filter || filter->m_FilterTexture.empty() || filter->m_FilterTexture == "-1") return;
    auto texture = Assets::LoadBuiltIn<Texture>("FXlut/" + filter->m_FilterTexture);
    if (!texture) return;
    traceCameraObj->GetOrAddComponent<ColorGrading>().lutTex = texture;
    if (Ref<SceneObject> mirror = carObject ? carObject->Place().Find("RearviewMirror") : nullptr)
        mirror->GetOrAddComponent<ColorGrading>().lutTex = texture;  // it is evening behind the car, too
}

void RaceBase::PlayBgm(bool bSetVolume) {
    Ref<SoundEmitter> music = traceCameraObj ? traceCameraObj->GetComponent<SoundEmitter>() : nullptr;
    if (!music || !AudioCommon::IsValidEvent(music->EventPath())) return;
    if (!bSetVolume || !music->IsPlaying()) {
        music->Stop();
        music->Play();
    }
    music->Instance().SetVolume(AudioCommon::MusicVolume());
}

// --- start ----------------------------------------------------------------------------------------------------------

Routine RaceBase::StartRace() {
    auto self = shared_from_this();
    bool keepsRecord = raceType == RaceType::eRecordRace || raceType == RaceType::ePVERace ||
                       raceType == RaceType::eNoobGuideRace || raceType == RaceType::eGhostTrainRace ||
                       raceType == RaceType::eAutoTestGhostRace;
    if (!keepsRecord) RecordModel::instance()->ResetCacheRecord();
    ShowRaceUI();
    LogStep(" - 显示单局UI");
    AddMiniMapPlayers();
    LogStep(" - 完成添加小地图角色");
    if (carObject) {
        BaseCar& player = *carObject->GetComponent<BaseCar>();
        if (!GameConfig::Instance()->isAutoTest) ResetLocalCarLayer(player);
        else if (!GameConfig::Instance()->UseNetWork) ResetGhostCarLayer(player);
    }
    isMatchOver = false;
    for (auto& car : std::vector(carList)) {
        if (!car) continue;
        car->SetGroundOnNormal();
        car->StartRace();
    }
    LogStep(" - 完成车辆开始比赛的设置");
    RefreshRaceRank();
    // Only a loading view may hide the scene: a restart and a replay on the same track go on from picture to picture.
    bool isCovered = UIManager::instance()->GetUI("Loading") || UIManager::instance()->GetUI("PVELoading");
    if (traceCamera) traceCamera->EnableCamera(!isCovered);
    if (levelMgr) {
        levelMgr->OnRaceStart();
        Ref<BoxCollider> line = levelMgr->endLine ? levelMgr->endLine->Owner().GetComponent<BoxCollider>() : nullptr;
        if (miniMap && line) miniMap->AddEndLine(*levelMgr->endLine, line->size.x);
    }
    LogStep(" - 完成比赛前关卡的设置");
    co_await Seconds(0.5f);

    if (!TestStart::WHITEBOX_TEST_ENABLE) {
        SceneHost::Instance()->StartRoutine(RaceMode::instance()->DestroyLoading());
        LogStep(" - 释放Loading界面资源，准备进入单局");
    }
    if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->Vexholm_OpenFrame();
    int loadingTime = int((Time::RealTime() - raceLoadingTime) * 1000);
    std::string text = Format("从加载场景到进入比赛的时间：{0} 场景名称：{1}", loadingTime, SceneChange::curLoadScene);
    Logger::Instance()->Logs(text, LogType::Default);
    NetMsgService::SendLogToServer(1, text);
    co_await PlayStartAnimator();
    co_await Seconds(0.5f);

    LogStep(" - 完成开局镜头初始化");
    BeginCountDownOrWait();
    ProfileCollector::instance()->WriteLogOnStopLoading(" - 加载完毕，开始倒数321.");
    NetSyncInfo::ResetCollectionInfo();
}

void RaceBase::AddMiniMapPlayers() {
    if (!miniMap || !carObject) return;
    miniMap->localPlayerTrans = &carObject->Place();
    for (auto& car : carList)
        if (car) miniMap->AddMiniMapPlayer(car->Place(), &car->Owner() == carObject.Get());
}

void RaceBase::BeginCountDownOrWait() {
    if (IsNetworkControlRace()) {
        ModuleSingleRace::MsgBattlePerson_UpdateLoadingProgress_Req();
        if (raceType == RaceType::eSpeedMulti) ServerTimeoutHandler::WaitingServer(20);
        return;
    }
    if (raceType == RaceType::ePVERace) {
        CountDown = 3, CountDownInt = 3;
        if (carObject) carObject->GetComponent<BaseCar>()->OpenExhaust(true);
        PVEDialogModule::instance()->m_isReady2Countdown = true;
        if (PVEDialogModule::instance()->HasStartDialog()) return;  // the dialogue's end starts the countdown
    }
    SetCurrentRaceStatus(RaceStatus::eStartCountDown);
}

Routine RaceBase::PlayStartAnimator() {
    SetCurrentRaceStatus(RaceStatus::eRaceStartAnimation);
    IsStartAnimationPlaying = true;
    if (Kaiju && !Kaiju->IsActiveSelf()) {
        Kaiju->SetActive(true);
        while (IsStartAnimationPlaying) co_await NextFrame();
    }
    InitCameraOnStart();
}

Routine RaceBase::LoadStartAnimator() {
    if (!Kaiju) {
        auto load = Assets::LoadLater<Template>("effects/car", "FX_kaiju");
        co_await load;
        auto made = load ? std::static_pointer_cast<Template>(load->Result()) : nullptr;
        if (!made) co_return;
        Kaiju = made->Instantiate(carObject ? &carObject->Place() : nullptr);
    }
    Kaiju->SetActive(false);
}

Routine RaceBase::LoadPVPEndAnim() {
    auto load = Assets::LoadLater<Template>("ui/singlerace", "fx_chongxianjingtou");
    co_await load;
    auto made = load ? std::static_pointer_cast<Template>(load->Result()) : nullptr;
    if (!made || !carObject) co_return;
    m_pvpEndAnim = made->Instantiate();
    m_pvpEndAnim->Place().SetParent(&carObject->Place());
    m_pvpEndAnim->Place().SetLocalPosition({});
    m_pvpEndAnim->SetActive(false);
}

void RaceBase::InitCameraOnStart() {
    if (traceCamera) traceCamera->EnableCamera(true);
    if (Kaiju) Kaiju->SetActive(false);
    if (traceCameraObj)
        if (Ref<CameraEffectMgr> effects = traceCameraObj->GetComponent<CameraEffectMgr>())
            effects->ResetCameraEffects();
    if (!traceCamera) return;
    traceCamera->ResetCamera();
    if (carObject && HasEffect(GameInterfaceEffect::eDepthOfFieldDeprecated)) traceCamera->ResetDOF(*carObject);

    // The chase begins where the opening animation's camera ended.
    for (Camera* camera : Camera::All()) {
        if (camera->Owner().Layer() != GameConfig::LayerCarEffect) continue;
        Transform& from = camera->Place();
        Matrix4 pose = Matrix4::Pose(from.LocalPosition(), from.LocalRotation(), from.LocalScale());
        traceCamera->Place().SetPosition(from.Position());
        traceCamera->Place().SetForward(pose.Direction(from.Forward()));
        return;
    }
}

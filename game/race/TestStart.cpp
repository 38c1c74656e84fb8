#include "game/race/TestStart.h"

#include "engine/audio/Audio.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/Logger.h"
#include "game/core/TimeManager.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceMode.h"
#include "game/race/TestRace.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/services/ProfileCollector.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

using namespace AudioSounds;

void TestRace::ShowRaceUI() { RaceMode::AddSingleRaceView(); }

void TestStart::Describe(ClassDescription<TestStart>& about) {
    about.Field("localPlayerCar", &TestStart::localPlayerCar);
    about.Field("raceType", &TestStart::raceType);
    about.Field("countDownTime", &TestStart::countDownTime);
    about.Field("SfxEventSingleRaceCoundDown", &TestStart::SfxEventSingleRaceCoundDown);
    about.Field("SfxEventSingleRaceStart", &TestStart::SfxEventSingleRaceStart);
    about.Field("traceCar", &TestStart::traceCar);
}

void TestStart::OnCreate() {
    inst = this;
    Owner().KeepAcrossScenes();
    Owner().GetOrAddComponent<LoggerPanel>();
}

void TestStart::OnStart() {
    inst = this;
    StartRoutine(InitializeFrameWork());
}

Routine TestStart::InitializeFrameWork() {
    Ref<SceneObject> root = SceneObject::Find("GameTest");
    UIManager::instance()->Init(root ? root.Get() : &Owner());
    WHITEBOX_TEST_ENABLE = true;
    LuaManager::instance()->Init();
    co_await AudioCommon::Init();
    co_await LoadSoundAssetTest();
    co_await ExcelData::Instance()->LoadData();

    Ref<SceneObject> camera = SceneObject::Find("TraceCamera");
    RaceMode::instance()->CurRaceType = raceType;
    StartRoutine(InitRace());
    auto race = RaceMode::instance()->RaceController();
    if (race && camera) {
        race->traceCameraObj = camera;
        race->traceCamera = camera->GetComponent<SmoothFollowCamera>();
        if (auto effects = camera->GetComponent<CameraEffectMgr>()) effects->InitData();
    }
    hasInitFrameWork = true;
}

Routine TestStart::LoadSoundAssetTest() {
    for (int bank = 0; bank < int(EnumAudioBank::Bank_Size_Max); ++bank)
        AudioCommon::LoadBankAssetBundle(EnumAudioBank(bank), true);
    // A bank that can't be loaded leaves the race silent, not unstarted.
    for (double patience = Time::RealTime() + 5; !IsBankToAssetTextSizeToMax() && Time::RealTime() < patience;)
        co_await NextFrame();
}

bool TestStart::IsBankToAssetTextSizeToMax() {
    return AudioCommon::BankToAssetTextSize() >= int(EnumAudioBank::Bank_Size_Max);
}

void TestStart::UnloadSoundAssetTest() {
    for (int bank = 0; bank < int(EnumAudioBank::Bank_Size_Max); ++bank)
        AudioCommon::UnLoadBankAssetBundle(EnumAudioBank(bank));
}

Routine TestStart::AddCar(SceneObject& object, bool isLocal) {
    Ref<BaseCar> car = &object.GetOrAddComponent<BaseCar>();
    if (car->CarId < 1) car->CarId = int(ParseInt(object.Name()).value_or(car->CarId));
    if (const carData* row = ExcelData::Instance()->carDataDic.Find(car->CarId)) car->CarPrefab = row->m_carPrefab;
    car->IsLocalCar = isLocal;
    if (!isLocal && car->carType == CAR_TYPE::Local) {  // its finish would end the player's race
        Log::Warning("car " + object.Name() +
                     " among the AI cars is set up as the player's; it is driven by the program");
        car->carType = CAR_TYPE::AIRacer;
    }
    if (isLocal) RaceMode::instance()->RaceController()->carObject = &object, localCarScript = car;
    RaceMode::instance()->RaceController()->carList.push_back(car);
    car->InitCarPhysicData();
    co_await car->InitCarInRace();
}

Routine TestStart::InitRace() {
    GameConfig::Instance()->UseNetWork = false;
    WHITEBOX_TEST_ENABLE = true;
    aiCars.clear();
    if (Ref<SceneObject> group = SceneObject::Find("AICars"))
        for (Transform* child : group->Place().Children())
            if (child->Owner().IsActiveSelf()) aiCars.push_back(&child->Owner());
    LuaManager::Require("game/SceneItem");
    auto race = RaceMode::instance()->CreateRaceController(raceType);
    co_await race->InitWayPointAndLevelManager();
    race->evtStartCountDown.Add(Delegate<>(this, &TestStart::StartCountDownUpdate));
    race->evtStartRacing.Add(Delegate<>(this, &TestStart::OnStartRacing));
    for (auto& object : std::vector(aiCars))
        if (object) co_await AddCar(*object, false);
    if (localPlayerCar) co_await AddCar(*localPlayerCar, true);
    for (auto& car : race->carList) race->AddCarToRankList(*car);
    race->startCountDownTimeLength = countDownTime;
    co_await race->Init();
    ResetPlayersTransform();
}

void TestStart::ResetPlayersTransform() {
    if (!levelMgr)
        if (Ref<SceneObject> level = SceneObject::Find("LevelManager")) levelMgr = level->GetComponent<LevelManager>();
    auto race = RaceMode::instance()->RaceController();
    if (!race || !levelMgr || levelMgr->bornPoints.size() < race->carList.size()) return;
    for (size_t i = 0; i < race->carList.size(); ++i) {
        Transform& point = *levelMgr->bornPoints[i];
        CarDynamicSystem& physics = *race->carList[i]->GetCarDynamicSystem();
        physics.SetCarTransform(point.Position(), point.Rotation(), true, true);
        physics.SetCarSnapGround(true, true, false);
    }
}

void TestStart::OnFrame() {
    if (!hasInitFrameWork) return;
    TimeManager::instance()->Update();
    RaceMode::instance()->Update();
    if (traceCar && !GameConfig::Instance()->useForceForCalculate && Input::WentDown(Key::P))
        traceCar->SetCarVelocity(traceCar->GetCarVelocity() * GameConfig::Instance()->netSyncOption.netSyncSpeedScale);
    if (localCarScript && Input::WentDown(Key::O)) localCarScript->GetLapCollector()->OnRaceOver();
}

void TestStart::PlayOnce(const std::string& event) const {
    if (AudioCommon::IsValidEvent(event)) Audio::PlayOnceAt(event, {}, AudioCommon::SoundVolume());
}
void TestStart::StartCountDownUpdate() { PlayOnce(SfxEventSingleRaceCoundDown); }
void TestStart::OnStartRacing() { PlayOnce(SfxEventSingleRaceStart); }

void TestStart::OnDestroyed() {
    if (!hasInitFrameWork) return;
    UnloadSoundAssetTest();
    LuaManager::instance()->Close();
}

// --- measuring ------------------------------------------------------------------------------------------------------

namespace {
Ref<BaseCar> CarIn(Collider& body) {
    for (Transform* place = &body.Place(); place; place = place->Parent())
        if (auto car = place->Owner().GetComponent<BaseCar>()) return car;
    return nullptr;
}
}  // namespace

void TimerTrigger::Describe(ClassDescription<TimerTrigger>& about) {
    about.Field("isEntry", &TimerTrigger::isEntry);
    about.Field("keepPressRightOnEnter", &TimerTrigger::keepPressRightOnEnter);
    about.Field("keepPressLeftOnEnter", &TimerTrigger::keepPressLeftOnEnter);
    about.Field("keepPressHandBrakeOnEnter", &TimerTrigger::keepPressHandBrakeOnEnter);
    about.Field("keepPressNitroOnEnter", &TimerTrigger::keepPressNitroOnEnter);
}

void TimerTrigger::OnTriggerEnter(Collider& other) {
    if (!isEntry) return;
    runningDist = 0;
    entryTime = Time::RealTime();
    Log::Warning("entry Time : " + ToText(entryTime));
    measured = CarIn(other);
    if (!measured) return;
    SimInput& keys = *measured->simInput;
    keys.simPressRight |= keepPressRightOnEnter;
    keys.simPressLeft |= keepPressLeftOnEnter;
    keys.simPressHandBrake |= keepPressHandBrakeOnEnter;
    keys.simPressNitro |= keepPressNitroOnEnter;
}

void TimerTrigger::OnFrame() {
    if (measured) runningDist += measured->GetCarSpeed() * Time::FrameTime();
}

void TimerTrigger::OnTriggerExit(Collider& other) {
    if (isEntry) return;
    double now = Time::RealTime();
    Log::Warning(Format("exit Time : {0}, TimeLength : {1}, running dist = {2}", now, now - entryTime, runningDist));
    if (auto car = CarIn(other)) *car->simInput = {};
    measured = nullptr;
}

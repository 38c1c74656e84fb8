// The car on show in the garage, and its two neighbours in the list, loaded and hidden.
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiEvents.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarEmissionManager.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/ModuleGarage.h"
#include "game/garage/RoleManager.h"
#include "game/garage/ShotPhoto.h"
#include "game/render/CameraRotate.h"
#include "game/render/EffectSettingModule.h"
#include "game/services/ModuleCommon.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {

void ShowLoadingEffect(bool isShown) {
    LuaManager::CallMethod("GaragePanel", isShown ? "OpenFX_loading" : "CloseFX_loading");
}
int Count() { return int(GarageSystem::carCanUsePropList.size()); }
bool IsOnline() { return GameConfig::Instance()->UseNetWork; }

/// -1 when it can't be used.
int IndexOf(int carType) {
    for (int i = 0; i < Count(); ++i)
        if (GarageSystem::carCanUsePropList[i]->carType == carType) return i;
    return -1;
}

void AimCamera(SceneObject& car) {
    Ref<SceneObject> camera = SceneObject::Find("Main Camera");
    if (Ref<Camera> view = camera ? camera->GetComponent<Camera>() : nullptr) view->depth = 0;
    Ref<CameraRotate> control = camera ? camera->GetComponent<CameraRotate>() : nullptr;
    if (!control) return;
    control->targetObject = control->carObj = &car.Place();
    control->minDistance = 5, control->maxDistance = 6;
    control->yMinLimit = 0;
    control->Init(false);
}

}  // namespace

// --- a visit --------------------------------------------------------------------------------------------------------

Routine GarageSystem::Initialize() {
    carsLoading = {};  // of a visit that was broken off
    Ref<SceneObject> camera = SceneObject::Find("Main Camera");
    if (Ref<DepthOfField> focus = camera ? camera->GetComponent<DepthOfField>() : nullptr)
        focus->SetEnabled(
            EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eDepthOfFieldDeprecated));
    if (IsOnline()) {
        SceneHost::Instance()->StartRoutine(RoleManager::instance()->InitGarageRole());
        while (!hasCarList) co_await NextFrame();  // `CarType` may still be that of who played before
    } else {
        RoleManager::instance()->InitSingleRole();
    }
    CarPropListCopyTocarCanUsePropList();
    if (CarType == 0 && Count() > 0) CarType = carCanUsePropList.front()->carType;
    co_await LoadGarageCar(CarType, [](Ref<SceneObject> car) { instance()->OnGarageCarLoaded(car); });
    if (IsOnline()) ShotPhoto::AddTexture();
    CarEmissionManager::instance()->CreateEmissionEffect();
    if (curShowCar) curShowCar->GetComponent<BaseCar>()->EnableEmission(true);
    co_await NextFrame();
    ResetAllCarsDataPerformance();
}

Routine GarageSystem::LoadGarageCar(int _carType, Delegate<Ref<SceneObject>> callBack) {
    std::shared_ptr<CarProp> car = GetCarPropByType(_carType);
    if (!car) co_return;
    CurShowCarIndex = std::max(0, IndexOf(_carType));
    loads[shown] = SceneHost::Instance()->StartRoutine(Load(shown, car, std::move(callBack)));
    // Its neighbours are on their way then, unless there are too few cars or a model is missing.
    while (instance()->IsCurCarLoading()) co_await NextFrame();
}

void GarageSystem::ShowHarvestCar() {
    wayBack.Stop();  // a second press begins anew
    wayBack = SceneHost::Instance()->StartRoutine(GarageReturnHall());
}

Routine GarageSystem::GarageReturnHall() {
    // What the server never confirmed doesn't hold.
    if (int confirmed = IsOnline() && !CarID.empty() ? GetCarTypeByCarID(CarID) : 0) CarType = confirmed;
    CurShowCarIndex = std::max(0, IndexOf(CarType));
    bool isOther = !StaysOnShow(CarType);
    if (isOther) {
        ++requests[shown];          // one that is still to come isn't wanted any more
        carsLoading[shown] = true;  // nobody steps on from a car that is about to go
    }
    Ref<SceneObject> curtain = UIManager::instance()->GetUI("TaparPanel");
    Ref<Image> image = curtain ? curtain->GetComponent<Image>() : nullptr;
    if (image) {
        curtain->SetActive(true);
        image->SetColor({0, 0, 0, 0});
        Tweens::Fade(*image, 1, 1);
        while (image && image->Color().a < 1) co_await NextFrame();
    }
    if (isOther) {
        if (curShowCar) curShowCar->DestroyAtOnce();
        co_await LoadGarageCar(CarType, [](Ref<SceneObject> car) { instance()->OnGarageCarLoaded(car); });
    }
    if (image) Tweens::Fade(*image, 0, 1.5f)->OnComplete(&GarageSystem::OnGarageReturnHall);
    else OnGarageReturnHall();
}

void GarageSystem::OnGarageReturnHall() { UIManager::instance()->HideUI("TaparPanel"); }

void GarageSystem::Clear() {
    wayBack.Stop();
    for (RoutineHandle& load : loads) load.Stop();  // what they bring would stand in the next scene
    ShotPhoto::StopShotCoroutine();
    DropAll();
    CarEmissionManager::instance()->Clear();
}

void GarageSystem::SetCurCar(Ref<SceneObject> car) {
    if (!car || car->GetComponent<BaseCar>()) curShowCar = car;
}
Ref<BaseCar> GarageSystem::ShownEntity() { return curShowCar ? curShowCar->GetComponent<BaseCar>() : nullptr; }

// --- loading --------------------------------------------------------------------------------------------------------

bool GarageSystem::IsCurCarLoading() const { return carsLoading[previous] || carsLoading[shown] || carsLoading[next]; }
std::vector<bool> GarageSystem::CarsLoading() { return std::vector<bool>(carsLoading.begin(), carsLoading.end()); }
bool GarageSystem::IsCacheCarsLoaded() const { return cacheCars[previous] && cacheCars[shown] && cacheCars[next]; }

Routine GarageSystem::Load(Slot slot, std::shared_ptr<CarProp> car, Delegate<Ref<SceneObject>> done) {
    int request = ++requests[slot];
    carsLoading[slot] = true;
    co_await BaseCar::CreateGarageCar(car, [=](Ref<SceneObject> loaded) {
        if (request == requests[slot]) done(loaded);
        else loaded->DestroyAtOnce();
    });
    if (request != requests[slot] || !carsLoading[slot]) co_return;
    carsLoading[slot] = false;     // the model is missing,
    if (slot == shown) DropAll();  // and nobody shall take another car for it
}

void GarageSystem::LoadInto(Slot slot, int index) {
    if (index < 0 || index >= Count()) return;
    auto take = [slot](Ref<SceneObject> loaded) {
        slot == shown ? instance()->OnGarageCarLoaded(loaded) : instance()->KeepNeighbour(slot, loaded);
    };
    loads[slot] = SceneHost::Instance()->StartRoutine(Load(slot, carCanUsePropList[index], take));
}

void GarageSystem::OnGarageCarLoaded(Ref<SceneObject> car) {
    if (curShowCar && curShowCar != car) curShowCar->DestroyAtOnce();
    carsLoading[shown] = false;
    CurShowCarIndex = std::max(0, IndexOf(car->GetComponent<BaseCar>()->CarId));
    if (!IsOnline() || Count() > 2) CacheCars(CurShowCarIndex, car);
    else cacheCars[shown] = car;
    car->GetComponent<BaseCar>()->carClickEvent = &GarageSystem::OnCarClick;
    PutOnShow(car);
}

void GarageSystem::PutOnShow(const Ref<SceneObject>& car) {
    curShowCar = car;
    car->SetActive(true);
    car->GetComponent<BaseCar>()->EnableEmission(true);
    AimCamera(*car);
}

void GarageSystem::KeepNeighbour(Slot slot, const Ref<SceneObject>& car) {
    car->SetActive(false);
    car->GetComponent<BaseCar>()->carClickEvent = &GarageSystem::OnCarClick;
    cacheCars[slot] = car;
    carsLoading[slot] = false;
}

void GarageSystem::CacheCars(int nIndex, Ref<SceneObject> car) {
    for (Slot slot : {previous, shown, next})
        if (cacheCars[slot] != car) Free(slot);
    cacheCars[shown] = car;
    LoadInto(previous, GetPreUnLockCarIndex(nIndex));
    LoadInto(next, GetNextUnLockCarIndex(nIndex));
}

void GarageSystem::FindShownCar() {
    int index = curShowCar && !carsLoading[shown] ? IndexOf(curShowCar->GetComponent<BaseCar>()->CarId) : -1;
    if (index < 0) return;  // the one that is on its way finds its place itself
    CurShowCarIndex = index;
    CacheCars(index, curShowCar);
}

void GarageSystem::Free(Slot slot) {
    Ref<SceneObject> car = std::exchange(cacheCars[slot], nullptr);
    if (!car) return;
    Assets::Unload("car/" + car->GetComponent<BaseCar>()->CarPrefab);
    car->DestroyAtOnce();
}

void GarageSystem::DropAll() {
    for (int& request : requests) ++request;
    carsLoading = {};
    if (curShowCar && curShowCar != cacheCars[shown]) curShowCar->DestroyAtOnce();
    for (Slot slot : {previous, shown, next}) Free(slot);
    curShowCar = nullptr;
}

// --- switching ------------------------------------------------------------------------------------------------------

int GarageSystem::GetNextUnLockCarIndex(int nIndex) const { return nIndex >= Count() - 1 ? 0 : nIndex + 1; }
int GarageSystem::GetPreUnLockCarIndex(int nIndex) const { return nIndex <= 0 ? Count() - 1 : nIndex - 1; }

void GarageSystem::ShowNextCar() {
    if (Count() < 2) return;
    if (IsCurCarLoading()) {
        ShowLoadingEffect(true);
        Log::Info("Car is loading!can not show next car.");
        return;
    }
    int index = GetNextUnLockCarIndex(CurShowCarIndex);
    Step(next, previous, index, GetNextUnLockCarIndex(index));
}

void GarageSystem::ShowLastCar() {
    ShowLoadingEffect(true);
    if (Count() < 2) return;
    if (IsCurCarLoading()) {
        Log::Info("Car is loading!can not show last car.");
        return;
    }
    int index = GetPreUnLockCarIndex(CurShowCarIndex);
    Step(previous, next, index, GetPreUnLockCarIndex(index));
}

/// The neighbour in slot `towards` comes on show, what was shown moves to `away`, and the car `beyond` is loaded.
void GarageSystem::Step(Slot towards, Slot away, int index, int beyond) {
    CurShowCarIndex = index;
    if (!IsOnline()) CarType = GetCarTypeByShowIndex(index);
    if (!cacheCars[towards]) {
        DropAll();
        LoadInto(shown, index);
        return;
    }
    Free(away);
    ShowLoadingEffect(false);
    cacheCars[away] = cacheCars[shown];
    if (cacheCars[away]) cacheCars[away]->SetActive(false);
    cacheCars[shown] = std::exchange(cacheCars[towards], nullptr);
    PutOnShow(cacheCars[shown]);
    LoadInto(towards, beyond);
}

/// Whether that car stands there. Then another one, which was still to come, isn't wanted any more.
bool GarageSystem::StaysOnShow(int carType) {
    if (!curShowCar || curShowCar->GetComponent<BaseCar>()->CarId != carType) return false;
    if (!std::exchange(carsLoading[shown], false)) return true;
    ++requests[shown];
    instance()->FindShownCar();  // the list may have been ordered anew meanwhile
    return true;
}

void GarageSystem::ShowCar(int nType) {
    int index = IndexOf(nType);
    if (index < 0) return;
    if (wayBack.IsRunning()) {  // the player has gone on already
        wayBack.Stop();
        OnGarageReturnHall();
        carsLoading[shown] = false;
    }
    CurShowCarIndex = index;
    if (!IsOnline()) CarType = nType;
    if (StaysOnShow(nType)) return;
    LoadInto(shown, index);
    if (IsOnline()) ModuleGarage::CarPaintDataReq(nType);
}

void GarageSystem::ShowGarageSelectCar() {
    ShowLoadingEffect(true);
    DropAll();
    ShowLoadingEffect(false);
    LoadInto(shown, CurShowCarIndex == 0 ? std::max(0, IndexOf(CarType)) : CurShowCarIndex);
}

void GarageSystem::GetDriveBtn() {
    CarType = CarGarageType();
    ModuleCommon::MsgCommon_Zone_RunLuaScript_Req(
        AssembleLuaScriptParams<std::string>("Request_Car_ChangeUseCar", {GetCarIDByCarType(CarType)}));
    LuaManager::instance()->CallFunction("GaragePanel.C_DriveResponse");
}

void GarageSystem::ShowGainCarFinished(int carType) {
    auto& cars = carNewGainPropList;
    auto car = std::find_if(cars.begin(), cars.end(), [carType](auto& gained) { return gained->carType == carType; });
    if (car != cars.end()) cars.erase(car);
}

int GarageSystem::GetCarTypeByShowIndex(int showIndex) {
    return showIndex >= 0 && showIndex < Count() ? carCanUsePropList[showIndex]->carType : 0;
}

void GarageSystem::OnCarClick(PointerData& data) {
    if ((data.position - data.pressPosition).Length() > UiEvents::dragThreshold) return;  // the camera was turned
    const std::string& panel = UIManager::instance()->GetCurPanelName();
    if (panel == "MainHallPanel" || panel == "GaragePanel" || panel == "CoatingPartPanel")
        LuaManager::CallMethod(panel, "OnCarClick");
}

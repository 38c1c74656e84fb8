// The car on show in the garage, and its two neighbours in the list, loaded and hidden.
#include "engine/assets/Assets.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/appearance/CarEmissionManager.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/RoleManager.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {
void ShowLoadingEffect(bool isShown) {
    LuaManager::CallMethod("GaragePanel", isShown ? "OpenFX_loading" : "CloseFX_loading");
}
int Count() { return int(GarageSystem::carCanUsePropList.size()); }
}  // namespace

// --- set-up ---------------------------------------------------------------------------------------------------------

Routine GarageSystem::Initialize() {
    while (GameConfig::Instance()->UseNetWork && CarType == 0)
        co_await NextFrame();  // the server sends the list of cars
    if (GameConfig::Instance()->UseNetWork)
        SceneHost::Instance()->StartRoutine(RoleManager::instance()->InitGarageRole());
    else RoleManager::instance()->InitSingleRole();
    if (CarType == 0 && Count() > 0) CarType = carCanUsePropList.front()->carType;
    CarPropListCopyTocarCanUsePropList();
    co_await LoadGarageCar(CarType, [this](Ref<SceneObject> car) { OnGarageCarLoaded(car); });
    CarEmissionManager::instance()->CreateEmissionEffect();
    if (curShowCar) curShowCar->GetComponent<BaseCar>()->EnableEmission(true);
    co_await NextFrame();
}

Routine GarageSystem::LoadGarageCar(int _carType, BaseCar::LoadCarDoneCallback callBack) {
    std::shared_ptr<CarProp> car = GetCarPropByType(_carType);
    if (!car) co_return;
    CurShowCarIndex = 0;
    for (int i = Count() - 1; i >= 0; --i)
        if (carCanUsePropList[i]->carType == _carType) CurShowCarIndex = i;
    carsLoading[shown] = true;
    co_await BaseCar::CreateGarageCar(car, std::move(callBack));
    carsLoading[shown] = false;
    if (curShowCar) curShowCar->SetActive(true);
    while (instance()->IsCurCarLoading()) co_await NextFrame();
}

void GarageSystem::PutOnShow(const Ref<SceneObject>& car) {
    curShowCar = car;
    car->SetActive(true);
    car->GetComponent<BaseCar>()->EnableEmission(true);
}

void GarageSystem::OnGarageCarLoaded(Ref<SceneObject> car) {
    if (curShowCar && curShowCar != car) curShowCar->DestroyAtOnce();
    carsLoading[shown] = false;
    if (!GameConfig::Instance()->UseNetWork || Count() > 2) CacheCars(CurShowCarIndex, car);
    car->GetComponent<BaseCar>()->carClickEvent = &GarageSystem::OnCarClick;
    PutOnShow(car);
}

// --- neighbours -----------------------------------------------------------------------------------------------------

int GarageSystem::GetNextUnLockCarIndex(int nIndex) const { return nIndex >= Count() - 1 ? 0 : nIndex + 1; }
int GarageSystem::GetPreUnLockCarIndex(int nIndex) const { return nIndex <= 0 ? Count() - 1 : nIndex - 1; }
bool GarageSystem::IsCurCarLoading() const { return carsLoading[previous] || carsLoading[shown] || carsLoading[next]; }
bool GarageSystem::IsCacheCarsLoaded() const { return cacheCars[previous] && cacheCars[shown] && cacheCars[next]; }

void GarageSystem::Free(Slot slot) {
    Ref<SceneObject> car = std::exchange(cacheCars[slot], nullptr);
    if (!car) return;
    Assets::Unload("car/" + car->GetComponent<BaseCar>()->CarPrefab);
    car->Destroy();
}

void GarageSystem::CacheCars(int nIndex, Ref<SceneObject> car) {
    for (Slot slot : {previous, shown, next})
        if (cacheCars[slot] != car) Free(slot);
    cacheCars[shown] = car;
    LoadInto(previous, GetPreUnLockCarIndex(nIndex));
    LoadInto(next, GetNextUnLockCarIndex(nIndex));
}

void GarageSystem::LoadInto(Slot slot, int index) {
    if (index < 0 || index >= Count()) return;
    carsLoading[slot] = true;
    auto load = [](std::shared_ptr<CarProp> car, Slot slot) -> Routine {
        co_await BaseCar::CreateGarageCar(car, [slot](Ref<SceneObject> loaded) {
            slot == shown ? instance()->OnGarageCarLoaded(loaded) : instance()->KeepNeighbour(slot, loaded);
        });
        carsLoading[slot] = false;  // also when the model is missing
    };
    loads[slot] = SceneHost::Instance()->StartRoutine(load(carCanUsePropList[index], slot));
}

void GarageSystem::KeepNeighbour(Slot slot, const Ref<SceneObject>& car) {
    car->SetActive(false);
    car->GetComponent<BaseCar>()->carClickEvent = &GarageSystem::OnCarClick;
    cacheCars[slot] = car;
    carsLoading[slot] = false;
}

// --- switching ------------------------------------------------------------------------------------------------------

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
    if (!GameConfig::Instance()->UseNetWork) CarType = GetCarTypeByShowIndex(index);
    if (!cacheCars[towards]) {
        if (curShowCar) curShowCar->DestroyAtOnce();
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

void GarageSystem::ShowCar(int nType) {
    if (curShowCar && curShowCar->GetComponent<BaseCar>()->CarId == nType) return;
    for (int i = 0; i < Count(); ++i) {
        if (carCanUsePropList[i]->carType != nType) continue;
        CurShowCarIndex = i;
        LoadInto(shown, i);
        return;
    }
}

void GarageSystem::ShowGarageSelectCar() {
    ShowLoadingEffect(true);
    for (Slot slot : {previous, shown, next}) Free(slot);
    ShowLoadingEffect(false);
    int index = CurShowCarIndex;
    for (int i = 0; index == 0 && i < Count(); ++i)  // the first place stands for the driven car
        if (carCanUsePropList[i]->carType == CarType) index = i;
    LoadInto(shown, index);
}

void GarageSystem::ShowGainCarFinished(int carType) {
    auto& cars = carNewGainPropList;
    auto car = std::find_if(cars.begin(), cars.end(), [carType](auto& gained) { return gained->carType == carType; });
    if (car != cars.end()) cars.erase(car);
}

int GarageSystem::GetCarTypeByShowIndex(int showIndex) {
    return showIndex >= 0 && showIndex < Count() ? carCanUsePropList[showIndex]->carType : 0;
}

void GarageSystem::OnCarClick(PointerData&) {
    const std::string& panel = UIManager::instance()->GetCurPanelName();
    if (panel == "MainHallPanel" || panel == "GaragePanel" || panel == "CoatingPartPanel")
        LuaManager::CallMethod(panel, "OnCarClick");
}

void GarageSystem::Clear() {
    for (RoutineHandle& load : loads) load.Stop();  // what they bring would stand in the next scene
    carsLoading = {};
    if (curShowCar) curShowCar->Destroy();
    curShowCar = nullptr;
    for (Slot slot : {previous, shown, next}) Free(slot);
    CarEmissionManager::instance()->Clear();
}

/*
 * Builds models of cars and riders for rooms and views, and the cars that are photographed. Models
 * are loaded and made in the background, so results go to the caller's script function, for rooms
 * together with the caller's index. For photos, CreateGarageCar awaits the load and the fitting
 * out, and CreateCarCallback then draws the finished car, passes the picture to ShotPhoto and
 * removes the car.
 */
#include "game/garage/ViewModels.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"
#include "game/core/Logger.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/RoleManager.h"
#include "game/garage/ShotPhoto.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/ui/UIManager.h"

namespace {

// The callback may be empty for a caller that awaits the returned load instead, as CreateGarageCar
// does.
std::shared_ptr<AssetLoad> LoadModel(const CarProp& carProp, AssetManager::LoadResDoneCallback<Template> done) {
    std::string model = carProp.GetCarPrefab();
    return AssetManager::LoadAssetAsync<Template>("car/" + model, model + "_high", std::move(done));
}

void LogMissingModel(int carType) { Logger::Logs("load car " + ToText(carType) + "_high error!", LogType::Error); }

/// Hidden until somebody shows it.
BaseCar& MakeCar(const Template& model) {
    Ref<SceneObject> car = model.Instantiate(Vector3(), Quaternion::Identity());
    car->SetActive(false);
    return car->GetOrAddComponent<BaseCar>();
}

Value ObjectValue(SceneObject* object) { return Convert<SceneObject*>::To(object, Value()); }

}  // namespace

void ViewModels::CreateRoomCar(std::shared_ptr<RoomMember_Car> roomCar, int index, Function callback) {
    int type = roomCar ? int(roomCar->m_type) : 0;
    auto carProp = GarageSystem::GetCarPropByType(type);
    if (!carProp) return Logger::Logs("找不到车辆的配表数据！id = " + ToText(type), LogType::Error);

    LoadModel(*carProp, [=](const std::string&, std::shared_ptr<Template> model) {
        if (!model) {
            LogMissingModel(type);
            // A failed load is reported too, with an empty value, so that the caller can still
            // tell which index it was.
            if (callback) callback->Call({Value(), index});
            return;
        }
        SceneHost::Instance()->StartRoutine(MakeCar(*model).InitRoomCar(type, roomCar, [=](Ref<SceneObject> car) {
            if (callback) callback->Call({ObjectValue(car.Get()), index});
        }));
    });
}

void ViewModels::CreateRoomRole(std::shared_ptr<RoomMemberData> roomMember, int index, Function callback) {
    if (roomMember) CreateRole(int(roomMember->_roleId), int(roomMember->_skinId), index, callback);
}

void ViewModels::CreateRole(int roleId, int skinId, int index, Function callback) {
    // Goes through the garage, so the rider on show there changes as well. The callback gets the
    // garage's model, and the room receives a hidden copy named by the skin id, which doesn't go
    // away when the garage swaps its own.
    RoleManager::instance()->ChangeRoleObjBySkinId(roleId, skinId, [=](SceneObject* model) {
        if (!model) return;
        auto rider = SceneObject::Instantiate(*model, Vector3(-0.045f, 0, 1.21f), Quaternion::Euler(0, 136.911f, 0));
        rider->SetName(ToText(skinId));
        rider->SetActive(false);
        if (callback) callback->Call({ObjectValue(rider.Get()), index});
    });
}

void ViewModels::CreateCarByCarProp(std::shared_ptr<CarProp> carProp, Function callback) {
    if (!carProp) return;
    SceneHost::Instance()->StartRoutine(BaseCar::CreateGarageCar(carProp, [=](Ref<SceneObject> car) {
        if (!car) return;
        car->SetActive(true);
        car->Place().SetLocalPosition({});
        car->Place().SetLocalRotation({});
        if (callback) callback->Call({ObjectValue(car.Get())});
    }));
}

Routine ViewModels::CreateGarageCar(std::shared_ptr<CarProp> carProp, Function callback) {
    if (!carProp) co_return;
    auto load = LoadModel(*carProp, {});
    co_await load;
    auto model = load ? std::static_pointer_cast<Template>(load->Result()) : nullptr;
    if (!model) {
        LogMissingModel(carProp->carType);
        co_return;
    }
    BaseCar& entity = MakeCar(*model);
    auto photo = [=](Ref<SceneObject> car) { CreateCarCallback(carProp, car.Get(), callback); };
    RoutineHandle run =
        SceneHost::Instance()->StartRoutine(entity.InitGarageCar(&entity.Owner(), carProp->carType, carProp, photo));
    // CarShot keeps the handle of the outer routine; the inner one is added as well, so that
    // StopShotCoroutine reaches both.
    ShotPhoto::saveShotCoroutine.push_back(run);
    co_await run;
}

void ViewModels::CreateCarCallback(std::shared_ptr<CarProp> carProp, SceneObject* car, Function callback) {
    if (!car || !carProp) return;
    Ref<SceneObject> shown = GarageSystem::CurCar();
    // The garage's car is hidden while the picture is taken and shown again once the photographed
    // car is gone, so the two don't stand in the scene together.
    if (shown) shown->SetActive(false);
    // MakeCar left the car hidden, and a hidden one wouldn't be drawn.
    car->SetActive(true);
    car->Place().SetLocalPosition({-1.21f, 0.43f, -0.6f});
    car->Place().SetLocalEulerAngles({3.23f, 118.4f, 2.83f});

    UIManager& views = *UIManager::instance();
    std::string name = ToText(carProp->carType);
    auto picture = views.RenderGameObject(car, name, 1024, 512, ShotPhoto::GetShotCamera().Get(), GameConfig::LayerCar);
    car->DestroyAtOnce();
    ShotPhoto::UploadPNG(picture, carProp->carType);
    if (shown) shown->SetActive(true);
    // Has to follow UploadPNG, which still reads the pixels. The name is the one that the picture
    // was asked for with.
    views.ReleaseRenderTexture(name);
    if (callback) callback->Call({carProp->carType});
}

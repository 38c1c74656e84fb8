/*
 * Turns the server's messages about cars, paint and the daily sign-in into state that GarageSystem
 * holds in static members and in its instance. RegisterNetmsgFunc ties each message to its
 * handler. The car list gives the cars their ids and asks for the data of each; the answer to that
 * fills in properties, parts and paint, and asks for the paint data of the car's type. Handlers
 * find a car by type or by id and change it in place, so the id has to be set before messages that
 * name it can take effect. Many of them end by passing the message type on to the scripts, which
 * then read the new state.
 */
#include "game/garage/ModuleGarage.h"

#include "engine/audio/Audio.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneHost.h"
#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/ShotPhoto.h"
#include "game/garage/ViewModels.h"
#include "game/net/Requests.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t equipmentSlots = 18;
constexpr uint32_t mostFlags = 65'535;  ///< a list grows to the number that a message names

// Both ends belong to the range. Properties with other ids are dropped by the handlers, not
// stored.
bool IsCarProperty(uint32_t id) { return id >= CARPROPERTY_SPEEDLEVELCOUNT && id <= CARPROPERTY_EXPIRYREFRESHTIME; }
void TellScripts(const NetMsgPtr& msg) { LuaManager::instance()->OnReceiveMsg(msg->Type); }

// The list grows just far enough to hold the flag: view 5 on an empty list makes six entries, of
// which only the last is 1. The limit is tested first, because the number comes from a message and
// sets how much memory is taken.
void Unlock(GarageSystem::Flags& flags, uint32_t view) {
    if (view > mostFlags) return Log::Error("nobody has a paint of number " + std::to_string(view));
    if (flags.size() <= view) flags.resize(view + 1);
    flags[view] = 1;
}

// One level deeper: parameter picks a list of flags, view the flag in it. Parameter 2 and view 5
// on empty lists give three lists, the third with six flags. Each number is held to the limit on
// its own.
void Unlock(std::vector<GarageSystem::Flags>& lists, uint32_t parameter, uint32_t view) {
    if (parameter > mostFlags) return Log::Error("nobody has a material of number " + std::to_string(parameter));
    if (lists.size() <= parameter) lists.resize(parameter + 1);
    Unlock(lists[parameter], view);
}

// The position in the message's list is the slot number. Slots beyond the end of that list are not
// written, so a short list leaves their earlier values.
void CopyPaint(CarProp& car, const carPaintInfo& paint) {
    for (int slot = 0; slot < paint.proplist_size(); ++slot) car.paintInfoProp.Set(slot, paint.proplist(slot));
}

/// Where the car stands in the garage; one that is still on its way comes in its paint.
void PaintShownCar(const CarProp& car) {
    Ref<SceneObject> shown = GarageSystem::CurCar();
    Ref<BaseCar> model = shown ? shown->GetComponent<BaseCar>() : nullptr;
    // The model's CarId is compared with the type of the car, not with the server's idCar. With no
    // car shown, or one of another type, there is nothing to repaint.
    if (!model || model->CarId != car.carType) return;
    // A slot that no message has filled counts as 0, so a car without paint data can still be
    // painted.
    auto slot = [&car](int id) { return car.paintInfoProp.Find(id) ? int(*car.paintInfoProp.Find(id)) : 0; };
    model->SetCarOutlook(slot(0), slot(1), slot(2), slot(3), slot(4), slot(5), slot(6));
}

}  // namespace

void ModuleGarage::RegisterNetmsgFunc(bool bRegist) {
    // One table serves for both values of bRegist, so a handler added here is covered when the
    // handlers are taken off again.
    SetHandlers(bRegist, {{MSG_PROP_CREATECARPART_RES, OnResponseCreateCarPartRes},
                          {MSG_CAR_SENDBUILDCARDATA_RES, OnSendBuildCarDataRes},
                          {MSG_ACTION_CARLIST_BASESHOW_RES, OnActionCarListBaseShowRes},
                          {MSG_ACTION_ADDCAR_RES, OnActionAddCarRes},
                          {MSG_ACTION_CHANGEUSECAR_RES, OnActionChangeUseCarRes},
                          {MSG_CAR_UPDATEPROPERTY_RES, OnUpdatePropertyRes},
                          {MSG_ACTION_SYNC_CARPAINT_RES, OnSyncCarPaintRes},
                          {MSG_ACTION_SYNC_SELECT_CARPAINT_RES, OnSelectCarpaintRes},
                          {MSG_ACTION_UNLOCK_CARPAINT_RES, OnCarPaintUlockCarRes},
                          {MSG_CAR_UPDATECAREQUIP_RES, UpdateCarEquipRes},
                          {MSG_ACTION_SIGN_IN_DATA_RES, OnSignRewardStateRes},
                          {MSG_ACTION_SIGN_IN_RES, OnSignRewardResultRes}});
}

void ModuleGarage::InitCarDataReq(const std::string& carId) {
    MsgCarHead request;
    request.set_carid(carId);
    SendRequest(MSG_CAR_REQUESTCARDATA_REQ, request);
}

void ModuleGarage::CarPaintDataReq(int carType) {
    MsgAction_CarPaint_Data_Req request;
    request.add_listcartype(uint32_t(carType));
    SendRequest(MSG_ACTION_CARPAINT_DATA_REQ, request);
}

// --- owned cars -----------------------------------------------------------------------------------------------------

void ModuleGarage::OnResponseCreateCarPartRes(const NetMsgPtr& msg) {
    auto cars = msg->ToProtocalObject<MsgProp_CreateCarPart_Res>();
    // Set before the loop, which compares every entry with it to find the car in use.
    GarageSystem::CarID = cars.usecarid();
    GarageSystem::hasCarList = true;
    for (auto& entry : cars.carlist()) {
        // Looked up by type, since the car gets its id only from this entry. Types that the garage
        // doesn't know are skipped, and no data is requested for them.
        auto car = GarageSystem::GetCarPropByType(int(entry.cartype()));
        if (!car) continue;
        car->idCar = entry.idcar();
        car->locked = false;
        car->isUsed = entry.bused() || car->idCar == GarageSystem::CarID;
        if (car->idCar == GarageSystem::CarID) GarageSystem::CarType = car->carType;
        InitCarDataReq(car->idCar);
    }
    TellScripts(msg);
}

void ModuleGarage::OnSendBuildCarDataRes(const NetMsgPtr& msg) {
    // Without any cars there is nothing to fill in, and the scripts are not told either.
    if (GarageSystem::carAllPropList.empty()) return;
    auto head = msg->ToProtocalObject<MsgCarHead>();
    if (auto car = GarageSystem::GetCarProp(head.carid())) {
        // The message is wrapped twice: the head names the car, and its body holds the bytes of
        // the actual answer, which are read only once the car is found.
        auto data = ToProtocalObject<MsgCar_SendBuildCarData_Res>(head.msgbody());
        // Collected in a new map that replaces the car's old one whole, so properties that the
        // server no longer sends disappear. OnUpdatePropertyRes, by contrast, changes single
        // entries.
        OrderedMap<int, int> properties;
        for (auto& entry : data.propinfo().proplist())
            if (IsCarProperty(entry.propid())) properties.Set(int(entry.propid()), int(entry.value()));
        // Has to run before the next line, which moves the properties away.
        GarageSystem::UpdateCarPropExpiryTime(properties, *car);
        car->serverCarPropDic.Set(head.carid(), std::move(properties));
        car->carEquipDic.Clear();
        // Every slot gets an entry, 0 meaning no part. UpdateCarEquipRes writes only to slots that
        // it finds here, so a slot left out could not be changed later.
        for (uint32_t slot = 0; slot < equipmentSlots; ++slot) car->carEquipDic.Set(slot, 0);
        for (auto& part : data.equipinfo().equiplist()) {
            // Slots run from 0 to 17; a part for slot 18 or above is logged and left out, and the
            // rest of the list is still read.
            if (part.posid() >= equipmentSlots) {
                Log::Info("id is not exist..." + std::to_string(part.posid()));
                continue;
            }
            car->carEquipDic.Set(part.posid(), part.eid());
            // A single part, or a single paint value other than 0 further down, is enough to mark
            // the car as refitted.
            if (part.eid() != 0) car->isRefit = true;
        }
        CopyPaint(*car, data.paintinfo());
        for (uint32_t value : data.paintinfo().proplist())
            if (value != 0) car->isRefit = true;
        CarPaintDataReq(car->carType);
    }
    TellScripts(msg);
}

void ModuleGarage::OnActionCarListBaseShowRes(const NetMsgPtr& msg) {
    auto cars = msg->ToProtocalObject<MsgAction_CarListBaseShow_Res>();
    // Counts the entries of the message, including those for which no car is found below.
    GarageSystem::unLockedCarCount = cars.carlist_size();
    for (auto& entry : cars.carlist())
        if (auto car = GarageSystem::GetCarProp(entry.idcar()); car && !entry.idcar().empty()) {
            car->carType = int(entry.cartype());
            car->carState = int(entry.carstate());
        }
    TellScripts(msg);
}

void ModuleGarage::OnActionAddCarRes(const NetMsgPtr& msg) {
    auto gained = msg->ToProtocalObject<MsgAction_AddCar_Res>();
    auto car = GarageSystem::GetCarPropByType(int(gained.cartype()));
    if (!car) return Log::Error("there is no car " + std::to_string(gained.cartype()));
    // The id comes first, as the request at the end sends it. The list of new cars gets the same
    // car object, so data that arrives later shows there too.
    car->idCar = gained.idcar();
    car->locked = false;
    GarageSystem::CarPropListCopyTocarCanUsePropList();
    GarageSystem::instance()->FindShownCar();
    GarageSystem::carNewGainPropList.push_back(car);
    InitCarDataReq(car->idCar);
}

void ModuleGarage::OnActionChangeUseCarRes(const NetMsgPtr& msg) {
    ServerTimeoutHandler::HandleResponse();  // also who has stopped waiting drives that car from now on
    Audio::PlayOnce("event:/Panel_Start");
    auto answer = msg->ToProtocalObject<MsgAction_ChangeUseCar_Res>();
    // Marks one car and clears the others in a single pass. The test for an empty id is needed
    // because cars that have none would otherwise all match an answer without an id.
    for (auto& car : GarageSystem::carAllPropList) car->isUsed = !car->idCar.empty() && car->idCar == answer.idcar();
    GarageSystem::CarID = answer.idcar();
    int type = GarageSystem::GetCarTypeByCarID(answer.idcar());
    // Compared with the type driven so far, so it must be worked out before SetDrivingCar is
    // called.
    bool isOther = type != GarageSystem::CarType;
    if (isOther) GarageSystem::SetDrivingCar(type);
    GarageSystem::CarPropListCopyTocarCanUsePropList();
    // A model is loaded only when the type changes and the garage is the current mode. Otherwise
    // it is enough to look up the shown car again. The callback asks for the garage instance when
    // the load has finished instead of holding on to it.
    if (isOther && GameMode::Current() == GarageMode::instance())
        SceneHost::Instance()->StartRoutine(GarageSystem::LoadGarageCar(
            type, [](Ref<SceneObject> car) { GarageSystem::instance()->OnGarageCarLoaded(car); }));
    else GarageSystem::instance()->FindShownCar();
    TellScripts(msg);
}

void ModuleGarage::OnUpdatePropertyRes(const NetMsgPtr& msg) {
    auto head = msg->ToProtocalObject<MsgCarHead>();
    if (auto car = GarageSystem::GetCarProp(head.carid())) {
        auto changes = ToProtocalObject<MsgCar_UpdateCarProperty_Res>(head.msgbody());
        // The changes are merged into each property map that the car has; entries they don't name
        // keep their values. Before the car's full data has come there is no map, and the changes
        // go nowhere.
        for (auto& [id, properties] : car->serverCarPropDic) {
            for (auto& entry : changes.proplist())
                if (IsCarProperty(entry.propid())) properties.Set(int(entry.propid()), int(entry.value()));
            GarageSystem::UpdateCarPropExpiryTime(properties, *car);
        }
    }
    TellScripts(msg);
}

void ModuleGarage::UpdateCarEquipRes(const NetMsgPtr& msg) {
    auto change = ToProtocalObject<MsgCar_UpdateCarEquip_Res>(msg->ToProtocalObject<MsgCarHead>().msgbody());
    // The part goes to the car that CarGarageID names; the car id in the head is not read.
    auto car = GarageSystem::GetCarProp(GarageSystem::CarGarageID());
    // Find gives null for a slot without an entry, and then nothing is stored. The refit module is
    // reset and the scripts are told in either case.
    if (uint32_t* slot = car ? car->carEquipDic.Find(change.posid()) : nullptr) *slot = change.eid();
    CarRefitModule::instance()->Reset();
    TellScripts(msg);
}

// --- paint ----------------------------------------------------------------------------------------------------------

void ModuleGarage::OnSyncCarPaintRes(const NetMsgPtr& msg) {
    GarageSystem& garage = *GarageSystem::instance();
    auto answer = msg->ToProtocalObject<MsgAction_SyncCarPaint_Res>();
    for (auto& entry : answer.carpaintlist()) {
        int type = int(entry.cartype());
        // Built from nothing and then put in place of the type's old flags, so a paint that the
        // message leaves out counts as locked again. A module number past the end of the array is
        // ignored.
        GarageSystem::UnlockedViews normal;
        for (auto& module : entry.normalunlocklist())
            for (uint32_t view : module.viewidlist())
                if (module.moduleid() < normal.size()) Unlock(normal[module.moduleid()], view);
        garage.unLockInfo.Set(type, std::move(normal));
        GarageSystem::UnlockedColours multiple;
        // These paints need two numbers, so there are three levels: the module, the parameter
        // within it, and the views unlocked for that parameter.
        for (auto& module : entry.multipleunlocklist())
            for (auto& list : module.unlocklist())
                for (uint32_t view : list.viewidlist())
                    if (module.moduleid() < multiple.size()) Unlock(multiple[module.moduleid()], list.param(), view);
        garage.unLockInfo_multiple.Set(type, std::move(multiple));

        // The unlock flags above are kept even for a type without a car; only the paint itself
        // needs one.
        auto car = GarageSystem::GetCarPropByType(type);
        if (!car) continue;
        CopyPaint(*car, entry.paintinfo());
        PaintShownCar(*car);
    }
}

void ModuleGarage::OnSelectCarpaintRes(const NetMsgPtr& msg) {
    ServerTimeoutHandler::HandleResponse();
    auto choice = msg->ToProtocalObject<MsgAction_SyncSelectCarPaint_Res>();
    if (auto car = GarageSystem::GetCarPropByType(int(choice.cartype()))) {
        // The paint is copied before the routine below starts, because that is handed the same
        // car. The routine's handle is kept in ShotPhoto's list.
        CopyPaint(*car, choice.paintinfo());
        PaintShownCar(*car);
        ShotPhoto::saveShotCoroutine.push_back(
            SceneHost::Instance()->StartRoutine(ViewModels::CreateGarageCar(car, nullptr)));
    }
    TellScripts(msg);
}

void ModuleGarage::OnCarPaintUlockCarRes(const NetMsgPtr& msg) {
    auto answer = msg->ToProtocalObject<MsgAction_UnlockCarPaint_Res>();
    GarageSystem& garage = *GarageSystem::instance();
    auto& paint = answer.paintid();
    if (paint.moduleid() < GarageSystem::UnlockedViews().size()) {
        // Here param_1 is the view, while in the next line it picks the list and param_2 is the
        // view. With module 1, param_1 3 and param_2 7, flag 3 is set in the first table, and flag
        // 7 of list 3 in the second.
        Unlock(garage.unLockInfo[int(answer.cartype())][paint.moduleid()], paint.param_1());
        Unlock(garage.unLockInfo_multiple[int(answer.cartype())][paint.moduleid()], paint.param_1(), paint.param_2());
    }
    TellScripts(msg);
}

// --- daily sign-in --------------------------------------------------------------------------------------------------

void ModuleGarage::OnSignRewardStateRes(const NetMsgPtr& msg) {
    auto state = msg->ToProtocalObject<MsgAction_SignIn_Data_Res>();
    GarageSystem::CurSignState = int(state.day());
    GarageSystem::CurDateSign = int(state.flag());
    // The state is stored either way; the panel is only set up again if it exists.
    if (UIManager::instance()->GetUI("SignRewardPanel")) LuaManager::CallMethod("SignRewardPanel", "Init");
}

void ModuleGarage::OnSignRewardResultRes(const NetMsgPtr& msg) {
    // Indexed by the server's result. 0 means success and is handled first, so the first entry is
    // never reached by index; 1 to 3 pick their own text, and a higher number, such as 7, falls
    // back to the general one.
    constexpr MessageId failures[] = {idSignInFailed, idSignedInBefore, idSignInOver, idSignInNotBegun};
    uint32_t result = msg->ToProtocalObject<MsgAction_Sign_In_Res>().value();
    if (result == 0) LuaManager::CallMethod("SignRewardPanel", "OnRecvSignResult");
    else MessageBox::ShowMsgBox(result < std::size(failures) ? failures[result] : idSignInFailed);
}

#pragma once

#include <string>

#include "game/net/NetMsg.h"

/// The player's cars as the server knows them: which, what they can do, their parts and paint; and the daily sign-in.
class ModuleGarage {
public:
    static void RegisterNetmsgFunc(bool bRegist);
    static void InitCarDataReq(const std::string& carId);
    static void CarPaintDataReq(int carType);

private:
    static void OnResponseCreateCarPartRes(const NetMsgPtr& msg);
    static void OnSendBuildCarDataRes(const NetMsgPtr& msg);
    static void OnActionCarListBaseShowRes(const NetMsgPtr& msg);
    static void OnActionAddCarRes(const NetMsgPtr& msg);
    static void OnActionChangeUseCarRes(const NetMsgPtr& msg);
    static void OnUpdatePropertyRes(const NetMsgPtr& msg);
    static void OnSyncCarPaintRes(const NetMsgPtr& msg);
    static void OnSelectCarpaintRes(const NetMsgPtr& msg);
    static void OnCarPaintUlockCarRes(const NetMsgPtr& msg);
    static void UpdateCarEquipRes(const NetMsgPtr& msg);
    static void OnSignRewardStateRes(const NetMsgPtr& msg);
    static void OnSignRewardResultRes(const NetMsgPtr& msg);
};

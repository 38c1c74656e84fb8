// Drives another player's car in an online race. It repeats the keys that he pressed last, so that the car goes on by
// itself between two states from the network, and pulls the car towards where he says it is: a little in every frame, or
// at once where that would look wrong. Robots are driven by one client for all: by this one as long as no other says where
// they are.
#pragma once

#include <memory>
#include <vector>

#include "game/cars/CarDriveBase.h"

class AICarController;
class CarDynamicSystem;
class NetSyncInfo;

class RemotePlayerCarController final : public CarDriveBase {
public:
    using NetAction = std::shared_ptr<ClientMessage::SProto_BattlePersonAction>;

    RemotePlayerCarController();
    ~RemotePlayerCarController() override;

    void Init(BaseCar& car, CarDriveController& carController) override;
    void UpdateInput() override;
    /// Applied now, kept until the race has come as far, or dropped: when it is older than the last one, while the car
    /// tumbles, and when it holds what no car can be in.
    void OnRecvPlayerSync(const NetAction& syncData) override;

    const std::shared_ptr<NetSyncInfo>& NetInfo() const { return netSyncInfo; }

private:
    NetAction GetCachedNetAction();  ///< the first early state that is due; taken out
    void ProcessNetSync(const NetAction& action);
    void TakeKeys(const ClientMessage::SProto_BattlePersonAction& action);
    void TakeState(const ClientMessage::SProto_BattlePersonAction& action);
    bool MustSyncAtOnce(const ClientMessage::SProto_BattlePersonAction& action, bool wasJumping);
    void ApplyToForceModel(const ClientMessage::SProto_BattlePersonAction& action);
    void ApplyTransAndVelo(const ClientMessage::SProto_BattlePersonAction& action);
    void TellOthers();
    void CollectDelayInfo();

    std::unique_ptr<AICarController> aiCarCtrl;  ///< drives when the car drives itself
    Ref<CarDynamicSystem> carDynamic;
    std::shared_ptr<NetSyncInfo> netSyncInfo;
    double netPreUpdateTime = 0;            ///< s of game time at which the last new state was applied; 0: none yet
    std::vector<NetAction> cacheNetAction;  ///< came early, in the order of arrival
    NetAction curNetAction;                 ///< applied last
    bool needForceSync = false;             ///< the next new state is applied at once
    uint32_t pressed = 0;  ///< keys of all states since the last frame: a press of nitro or turbo is in one state only
};

#include "game/handlers/ModuleSingleRace.h"

#include "engine/base/Text.h"
#include "game/handlers/PlayerInfo.h"
#include "game/handlers/Requests.h"
#include "game/login/LoadingSceneMode.h"
#include "game/race/RacePlayerManager.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/TableRows.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "messages/battle.pb.h"
#include "messages/chapter.pb.h"
#include "messages/ids.pb.h"

using namespace ClientMessage;

namespace {
RacePlayerManager& Players() { return *RacePlayerManager::instance(); }
void FillCar(NetPlayerInfo& player, const SProto_BattleVehicleInfo& car) {
    player.modelId = int(car.cartype());
    player.VehicleSID = car.vehiclesid();
    for (auto& property : car.proplist()) player.SetCarProperty(int(property.propid()), property.propvalue());
    for (int slot = 0; slot < car.paintinfo().proplist_size(); ++slot)
        player.SetCarSkin(slot, car.paintinfo().proplist(slot));
}

}  // namespace

void ModuleSingleRace::RegisterNetmsgFunc(bool bRegist) { SetHandlers(bRegist, {{MSG_CHAPTER_ENTERSTAGE_RES, OnEnterStage}}); }
void ModuleSingleRace::MsgBattleGate_Client_HandShake_Req() {}
void ModuleSingleRace::DisconnectToBattleGateServer() {}
void ModuleSingleRace::MsgBattlePerson_UpdateLoadingProgress_Req() {}

void ModuleSingleRace::OnEnterStage(const NetMsgPtr& msg) {
    auto message = msg->ToProtocalObject<MsgChapter_EnterStage_Res>();
    ServerTimeoutHandler::HandleResponse();
    int number = int(message.stageid());
    auto stage = ChapterManager::GetStageInfo(number);
    if (!stage || !stage->autodromeMapData) return Log::Error("not find stage : " + ToText(number));
    if (number != ChapterManager::CurrentStage)
        Log::Error("not match stage id : CurrentStageID = " + ToText(ChapterManager::CurrentStage) +
                   ", pkg.stageID = " + ToText(number));
    auto player = std::make_shared<NetPlayerInfo>();
    player->pdbid = PlayerInfo::PDBID();
    player->playerName = PlayerInfo::PlayerName();
    player->isLocalCar = true;
    FillCar(*player, message.carinfo());
    Players().GetNetPlayerInfos().Clear();
    Players().AddNetPlayerInfo(player);
    LoadingSceneMode::LoadScene(stage->autodromeMapData->m_scenename);
}

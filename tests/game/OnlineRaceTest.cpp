// A race that a server runs, driven by the messages that it would send, wrong ones among them.
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/platform/DeviceReadings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Text.h"
#include "game/cars/CarDriveBase.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneChange.h"
#include "game/hud/PVPResultView.h"
#include "game/hud/SingleRaceView.h"
#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"
#include "game/net/NetReconnectHandler.h"
#include "game/player/PlayerInfo.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/ModuleSingleRace.h"
#include "game/track/LapCollector.h"
#include "messages/battle.pb.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "tests/game/RaceGame.h"

using namespace ClientMessage;

namespace {

struct OnlineRace : KeyboardRace {
    OnlineRace() {
        ++battle;
        EXPECT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
        PlayerInfo::pdbid = "1001";
        GameConfig::Instance()->UseNetWork = true;
        NetManager::hooks.showMessage = nullptr;
        RaceMode::instance()->CurRaceType = RaceType::eSpeedMulti;
    }
    ~OnlineRace() override { PlayerInfo::pdbid.clear(); }

    template <class Message>
    static void Hear(uint32_t id, const Message& message) {
        std::string payload(reinterpret_cast<const char*>(&id), sizeof id);
        NetMsgService::instance()->OnReceiveMsg(NetMsg::Received(payload + message.SerializeAsString()));
    }
    template <class Message>
    static void HearFor(uint32_t field, uint32_t id) {
        Message message;
        message.set_battlefieldsid(field);
        Hear(id, message);
    }
    static void TellRacers(const std::string& away = "") {
        MsgBattleField_SendBattleFieldInfo_Res field;
        field.set_battlefieldsid(battle);
        field.mutable_battleinfo()->set_mapid(1);
        for (const char* id : {"1002", "1001", "3"}) {
            auto& person = *field.add_personlist();
            person.set_pdbid(id);
            person.set_personsid(away == id ? 0 : uint32_t(std::atoi(id)));
            person.set_systempersonflag(person.pdbid() == "3");
            person.set_personname("车手" + person.pdbid());
            person.mutable_carinfo()->set_cartype(10001);
        }
        Hear(MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES, field);
    }

    static void StartBattle(const std::string& away = "") {
        TellRacers(away);
        HearFor<MsgBattlePerson_LoadingBattleField_Res>(battle, MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES);
        ASSERT_TRUE(RunUntil(30, [] { return IsIn(RaceStatus::eRaceStartAnimation); }));
        HearFor<MsgBattleField_PlayingStart_Res>(battle, MSG_BATTLEFIELD_PLAYINGSTART_RES);
        ASSERT_TRUE(RunUntil(3, [] { return Race()->RaceTime() > 0.5f; }));
    }
    static BaseCar& CarOf(const char* id) { return *RacePlayerManager::instance()->GetPlayerCarByPDBID(id); }

    static inline uint32_t battle = 76;  ///< another one in each test: the track of a battle is loaded once
};

}  // namespace

TEST_F(OnlineRace, BelievesOnlyWhatConcernsIt) {
    TellRacers();
    HearFor<MsgBattlePerson_LoadingBattleField_Res>(battle - 1, MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES);
    EXPECT_TRUE(IsIn(RaceStatus::eRacingContinue)) << "another battlefield is loaded elsewhere";
    HearFor<MsgBattlePerson_LoadingBattleField_Res>(battle, MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES);
    ASSERT_TRUE(RunUntil(30, [] { return IsIn(RaceStatus::eRaceStartAnimation); }));
    RacePlayerManager& players = *RacePlayerManager::instance();
    EXPECT_EQ(Race()->localCarScript, players.GetPlayerCarByPDBID("1001"));
    EXPECT_EQ(players.GetPlayerCarByPDBID("1001")->BornID, 1) << "as everybody else puts it";
    RunUntil(3, [] { return false; });
    EXPECT_TRUE(IsIn(RaceStatus::eRaceStartAnimation)) << "waits for the others";

    MsgBattleField_PreStartCountDown_Res countDown;
    countDown.set_tickcount(2999);
    Hear(MSG_BATTLEFIELD_PRESTARTCOUNTDOWN_RES, countDown);
    EXPECT_EQ(Race()->CountDownInt, 2);
    HearFor<MsgBattleField_PlayingStart_Res>(battle - 1, MSG_BATTLEFIELD_PLAYINGSTART_RES);
    EXPECT_TRUE(IsIn(RaceStatus::eStartCountDown));
    HearFor<MsgBattleField_PlayingStart_Res>(battle, MSG_BATTLEFIELD_PLAYINGSTART_RES);
    ASSERT_TRUE(RunUntil(3, [] { return Race()->RaceTime() > 1; }));

    // A second beginning of the same battle, or none at all, changes nothing.
    HearFor<MsgBattlePerson_LoadingBattleField_Res>(battle, MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES);
    Hear(MSG_BATTLEFIELD_PRESTARTCOUNTDOWN_RES, countDown);
    HearFor<MsgBattleField_PlayingStart_Res>(battle, MSG_BATTLEFIELD_PLAYINGSTART_RES);
    for (const char* id : {"1001", "9999", ""}) {  // the player's own car, and none
        MsgBattlePerson_SendActionInfo_Res state;
        state.set_pdbid(id);
        Hear(MSG_BATTLEPERSON_SENDACTIONINFO_RES, state);
    }
    EXPECT_TRUE(IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 1);

    ASSERT_TRUE(RunUntil(3, [] { return Race()->raceFrame > 60; }));
    const auto& sent = ModuleSingleRace::GetSyncReq();
    EXPECT_EQ(sent.action().pdbid(), "3") << "nobody else drives the robot";
    MsgBattlePerson_SendActionInfo_Res robot;
    robot.set_pdbid("3");
    *robot.mutable_curaction() = sent.action();
    Hear(MSG_BATTLEPERSON_SENDACTIONINFO_RES, robot);
    ASSERT_TRUE(RunUntil(1, [] { return Race()->raceFrame > 64; }));
    EXPECT_EQ(sent.action().pdbid(), "1001");
    EXPECT_NEAR(float(sent.action().totaltickcount()), Race()->RaceTime() * 1000, 40);
    EXPECT_LT(sent.ByteSizeLong() + 10, 200u) << "bytes of a datagram";

    MsgBattleField_PersonLeave_Res gone;
    gone.set_personsid(1002);
    Hear(MSG_BATTLEFIELD_PERSONLEAVE_RES, gone);
    EXPECT_TRUE(players.GetPlayerCarByPDBID("1002")->IsCarOffLine());

    // The end comes before the player; a result without anybody in it leaves him a way out.
    HearFor<MsgBattleField_PlayingOver_Res>(battle, MSG_BATTLEFIELD_PLAYINGOVER_RES);
    EXPECT_TRUE(IsIn(RaceStatus::eRaceOver));
    Hear(MSG_BATTLEFIELD_SENDBATTLERESULT_RES, MsgBattleField_SendBattleResult_Res());
    HearFor<MsgBattleField_PlayingStart_Res>(battle, MSG_BATTLEFIELD_PLAYINGSTART_RES);
    EXPECT_TRUE(IsIn(RaceStatus::eRaceOver));
    auto shown = [] { return PVPResultView::Instance()->Place().LocalScale().x == 1; };
    EXPECT_FALSE(shown()) << "first the race's end is announced";
    EXPECT_TRUE(RunUntil(20, shown));
}

TEST_F(OnlineRace, IsLeftAtOnceWhenItsLineIsLostWhileItLoads) {
    TellRacers();
    HearFor<MsgBattlePerson_LoadingBattleField_Res>(battle, MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES);
    auto& reconnection = *NetReconnectHandler::instance();
    ASSERT_TRUE(RunUntil(30, [&] { return reconnection.netSituation == NetSituation::PVPRace; }));
    NetManager::hooks.leaveOnlineRace();
    EXPECT_EQ(SceneChange::curLoadScene, DravikSceneConfig::GARAGE_02);
}

TEST_F(OnlineRace, NobodyRunsIntoTheCarOfAPlayerWhoIsAwayOrHasArrived) {
    ASSERT_NO_FATAL_FAILURE(StartBattle("1002"));
    BaseCar &player = CarOf("1001"), &away = CarOf("1002");
    auto isHeldUp = [&] {
        away.SetCarTransform(player.Place().Position() + player.Place().Forward(), player.Place().Rotation(), true,
                             true);
        return RunUntil(0.1f, [&] { return player.IsCarOnCollision(); });
    };
    EXPECT_FALSE(isHeldUp());
    player.OnLeave();
    player.OnJoin();
    EXPECT_FALSE(isHeldUp()) << "also not after a lost connection";
    away.OnJoin();
    EXPECT_TRUE(isHeldUp());
    away.GetLapCollector()->isMatchOver = true;
    RunUntil(0.1f, [] { return false; });
    EXPECT_FALSE(isHeldUp());
}

/// The key is down in one state only, the drift is still in it, and the next state comes in the same frame.
TEST_F(OnlineRace, OthersSeeTheNitroThatEndsADrift) {
    ASSERT_NO_FATAL_FAILURE(StartBattle());
    Physics::IgnoreLayers(GameConfig::LayerCar, GameConfig::LayerCar, true);
    BaseCar &player = CarOf("1001"), &seen = CarOf("1002");  // the second car does what the first one tells
    std::vector<MsgBattlePerson_SendActionInfo_Res> states;
    CarDriveBase::sendToOthers = [&](BaseCar& car) {
        ModuleSingleRace::MsgBattlePerson_SendActionInfo_Req(car);
        if (&car != &player) return;
        *states.emplace_back().mutable_curaction() = ModuleSingleRace::GetSyncReq().action();
        states.back().set_pdbid("1002");
    };
    auto drive = [&](int frames) {
        while (frames-- > 0) {
            Engine::RunFrame();
            if (frames % 2) continue;
            for (auto& state : states) Hear(MSG_BATTLEPERSON_SENDACTIONINFO_RES, state);
            states.clear();
        }
    };
    drive(120);
    for (BaseCar* car : {&player, &seen}) car->GetCarStageData().carNitroVolumeRemain = 1;
    for (Key key : {Key::Left, Key::Space}) Input::InjectKey(key, true);
    drive(40);
    EXPECT_TRUE(player.IsDrifting() && seen.IsDrifting());
    Input::InjectKey(Key::Space, false);
    Input::InjectKey(Key::N, true);
    drive(20);
    for (Key key : {Key::Left, Key::N}) Input::InjectKey(key, false);
    EXPECT_TRUE(player.IsNitroing());
    EXPECT_TRUE(seen.IsNitroing());
}

TEST(RunData, RoundsAsTheServerExpects) {
    CarStatisticInfo done;
    done.MaxTimeOneNitroLV1Ejecting = 1.2345f;
    done.MaxDistanceOneJumping = done.AccumulateDistanceOnJumping = 17.5f;
    SProto_BattlePersonRetData figures;
    ModuleSingleRace::FillPlayerInfo(*figures.mutable_operdatalist(), done, 4);
    ASSERT_EQ(figures.operdatalist_size(), EN_BATTLE_RESULT_MAXID);
    auto value = [&](int id) { return figures.operdatalist(id).propvalue().int_value(); };
    EXPECT_EQ(value(EN_BATTLE_RESULT_NITROGEN_ONCE_TIME), 1234);
    EXPECT_EQ(value(EN_BATTLE_RESULT_LEAP_ONCE_LENGTH), 17);
    EXPECT_EQ(value(EN_BATTLE_RESULT_LEAP_TOTAL_LENGTH), 17500);
    EXPECT_EQ(value(EN_BATTLE_RESULT_TEAM_RANKING), 4);
    EXPECT_EQ(figures.operdatalist(22).propid(), 22u);
}

TEST_F(OnlineRace, TheSignalTellsHowTheNetworkIs) {
    struct Device : DeviceReadings {
        Network Reachability() override { return network; }
        Network network = Network::None;
    };
    auto device = std::make_shared<Device>();
    DeviceReadings::Replace(device);
    NetMsgService::instance()->InitGate();
    SceneObject& signal = *UIManager::instance()->GetUI("SingleRace")->Place().Find("Signal");
    struct {
        Network network;
        uint32_t delay;
        const char* picture;
    } cases[] = {{Network::Local, 99, "signal_good"},
                 {Network::Local, 100, "signal_normal"},
                 {Network::Carrier, 200, "signal_bad"},
                 {Network::None, 200, "signal_none"},
                 {Network::Carrier, 150, "signal_normal"}};
    for (auto& now : cases) {
        device->network = now.network;
        MsgGateWay_Client_ping_Res ping;
        ping.set_nlatency(now.delay);
        Hear(MSG_C2G_PING_RES, ping);
        SingleRaceView::Instance()->UpdateSocketDelay(true);
        for (int i = 0; i < 3; ++i) Engine::RunFrame();
        EXPECT_EQ(signal.GetComponent<Image>()->Sprite()->name, now.picture) << now.delay;
        EXPECT_EQ(signal.Place().Find("TextSocketDelay")->IsActiveSelf(), now.network != Network::None);
    }
    DeviceReadings::Replace(nullptr);
}

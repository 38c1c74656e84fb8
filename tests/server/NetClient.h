// The client's transport in a bare scene, with a practice server beside it. Frames are 1/60 s long, however fast they
// run: a minute of silence takes a second or two.
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"
#include "game/net/NetReconnect.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/UDPNetManager.h"
#include "game/start/GameManager.h"
#include "game/start/NetworkSetup.h"
#include "game/ui/LuaManager.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"

struct NetClient : testing::Test {
    void SetUp() override {
        dataFolder = std::filesystem::temp_directory_path() / ("net_client_" + std::to_string(getpid()));
        Engine::Start({.dataFolder = dataFolder,
                       .isHeadless = true,
                       .isConstantStep = true,
                       .frameLength = [](int) { return frameLength; },
                       .hasGraphics = false,
                       .seed = 1});
        RegisterGameClasses();
        Ref<SceneObject> start = SceneObject::Create("GameMain");
        start->KeepAcrossScenes();
        GameConfig& config = start->AddComponent<GameConfig>();
        config.CollectCrashDump = false;
        GameManager::Instance();
        UDPNetManager::localPort = PortOf(OpenDatagrams(0));  // free again at once
        NetManager::lastSendPingPacketTime = NetManager::lastReceivePingPacketTime = 0;
        NetReconnectHandler::Destory();
        NetReconnect::Destory();
        NetMsgService::Destory();
        NetMsgService::instance();
        NetReconnectHandler::Init();
        NetManager::Init();
        NetManager::hooks = {};
        NetManager::hooks.showMessage = [this](int id, Delegate<>, Delegate<>) { boxes.push_back(id); };
    }
    void TearDown() override {
        ShutDownNetwork();
        Engine::Stop();
        LuaManager::Destory();
        std::filesystem::remove_all(dataFolder);
    }

    static inline float frameLength = 1.0f / 60;  ///< s
    void RunFrame() {
        UDPNetManager::Update();  // as the login and race modes do
        Engine::RunFrame();
    }
    /// Runs frames until `condition` holds; false when it still does not after half a minute on the wall.
    bool RunUntil(const std::function<bool()>& condition) {
        auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }
    void RunOnTheWall(int milliseconds) {
        for (int i = 0; i < milliseconds; ++i) {
            RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void RunSeconds(double seconds) {  ///< of game time
        double end = Time::RealTime() + seconds;
        while (Time::RealTime() < end) RunFrame();
    }
    bool Connect(TCPType type, Door door) {
        int before = server.Visits(door);
        NetManager::Connect(type, "127.0.0.1", server.Port(door));
        return RunUntil(
            [&] { return NetManager::netState[type] == NetState::CONNECTED && server.Visits(door) > before; });
    }
    void On(uint32_t id, std::function<void(const NetMsgPtr&)> handler) {
        NetMsgService::instance()->RegisterHandler(id, NetMsgService::Handler(std::move(handler)));
    }

    PracticeServer server{{.contentFolder = "content", .salt = "a_salt_for_tests_1", .pingPause = 5}};
    std::vector<int> boxes;  ///< message boxes that the player saw
    std::string dataFolder;
};

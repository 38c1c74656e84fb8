// The transport against the bare sockets that it stands on.
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/Engine.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"
#include "game/start/NetworkSetup.h"
#include "messages/ids.pb.h"

namespace {

constexpr int burst = 8'000;  // a connection with more waiting is taken for lost
constexpr uint32_t question = ClientMessage::MSG_C2G_PING_REQ, answer = ClientMessage::MSG_C2L_ENCRYPT_RES;

/// Sends everything back, as another message or as it came.
class Mirror {
public:
    Mirror() : listening(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        bind(listening, reinterpret_cast<sockaddr*>(&address), sizeof address);
        listen(listening, 1);
        socklen_t size = sizeof address;
        getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread = std::thread([this] { Run(); });
    }
    ~Mirror() {
        thread.join();
        close(listening);
    }
    int port;

private:
    void Run() {
        int guest = accept(listening, nullptr, nullptr);
        int yes = 1;
        setsockopt(guest, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        std::string frame = NetMsg(question, "12345678").FullData();
        const uint32_t id = answer;
        std::string piece(frame.size(), '\0');
        while (recv(guest, piece.data(), piece.size(), MSG_WAITALL) == ssize_t(piece.size())) {
            std::memcpy(piece.data() + 2, &id, sizeof id);
            if (send(guest, piece.data(), piece.size(), MSG_NOSIGNAL) < 0) break;
        }
        close(guest);
    }
    int listening;
    std::thread thread;
};

/// One thread sends a burst of frames, this one reads them back.
void BareSocketBurst(benchmark::State& state) {
    Mirror mirror;
    int client = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(mirror.port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    connect(client, reinterpret_cast<sockaddr*>(&address), sizeof address);
    int yes = 1;
    setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    std::string frame = NetMsg(question, "12345678").FullData();
    for (auto _ : state) {
        std::thread sender([&] {
            for (int i = 0; i < burst; ++i) send(client, frame.data(), frame.size(), MSG_NOSIGNAL);
        });
        std::string piece(frame.size(), '\0');
        for (int i = 0; i < burst; ++i) recv(client, piece.data(), piece.size(), MSG_WAITALL);
        sender.join();
    }
    close(client);
    state.SetItemsProcessed(state.iterations() * burst);
}
BENCHMARK(BareSocketBurst)->Unit(benchmark::kMillisecond)->UseRealTime();

struct Transport {
    Transport() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        SceneObject::Create("GameMain")->AddComponent<GameConfig>().CollectCrashDump = false;
        NetManager::Init();
        NetMsgService::instance()->RegisterHandler(answer,
                                                   NetMsgService::Handler([this](const NetMsgPtr&) { ++heard; }));
        NetManager::Connect(TCPType::GATE, "127.0.0.1", mirror.port);
        while (NetManager::netState[TCPType::GATE] != NetState::CONNECTED) NetManager::Update();
    }
    ~Transport() {
        ShutDownNetwork();
        NetMsgService::Destory();
        Engine::Stop();
    }
    void Send(int count) {
        for (int i = 0; i < count; ++i) NetManager::SendMessageToServer(question, "12345678");
    }
    Mirror mirror;
    int heard = 0;
};

/// The same through both threads and the dispatch.
void TransportBurst(benchmark::State& state) {
    Transport transport;
    for (auto _ : state) {
        transport.heard = 0;
        transport.Send(burst);
        while (transport.heard < burst) NetManager::Update();
    }
    state.SetItemsProcessed(state.iterations() * burst);
}
BENCHMARK(TransportBurst)->Unit(benchmark::kMillisecond)->UseRealTime();

void FrameWithoutMessages(benchmark::State& state) {
    Transport transport;
    for (auto _ : state) NetManager::Update();
}
BENCHMARK(FrameWithoutMessages)->Unit(benchmark::kMicrosecond);

/// The longest frame while a burst that has waited is handed over.
void LongestFrameWithWaitingMessages(benchmark::State& state) {
    Transport transport;
    double longest = 0;
    for (auto _ : state) {
        transport.heard = 0;
        transport.Send(burst);
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        while (transport.heard < burst) {
            auto start = std::chrono::steady_clock::now();
            NetManager::Update();
            longest =
                std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
    }
    state.counters["longest_ms"] = longest * 1000;
}
BENCHMARK(LongestFrameWithWaitingMessages)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace

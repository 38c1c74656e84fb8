#include "game/net/UDPNetManager.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Text.h"
#include "engine/platform/Socket.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/net/FrameCutter.h"
#include "game/net/NetManager.h"
#include "game/net/UDPNetMsg.h"
#include "messages/ids.pb.h"

namespace {

constexpr size_t longestDatagram = 2048;
constexpr size_t mostWaiting = 4096;  ///< messages; a state that is older than so many others helps nobody

/// The open channel with its receive thread.
class Channel {
public:
    Channel(const NetAddress& local, const NetAddress& remote) : socket(UdpSocket::Bind(local)), remote(remote) {
        thread = std::thread([this] { Run(); });
    }
    ~Channel() {
        isRunning = false;
        thread.join();
    }

    bool Send(const std::string& datagram) const { return socket->SendTo(remote, datagram) == datagram.size(); }
    std::deque<NetMsgPtr> Take() {
        std::lock_guard guard(lock);
        return std::exchange(waiting, {});
    }
    std::string TakeComplaint() {
        std::lock_guard guard(lock);
        return std::exchange(complaint, {});
    }

private:
    void Run() {
        std::string buffer(longestDatagram, '\0');
        while (isRunning) {
            if (!socket->HasDatagram(GameConfig::networkThreadSleepInterval)) continue;
            try {
                NetAddress from;
                size_t size = socket->Receive(buffer.data(), buffer.size(), from);
                if (!from.IsSameHost(remote)) continue;
                if (size <= buffer.size()) Read({buffer.data(), size});
                else Complain("a datagram is longer than " + ToText(buffer.size()) + " bytes, and lost");
            } catch (const SocketError& error) {
                Complain(error.text);
                std::this_thread::sleep_for(std::chrono::milliseconds(GameConfig::networkThreadSleepInterval));
            }
        }
    }

    /// Not the same as last time: it may come back with every datagram.
    void Complain(const std::string& text) {
        std::lock_guard guard(lock);
        if (std::exchange(lastComplaint, text) != text) complaint = text;
    }

    /// A frame may go on in the next datagram. One that is complete in itself shows that the rest was lost.
    void Read(std::string_view datagram) {
        if (cutter.Held() > 0 && FrameCutter::AreWholeFrames(datagram)) cutter.Clear();
        cutter.Add(datagram, [this](std::string_view payload) { HandleMsgInMainThread(payload); });
    }

    void HandleMsgInMainThread(std::string_view payload) {
        if (payload.size() < NetMsg::HeadLength) return;
        NetMsgPtr msg = NetMsg::Received(payload);
        // Anybody can send a datagram in a server's name. What runs scripts comes over connections only.
        if (msg->Type == ClientMessage::MSG_COMMON_CLIENT_RUNLUASCRIPT_RES) return;
        std::lock_guard guard(lock);
        waiting.push_back(std::move(msg));
        if (waiting.size() > mostWaiting) waiting.pop_front();
    }

    std::shared_ptr<UdpSocket> socket;
    NetAddress remote;
    FrameCutter cutter;
    std::mutex lock;
    std::deque<NetMsgPtr> waiting;
    std::string complaint, lastComplaint;
    std::atomic<bool> isRunning = true;
    std::thread thread;
};

std::unique_ptr<Channel> channel;
std::deque<NetMsgPtr> receiving;

}  // namespace

bool UDPNetManager::Connect(const std::string& host, int port) {
    if (netState == NetState::CONNECTED) return true;
    if (host.empty()) {
        Log::Error("NetManager.Connect host不能为空!!!");
        return false;
    }
    if (port < 0 || port > 0xFFFF) {
        Log::Error("NetManager.Connect 端口号错误!!!");
        return false;
    }
    auto remote = NetAddress::Parse(host, port);
    if (!remote) throw Error("no address of a server: " + host);
    Log::Info("---------开始创建UDP接收线程---------");
    for (int local : {localPort, 0}) {  // another client of this machine may have the usual one
        try {
            channel = std::make_unique<Channel>(NetAddress::Any(local), *remote);
            break;
        } catch (const SocketError& error) {
            Log::Warning("UDP " + ToText(local) + ": " + error.text);
        }
    }
    if (!channel) return false;
    Log::Info("Socket connect ip address：" + remote->Text());
    netState = NetState::CONNECTED;
    return true;
}

void UDPNetManager::DisConnect() {
    if (channel) Log::Info("Close UDP");
    channel.reset();
    receiving.clear();
    netState = NetState::DISCONNECT;
}

void UDPNetManager::SendMessageToServer(uint32_t keyAction, uint32_t id, std::string data) {
    if (!channel || channel->Send(UDPNetMsg(keyAction, id, std::move(data)).FullData())) return;
    if (GameConfig::Instance()->debug_network) Log::Warning("send udpmsg may failed!");
}

void UDPNetManager::Update() {
    if (!channel) return;
    if (std::string text = channel->TakeComplaint(); !text.empty()) Log::Warning("UDP: " + text);
    if (receiving.empty()) {
        receiving = channel->Take();
        return;
    }
    // A handler may close the channel, and what is left with it.
    while (!receiving.empty()) {
        NetMsgPtr msg = std::move(receiving.front());
        receiving.pop_front();
        NetManager::OnReceivePackage(msg);
    }
}

bool NotifyLoginCatelogOperate::IsDone() {
    if (NetManager::ContainsIpAndPort(TCPType::LOGIN)) return true;
    countTime -= Time::FrameTime();
    if (countTime <= 0) {
        Log::Info("向服务器发送UDP消息... 等待服务器回应");
        UDPNetManager::SendMessageToServer(ClientMessage::MSG_C2LD_ENDPOINT_REQ, 0, result);
        countTime = 1;
    }
    return false;
}

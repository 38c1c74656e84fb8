#include "game/net/NetThreads.h"

#include <chrono>

#include "engine/base/Text.h"
#include "engine/platform/Socket.h"
#include "game/core/GameConfig.h"
#include "game/net/NetManager.h"
#include "messages/ids.pb.h"

namespace {

/// While the main thread is busy with something long, the servers wait instead of filling the memory.
constexpr size_t mostReceivedBytes = 32 << 20;
constexpr size_t mostLogLines = 1000;
/// A server that reads nothing and makes the client write: its connection is lost.
constexpr size_t mostWaitingToSend = 10'000;

void Sleep() { std::this_thread::sleep_for(std::chrono::milliseconds(GameConfig::networkThreadSleepInterval)); }

std::string Trace(const char* what, const NetMsg& msg) {
    return what + NetMsg::NameOf(msg.Type) + " " + ToText(msg.Type) + "，包长：" + ToText(uint64_t(msg.Length()));
}

}  // namespace

void NetThreads::Start() {
    if (isRunning) return;
    isRunning = true;
    sendThread = std::thread([this] { RunSend(); });
    receiveThread = std::thread([this] { RunReceive(); });
}

void NetThreads::Stop() {
    if (!isRunning) return;
    {
        std::lock_guard guard(sendLock);
        isRunning = false;
    }
    hasToSend.notify_all();
    sendThread.join();
    AddLog("send thread over");
    receiveThread.join();
    AddLog("receive thread over");
    sendWaiting.clear();
    countWaiting = {};
    received.clear();
    receivedBytes = 0;
    failures.clear();
}

void NetThreads::Serve(TCPType type, std::shared_ptr<TcpSocket> socket) {
    std::lock_guard guard(linesLock);
    lines[type].socket = std::move(socket);
    ++lines[type].number;
}

NetThreads::Line NetThreads::LineOf(TCPType type) {
    std::lock_guard guard(linesLock);
    return lines[type];
}

// --- sending --------------------------------------------------------------------------------------------------------

void NetThreads::Send(NetMsgPtr msg) {
    TCPType type = msg->TcpType;
    {
        std::lock_guard guard(sendLock);
        if (countWaiting[type] < mostWaitingToSend) {
            ++countWaiting[type];
            sendWaiting.push_back(std::move(msg));
        }
    }
    hasToSend.notify_one();
    if (msg) Fail({Failure::Send, type, 0, "too many messages wait to be sent", nullptr, true, LineOf(type).number});
}

void NetThreads::RunSend() {
    AddLog("---------start send msg thread---------" + ToText(isRunning.load()));
    std::deque<NetMsgPtr> sending;
    while (isRunning) {
        if (!sending.empty()) {
            for (; !sending.empty() && isRunning; sending.pop_front()) SendOne(sending.front());
            Sleep();  // what comes meanwhile leaves together
        }
        std::unique_lock guard(sendLock);
        hasToSend.wait(guard, [this] { return !sendWaiting.empty() || !isRunning; });
        std::swap(sending, sendWaiting);
        countWaiting = {};
    }
}

void NetThreads::SendOne(const NetMsgPtr& msg) {
    if (isTracing && msg->Type != ClientMessage::MSG_C2G_PING_REQ)
        AddLog(Trace("【发送数据包到服务端 send msg to server】：", *msg));
    Line line = LineOf(msg->TcpType);
    if (!line.socket) return Fail({Failure::Send, msg->TcpType, 0, "no connection", msg, false, line.number});
    TcpSocket::Sent sent = line.socket->Send(msg->FullData());
    if (!sent.error) return;
    bool isCutOff = sent.count > 0;
    if (isCutOff) line.socket->Close();
    Fail({Failure::Send, msg->TcpType, sent.error, SocketError(sent.error).text, msg, isCutOff, line.number});
}

// --- receiving ------------------------------------------------------------------------------------------------------

void NetThreads::RunReceive() {
    AddLog("---------start receive msg thread---------");
    PerConnection<Inlet> inlets;
    std::string buffer(NetManager::RECEIVE_BUFFER_SIZE, '\0');
    while (isRunning) {
        bool hadData = false;
        if (receivedBytes < mostReceivedBytes)
            for (TCPType type : allTcpTypes) hadData |= ReceiveOnce(type, inlets[type], buffer);
        if (!hadData) Sleep();
    }
}

bool NetThreads::ReceiveOnce(TCPType type, Inlet& inlet, std::string& buffer) {
    Line line = LineOf(type);
    if (!line.socket) return false;
    if (inlet.number != line.number) {
        inlet = {};
        inlet.number = line.number;
    }
    try {
        // A stream that has ended offers nothing either: it shows at the next send, or by the silence.
        if (line.socket->Available() == 0) return false;
        size_t count = line.socket->Receive(buffer.data(), buffer.size());
        if (count == 0) Fail({Failure::Ended, type, 0, "", nullptr, false, line.number});
        inlet.cutter.Add({buffer.data(), count}, [&](std::string_view payload) { Receive(payload, inlet); });
        return count > 0;
    } catch (const SocketError& error) {
        Fail({Failure::Receive, type, error.code, error.text, nullptr, false, line.number});
        return false;
    }
}

void NetThreads::Receive(std::string_view payload, Inlet& inlet) {
    if (payload.size() < NetMsg::HeadLength) {
        if (!std::exchange(inlet.hasBadFrame, true)) AddLog("frames without a message id are skipped");
        return;
    }
    NetMsgPtr msg = NetMsg::Received(payload);
    receivedBytes += sizeof(NetMsg) + payload.size();
    std::lock_guard guard(receiveLock);
    received.push_back(std::move(msg));
}

std::deque<NetMsgPtr> NetThreads::TakeReceived() {
    std::deque<NetMsgPtr> taken;
    std::lock_guard guard(receiveLock);
    std::swap(taken, received);
    receivedBytes = 0;
    return taken;
}

// --- reports to the main thread -------------------------------------------------------------------------------------

void NetThreads::Fail(Failure failure) {
    std::lock_guard guard(reportLock);
    // A broken connection fails again until the main thread has closed it; messages are never left out.
    if (!failure.msg && failures.size() >= mostLogLines) return;
    failures.push_back(std::move(failure));
}

std::vector<NetThreads::Failure> NetThreads::TakeFailures() {
    std::vector<Failure> taken;
    {
        std::lock_guard guard(reportLock);
        std::swap(taken, failures);
    }
    for (Failure& failure : taken) failure.isOfOldConnection = failure.line != LineOf(failure.type).number;
    return taken;
}

void NetThreads::AddLog(std::string line) {
    std::lock_guard guard(reportLock);
    if (log.size() < mostLogLines) log.push_back(std::move(line));
}

std::vector<std::string> NetThreads::TakeLog() {
    std::lock_guard guard(reportLock);
    return std::exchange(log, {});
}

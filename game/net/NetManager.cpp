/*
 * Keeps the client's TCP connections going, one record per TCPType, with netState telling which of
 * them stand. Connect starts a socket; Update finishes it and hands it to NetThreads, which then
 * sends and receives while this code works on what comes back. A message that cannot go out now is
 * parked in waitSendMsg and sent again later from the front. Answers wait in receiving until
 * Dispatch hands them on, for a few milliseconds at a time. Init belongs before the first Connect,
 * and Update must run in each frame, since connecting, failures, pings and answers depend on it.
 */
#include "game/net/NetManager.h"

#include <algorithm>
#include <chrono>

#include "engine/base/Text.h"
#include "engine/platform/Socket.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/core/Logger.h"
#include "game/core/MessageIds.h"
#include "game/net/NetMsgService.h"
#include "game/net/NetReconnect.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/NetThreads.h"
#include "messages/ids.pb.h"

namespace {

/// What belongs to one connection besides its state.
struct Connection {
    std::string host;
    int port = 0;
    std::vector<NetAddress> addresses;      ///< left to try
    std::shared_ptr<TcpSocket> connecting;  ///< until it stands or is refused
    std::shared_ptr<TcpSocket> socket;
    bool isSocketNeedDisconnect = false;  ///< the server has gone
    std::string connectFailedMsg;         ///< for the next frame
    std::string lastFailure;              ///< said once, though it may come back in each frame
};

PerConnection<Connection> connections;
// Taken from the threads but not handled yet; filled again once it has run empty.
std::deque<NetMsgPtr> receiving;
// Stays true after the first connection, even when all of them are down again.
bool hasEverConnected = false;
constexpr auto longestDispatch = std::chrono::milliseconds(5);  ///< in one frame; the rest waits for the next
TCPType waitSendMsgTcpType = TCPType::Unknown;                  ///< a send failed though the connection may still stand

NetThreads& Threads() {
    static auto* threads = new NetThreads;  // the program's end does not take it apart; DisConnectAll ends the threads
    return *threads;
}

bool IsDebugging() {
    Ref<GameConfig> config = GameConfig::Instance();
    return config && config->debug_network;
}

// Gives an empty text while nobody has filled the hook.
std::string MessageText(int id) { return Ask(NetManager::hooks.messageText, id); }
std::string SocketErrorText(const std::string& error, int code) {
    return error + MessageText(idSocketError) + ToText(code);
}
std::string TypeText(TCPType type) { return ToText(int(type)); }

// A since of 0 means that nothing is being timed. With since 10 and seconds 5 it turns true just
// after 15.
bool IsPassed(double since, int seconds) { return since != 0 && Time::RealTime() - since > seconds; }

/// Of the game's servers; it would open views at the login.
bool IsVoidAnswer(const NetMsg& msg) {
    using namespace ClientMessage;
    if (!NetReconnectHandler::instance()->IsAtLogin()) return false;
    // The upper 16 bits of an id name its module: 0x00020005 and 0x00020009 both give 2.
    auto isLike = [&](uint32_t id) { return msg.Type >> 16 == id >> 16; };  // of the same module
    bool isOfLogin = isLike(MSG_C2LD_ENDPOINT_RES) || isLike(MSG_C2L_HANDSHAKE_RES) || isLike(MSG_C2G_HANDSHAKE_RES);
    // Answers of the login modules pass, and so do those of the common module, except the one that
    // runs a script.
    return !isOfLogin && (!isLike(MSG_COMMON_NOTIFYMESSAGE_RES) || msg.Type == MSG_COMMON_CLIENT_RUNLUASCRIPT_RES);
}

/// It would connect the gate again with a ticket that holds no longer. The next login brings a new one.
bool IsVoidRequest(const NetMsg& msg) {
    // Messages to the login server and the gate's handshake still pass: a new login needs them.
    return NetReconnectHandler::instance()->IsAtLogin() && msg.TcpType != TCPType::LOGIN &&
           msg.Type != ClientMessage::MSG_C2G_HANDSHAKE_REQ;
}

}  // namespace

// Asks the state anew at each call. A refused connection does not make it done, so whoever waits
// for it needs a limit of his own.
bool NetworkConnectOperation::IsDone() { return done = NetManager::netState[type] == NetState::CONNECTED; }

// Clears the records without going through DisConnect, so the threads are neither told nor
// stopped.
void NetManager::Init() {
    connections.Fill({});
    netState.Fill(NetState::DISCONNECT);
}

// --- connections ----------------------------------------------------------------------------------------------------

std::shared_ptr<NetworkConnectOperation> NetManager::Connect(TCPType tcpType, const std::string& host, int port) {
    // Null means that nothing was started. An operation means that an attempt was made, not that
    // the server has answered. Calling again before the connection stands replaces the attempt:
    // the address list is overwritten and the pending socket dropped.
    Log::Info("Start connect server host[" + host + "] port[" + ToText(port) + "]");
    if (netState[tcpType] == NetState::CONNECTED) {
        Log::Warning("socket正在连接中,不能重复连接!!!");
        return nullptr;
    }
    if (host.empty()) {
        Log::Error("NetManager.Connect host不能为空!!!");
        return nullptr;
    }
    if (port < 0 || port > 0xFFFF) {
        Log::Error("NetManager.Connect 端口号错误!!!");
        return nullptr;
    }
    SetIpAndPort(tcpType, host, port);
    auto& addresses = connections[tcpType].addresses;
    // A host written as a number needs no lookup. A name may stand for several addresses; when one
    // is refused, FinishConnects goes on to the next.
    if (auto number = NetAddress::Parse(host, port)) {
        addresses = {*number};
    } else {
        addresses = NetAddress::Resolve(host, port);
        Log::Info("Socket connect host address count：" + ToText(uint64_t(addresses.size())));
    }
    ConnectToNextAddress(tcpType);
    return std::make_shared<NetworkConnectOperation>(tcpType);
}

// The address leaves the list before it is tried, so a refusal moves on instead of repeating it.
// With the list empty nothing is connecting, and netState stays as it was.
void NetManager::ConnectToNextAddress(TCPType type) {
    Connection& connection = connections[type];
    connection.connecting.reset();
    if (connection.addresses.empty()) return;
    NetAddress address = connection.addresses.front();
    connection.addresses.erase(connection.addresses.begin());
    Log::Info("Socket connect ip address：" + address.Text());
    try {
        connection.connecting = TcpSocket::StartConnect(address, {.timeOut = CONNECT_TIMEOUT, .isSentAtOnce = true});
    } catch (const SocketError& error) {
        Log::Warning("create tcp socket exception  Message " + error.text);
        connection.connectFailedMsg = MessageText(idConnectFailed) + error.text;
    }
}

void NetManager::FinishConnects() {
    for (TCPType type : allTcpTypes) {
        Connection& connection = connections[type];
        if (!connection.connecting) continue;
        // HasConnected gives false while the attempt is still open, which leaves it for the next
        // frame, and throws when it has failed.
        try {
            if (connection.connecting->HasConnected()) OnConnectSuccess(type);
        } catch (const SocketError& error) {
            connection.connectFailedMsg = SocketErrorText(error.text, error.code);
            Log::Warning(connection.connectFailedMsg);
            ConnectToNextAddress(type);
        }
    }
}

// The threads must run before they are given the socket. CONNECTED is set last, because from then
// on SendMessageToServer hands messages straight to them.
void NetManager::OnConnectSuccess(TCPType type) {
    Connection& connection = connections[type];
    Log::Info("connect to server \"" + connection.host + ":" + ToText(connection.port) + "\"success");
    connection.socket = std::exchange(connection.connecting, nullptr);
    connection.addresses.clear();
    connection.isSocketNeedDisconnect = false;
    connection.connectFailedMsg.clear();
    connection.lastFailure.clear();
    // Both times start afresh; otherwise the silence from before this connection would count
    // against it, and WatchGate could close it at once.
    if (type == TCPType::GATE) lastSendPingPacketTime = lastReceivePingPacketTime = Time::RealTime();
    if (!Threads().IsRunning()) {
        Log::Info("---------start to create send and receive thread---------");
        Threads().Start();
    }
    hasEverConnected = true;
    Threads().Serve(type, connection.socket);
    netState[type] = NetState::CONNECTED;
}

// Also drops an attempt that has not finished. Host and port are kept, so that the same server can
// be connected again.
void NetManager::DisConnect(TCPType tcpType) {
    if (tcpType == TCPType::Unknown) return;
    Log::Info("enter disconnect tcp " + TypeText(tcpType));
    Connection& connection = connections[tcpType];
    connection.connecting.reset();
    connection.addresses.clear();
    if (connection.socket) {
        connection.socket->Close();
        Threads().Serve(tcpType, nullptr);
        connection.socket.reset();
    }
    if (tcpType == TCPType::GATE) isPingUnderWay = false;
    netState[tcpType] = NetState::DISCONNECT;
    // The threads serve all connections and end with the last one. A connection that is
    // RECONNECTING keeps them running. Answers still in receiving are given up with them.
    if (IsAllNetStateDisconnect() && Threads().IsRunning()) {
        Log::Info("AbortThread");
        Threads().Stop();
        receiving.clear();
    }
    // At the login the loss of this server means logging in again; during the game the hook is not
    // asked.
    if (tcpType == TCPType::LOGIN && NetReconnectHandler::instance()->IsAtLogin()) Ask(hooks.netLost);
}

// Ends a reconnection and leaves a connection in another state alone. The threads are not stopped
// here, even if this was the last one.
void NetManager::GiveUpConnect(TCPType tcpType) {
    if (tcpType == TCPType::Unknown || netState[tcpType] != NetState::RECONNECTING) return;
    connections[tcpType].connecting.reset();
    netState[tcpType] = NetState::DISCONNECT;
}

void NetManager::DisConnectAll() {
    for (TCPType type : allTcpTypes) DisConnect(type);
}

bool NetManager::IsAllNetStateDisconnect() {
    for (NetState state : netState.values)
        if (state != NetState::DISCONNECT) return false;
    return true;
}

// The state alone may lag behind, since it changes in Update, so the socket is asked as well
// whether the other side has left.
bool NetManager::IsLineAlive(TCPType type) {
    auto& socket = connections[type].socket;
    return netState[type] == NetState::CONNECTED && socket && !socket->HasPeerLeft();
}

void NetManager::SetIpAndPort(TCPType type, const std::string& ip, int port) {
    connections[type].host = ip;
    connections[type].port = port;
}

// An empty host or a port of 0 counts as not known yet.
bool NetManager::ContainsIpAndPort(TCPType type) {
    return !connections[type].host.empty() && connections[type].port != 0;
}

void NetManager::GetIpAndPort(TCPType type, std::string& ip, int& port) {
    ip = connections[type].host;
    port = connections[type].port;
}

// --- sending --------------------------------------------------------------------------------------------------------

void NetManager::SendMessageToServer(uint32_t keyAction, std::string data) {
    SendMessageToServer(std::make_shared<NetMsg>(keyAction, std::move(data)));
}

// Sends at once, parks or drops. A standing connection passes the message to the threads; one
// being reconnected parks it. With the connection down, requests that are void at the login are
// dropped, and others start a reconnection through DoReconnect; if that gives false, the message
// is parked here.
void NetManager::SendMessageToServer(const NetMsgPtr& msg) {
    if (msg->TcpType == TCPType::Unknown) return;
    if (msg->Data.size() > NetMsg::longestBody)
        return Log::Error("a message is too long to send: " + NetMsg::NameOf(msg->Type));
    auto& reconnect = *NetReconnectHandler::instance();
    // Asked before the state: during a reconnection an intercepted message waits even if its own
    // connection stands.
    if (reconnect.IsReconnecting() && NetReconnect::InterceptNetMsg(*msg)) return GatherWaitMsg(msg);
    if (netState[msg->TcpType] == NetState::CONNECTED) return Threads().Send(msg);

    std::string which =
        NetMsg::NameOf(msg->Type) + " " + ToText(msg->Type) + "，包长：" + ToText(uint64_t(msg->Length()));
    if (netState[msg->TcpType] == NetState::RECONNECTING) {
        Log::Info("正在断线重连中，消息发送失败 reconnecting msg error, msgid is:" + which);
        return GatherWaitMsg(msg);
    }
    if (IsVoidRequest(*msg)) return;
    if (!reconnect.IsReconnecting())
        Log::Info("与服务器断开连接，消息发送失败 disconnected msg error, msgid is:" + which);
    if (!reconnect.DoReconnect(msg, false)) GatherWaitMsg(msg);
}

void NetManager::GatherWaitMsg(const NetMsgPtr& msg) {
    bool isPing = msg->Type == ClientMessage::MSG_C2G_PING_REQ;  // one of them says as much as many
    // Looks at the last parked message alone: a ping behind some other message is still added.
    if (isPing && !waitSendMsg.empty() && waitSendMsg.back()->Type == msg->Type) return;
    // With reconnecting switched off, or for a message that NetReconnect ignores, parking means
    // dropping.
    if (NetReconnectHandler::instance()->UseReconect() && !NetReconnect::IgnoreNetMsg(*msg)) waitSendMsg.push_back(msg);
}

// Does not send by itself: the message goes to the head of the queue, where ResendParked takes it
// next. Ignored messages are dropped here too.
void NetManager::SendFirst(const NetMsgPtr& msg) {
    if (!NetReconnect::IgnoreNetMsg(*msg)) waitSendMsg.push_front(msg);
}

// --- the frame ------------------------------------------------------------------------------------------------------

void NetManager::Update() {
    Threads().isTracing = IsDebugging();
    // Must come before WatchGate and WatchAwaitedReply, which would take a long pause for silence
    // of the server.
    LeaveOutSleep();
    FinishConnects();
    // Runs before the loop below, so that a failure of the threads is shown in the frame that
    // fetches it.
    HandleFailures();
    for (TCPType type : allTcpTypes)
        if (!connections[type].connectFailedMsg.empty()) ShowMsgOnConnectFailed(type);
    for (const std::string& line : Threads().TakeLog()) Log::Info(line);
    if (NetReconnectHandler::instance()->netSituation > NetSituation::Login &&
        netState[TCPType::GATE] == NetState::CONNECTED) {
        WatchGate();
        WatchAwaitedReply();
    } else {
        lastReceivePingPacketTime = Time::RealTime();  // silence counts from when the gate is watched
    }
    // Emptied as it is read, so one failed send leads to one call of DoPreWait.
    if (waitSendMsgTcpType != TCPType::Unknown)
        NetReconnectHandler::instance()->DoPreWait(std::exchange(waitSendMsgTcpType, TCPType::Unknown), nullptr, true);
    // Before the first connection there is nothing to receive, and parked messages go on waiting.
    if (!hasEverConnected) return;
    ResendParked();
    Dispatch();
}

/// What the servers said while this client stood still has yet to be read: such time is no silence of theirs.
void NetManager::LeaveOutSleep() {
    constexpr double longestFrame = 5;  // s
    double passed = Time::RealTime() - std::exchange(lastUpdate, Time::RealTime());
    // If the last answer came at 100, the last frame at 102 and this one at 132, passed is 30 and
    // the answer counts as come at 130: 2 seconds of silence instead of 32. The time of the last
    // ping sent is not moved, so a new ping may go out at once.
    if (passed < longestFrame) return;
    for (double* since : {&lastReceivePingPacketTime, &anyMsgSendTime})
        *since = std::min(*since + passed, Time::RealTime());  // one may have begun in this very frame
}

void NetManager::HandleFailures() {
    for (const NetThreads::Failure& failure : Threads().TakeFailures()) {
        Connection& connection = connections[failure.type];
        // Parked before the check for an old connection, because an unsent message is still wanted
        // when its connection has been replaced.
        if (failure.msg) GatherWaitMsg(failure.msg);
        // The failure of a replaced socket must not bring down the new one.
        if (failure.isOfOldConnection) continue;
        connection.connectFailedMsg = failure.kind == NetThreads::Failure::Ended
                                          ? "接收线程 发送数据为空 " + MessageText(idNothingReceived)
                                          : SocketErrorText(failure.text, failure.code);
        // A failure that neither held up a message nor cut the line is only reported.
        if (!failure.msg && !failure.isCutOff) continue;
        if (failure.isCutOff || IsLostConnection(failure.code)) {
            Log::Info("dis connect tcp type is:" + TypeText(failure.type));
            // Only marked here. ShowMsgOnConnectFailed or, for a watched gate, WatchGate does the
            // disconnecting later in the same frame.
            connection.isSocketNeedDisconnect = true;
        } else if (!NetReconnectHandler::instance()->IsReconnecting()) {
            // Holds one type: if sends fail on two connections in a frame, the later one is kept.
            waitSendMsgTcpType = failure.type;
        }
    }
}

void NetManager::ShowMsgOnConnectFailed(TCPType type) {
    Connection& connection = connections[type];
    // exchange stores the new text and gives back the old one, so the line is logged when the text
    // differs from the last.
    if (std::exchange(connection.lastFailure, connection.connectFailedMsg) != connection.connectFailedMsg)
        Log::Info("【catch net exception】 tcp is:" + TypeText(type) + ",msg is:" + connection.connectFailedMsg);
    Ask(hooks.endWaiting);
    // After the login the gate has its own watch, which also connects it again.
    bool isWatched = type == TCPType::GATE && NetReconnectHandler::instance()->netSituation > NetSituation::Login;
    // A connection that is RECONNECTING is left to the reconnection, which would otherwise lose
    // its state here.
    if (netState[type] != NetState::RECONNECTING && !isWatched && connection.isSocketNeedDisconnect) {
        connection.isSocketNeedDisconnect = false;
        DisConnect(type);
    }
    // Without this the same failure would be handled again in the next frame.
    connection.connectFailedMsg.clear();
}

void NetManager::WatchGate() {
    // Also when nobody has asked for a ping yet, as while a player creates a character.
    if (IsPassed(lastSendPingPacketTime, GameConfig::TRY_SEND_PING_TIME)) {
        if (IsDebugging())
            Log::Info("do not receive poing from Gate server, send ping to check out if net is still connected");
        NetMsgService::SendPing();
    }
    // Two signs that the gate is gone: the threads reported a broken line, or nothing was heard
    // for longer than CHECK_CLOSE_LINK_TIME.
    bool& hasGone = connections[TCPType::GATE].isSocketNeedDisconnect;
    bool isSilent = IsPassed(lastReceivePingPacketTime, GameConfig::CHECK_CLOSE_LINK_TIME);
    if (!hasGone && !isSilent) return;
    if (IsDebugging())
        Log::Info(isSilent ? "do not receive poing from Gate server for " + ToText(GameConfig::CHECK_CLOSE_LINK_TIME) +
                                 "s, disconnect"
                           : "receive socket disconnect");
    NetReconnectHandler::instance()->StopPreWait(true);
    DisConnect(TCPType::GATE);
    // DisConnect does not clear this mark.
    hasGone = false;
    NetMsgService::SendPing();  // finds the gate down, which is the reconnection's matter
}

void NetManager::WatchAwaitedReply() {
    bool isRacing = NetReconnectHandler::instance()->netSituation > NetSituation::Lobby;
    // Applies beyond the lobby, and while a request is waiting for its reply.
    if (!isRacing || !anyMsgNeedWait || !IsPassed(anyMsgSendTime, GameConfig::ANY_MSG_WAIT_TIME)) return;
    if (IsDebugging())
        Log::Info("not receive specific package for " + ToText(GameConfig::ANY_MSG_WAIT_TIME) + "s, disconnect");
    // An own reference, so the request outlives whatever the next calls do to anyMsgNeedWait.
    NetMsgPtr request = anyMsgNeedWait;
    NetReconnectHandler::instance()->StopPreWait(false);
    // Disconnecting first makes the send below find the line down, so the request is parked or
    // starts a reconnection instead of going out on the silent line.
    DisConnect(request->TcpType);
    SendMessageToServer(request);
    // The wait ends with this one try; otherwise the next frame would cut the line again for the
    // same request.
    anyMsgSendTime = 0;
    anyMsgNeedWait.reset();
}

// Repeats the parking checks of SendMessageToServer without sending anything. A change to those
// checks must be made here as well.
bool NetManager::WouldBeParked(const NetMsg& msg) {
    auto& reconnect = *NetReconnectHandler::instance();
    if (reconnect.IsReconnecting() && NetReconnect::InterceptNetMsg(msg)) return true;
    NetState state = netState[msg.TcpType];
    return state == NetState::RECONNECTING || (state != NetState::CONNECTED && reconnect.isReconnecting);
}

// Handles one message per call. While the oldest has to wait, those behind it wait too, which
// keeps the order.
void NetManager::ResendParked() {
    // Taking one only to park it again would turn the order round.
    if (waitSendMsg.empty() || WouldBeParked(*waitSendMsg.front())) return;
    NetMsgPtr oldest = std::move(waitSendMsg.front());
    // Removed before it is sent, since sending may park messages in this same queue.
    waitSendMsg.pop_front();
    // A parked ping is requested anew; the old message is not sent.
    if (oldest->Type == ClientMessage::MSG_C2G_PING_REQ) NetMsgService::RequestPING();
    else SendMessageToServer(oldest);
}

void NetManager::ResendAllParked() {
    // The count is taken once, so messages that are parked again meanwhile cannot keep the loop
    // going: with 3 parked there are 3 calls.
    for (size_t left = waitSendMsg.size(); left > 0; --left) ResendParked();
}

void NetManager::Dispatch() {
    // Handlers may close connections: the last one takes everything that has not been handled with it.
    for (TCPType type : allTcpTypes) {
        if (netState[type] != NetState::CONNECTED) continue;
        // One turn either fetches or handles. With a single connection, answers fetched in this
        // frame are handled in the next; with two, the second turn can handle them at once.
        if (receiving.empty()) {
            receiving = Threads().TakeReceived();
            continue;
        }
        auto end = std::chrono::steady_clock::now() + longestDispatch;
        // The time is checked between messages, so a slow handler can overrun the limit, but no
        // further one starts after it.
        while (!receiving.empty() && std::chrono::steady_clock::now() < end) {
            NetMsgPtr msg = std::move(receiving.front());
            // Taken out before the handler runs, because a handler that disconnects may clear the
            // queue.
            receiving.pop_front();
            if (!IsVoidAnswer(*msg)) OnReceivePackage(msg);
        }
    }
}

void NetManager::OnReceivePackage(const NetMsgPtr& msg) {
    if (IsDebugging() && msg->Type != ClientMessage::MSG_C2G_PING_RES)
        Log::Info("【收到服务器数据包 receive net package】：" + NetMsg::NameOf(msg->Type) + " " + ToText(msg->Type) +
                  "，包长：" + ToText(uint64_t(msg->Length())));
    // With no particular reply awaited, whatever arrives ends the pre-wait. While one is awaited,
    // other messages do not end it here.
    if (!anyMsgNeedWait) NetReconnectHandler::instance()->StopPreWait(true);
    ReceiveMsg(msg);
}

#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "game/net/FrameCutter.h"
#include "game/net/NetMsg.h"

namespace engine {
class TcpSocket;
}

/// The send thread and the receive thread that serve all connections. Messages pass through pairs of queues, each pair
/// under a lock of its own that is held for one append or one swap. All public operations are the main thread's.
class NetThreads {
public:
    ~NetThreads() { Stop(); }

    void Start();
    void Stop();  ///< waits for both; what was not sent or taken is dropped
    bool IsRunning() const { return isRunning; }

    void Serve(TCPType type, std::shared_ptr<TcpSocket> socket);  ///< null: no longer
    void Send(NetMsgPtr msg);

    /// What arrived since the last call, in order. Empty when nothing did.
    std::deque<NetMsgPtr> TakeReceived();

    struct Failure {
        enum Kind { Send, Receive, Ended } kind;  ///< Ended: the stream had nothing where something was announced
        TCPType type;
        int code;  ///< of the system; 0 when it was none of its errors
        std::string text;
        NetMsgPtr msg;          ///< that could not be sent
        bool isCutOff = false;  ///< part of a frame left: the stream is of no more use
        int line = 0;
        bool isOfOldConnection = false;  ///< the connection that failed has been given up since
    };
    std::vector<Failure> TakeFailures();
    std::vector<std::string> TakeLog();
    void AddLog(std::string line);

    std::atomic<bool> isTracing = false;  ///< a log line for each message

private:
    /// One connection as the threads see it.
    struct Line {
        std::shared_ptr<TcpSocket> socket;
        int number = 0;  ///< grows with each socket: bytes of an old one never meet those of the next
    };
    struct Inlet {
        FrameCutter cutter;
        int number = 0;
        bool hasBadFrame = false;  ///< which has been said
    };

    void RunSend();
    void SendOne(const NetMsgPtr& msg);  ///< whole, or reported as a failure
    void RunReceive();
    bool ReceiveOnce(TCPType type, Inlet& inlet, std::string& buffer);  ///< false when there was nothing
    void Receive(std::string_view payload, Inlet& inlet);
    void Fail(Failure failure);
    Line LineOf(TCPType type);

    std::atomic<bool> isRunning = false;
    std::thread sendThread, receiveThread;

    std::mutex linesLock;
    PerConnection<Line> lines;

    std::mutex sendLock;
    std::condition_variable hasToSend;
    std::deque<NetMsgPtr> sendWaiting;
    PerConnection<size_t> countWaiting{};  ///< in `sendWaiting`

    std::mutex receiveLock;
    std::deque<NetMsgPtr> received;
    std::atomic<size_t> receivedBytes = 0;  ///< in `received`

    std::mutex reportLock;
    std::vector<Failure> failures;
    std::vector<std::string> log;
};

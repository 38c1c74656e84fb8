// Brackets a request whose answer the player must wait for:
//
//     ServerTimeoutHandler::WaitingServer(10);                     // a waiting view covers everything
//     ...
//     if (!ServerTimeoutHandler::HandleResponse()) return;         // the answer came too late
#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class ServerTimeoutHandler final : public Singleton<ServerTimeoutHandler> {
public:
    static void Describe(ClassDescription<ServerTimeoutHandler>& about);
    static constexpr int withoutEnd = 10000;  ///< s, while a reconnection runs

    static void WaitingServer(int waitingTime) { WaitingServer(waitingTime, false, 0); }  ///< s
    static void WaitingServer(int waitingTime, bool loopwait, int tipTime);
    /// Ends the wait, except while a reconnection runs. False once after a wait that ran out.
    static bool HandleResponse();
    static void Timeout();

    static int WaitingTime() { return m_waitingTime; }
    static void SetWaitingTime(int value) { m_waitingTime = value; }
    static bool LoopWait() { return m_loopWait; }
    static int TipTime() { return m_tipTime; }

private:
    inline static int m_waitingTime = 0, m_tipTime = 0;
    inline static bool m_isTimeout = false, m_loopWait = false;
};

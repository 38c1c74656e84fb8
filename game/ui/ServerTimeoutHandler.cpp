/*
 * Keeps the state of a wait for the server and shows a panel over the screen meanwhile.
 * WaitingServer starts a wait, overwriting the settings of the one before; Timeout marks it as
 * expired, and HandleResponse ends it and tells whether the answer came in time.
 */
#include "game/ui/ServerTimeoutHandler.h"

#include "engine/classes/Describe.h"
#include "game/net/NetReconnectHandler.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

void ServerTimeoutHandler::Describe(ClassDescription<ServerTimeoutHandler>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &ServerTimeoutHandler::instance);
    about.StaticOperation("WaitingServer", [](int seconds) { WaitingServer(seconds); });
    about.StaticOperation("HandleResponse", &ServerTimeoutHandler::HandleResponse);
    about.StaticOperation("Timeout", &ServerTimeoutHandler::Timeout);
    about.Property(
        "WaitingTime", [](ServerTimeoutHandler&) { return WaitingTime(); },
        [](ServerTimeoutHandler&, int seconds) { SetWaitingTime(seconds); });
}

void ServerTimeoutHandler::WaitingServer(int waitingTime, bool loopwait, int tipTime) {
    m_isTimeout = false;
    m_waitingTime = waitingTime;
    m_loopWait = loopwait;
    m_tipTime = tipTime;
    UIManager::instance()->ShowUINoAsync("ServerTimeoutPanel", "ui/garage", GameLayer::MASK, true);
    MessageBox::MessageBoxSetToTopside();  // a question is answered meanwhile
}

bool ServerTimeoutHandler::HandleResponse() {
    m_loopWait = false;
    m_tipTime = 0;
    // During a reconnect the panel stays and the wait becomes endless; false tells the caller that
    // the wait is not over.
    if (NetReconnectHandler::instance()->IsReconnecting()) {
        m_waitingTime = withoutEnd;
        return false;
    }
    UIManager::instance()->DestroyUI("ServerTimeoutPanel");
    // True if Timeout has not run since the wait began. The exchange resets the mark, so it counts
    // against one response.
    return !std::exchange(m_isTimeout, false);
}

// Leaves the panel open; HandleResponse is what removes it.
void ServerTimeoutHandler::Timeout() {
    m_isTimeout = true;
    m_loopWait = false;
    m_tipTime = 0;
}

#pragma once

#include <functional>
#include <string>

#include "game/core/Game.h"
#include "game/net/NetTypes.h"

/// What the transport asks of login, interface and lobby. Start-up fills it (game/start/NetworkSetup.cpp); whatever is
/// left empty is not asked, so the transport also runs alone.
struct NetHooks {
    // messages of the message table
    std::function<std::string(int id)> messageText;
    std::function<void(int id, Delegate<> ok, Delegate<> cancel)> showMessage;

    // waiting
    std::function<void(int seconds)> showWaiting;  ///< covers everything until endWaiting
    std::function<void()> endWaiting;              ///< goes on waiting while a reconnection runs
    std::function<void()> closeWaiting;            ///< in any case
    std::function<void(const std::string&)> showHint;
    std::function<void()> hideHint;

    // login
    std::function<void()> netLost;             ///< the player must log in again
    std::function<bool()> redoPublisherLogin;  ///< true when a new publisher login was needed and has been sent
    std::function<Routine()> findLoginServer;  ///< ends once the directory has named it, or cannot be asked

    // requests
    std::function<void(TCPType)> shakeHands;  ///< the first message of a new connection
    std::function<void()> requestServerTime;
    std::function<void(uint32_t key, const std::string& text)> writeClientLog;

    std::function<void()> leaveOnlineRace;         ///< back to the garage and out of the room
    std::function<void(uint32_t id)> tellScripts;  ///< that a message has been handled
};

/// Asks a hook when somebody filled it.
template <class Result, class... Parameters, class... Args>
Result Ask(const std::function<Result(Parameters...)>& hook, Args&&... args) {
    if (hook) return hook(std::forward<Args>(args)...);
    return Result();
}

// What happens when a message is to be sent over a connection that is down. During login it is connected again, up to
// three times of 12 s; elsewhere only with GameConfig.enable_reconnect, otherwise the player is told and logs in again.
// An online race is given up. Messages sent meanwhile are parked and follow one per frame.
#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/net/NetMsg.h"
#include "game/net/NetTypes.h"

class NetReconnectHandler final : public Singleton<NetReconnectHandler> {
public:
    static void Init();

    bool IsReconnecting() const { return isReconnecting || isPreWaiting; }
    bool UseReconect() const;
    NetSituation netSituation = NetSituation::Null;
    /// Not in the game yet, or back from it: whatever the game still brings or was to do is void.
    bool IsAtLogin() const { return netSituation == NetSituation::Login; }

    /// True when the message is taken care of; false: the caller parks it. `isRedo` goes on with the stored one.
    bool DoReconnect(const NetMsgPtr& msg, bool isRedo);
    void StopReconnect(bool showFailedBox);
    static void ClearWaitMsgs();

    /// Holds messages back until the server answers; `msg` is the request whose answer counts, or null for any.
    void DoPreWait(TCPType type, const NetMsgPtr& msg, bool showWaitUI);
    void StopPreWait(bool clearMsg);

    int reconnectCount = 0;  ///< the present attempt, from 1; 0 when there is none
    bool isReconnecting = false;
    bool isPreWaiting = false;

private:
    void ReconnectSuccess();
    void ReconnectFaild();
    void ReconnectOver();
    void EndReconnect();
    void ShowFailedBox(Delegate<> onConfirm);
    void TellThatNetIsLost();
};

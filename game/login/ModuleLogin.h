// The road from the login directory through login server and gate into the game: each step's request, and what its answer
// leads to. The screens are LoadingMode's.
#pragma once

#include <cstdint>
#include <string>

#include "game/core/Game.h"
#include "game/net/NetMsg.h"

class ModuleLogin {
public:
    static void RegisterNetmsgFunc();

    // routines that connect
    static Routine ConnectToLoginCatalogueServer();  ///< ends when the login server's address is known
    static Routine ConnectToGateServer(std::string ip, int port);

    // handshakes, the first message of each connection
    static void MsgLogin_HandShake_Req();
    static void MsgGateWay_HandShake_Req();

    // accounts; a password travels as its digest
    static void MsgLogin_AccountLogin_Req(const std::string& account, const std::string& password);
    static void MsgLogin_CreateAccount_Req(const std::string& account, const std::string& password);
    static void MsgLogin_VisitorLogin_Req(const std::string& account, const std::string& password);
    static void MsgLogin_ThirdAccountLogin_Req(const std::string& appid, const std::string& token,
                                               const std::string& userid);
    static void MsgLogin_CancelAccount_Req();
    static void MsgLogin_ExitGame_Req();
    static void LeaveServers();  ///< back to the login: the game first, then the account

    // worlds and characters
    static void MsgLogin_EnterGame_OK_Req(uint32_t worldId);
    static void SendCancelEnterGame();  ///< leaves the queue
    static void MsgLogin_ChangeServer_Ok_Res(uint32_t worldId);
    static void MsgEnterMgr_CreateActorReq(const std::string& actorName, uint32_t riderId, uint32_t skinId);

    static const std::string& ClientUCode() { return clientUCode; }  ///< by which the gate knows this client again
    static void SetClientUCode(std::string code);

    static inline int loginState = 5;  ///< eClient_LoginState, as the login server told last

private:
    static void OnResponseLoginCatalog(const NetMsgPtr&);
    static void OnResponseLoginCatalogServerIpAndPort(const NetMsgPtr& msg);
    static void OnResponseLoginServerEncrypt(const NetMsgPtr&) {}
    static void OnResponseLoginServerHandShake(const NetMsgPtr&);
    static void OnResponseRegistSuccess(const NetMsgPtr& msg);
    static void OnResponseLoginSuccess(const NetMsgPtr& msg);
    static void OnResponseGuestCreateSuccess(const NetMsgPtr& msg);
    static void OnResponseStateChange(const NetMsgPtr& msg);
    static void OnResponseOrder(const NetMsgPtr& msg);
    static void OnResponseEnterGameOk(const NetMsgPtr& msg);
    static void OnResponseGateServerHandShake(const NetMsgPtr& msg);
    static void MsgGateWay_SendConnectSucess_Res(const NetMsgPtr&);
    static void OnResponseActorList(const NetMsgPtr& msg);
    static void OnResponsePlayerInfo(const NetMsgPtr& msg);

    static inline std::string clientUCode;
    static inline uint64_t gateConnectKey = 0;
    static inline std::string gateConnectToken;
};

// Races among strangers: the player joins a queue, the server finds a match, everybody in it confirms. Views hear of each
// change by the message's id.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/RaceTypes.h"
#include "game/core/Singleton.h"

class NetMsg;

struct PVPMatchQueue {
    static void Describe(ClassDescription<PVPMatchQueue>& about);
    uint32_t matchQueueID = 0;
    bool matchSucceed = false;
    uint32_t estimateTime = 0;  ///< s until a match is found, roughly
};

struct PVPMemberInfo {
    static void Describe(ClassDescription<PVPMemberInfo>& about);
    uint32_t pdbid = 0;
    std::string name;
    bool bConfirm = true;
    uint32_t avatarID = 0;
};

struct MatchConfirmFail {
    static void Describe(ClassDescription<MatchConfirmFail>& about);
    uint32_t pdbid = 0;
    std::string name;
    uint32_t failedType = 0;
};

class PVPMatch final : public Singleton<PVPMatch> {
public:
    static void Describe(ClassDescription<PVPMatch>& about);
    void RegisterNetmsgFunc();  ///< once in a run

    void RequestMatchJoin();
    void RequestCancelMatching();
    void RequestMatchConfirm(bool bConfirm);
    void RequestStartPVPRace() { RequestMatchConfirm(true); }

    const std::shared_ptr<PVPMatchQueue>& GetCurrentMatchQueue() const { return curMatchQueue; }
    int GetMatchMembersNum() const { return int(matchMembers.size()); }
    std::shared_ptr<PVPMemberInfo> GetMemberInfo(int nIndex) const;  ///< null outside the list
    static RaceType GetRaceTypeByQueueId(uint32_t /*queueId*/) { return RaceType::eSpeedMulti; }

    bool IsMatching = false;           ///< in the queue
    float EnterRoomRemainTime = 9999;  ///< s that were left to confirm when the match was found

private:
    void ResponseMatchRes(const std::shared_ptr<NetMsg>& msg);
    void ResponseMatchCancel(const std::shared_ptr<NetMsg>& msg);
    void ResponseMatchConfirm(const std::shared_ptr<NetMsg>& msg);
    void ResponseNotifyConfirmStatus(const std::shared_ptr<NetMsg>& msg);
    void ResponseMatchConfirmFail(const std::shared_ptr<NetMsg>& msg);

    std::shared_ptr<PVPMatchQueue> curMatchQueue = std::make_shared<PVPMatchQueue>();
    std::vector<std::shared_ptr<PVPMemberInfo>> matchMembers;
    std::shared_ptr<MatchConfirmFail> confirmFail = std::make_shared<MatchConfirmFail>();
};

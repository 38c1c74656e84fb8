// The room in which players gather before an online race: asks the server for rooms and changes, and keeps what it tells of
// the player's own one. Views hear of each change by the message's id.
#pragma once

#include <array>

#include "game/core/Singleton.h"
#include "game/shop/RoomTypes.h"

namespace ClientMessage {
enum EN_MATCH_TYPE : int;
}
namespace engine {
class SceneObject;
class Texture;
}  // namespace engine
class NetMsg;

class PVPHallRoomMate final : public Singleton<PVPHallRoomMate> {
public:
    static void Describe(ClassDescription<PVPHallRoomMate>& about);
    void RegisterNetmsgFunc();  ///< once in a run

    // requests; the caller shows that it waits
    void RequestCreateRoom(uint32_t mapId, uint32_t mapLv, uint32_t method, const std::string& password);
    void RequestEnterRoom(const std::string& roomId, const std::string& password);
    void RequestExitRoom();
    void RequestSwitchPrepare(uint32_t _memberPrepare);
    void RequestStartPVPGame();
    void RequestKickingPlayer(uint32_t memberPdbid);
    void RequestUpdateRoom();  ///< the room as it is now
    void RequestChangeRoomOwner(uint32_t ownerPdbid);
    void RequestChangeMap(uint32_t _mapID, uint32_t _mapLv, uint32_t _methodType);
    /// The rooms from place b to place e of those whose track is neither too easy nor too hard.
    void RequestSearchRoom(ClientMessage::EN_MATCH_TYPE method, uint32_t mapLvMin, uint32_t mapLvMax, bool onlyFree,
                           uint32_t b, uint32_t e);

    // the player's room, as he last entered one: leaving it clears nothing
    const std::shared_ptr<Room>& GetRoom() const { return m_room; }
    std::shared_ptr<RoomMember> GetMember_Index(uint32_t index) const;  ///< null for a free place
    std::shared_ptr<RoomMember> GetMember_DBID(const std::string& dbid) const;
    int GetMemberCount() const { return int(m_members.Count()); }
    std::shared_ptr<RoomMember> m_exitMember;  ///< who left last; null when he wasn't there
    uint32_t m_enterPlayerIndex = 0;           ///< where the last one came in

    // what the last search found
    int GetRaceRoomCount() const { return int(m_rooms.size()); }
    std::shared_ptr<RaceRoom> GetRaceRoom_Index(int index) const;

    // where views lead to
    RoomType RoomTypeIn = RoomType::typeUnknow;
    RoomGoBack RoomGo = RoomGoBack::initial;  ///< where the way back to the garage leads
    CarMode RoomCarGo = CarMode::mainSelect;  ///< what a car is chosen for
    bool IsLobby = true;
    MapMode MapSelect = MapMode::lobbySelect;

    // for the lobby's scripts
    using QueryList = std::vector<std::shared_ptr<QueryRoomData>>;
    static constexpr int playerIndexCount = 6;
    int GetRoomMembersNum() const { return int(roomMembers.size()); }
    std::shared_ptr<RoomMemberData> GetMemberForPdbId(int nPdbid) const;
    int GetRoomQueryMembersNum() const { return int(roomQueryMembers.size()); }
    std::shared_ptr<QueryRoomData> GetQueryMembersInfo(int nIndex) const;
    std::optional<QueryList> GetQueryRoomInfo(uint32_t serail) const;
    std::shared_ptr<QueryRoomData> GetLobbyInfoData();
    void PushLobbyInfoData(std::shared_ptr<QueryRoomData> lobbyInfo);
    void GetCarLoadLastPanel(SceneObject* carObject, int roomIndex);  ///< paints it like the car of that place
    void InitCarTextures(int nWidth, int nHeight);

private:
    void SearchRoomRes(const std::shared_ptr<NetMsg>& msg);
    void EnterRoomNotify(const std::shared_ptr<NetMsg>& msg);
    void PlayerEnterRoom(const std::shared_ptr<NetMsg>& msg);
    void PlayerExitRoom(const std::shared_ptr<NetMsg>& msg);
    void RoomStartGame(const std::shared_ptr<NetMsg>& msg);
    void RoomChangeMapRes(const std::shared_ptr<NetMsg>& msg);
    void RoomChangeOwnerRes(const std::shared_ptr<NetMsg>& msg);
    void SyncPlayerRes(const std::shared_ptr<NetMsg>& msg);
    void SyncCarRes(const std::shared_ptr<NetMsg>& msg);

    std::shared_ptr<Room> m_room;
    OrderedMap<uint32_t, std::shared_ptr<RoomMember>> m_members;  ///< by place
    std::vector<std::shared_ptr<RaceRoom>> m_rooms;

    QueryList roomMembersDifOneList, roomMembersDifTwoList, roomMembersDifThreeList, roomMembersDifFourList,
        roomMembersDifFiveList;
    OrderedMap<int, QueryList> roomMembersdiff;
    QueryList roomMembersList, roomQueryMembers;
    QueryList storeRoomQueryMembers;  ///< spare records
    OrderedMap<uint32_t, QueryList> roomCache;
    uint32_t EnterRaceRemainTime = 0, Serail = 0, TotalNum = 0;
    int ShowRoomCount = 0;
    std::shared_ptr<QueryRoomData> MemberQueryInfo = std::make_shared<QueryRoomData>();
    std::vector<std::shared_ptr<RoomMemberData>> roomMembers{playerIndexCount};  ///< null: nobody there
    int roomMemberCount = 0, MembersLength = 0;
    std::shared_ptr<RoomMemberExit> MemberQueryExit = std::make_shared<RoomMemberExit>();
    std::vector<std::shared_ptr<Texture>> lstCarTextures;
};

// One datagram of the client:
//
//     u16 length of what follows | u32 id | u32 who sends | body
//
// Datagrams of servers carry frames as connections do, see NetMsg.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/core/Game.h"

class UDPNetMsg {
public:
    static void Describe(ClassDescription<UDPNetMsg>& about);
    static constexpr size_t HeadLength = sizeof(uint32_t);

    UDPNetMsg(uint32_t keyAction, uint32_t id, std::string data) : Type(keyAction), PDBID(id), Data(std::move(data)) {}
    explicit UDPNetMsg(std::string_view payload);  ///< what follows the length

    size_t Length() const { return HeadLength + sizeof PDBID + Data.size(); }
    std::string FullData() const;

    uint32_t Type = 0;
    uint32_t PDBID = 0;  ///< number of the sender in the battle; 0 outside
    std::string Data;
};

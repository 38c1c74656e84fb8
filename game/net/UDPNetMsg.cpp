/*
 * Packs and unpacks the client's datagram; the constructor takes the bytes after the length and
 * leaves all that follows the two numbers as the body.
 */
#include "game/net/UDPNetMsg.h"

#include "engine/base/Bytes.h"
#include "engine/classes/Describe.h"

void UDPNetMsg::Describe(ClassDescription<UDPNetMsg>& about) {
    about.ForScripts();
    about.Field("Type", &UDPNetMsg::Type);
    about.Field("PDBID", &UDPNetMsg::PDBID);
    about.Field("Data", &UDPNetMsg::Data);
}

UDPNetMsg::UDPNetMsg(std::string_view payload) {
    ByteReader reader(payload);
    Type = reader.Get<uint32_t>();
    PDBID = reader.Get<uint32_t>();
    Data = reader.GetBytes(reader.Left());
}

std::string UDPNetMsg::FullData() const {
    ByteWriter datagram;
    // Leaves out its own two bytes: a 10-byte body gives 18.
    datagram.Put(uint16_t(Length()));
    datagram.Put(Type);
    datagram.Put(PDBID);
    datagram.PutBytes(Data);
    return std::move(datagram.bytes);
}

#pragma once

#include <cstdint>
#include <string>

/// How far the player has come in the guides, as the server keeps it.
struct PersonClientPart {
    uint32_t mode = 0, step = 0, finishflag = 0, mainprocess = 0;
};

/// What the server told of the player who is logged in.
class PlayerInfo {
public:
    static const std::string& PDBID() { return pdbid; }                  ///< of the player in the server's database
    static void ClearPlayerInfoData() {}                                 ///< at logout
    static const PersonClientPart* GetPart_Client() { return nullptr; }  ///< null without a server

    std::string name;

private:
    static inline std::string pdbid;
};

#pragma once

#include <string>

/// What the server told of the player who is logged in.
class PlayerInfo {
public:
    static const std::string& PDBID() { return pdbid; }  ///< of the player in the server's database
    static void ClearPlayerInfoData() {}                 ///< at logout

    std::string name;

private:
    static inline std::string pdbid;
};

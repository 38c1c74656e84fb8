// The tracks of races against others, grouped by how hard they are.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/tables/TableNames.h"

/// For view scripts.
struct AutodromeInfo {
    static void Describe(ClassDescription<AutodromeInfo>& about);
    int id = 0, mapid = 0;
    std::string mapname;
    int iconid = 0, startdiff = 0, identifying = 0, weight = 0;
    std::string scenename;
};

class PVPCreatMapManager final : public Singleton<PVPCreatMapManager> {
public:
    static void Describe(ClassDescription<PVPCreatMapManager>& about);

    void LoadData();                                                          ///< once, when the tables are there
    const AutodromeMapData* GetAutodromeInfo(int nAutodromesn) const;         ///< null for an unknown track
    const AutodromeMapData* GetRandomAutodromeInfo() const;                   ///< never one of the last two
    std::optional<std::vector<int>> GetAutodMapdiff(int nAutodromesn) const;  ///< tracks of a difficulty from 1 to 5
    int GetAutodMapdiffLength(int nAutodromesn) const;
    int GetAutoDicLength() const;  ///< -1 without the table

    int CurrentAutodrome = 1;  ///< what the player chose last

private:
    static constexpr int difficulties = 5;
    OrderedMap<int, std::vector<int>> autodMapdiff;
};

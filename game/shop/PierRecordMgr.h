// What the player drew last from each box, kept on this device for each account.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class PierRecordMgr final : public Singleton<PierRecordMgr> {
public:
    static void Describe(ClassDescription<PierRecordMgr>& about);
    static constexpr int maxRecordNum = 10;

    static void SetData(const std::string& containerName, const std::string& TimeAndIDList);  ///< "time;id;id"
    /// The oldest first; each a map of one entry, from its time to its numbers.
    static std::vector<OrderedMap<std::string, std::vector<int>>> GetData(const std::string& containerName);
};

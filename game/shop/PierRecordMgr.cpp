/*
 * Keeps the last draws from each box in the device's preferences, one text per numbered slot under
 * the account's id and the box's name. SetData fills slots 1 to maxRecordNum beside a counter, and
 * GetData reads them back in that order.
 */
#include "game/shop/PierRecordMgr.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Preferences.h"
#include "game/player/PlayerInfo.h"
#include "game/shop/ShopModule.h"

void PierRecordMgr::Describe(ClassDescription<PierRecordMgr>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.StaticOperation("SetData", &PierRecordMgr::SetData);
    about.StaticOperation("GetData", &PierRecordMgr::GetData);
}

void PierRecordMgr::SetData(const std::string& containerName, const std::string& TimeAndIDList) {
    std::string key = PlayerInfo::PDBID() + containerName, counter = key + "CurrentRecordNum";
    int place = Preferences::GetInt(counter, 1);
    // The counter names the next slot and goes on growing. Draw 10 fills slot 10; draw 11 moves
    // slots 2 to 10 down by one, which drops the oldest, and takes slot 10.
    if (place > maxRecordNum) {
        for (int i = 1; i < maxRecordNum; ++i)
            Preferences::SetString(key + ToText(i), Preferences::GetString(key + ToText(i + 1)));
        place = maxRecordNum;
    }
    Preferences::SetString(key + ToText(std::max(place, 1)), TimeAndIDList);
    Preferences::SetInt(counter, Preferences::GetInt(counter, 1) + 1);
}

std::vector<OrderedMap<std::string, std::vector<int>>> PierRecordMgr::GetData(const std::string& containerName) {
    std::vector<OrderedMap<std::string, std::vector<int>>> records;
    for (int i = 1; i <= maxRecordNum; ++i) {
        std::string key = PlayerInfo::PDBID() + containerName + ToText(i);
        // Slots are filled without gaps, so the first missing one ends the list.
        if (!Preferences::HasKey(key)) break;
        std::string text = Preferences::GetString(key), time = Split(text, ';')[0];
        if (time.empty()) {
            Log::Error("记录的时间是空字符串,请检查");
            continue;
        }
        auto numbers = ShopModule::StringSplitBySymbol(text.substr(time.size()), ';');
        records.emplace_back().Add(time, std::move(numbers));
    }
    return records;
}

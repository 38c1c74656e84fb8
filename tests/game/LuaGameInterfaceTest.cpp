/*
 * Checks the functions that scripts call on LuaGameInterface: ghosts, texts, player names, cars,
 * roles and loaded assets. Each test runs a piece of script and compares its result, or the state
 * it leaves in the game's managers, with what is expected. Rows are written straight into the
 * shared ExcelData tables, which the fixture empties after each test. Missing data shows as an
 * empty text, a line in the log or a callback that is not called.
 */
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/race/GhostSpawnInfoManager.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "tests/game/LuaGame.h"

namespace {

// Serves the text table and the name tables alike, as their rows all have m_id, m_CN and m_EN.
template <class Row>
void AddRow(OrderedMap<int32_t, Row>& table, int id, const char* chinese, const char* english) {
    Row row;
    row.m_id = id, row.m_CN = chinese, row.m_EN = english;
    table.Set(id, row);
}

class LuaGameInterfaceTest : public LuaGame {
protected:
    ~LuaGameInterfaceTest() override {
        // The tables outlive the test, and the test of player names counts on finding them empty.
        auto& tables = *ExcelData::Instance();
        tables.stringUIDataDic.Clear(), tables.namePrefixDataDic.Clear(), tables.nameStemDataDic.Clear();
        tables.nameSuffixDataDic.Clear();
    }
};

TEST_F(LuaGameInterfaceTest, TheScriptsGhostsAreTheOnlyOnes) {
    // This entry has to be gone after GhostSpawn, which keeps only what the script function adds.
    GhostSpawnInfoManager::Instance()->AddSpawnInfo("old", "");
    // GhostSpawn(1) with map 3 calls the function with 1 and 3, which gives the file name fast13.
    // The second ghost is added through the manager itself and lands in the same list.
    Run("function GetGhostSpawnInfo(kind, map) LuaGameInterface.AddGhostSpawnInfo('fast' .. kind .. map, 'A') "
        "GhostSpawnInfoManager.Instance:AddSpawnInfo('slow', 'B') end "
        "LuaGameInterface.GhostTrainMapID = 3 LuaGameInterface.GhostSpawn(1)");
    auto& ghosts = GhostSpawnInfoManager::Instance()->SpawnInfoLst();
    ASSERT_EQ(ghosts.size(), 2u);
    EXPECT_EQ(ghosts[0].recFile, "fast13");
    EXPECT_EQ(ghosts[1].name, "B");
}

TEST_F(LuaGameInterfaceTest, TextsComeInChineseOnly) {
    auto& texts = ExcelData::Instance()->stringUIDataDic;
    AddRow(texts, 7, "第一", "first");
    AddRow(texts, 3, "第二", "second");
    // Both rows get the same tag, and the one added first is found, although its id 7 is the
    // larger. An unknown tag adds nothing to the result.
    for (auto& [id, row] : texts) row.m_stringTag = "title";
    GameConfig& config = SceneObject::Create("GameMain")->AddComponent<GameConfig>();
    EXPECT_EQ(Run("return LuaGameInterface.GetLanguageText('title') .. LuaGameInterface.GetLanguageText('none')"),
              "第一");
    config.language = LanguageType::EN;
    EXPECT_EQ(Run("return LuaGameInterface.GetLanguageText('title')"), "");
}

TEST_F(LuaGameInterfaceTest, BothLanguagesDrawTheSameName) {
    EXPECT_EQ(Run("return LuaGameInterface.GetRandomPlayerName(1)"), "");  // and does not search for ever
    auto& tables = *ExcelData::Instance();
    for (int i = 0; i < 9; ++i) {
        std::string number = std::to_string(i);
        AddRow(tables.namePrefixDataDic, i, number.c_str(), number.c_str());
        AddRow(tables.nameSuffixDataDic, i, number.c_str(), number.c_str());
    }
    AddRow(tables.nameStemDataDic, 50, "中", "m");  // its id is out of reach
    std::string name = Run("return LuaGameInterface.GetRandomPlayerName(1)");
    // One digit from the prefix and one from the suffix make two characters. A stem would make the
    // name longer, by one byte for "m" or three for the Chinese sign in UTF-8.
    EXPECT_EQ(name.size(), 2u);
    EXPECT_EQ(Run("return LuaGameInterface.GetRandomPlayerName(2)"), name);
}

TEST_F(LuaGameInterfaceTest, WhatIsMissingIsSaidAndEndsThere) {
    Run("called = '' local function Note() called = 'called' end LuaGameInterface.CreateRoomCar(nil, 1, Note) "
        "LuaGameInterface.CreateCarByCarProp(nil, Note) LuaGameInterface.CreateCarCallback(nil, nil, Note) "
        "LuaGameInterface.CreateRole(1, 2, 3, Note) LuaGameInterface.PlayerRecord(99)");
    // Gives a callback that would come late the time to show up.
    for (int i = 0; i < 3; ++i) Engine::RunFrame();
    EXPECT_EQ(Run("return called"), "");
    EXPECT_NE(log.find("找不到车辆的配表数据！id = 0"), std::string::npos);
    EXPECT_EQ(RaceMode::instance()->CurRaceType, RaceType::eNone);
}

TEST_F(LuaGameInterfaceTest, LoadedAssetsAreWhatTheyAre) {
    // The callback for the missing asset would overwrite `found` with 'called'. The pattern takes
    // the leading word of the asset's text form, which is its type.
    Run("LuaGameInterface.LoadAssetAsync('lua/lua_game', 'Main.lua', 'TextAsset', function(asset) found = "
        "tostring(asset) end) "
        "LuaGameInterface.LoadAssetAsync('lua/lua_game', 'None', 'TextAsset', function() found = 'called' end)");
    for (int i = 0; i < 4; ++i) Engine::RunFrame();
    EXPECT_EQ(Run("return found:match('^%w+')"), "TextAsset");
}

}  // namespace

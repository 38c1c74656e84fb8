#include <gtest/gtest.h>

#include "game/tables/ExcelData.h"
#include "game/tables/Multilanguage.h"
#include "game/tables/PackedTable.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"

namespace {

std::vector<std::unique_ptr<BaseProtocol>> SomeTexts() {
    std::vector<std::unique_ptr<BaseProtocol>> rows;
    for (int id : {7, 3}) {
        auto row = std::make_unique<stringUIData>();
        row->m_id = id;
        row->m_CN = "文字" + std::to_string(id);
        rows.push_back(std::move(row));
    }
    return rows;
}

TEST(Tables, EveryRowKnowsItsColumns) {
    using Order = std::vector<std::array<std::string, 2>>;
    EXPECT_EQ(stringUIData().GetOrder(),
              (Order{{"id", "int"}, {"stringTag", "string"}, {"CN", "string"}, {"EN", "string"}}));

    int tables = 0, columns = 0;
    std::array<int, 4> perType{};
#define TABLE(table, isForScripts)           \
    ++tables;                                \
    for (auto& column : table().Columns()) { \
        ++columns;                           \
        ++perType[int(column.type)];         \
    }
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"
    EXPECT_EQ(tables, 74);
    EXPECT_EQ(columns, 820);
    EXPECT_EQ(perType, (std::array<int, 4>{507, 64, 242, 7}));

    carDynamicData tuning;
    tuning.m_topSpeedKmhLV1 = 180000;
    EXPECT_EQ(tuning.IntAt(5), 180000);
    EXPECT_THROW(tuning.IntAt(79), MissingReference);
    EXPECT_THROW(stringUIData().IntAt(1), MissingReference);
}

TEST(Tables, PackedRowsComeBackAndDamageLeavesATableEmpty) {
    std::string packed = PackTable(SomeTexts());
    PackedTable table("stringUIData", packed);
    ASSERT_EQ(table.Ids(), (std::vector<int32_t>{7, 3}));
    stringUIData second;
    table.Fill({nullptr, &second});
    EXPECT_EQ(second.m_id, 3);
    EXPECT_EQ(second.m_CN, "文字3");
    EXPECT_EQ(second.m_EN, "");

    // Columns that the game doesn't know are left out, the others still arrive.
    carData stranger;
    table.Fill({&stranger, nullptr});
    EXPECT_EQ(stranger.m_id, 7);

    for (size_t length = 0; length < packed.size(); ++length)
        EXPECT_TRUE(PackedTable("cut", std::string_view(packed).substr(0, length)).Ids().empty()) << length;
    for (size_t at = 0; at < packed.size(); ++at) {
        std::string damaged = packed;
        damaged[at] = char(0xFF);
        PackedTable any("damaged", damaged);
        stringUIData row;
        any.Fill(std::vector<BaseProtocol*>(any.Ids().size(), &row));
    }
}

TEST(Texts, PlaceholdersTakeTheirArguments) {
    struct {
        const char* text;
        std::vector<std::string> args;
        const char* filled;
    } cases[] = {
        {"%1和%2", {"甲", "乙"}, "甲和乙"},
        {"%1和%2", {"甲"}, "甲和"},
        {"%2%1", {"%2", "x"}, "x%2"},
        {"%0%10", {"a", "b", "c"}, ""},
        {"100%, %a", {"x"}, "100%, %a"},
        {"%99999999999999999999!", {"x"}, "!"},
        {"%12", std::vector<std::string>(12, "z"), "z"},
        {"", {"x"}, ""},
    };
    for (auto& c : cases) EXPECT_EQ(Multilanguage::AssembleLanguage(c.text, c.args), c.filled) << c.text;
}

TEST(Texts, PhrasesStandForWholeWordsOnly) {
    Phrasebook phrases;
    phrases.Read(R"({ "海湾": "Bay", "海湾环道": "Bay Ring", "米": "m" })");
    EXPECT_EQ(phrases.Translate("<b>海湾环道</b> 海湾 12米"), "<b>Bay Ring</b> Bay 12m");
    EXPECT_EQ(phrases.Translate("海湾小王"), "海湾小王");
}

}  // namespace

/*
 * Writes small JSON tables into a temporary folder and reads them back, to check how rows copy one
 * another and what becomes of damaged tables.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "server/Tables.h"

TEST(ServerTables, RowsHoldWhatTheyCopyAndADamagedTableIsEmpty) {
    // The process number keeps runs at the same time out of each other's folder.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("server_tables_" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "bundles/data");
    auto write = [&](const std::string& table, const char* text) {
        // The temporary stream is closed at the end of the statement, so the file is complete
        // before it is read.
        std::ofstream(folder / "bundles/data" / (table + ".table.json")) << text;
    };
    write("cars", R"([{ "id": 1, "speed": 200, "name": "a" }, { "id": 2, "copies": 1, "name": "b" }])");
    write("cut", R"([{ "id": 1, "speed")");
    write("odd", R"([7, [], null])");

    Tables tables(folder);
    const TableRow* copy = tables.Find("cars", 2);
    ASSERT_TRUE(copy);
    // Row 2 has no speed and takes 200 from row 1, but its own name wins.
    EXPECT_EQ(copy->Number("speed"), 200);
    EXPECT_EQ(copy->Text("name"), "b");
    for (const char* damaged : {"cut", "odd", "none"}) EXPECT_TRUE(tables.Rows(damaged).empty()) << damaged;
    std::filesystem::remove_all(folder);
}

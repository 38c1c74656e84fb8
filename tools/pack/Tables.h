// Tables are authored as NAME.table.json: a list of rows that name only the columns they set.
//
//     [
//         { "id": 101, "MapId": 1, "LevelName": "海湾 初试" },
//     ]
#pragma once

#include "tools/pack/Converter.h"

/// Throws for anything that isn't a row of that table, naming the line.
std::vector<PackedFile> ConvertTable(const SourceFile& source);

/// Rows that name rows which don't exist, over all tables converted so far: one text with file and line for each.
std::vector<std::string> FindDanglingReferences();

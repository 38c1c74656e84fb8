// Tables are authored as NAME.table.json: a list of rows that name only the columns they set.
//
//     [
//         { "id": 101, "MapId": 1, "LevelName": "海湾 初试" },
//     ]
#pragma once

#include <functional>

#include "tools/pack/Converter.h"

/// Throws for anything that isn't a row of that table, naming the line.
std::vector<PackedFile> ConvertTable(const SourceFile& source);

class Phrasebook;

/// What the tables converted so far say in both languages.
void AddPhrases(Phrasebook& phrases);

/// Over all tables converted so far, one text with file and line for each: rows that name rows which don't exist, tracks
/// without their scene, cars without their figures or their model.
std::vector<std::string> FindDanglingReferences(const std::function<bool(const std::string& bundle)>& isBundle);

/// Likewise: stages whose level or guide isn't in the bundle of their track.
std::vector<std::string> FindMissingLevels(const Bundles& bundles);

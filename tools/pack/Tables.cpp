/*
 * Turns table sources in JSON into packed tables and keeps the converted rows in one map, so that
 * later passes can check the tables against each other. ConvertTable reads one file row by row,
 * resolves copied rows, fills the columns by name and files the result under the table's name.
 * AddPhrases, FindDanglingReferences and FindMissingLevels work from that map, so they know only
 * what was converted before they run. Bad input within one file throws an Error, while problems
 * between tables are gathered as texts and returned.
 */
#include "tools/pack/Tables.h"

#include <map>
#include <set>

#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "engine/classes/Convert.h"
#include "game/tables/PackedTable.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"

using namespace engine;

namespace {

constexpr std::string_view extension = ".table.json";

// rows and lines run in parallel: the same index means the same row in both. ids repeats the first
// column of the rows, so that the reference checks needn't search them.
struct Table {
    std::string path;
    std::vector<std::unique_ptr<BaseProtocol>> rows;
    std::vector<int> lines;  ///< of the rows in their file
    std::set<int32_t> ids;
};
// Keyed by name without extension. Looking up with [] creates an empty table, so one that wasn't
// converted has no rows to check, but lets every reference to it dangle.
std::map<std::string, Table> tables;

// Including tables.def with these macros turns it into one comparison per table. The column macros
// expand to nothing, since only the names of the tables matter here. An unknown name gives null.
std::unique_ptr<BaseProtocol> MakeRow(const std::string& name) {
#define TABLE(table, isForScripts) \
    if (name == #table) return std::make_unique<table>();
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"
    return nullptr;
}

// Null for an unknown name. ReadRow turns that into an error; the checks further down dereference
// the result at once, so the column names they spell out must exist in their tables.
const TableColumn* ColumnOf(const BaseProtocol& row, std::string_view name) {
    for (const TableColumn& column : row.Columns())
        if (name == column.name) return &column;
    return nullptr;
}

// False means the value has the wrong type for the column. Nothing is converted between texts,
// truth values and numbers.
bool SetColumn(BaseProtocol& row, const TableColumn& column, const Value& value) {
    if (column.type == ColumnType::String) {
        if (auto* text = value.As<std::string>()) return row.Field<std::string>(column) = *text, true;
        return false;
    }
    if (column.type == ColumnType::Bool) {
        if (auto* yes = value.As<bool>()) return row.Field<bool>(column) = *yes, true;
        return false;
    }
    if (!value.As<int64_t>() && !value.As<double>()) return false;
    double number = NumberOf(value);
    if (column.type == ColumnType::Float) return row.Field<float>(column) = float(number), true;
    // The cell is set first, the comparison after the comma is the result: 7.0 is taken as 7,
    // while 2.5 leaves 2 in the cell and returns false, on which ReadRow throws.
    return row.Field<int32_t>(column) = int32_t(number), number == double(int32_t(number));
}

/// "copies" takes over the columns of an earlier row.
MapData WholeRow(const MapData& source, std::map<int64_t, MapData>& earlier) {
    MapData row = source;
    if (const Value* copied = row.items.Find("copies")) {
        auto* id = copied->As<int64_t>();
        // An id that isn't a whole number ends in the same error as an unknown one. Only rows
        // further up can be found, because the map fills while the file is read.
        auto found = id ? earlier.find(*id) : earlier.end();
        if (found == earlier.end()) throw Error("\"copies\" names no earlier row");
        // The copied row is the base and the row's own columns go over it. After {id 5, A 1, B 2},
        // the row {copies 5, id 6, B 3} becomes {id 6, A 1, B 3}. "copies" has to go first, or
        // ReadRow would take it for a column.
        MapData whole = found->second;
        row.items.Remove("copies");
        for (auto& [name, value] : row.items) whole.items.Set(name, value);
        row.items = whole.items;
    }
    // Stored after merging, so a row can copy one that is itself a copy.
    if (auto* id = row["id"].As<int64_t>()) earlier[*id] = row;
    return row;
}

// The table must be known, which ConvertTable checks before the first row. Columns the source
// doesn't name keep what MakeRow gave them.
std::unique_ptr<BaseProtocol> ReadRow(const std::string& table, const MapData& source) {
    auto row = MakeRow(table);
    for (auto& [name, value] : source.items) {
        const TableColumn* column = ColumnOf(*row, name);
        if (!column) throw Error("there is no column " + name);
        // Indexed by ColumnType, so the texts must stay in the order of that enum.
        static constexpr const char* wanted[] = {"a whole number", "a number", "a text", "true or false"};
        if (!SetColumn(*row, *column, value)) throw Error(name + " wants " + wanted[int(column->type)]);
    }
    if (!source.items.Contains("id")) throw Error("a row without an id");
    return row;
}

// --- references -----------------------------------------------------------------------------------------------------

/// The cell names rows of another table. In a text they are the first part of each group between ";".
struct Reference {
    // table and column say where the cell is, target is the table whose ids must contain what it
    // names.
    const char *table, *column, *target;
};
// A column may be listed more than once and must then exist in each target: levelId of chapterData
// is looked up in four tables. Columns must be whole numbers or texts, because NamedIds reads all
// others as text.
const Reference references[] = {
    {"bankCommodityData", "rootID", "propItemData"},
    {"bankCommodityData", "sellTypeID", "comboConditionData"},
    {"bankShelfData", "commodityList", "bankCommodityData"},
    {"carDynamicData", "id", "carData"},
    {"carPaintDefaultData", "id", "carData"},
    {"carPaintUnlockData", "id", "carData"},
    {"carRefitPartStateData", "id", "carData"},
    {"carRefitPropData", "id", "propItemData"},
    {"carVFXData", "id", "carData"},
    {"carVFXLowData", "id", "carData"},
    {"chapterData", "levelId", "stageData"},
    {"chapterData", "levelId", "stageBornData"},
    {"chapterData", "levelId", "stagePVEData"},
    {"chapterData", "levelId", "stageTaskData"},
    {"chapterPVEData", "id", "chapterData"},
    {"chapterPVEData", "chapterLootIdLV1", "lootData"},
    {"chapterPVEData", "chapterLootIdLV2", "lootData"},
    {"chapterPVEData", "chapterLootIdLV3", "lootData"},
    {"dailyLoginData", "itemid", "propItemData"},
    {"dealerCommodityData", "rootID", "propItemData"},
    {"dealerCommodityData", "sellType", "comboConditionData"},
    {"dealerShelfData", "commodityPool", "dealerCommodityData"},
    {"guideData", "hintID", "stringGuideData"},
    {"lootData", "LootGlobalPool", "propItemData"},
    {"pierCommodityData", "rootID", "propItemData"},
    {"pierContainerData", "commodityList", "pierCommodityData"},
    {"pierContainerData", "openConditionID", "comboConditionData"},
    {"pierContainerData", "probailityID", "GoodsClassProbability"},
    {"pierShelfData", "containerIDList", "pierContainerData"},
    {"propItemData", "type", "propTypesData"},
    {"propItemData", "subType", "propSubTypeData"},
    {"propItemData", "tableId", "carData"},
    {"pveDialogData", "stageId", "stageData"},
    {"pveDialogData", "content", "stringGuideData"},
    {"roleBaseData", "skins", "roleSkinData"},
    {"roleBaseData", "stroies", "roleStoryData"},
    {"roleSkinData", "roleId", "roleBaseData"},
    {"roleStoryData", "stageLevel", "stageData"},
    {"saleData", "content", "stringUIData"},
    {"stageBornData", "id", "stageData"},
    {"stageBornData", "Born2CarID", "carData"},
    {"stageBornData", "Born3CarID", "carData"},
    {"stageBornData", "Born4CarID", "carData"},
    {"stageBornData", "Born5CarID", "carData"},
    {"stageBornData", "Born6CarID", "carData"},
    {"stageData", "MapId", "AutodromeMapData"},
    {"stageData", "LevelWeather", "weatherData"},
    {"stageData", "LevelWeatherLight", "weatherLightData"},
    {"stageData", "LevelWeatherFilter", "weatherFilterData"},
    {"stagePVEData", "id", "stageData"},
    {"stagePVEData", "LevelLootId", "lootData"},
    {"stageTaskData", "id", "stageData"},
    {"stageTaskData", "LevelTaskId01", "taskData"},
    {"stageTaskData", "LevelTaskId02", "taskData"},
    {"stageTaskData", "LevelTaskId03", "taskData"},
    {"taskRewardData", "id", "taskData"},
    {"taskRewardData", "TaskRewardItemId01", "propItemData"},
    {"taskRewardData", "TaskRewardItemId02", "propItemData"},
    {"uiGuideData", "text", "stringGuideData"},
};

/// 0 and -1 name nothing.
std::vector<int> NamedIds(const BaseProtocol& row, const TableColumn& column) {
    std::vector<int> ids;
    auto add = [&](int64_t id) {
        if (id != 0 && id != -1) ids.push_back(int(id));
    };
    // A text of "101#5;102#1" gives 101 and 102. Groups that don't start with a number are passed
    // over.
    if (column.type == ColumnType::Int) add(row.Field<int32_t>(column));
    else
        for (const std::string& group : Split(row.Field<std::string>(column), ';'))
            if (auto id = ParseInt(Split(group, '#')[0])) add(*id);
    return ids;
}

}  // namespace

std::vector<PackedFile> ConvertTable(const SourceFile& source) {
    // Cut by length alone, so the caller must pass only names that end in the extension.
    std::string name = source.name.substr(0, source.name.size() - extension.size());
    if (!MakeRow(name)) throw Error("there is no table " + name);
    Value parsed = ParseJson(source.bytes);
    auto* list = parsed.As<std::shared_ptr<Container>>();
    // A { } at the top is a container as well, hence the second test.
    if (!list || (*list)->IsMap()) throw Error("a table is a list of rows");

    // Replaces the whole entry, so converting a table again doesn't collide with its former ids.
    // The reference stays good because a std::map doesn't move its elements.
    Table& table = tables[name] = Table{source.path};
    std::map<int64_t, MapData> earlier;
    for (size_t i = 0; i < (*list)->Count(); ++i) {
        Value item = (*list)->At(i);
        auto* container = item.As<std::shared_ptr<Container>>();
        // Null both for a plain value and for a nested list, as only { } is MapData.
        auto* row = container ? dynamic_cast<MapData*>(container->get()) : nullptr;
        if (!row) throw Error("row " + ToText(int(i) + 1) + " is no { }");
        std::string line = "line " + ToText(row->line) + ": ";
        try {
            table.rows.push_back(ReadRow(name, WholeRow(*row, earlier)));
        } catch (const Error& e) {
            // WholeRow and ReadRow don't know where they are in the file, so the line is put in
            // front here.
            throw Error(line + e.text);
        }
        table.lines.push_back(row->line);
        // Read by position: the id has to be the first column of its table.
        int32_t id = table.rows.back()->IntAt(0);
        if (!table.ids.insert(id).second) throw Error(line + "the id " + ToText(id) + " is there already");
    }
    return {{source.bundle, name + ".table", PackTable(table.rows)}};
}

// Takes the rows of each table that has both a CN and an EN column; both must be text columns.
void AddPhrases(Phrasebook& phrases) {
    for (auto& [name, table] : tables)
        for (auto& row : table.rows) {
            auto *chinese = ColumnOf(*row, "CN"), *english = ColumnOf(*row, "EN");
            if (chinese && english) phrases.Add(row->Field<std::string>(*chinese), row->Field<std::string>(*english));
        }
}

std::vector<std::string> FindDanglingReferences(const std::function<bool(const std::string& bundle)>& isBundle) {
    std::vector<std::string> problems;
    // Bundles are asked for in lower case: the scene "MapA" in the folder "scenes/" needs the
    // bundle "scenes/mapa".
    auto wantBundle = [&](const char* name, const char* column, const std::string& folder) {
        Table& table = tables[name];
        for (size_t i = 0; i < table.rows.size(); ++i) {
            std::string bundle = folder + ToLower(table.rows[i]->Field<std::string>(*ColumnOf(*table.rows[i], column)));
            if (!isBundle(bundle))
                problems.push_back(Format("{0}, line {1}: there is no bundle {2}", table.path, table.lines[i], bundle));
        }
    };
    wantBundle("AutodromeMapData", "scenename", "scenes/");
    wantBundle("carData", "carPrefab", "car/");
    // The list of references makes each of these rows name a car; this is the other direction,
    // that each car has its row in all three tables.
    for (const char* figures : {"carDynamicData", "carVFXData", "carPaintDefaultData"}) {
        Table& cars = tables["carData"];
        for (size_t i = 0; i < cars.rows.size(); ++i)
            if (int id = cars.rows[i]->IntAt(0); !tables[figures].ids.contains(id))
                problems.push_back(Format("{0}, line {1}: the car {2} wants a row in {3}, too", cars.path,
                                          cars.lines[i], id, figures));
    }
    // One text per missing id, so a list in a cell can give several for the same line.
    for (const Reference& reference : references) {
        Table& table = tables[reference.table];
        for (size_t i = 0; i < table.rows.size(); ++i)
            for (int id : NamedIds(*table.rows[i], *ColumnOf(*table.rows[i], reference.column)))
                if (!tables[reference.target].ids.contains(id))
                    problems.push_back(Format("{0}, line {1}: {2} names the row {3} of {4}, which does not exist",
                                              table.path, table.lines[i], reference.column, id, reference.target));
    }
    return problems;
}

std::vector<std::string> FindMissingLevels(const Bundles& bundles) {
    std::vector<std::string> problems;
    // Maps the id of a track to its scene, for the stages below.
    std::map<int, std::string> scenes;  // of the tracks
    for (auto& row : tables["AutodromeMapData"].rows)
        scenes[row->IntAt(0)] = static_cast<const AutodromeMapData&>(*row).m_scenename;
    Table& stages = tables["stageData"];
    for (size_t i = 0; i < stages.rows.size(); ++i) {
        // The cast holds because MakeRow creates the rows of a table as the type of the same name.
        auto& stage = static_cast<const stageData&>(*stages.rows[i]);
        auto track = bundles.find("scenes/" + ToLower(scenes[stage.m_MapId]));
        // A stage with an unknown track or a track without its bundle is skipped, since
        // FindDanglingReferences already tells of both.
        if (track == bundles.end()) continue;
        // Empty and "-1" mean that the stage has none. Otherwise "X" needs the file "X.json" in
        // the bundle, with its case unchanged.
        for (const std::string& level : {stage.m_LevelPrefab, stage.m_OperatePrefab})
            if (!level.empty() && level != "-1" && !track->second.contains(level + ".json"))
                problems.push_back(Format("{0}, line {1}: the track {2} has no level or guide {3}", stages.path,
                                          stages.lines[i], scenes[stage.m_MapId], level));
    }
    return problems;
}

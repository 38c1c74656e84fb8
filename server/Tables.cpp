/*
 * Loads tables from JSON files on demand and keeps them in memory, with at most one attempt to
 * read for each name. Rows turns a file into a list of TableRow, which Find scans by id. A row
 * keeps its columns as parsed, and its getters convert them at each call.
 */
#include "server/Tables.h"

#include <cstdio>

#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "engine/platform/Files.h"

using namespace engine;

namespace {

// Fractions are cut towards zero, so 2.9 becomes 2; text gives 0 even when it spells a number.
int64_t ToNumber(const Value& value) {
    if (auto* whole = value.As<int64_t>()) return *whole;
    if (auto* real = value.As<double>()) return int64_t(*real);
    if (auto* yes = value.As<bool>()) return *yes;
    return 0;
}

template <class T>
std::shared_ptr<T> Want(const Value& value) {
    auto* container = value.As<std::shared_ptr<Container>>();
    auto wanted = container ? std::dynamic_pointer_cast<T>(*container) : nullptr;
    return wanted ? wanted : throw Error("a table is a list of rows with columns");
}

/// "copies" takes over what a row leaves out from an earlier one.
std::vector<TableRow> ReadRows(const std::string& text) {
    std::vector<TableRow> rows;
    std::map<int64_t, std::shared_ptr<MapData>> byId;
    auto list = Want<ListData>(ParseJson(text));
    for (const Value& item : list->items) {
        auto row = Want<MapData>(item);
        if (auto copied = byId.find(ToNumber((*row)["copies"])); copied != byId.end())
            for (auto& [column, value] : copied->second->items) row->items.Add(column, value);
        // Entered only once it is filled, so copies can be chained: when 2 copies 1 and 3 copies
        // 2, row 3 also gets what 2 took from 1.
        byId[ToNumber((*row)["id"])] = row;
        rows.emplace_back(row);
    }
    return rows;
}

}  // namespace

int64_t TableRow::Number(const std::string& column) const { return ToNumber(columns->Find(column)); }

double TableRow::Real(const std::string& column) const {
    Value value = columns->Find(column);
    // A whole number isn't held as a double, so it takes the way through ToNumber.
    auto* real = value.As<double>();
    return real ? *real : double(ToNumber(value));
}

std::string TableRow::Text(const std::string& column) const {
    Value value = columns->Find(column);
    auto* text = value.As<std::string>();
    return text ? *text : "";
}

std::vector<int64_t> TableRow::Numbers(const std::string& column, char separator) const {
    std::vector<int64_t> numbers;
    // Pieces that don't parse are dropped, so later numbers move up.
    for (const std::string& piece : Split(Text(column), separator))
        if (auto number = ParseInt(piece)) numbers.push_back(*number);
    return numbers;
}

std::map<std::string, int64_t> TableRow::AllNumbers() const {
    std::map<std::string, int64_t> numbers;
    for (auto& [column, value] : columns->Entries()) numbers[*column.As<std::string>()] = ToNumber(value);
    return numbers;
}

const std::vector<TableRow>& Tables::Rows(const std::string& table) {
    // The entry is made before reading, so a missing or broken table stays empty and isn't tried
    // again.
    auto [entry, isNew] = tables.try_emplace(table);
    auto text = isNew ? Files::Read(contentFolder + "/bundles/data/" + table + ".table.json") : std::nullopt;
    if (!text) return entry->second;
    try {
        entry->second = ReadRows(*text);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The table %s can't be read: %s\n", table.c_str(), error.what());
    }
    return entry->second;
}

// The pointer lasts as long as the Tables object: a list isn't changed once read, and the map
// doesn't move its entries.
const TableRow* Tables::Find(const std::string& table, int64_t id) {
    for (const TableRow& row : Rows(table))
        if (row.Number("id") == id) return &row;
    return nullptr;
}

#include "server/Tables.h"

#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "engine/platform/Files.h"

using namespace engine;

namespace {

int64_t ToNumber(const Value& value) {
    if (auto* whole = value.As<int64_t>()) return *whole;
    if (auto* real = value.As<double>()) return int64_t(*real);
    if (auto* yes = value.As<bool>()) return *yes;
    return 0;
}

const TableRow* FindIn(const std::vector<TableRow>& rows, int64_t id) {
    for (const TableRow& row : rows)
        if (row.Number("id") == id) return &row;
    return nullptr;
}

}  // namespace

int64_t TableRow::Number(const std::string& column) const { return ToNumber(columns->Find(column)); }

double TableRow::Real(const std::string& column) const {
    Value value = columns->Find(column);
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
    for (const std::string& piece : Split(Text(column), separator))
        if (auto number = ParseInt(piece)) numbers.push_back(*number);
    return numbers;
}

std::map<std::string, int64_t> TableRow::AllNumbers() const {
    std::map<std::string, int64_t> numbers;
    for (auto& [column, value] : columns->Entries()) numbers[*column.As<std::string>()] = ToNumber(value);
    return numbers;
}

void TableRow::Complete(const TableRow& earlier) {
    columns->Remove("copies");
    for (auto& [column, value] : earlier.columns->Entries())
        if (columns->Find(column).IsNone()) columns->Set(column, value);
}

const std::vector<TableRow>& Tables::Rows(const std::string& table) {
    auto [entry, isNew] = tables.try_emplace(table);
    auto text = isNew ? Files::Read(contentFolder + "/bundles/data/" + table + ".table.json") : std::nullopt;
    if (!text) return entry->second;
    Value rows = ParseJson(*text);
    const Container& list = **rows.As<std::shared_ptr<Container>>();
    for (size_t i = 0; i < list.Count(); ++i) {
        Value row = list.At(i);
        auto* columns = row.As<std::shared_ptr<Container>>();
        if (!columns) continue;
        TableRow whole(*columns);
        if (int64_t copied = whole.Number("copies"))
            if (const TableRow* earlier = FindIn(entry->second, copied)) whole.Complete(*earlier);
        entry->second.push_back(std::move(whole));
    }
    return entry->second;
}

const TableRow* Tables::Find(const std::string& table, int64_t id) { return FindIn(Rows(table), id); }

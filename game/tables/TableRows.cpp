/*
 * Gives each row class its list of columns, made by including tables.def with macros that turn its
 * entries into names, types and offsets. BaseProtocol's methods work on these lists alone and so
 * serve every table without knowing its class.
 */
#include "game/tables/TableRows.h"

#include "engine/base/Log.h"

namespace {

// Measured from the BaseProtocol part, through which the fields are reached. The result has 16
// bits, so a field has to begin within the first 65,536 bytes of its row.
template <class Row, class T>
uint16_t Offset(const Row& row, const T& field) {
    const BaseProtocol& start = row;
    return uint16_t(reinterpret_cast<const char*>(&field) - reinterpret_cast<const char*>(&start));
}

}  // namespace

// The sample row exists just to measure offsets and has to stand before the columns that use it.
// Both are static, so the returned span stays valid.
#define TABLE(table, isForScripts)                        \
    std::span<const TableColumn> table::Columns() const { \
        static const table row;                           \
        static const TableColumn columns[] = {
// I(carLevel) becomes {"carLevel", ColumnType::Int, offset of m_carLevel}.
#define COLUMN(column, type) {#column, ColumnType::type, Offset(row, row.m_##column)},
#define I(column) COLUMN(column, Int)
#define F(column) COLUMN(column, Float)
#define S(column) COLUMN(column, String)
#define B(column) COLUMN(column, Bool)
#define END(table)  \
    }               \
    ;               \
    return columns; \
    }
#include "game/tables/tables.def"

std::vector<std::array<std::string, 2>> BaseProtocol::GetOrder() const {
    // Indexed by ColumnType, so the order has to follow it.
    static constexpr const char* typeNames[] = {"int", "float", "string", "bool"};
    std::vector<std::array<std::string, 2>> order;
    for (const TableColumn& column : Columns()) order.push_back({column.name, typeNames[int(column.type)]});
    return order;
}

int32_t BaseProtocol::IntAt(int column) const {
    auto columns = Columns();
    // The sign is tested first, as a negative number turned into size_t would be huge.
    if (column < 0 || size_t(column) >= columns.size() || columns[column].type != ColumnType::Int)
        throw engine::MissingReference("a table row has no whole number in column " + std::to_string(column));
    return Field<int32_t>(columns[column]);
}

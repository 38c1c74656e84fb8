// The form in which tables are delivered: only the columns that some row sets, each column's values together, so that
// loading is little more than copying. Numbers are little-endian.
//
//     "TAB1", number of rows, number of columns
//     per column: length and bytes of its name, its type, then one value per row; a text is its length and bytes
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/tables/BaseProtocol.h"

/// All rows are of one class.
std::string PackTable(const std::vector<std::unique_ptr<BaseProtocol>>& rows);

/// Reads packed tables. What is damaged, unknown or of another type is logged once with its place and left out.
class PackedTable {
public:
    PackedTable(std::string name, std::string_view bytes);

    /// Empty for a damaged table. Ids come before the rows, so that the store can make them in their places.
    const std::vector<int32_t>& Ids() const { return ids; }
    /// One target per id; null ones are passed over.
    void Fill(const std::vector<BaseProtocol*>& rows) const;

private:
    struct Column {
        std::string_view name;
        ColumnType type;
        std::string_view values;
    };
    bool Read(std::string_view bytes);

    std::string name;
    std::vector<int32_t> ids;
    std::vector<Column> columns;
};

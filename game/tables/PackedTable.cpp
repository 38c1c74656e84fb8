/*
 * Turns rows into one block of bytes, column by column, and reads such a block back into rows.
 * PackTable writes the form that PackedTable::Read expects, so a change to one needs the same
 * change to the other. Read checks the sizes once, copies the ids out and keeps each column as a
 * view of the given bytes, which therefore have to outlive the PackedTable. Fill comes last: the
 * caller makes a row for each id and passes them in the order of Ids(), and the values go to the
 * columns of the same name.
 */
#include "game/tables/PackedTable.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/base/Log.h"

using engine::Log;

static_assert(std::endian::native == std::endian::little, "packed tables are read as they stand in memory");

namespace {

constexpr std::string_view mark = "TAB1";
// Read refuses more before it multiplies or allocates. A column of whole numbers thus takes at
// most 4,000,000 bytes.
constexpr uint32_t mostRows = 1'000'000;
// The order has to follow ColumnType, whose value is the index. The 0 is not used as a size, since
// texts go through PutText and TakeText.
constexpr size_t sizes[] = {sizeof(int32_t), sizeof(float), 0, sizeof(bool)};  // by ColumnType; texts differ

template <class T>
void Put(std::string& to, T value) {
    to.append(reinterpret_cast<const char*>(&value), sizeof value);
}
// "id" becomes six bytes: 2, 0, 0, 0, then the two letters.
void PutText(std::string& to, const std::string& text) {
    Put(to, uint32_t(text.size()));
    to += text;
}

/// Takes values from the front; false once the bytes have run out.
template <class T>
bool Take(std::string_view& from, T& value) {
    if (from.size() < sizeof value) return false;
    std::memcpy(&value, from.data(), sizeof value);
    from.remove_prefix(sizeof value);
    return true;
}
bool TakeText(std::string_view& from, std::string_view& text) {
    uint32_t length = 0;
    if (!Take(from, length) || from.size() < length) return false;
    text = from.substr(0, length);
    from.remove_prefix(length);
    return true;
}

bool IsBlank(const BaseProtocol& row, const TableColumn& column) {
    switch (column.type) {
        case ColumnType::Int: return row.Field<int32_t>(column) == 0;
        case ColumnType::Float: return row.Field<float>(column) == 0;
        case ColumnType::String: return row.Field<std::string>(column).empty();
        case ColumnType::Bool: return !row.Field<bool>(column);
    }
    return true;
}

template <class T>
void Copy(std::string_view values, const std::vector<BaseProtocol*>& rows, const TableColumn& column) {
    // A value is taken for a null row too. Otherwise the rows after it would get the values of
    // their neighbours.
    for (BaseProtocol* row : rows) {
        T value{};
        Take(values, value);
        if (row) row->Field<T>(column) = value;
    }
}

}  // namespace

std::string PackTable(const std::vector<std::unique_ptr<BaseProtocol>>& rows) {
    std::string packed(mark);
    Put(packed, uint32_t(rows.size()));
    // The first column stays even if it is blank in every row, because Read demands the ids there.
    // A later one is dropped when no row sets it; its fields then keep the value they have before
    // Fill.
    std::vector<TableColumn> used;
    if (!rows.empty())
        for (const TableColumn& column : rows.front()->Columns())
            if (used.empty() ||
                std::any_of(rows.begin(), rows.end(), [&](auto& row) { return !IsBlank(*row, column); }))
                used.push_back(column);
    Put(packed, uint32_t(used.size()));
    for (const TableColumn& column : used) {
        PutText(packed, column.name);
        Put(packed, column.type);
        for (auto& row : rows) {
            // Field<char> gives the address of the field's first byte, from which the raw bytes
            // are copied.
            if (column.type == ColumnType::String) PutText(packed, row->Field<std::string>(column));
            else packed.append(&row->Field<char>(column), sizes[int(column.type)]);
        }
    }
    return packed;
}

PackedTable::PackedTable(std::string name, std::string_view bytes) : name(std::move(name)) {
    if (Read(bytes)) return;
    // The parameter of the same name has been moved from, so the member has to be named.
    Log::Error("The table " + this->name + " is damaged and stays empty.");
    // Read may fail after some columns were added. Without this, Fill would still hand those out.
    ids.clear(), columns.clear();
}

bool PackedTable::Read(std::string_view bytes) {
    if (!bytes.starts_with(mark)) return false;
    bytes.remove_prefix(mark.size());
    uint32_t rowCount = 0, columnCount = 0;
    if (!Take(bytes, rowCount) || !Take(bytes, columnCount) || rowCount > mostRows) return false;
    // A table without rows is valid, whatever columns it names.
    if (rowCount == 0) return true;

    for (uint32_t i = 0; i < columnCount; ++i) {
        Column column;
        // The type is checked before it serves as an index into sizes.
        if (!TakeText(bytes, column.name) || !Take(bytes, column.type) || column.type > ColumnType::Bool) return false;
        std::string_view start = bytes, text;
        if (column.type == ColumnType::String) {
            for (uint32_t row = 0; row < rowCount; ++row)
                if (!TakeText(bytes, text)) return false;
        } else {
            size_t size = rowCount * sizes[int(column.type)];
            if (bytes.size() < size) return false;
            bytes.remove_prefix(size);
        }
        // The view spans what was consumed: with 100 bytes at the start and 88 left, the column
        // has 12, which is three whole numbers.
        column.values = start.substr(0, start.size() - bytes.size());
        columns.push_back(column);
    }
    if (columns.empty() || columns.front().name != "id" || columns.front().type != ColumnType::Int) return false;
    ids.resize(rowCount);
    std::memcpy(ids.data(), columns.front().values.data(), columns.front().values.size());
    return true;
}

void PackedTable::Fill(const std::vector<BaseProtocol*>& rows) const {
    // The first row that exists stands for the rest, as they are of one class.
    auto first = std::find_if(rows.begin(), rows.end(), [](BaseProtocol* row) { return row != nullptr; });
    if (first == rows.end()) return;
    auto known = (*first)->Columns();
    for (const Column& column : columns) {
        auto found =
            std::find_if(known.begin(), known.end(), [&](const TableColumn& own) { return column.name == own.name; });
        if (found == known.end() || found->type != column.type) {
            Log::Error("The table " + name +
                       (found == known.end() ? " has an unknown column " : " has a column of another type: ") +
                       std::string(column.name) + "; it is left out.");
            continue;
        }
        // The view is a copy that shrinks as values are taken, so Fill can run again on the same
        // table.
        std::string_view values = column.values, text;
        switch (column.type) {
            case ColumnType::Int: Copy<int32_t>(values, rows, *found); break;
            case ColumnType::Float: Copy<float>(values, rows, *found); break;
            case ColumnType::Bool: Copy<bool>(values, rows, *found); break;
            case ColumnType::String:
                // The text is taken before the row is tested, so that a null row uses up its text
                // as well.
                for (BaseProtocol* row : rows)
                    if (TakeText(values, text) && row) row->Field<std::string>(*found) = text;
                break;
        }
    }
}

// What every table row can say of itself, whatever its table.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

enum class ColumnType : uint8_t { Int, Float, String, Bool };

struct TableColumn {
    const char* name;
    ColumnType type;
    uint16_t offset;  ///< of the field in its row
};

class BaseProtocol {
public:
    virtual ~BaseProtocol() = default;

    virtual std::span<const TableColumn> Columns() const = 0;
    /// Name and type of each column, the types being "int", "float", "string" and "bool".
    std::vector<std::array<std::string, 2>> GetOrder() const;

    /// For readers that walk over columns; 0 is the id. Throws when there is no such column of whole numbers.
    int32_t IntAt(int column) const;

    template <class T>
    T& Field(const TableColumn& column) {
        return *reinterpret_cast<T*>(reinterpret_cast<char*>(this) + column.offset);
    }
    template <class T>
    const T& Field(const TableColumn& column) const {
        return const_cast<BaseProtocol*>(this)->Field<T>(column);
    }
};

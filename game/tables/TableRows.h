// The row classes of all tables: `row.m_carLevel` and, the same as an operation, `row.carLevel()`. Costly to compile;
// include it only where rows are read. `TableNames.h` declares the classes for everybody else.
#pragma once

#include "game/tables/BaseProtocol.h"

#define TABLE(table, isForScripts)      \
    struct table final : BaseProtocol { \
        std::span<const TableColumn> Columns() const override;
#define I(column)           \
    int32_t m_##column = 0; \
    int32_t& column() { return m_##column; }
#define F(column)         \
    float m_##column = 0; \
    float& column() { return m_##column; }
#define S(column)           \
    std::string m_##column; \
    std::string& column() { return m_##column; }
#define B(column)            \
    bool m_##column = false; \
    bool& column() { return m_##column; }
#define END(table) \
    }              \
    ;
#include "game/tables/tables.def"

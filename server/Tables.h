// The game's tables, as far as the servers need them: prices, prizes, what a car can do.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Container;
}

/// One row; a column that it leaves out is 0, or empty.
class TableRow {
public:
    explicit TableRow(std::shared_ptr<engine::Container> columns) : columns(std::move(columns)) {}
    int64_t Number(const std::string& column) const;
    double Real(const std::string& column) const;
    std::string Text(const std::string& column) const;
    std::vector<int64_t> Numbers(const std::string& column, char separator = ';') const;  ///< of a text such as "1;2;3"
    std::map<std::string, int64_t> AllNumbers() const;                                    ///< by column

private:
    std::shared_ptr<engine::Container> columns;
};

class Tables {
public:
    explicit Tables(std::string contentFolder) : contentFolder(std::move(contentFolder)) {}
    /// Read at the first use; empty when there is no such table.
    const std::vector<TableRow>& Rows(const std::string& table);
    const TableRow* Find(const std::string& table, int64_t id);  ///< null when there is none

private:
    std::string contentFolder;
    std::map<std::string, std::vector<TableRow>> tables;
};

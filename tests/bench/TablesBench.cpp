// All tables with 2,000 rows each, from their packed bytes into the store's rows.
#include <benchmark/benchmark.h>

#include "game/core/Game.h"
#include "game/tables/PackedTable.h"
#include "game/tables/TableRows.h"

namespace {

constexpr int rowCount = 2000;

// Makes rows numbered 1 to rowCount, fills their Int, Float and String columns from that number,
// and packs them. Columns of other types keep the value the row was made with.
template <class Row>
std::string Packed() {
    std::vector<std::unique_ptr<BaseProtocol>> rows;
    for (int id = 1; id <= rowCount; ++id) {
        auto row = std::make_unique<Row>();
        for (const TableColumn& column : row->Columns()) {
            if (column.type == ColumnType::Int) row->template Field<int32_t>(column) = id;
            if (column.type == ColumnType::Float) row->template Field<float>(column) = float(id);
            if (column.type == ColumnType::String)
                row->template Field<std::string>(column) = "海湾 " + std::to_string(id);
        }
        rows.push_back(std::move(row));
    }
    return PackTable(rows);
}

template <class Row>
void Load(const std::string& bytes) {
    PackedTable packed("bench", bytes);
    OrderedMap<int32_t, Row> table;
    std::vector<BaseProtocol*> rows;
    // Fill writes through these pointers after the last insertion, so OrderedMap must keep a row
    // at its address while later ids are added.
    for (int32_t id : packed.Ids()) rows.push_back(&table[id]);
    packed.Fill(rows);
    benchmark::DoNotOptimize(rows.data());
}

void LoadAllTables(benchmark::State& bench) {
    // Each TABLE entry becomes its packed bytes and the matching Load, while the column macros
    // expand to nothing. Packing happens here, once, outside the timed loop.
    std::vector<std::pair<std::string, void (*)(const std::string&)>> tables = {
#define TABLE(table, isForScripts) {Packed<table>(), Load<table>},
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"
    };
    for (auto _ : bench)
        for (auto& [bytes, load] : tables) load(bytes);
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

}  // namespace

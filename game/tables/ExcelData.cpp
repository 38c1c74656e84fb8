#include "game/tables/ExcelData.h"

#include "game/core/AssetManager.h"
#include "game/tables/PackedTable.h"
#include "game/tables/TableRows.h"

namespace {

constexpr const char* dataBundle = "data";

struct TableEntry {
    const char* name;
    BaseProtocol* (*add)(ExcelData& store, int32_t id);  ///< null when the id is there already
};

template <class Row>
BaseProtocol* AddRow(OrderedMap<int32_t, Row>& table, int32_t id) {
    return table.Add(id, Row()) ? table.Find(id) : nullptr;
}

#define TABLE(table, isForScripts) {#table, [](ExcelData& store, int32_t id) { return AddRow(store.table##Dic, id); }},
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
const TableEntry tables[] = {
#include "game/tables/tables.def"
};
constexpr int excelDatasNum = int(std::size(tables));

void FillTable(ExcelData& store, const TableEntry& table, const std::string& bytes) {
    PackedTable packed(table.name, bytes);
    std::vector<BaseProtocol*> rows;
    rows.reserve(packed.Ids().size());
    for (int32_t id : packed.Ids()) {
        rows.push_back(table.add(store, id));
        if (!rows.back())
            Log::Error(std::string("The table ") + table.name + " repeats the id " + std::to_string(id) +
                       "; its first row stays.");
    }
    packed.Fill(rows);
}

}  // namespace

ExcelData::ExcelData()
    :
#define TABLE(table, isForScripts) table##Dic(*new OrderedMap<int32_t, table>),
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"
      hasInit(false) {
}

ExcelData* ExcelData::Instance() {
    static auto* m_Instance = new ExcelData;  // rows are read until the program's very end
    return m_Instance;
}

Routine ExcelData::LoadData() {
    if (hasInit) co_return;
    nCurrentNum = 0;
    for (const TableEntry& table : tables)
        AssetManager::LoadAssetAsync<TextAsset>(dataBundle, table.name,
                                                [this, &table](const std::string&, std::shared_ptr<TextAsset> asset) {
                                                    ++nCurrentNum;
                                                    if (asset) FillTable(*this, table, asset->bytes);
                                                });
    co_await Until([this] { return nCurrentNum == excelDatasNum; });
    AssetManager::UnLoadAssetBundle(dataBundle);
    hasInit = true;
}

// The game's tables. Loaded once during start-up; from then on everybody reads rows here and nobody changes them:
//
//     if (const carData* row = ExcelData::Instance()->carDataDic.Find(carId)) ...
//     for (auto& [id, row] : ExcelData::Instance()->stageDataDic) ...       // in the order of the table
//
// Reading rows needs game/tables/TableRows.h as well.
#pragma once

#include <cstdint>
#include <memory>

#include "game/core/Game.h"
#include "game/tables/TableNames.h"

class ExcelData {
public:
    static void Describe(ClassDescription<ExcelData>& about);

    static ExcelData* Instance();

    /// Fills all tables; a missing or damaged one stays empty and is logged. Loaded tables are left alone.
    Routine LoadData();
    bool HasInit() const { return hasInit; }

    // References: a map costs whoever includes this header nothing until he reads it.
#define TABLE(table, isForScripts) OrderedMap<int32_t, table>& table##Dic;
#define I(column)
#define F(column)
#define S(column)
#define B(column)
#define END(table)
#include "game/tables/tables.def"

private:
    ExcelData();

    bool hasInit;
    int nCurrentNum = 0;  ///< tables whose load has ended, well or not
};

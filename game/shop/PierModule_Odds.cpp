// The chances that a box shows.
#include <algorithm>

#include "game/shop/PierModule.h"
#include "game/shop/ShopModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

// The test for zero avoids a division by zero when no weights were given; the share is then 0.
float Share(int64_t part, int64_t whole) { return whole == 0 ? 0 : float(part) / float(whole); }

// Entries are told apart by name, so two rows with the same name become one entry with the sum of
// their shares.
void AddShare(ProbabilityList& list, const std::string& name, float share) {
    auto found = std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry->_name == name; });
    if (found != list.end()) (*found)->_number += share;
    else list.push_back(std::make_shared<ProbabilityData>(ProbabilityData{share, name}));
}

// The stable sort leaves equal shares in the order in which they were added.
void LikeliestFirst(ProbabilityList& list) {
    std::stable_sort(list.begin(), list.end(), [](auto& a, auto& b) { return a->_number > b->_number; });
}

}  // namespace

// Turns the weights of one row into shares of their common total. An unknown id gives an empty
// object, not null.
std::shared_ptr<ProbabilityInfo> PierModule::GetTypProbability(int probailityID) {
    auto info = std::make_shared<ProbabilityInfo>();
    const ExcelData& tables = *ExcelData::Instance();
    const GoodsClassProbability* row = tables.GoodsClassProbabilityDic.Find(probailityID);
    if (!row) return info;
    std::vector<std::vector<int>> weights;  // by type, then by sub-type
    int64_t total = 0;
    // The order matters: a text's place in this list, from 1 to 5, is the type's id below.
    for (const std::string* text :
         {&row->m_part, &row->m_consumables, &row->m_gift, &row->m_property, &row->m_materials}) {
        // A type that takes no part still adds an empty list, so that the ids of those after it
        // don't shift.
        bool takesPart = *text != "-1" && *text != "0";
        weights.push_back(takesPart ? ShopModule::StringSplitBySymbol(*text, ';') : std::vector<int>());
        for (int weight : weights.back()) total += weight;
    }
    for (int typeId = 0; const std::vector<int>& ofType : weights) {
        const propTypesData* type = tables.propTypesDataDic.Find(++typeId);
        if (!type || ofType.empty()) continue;
        int64_t sum = 0;
        // A weight's place in its text is the sub-type's id, from 1. If "0;30;70" is the sole text
        // in use, sub-types 2 and 3 get 0.3 and 0.7, and their type gets 1.
        for (int subTypeId = 0; int weight : ofType) {
            const propSubTypeData* subType = tables.propSubTypeDataDic.Find(++subTypeId);
            sum += weight;
            if (!subType || weight <= 0 || total <= 0) continue;
            AddShare(info->_subProbabilityList, subType->m_name, Share(weight, total));
            info->_propProbabilityDic.Add(subType->m_name, GetPropProbability(subTypeId));
        }
        AddShare(info->_typeProbabilityList, type->m_name, Share(sum, total));
    }
    LikeliestFirst(info->_typeProbabilityList);
    LikeliestFirst(info->_subProbabilityList);
    return info;
}

/// Over all boxes: an item's chance within its sub-type is the same everywhere.
ProbabilityList PierModule::GetPropProbability(int subType) {
    struct Prize {
        const propItemData* item;
        int weight;
    };
    std::vector<Prize> prizes;
    int64_t total = 0;
    for (auto& [id, row] : ExcelData::Instance()->pierCommodityDataDic) {
        const propItemData* item = ExcelData::Instance()->propItemDataDic.Find(row.m_rootID);
        // Prizes that are switched off or of another sub-type are left out of the total too, so
        // weights 1 and 3 give 0.25 and 0.75.
        if (row.m_canPutaway != 1 || !item || item->m_subType != subType) continue;
        prizes.push_back({item, row.m_weight});
        total += row.m_weight;
    }
    std::stable_sort(prizes.begin(), prizes.end(),
                     [](const Prize& a, const Prize& b) { return a.item->m_quality < b.item->m_quality; });
    ProbabilityList list;
    for (const Prize& prize : prizes) AddShare(list, prize.item->m_name, Share(prize.weight, total));
    return list;
}

#include "game/shop/SellConditionModule.h"

#include <algorithm>
#include <climits>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/player/PlayerInfo.h"
#include "game/shop/ShopModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "messages/goods.pb.h"

using namespace ClientMessage;

void BaseCondition::Describe(ClassDescription<BaseCondition>& about) {
    about.ForScripts();
    about.State("_conditionTypeID", &BaseCondition::_conditionTypeID);
    about.State("_consumeDataList", &BaseCondition::_consumeDataList);
    about.Operation("IsSatisfy", &BaseCondition::IsSatisfy);
}

template <class Condition>
static void DescribeKind(ClassDescription<Condition>& about) {
    about.template Base<BaseCondition>();
    about.ForScripts();
}
void LevelCondition::Describe(ClassDescription<LevelCondition>& about) { DescribeKind(about); }
void GoldCondition::Describe(ClassDescription<GoldCondition>& about) { DescribeKind(about); }
void CouponCondition::Describe(ClassDescription<CouponCondition>& about) { DescribeKind(about); }
void FreeCondition::Describe(ClassDescription<FreeCondition>& about) { DescribeKind(about); }

void ConditionData::Describe(ClassDescription<ConditionData>& about) {
    about.ForScripts();
    about.State("_ConditionDic", &ConditionData::_ConditionDic);
    about.State("_PriorityID", &ConditionData::_PriorityID);
    about.State("_IsPriority", &ConditionData::_IsPriority);
}

void SellConditionModule::Describe(ClassDescription<SellConditionModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("Init", &SellConditionModule::Init);
    about.Operation("GetAllSellCondition", &SellConditionModule::GetAllSellCondition);
    about.Operation("GetSellConditionData", &SellConditionModule::GetSellConditionData);
    about.Operation("GetSellConditionDataFirstCurrency", &SellConditionModule::GetSellConditionDataFirstCurrency);
}

static int LeftOf(Enum_Person_Prop owned, int num, int price) {
    int64_t left = int64_t(PlayerInfo::GetPersonPropValue(owned)) - int64_t(num) * price;
    return int(std::clamp<int64_t>(left, INT_MIN, INT_MAX));
}
int GoldCondition::IsSatisfy(int num) const { return LeftOf(EN_PERSON_PROP_MONEY, num, _consumeDataList.at(0)); }
int CouponCondition::IsSatisfy(int num) const { return LeftOf(EN_PERSON_PROP_TICKET, num, _consumeDataList.at(0)); }

int LevelCondition::IsSatisfy(int /*num*/) const {
    int level = int(PlayerInfo::GetPersonPropValue(EN_PERSON_PROP_LEVEL));
    int lowest = _consumeDataList.at(0), highest = _consumeDataList.at(1);
    return level < lowest ? level - lowest : std::max(0, level - highest);
}

namespace {

/// Null for a kind that this client doesn't know.
std::shared_ptr<BaseCondition> MakeCondition(ConditionType kind) {
    std::shared_ptr<BaseCondition> condition;
    switch (kind) {
        case ConditionType::Level: condition = std::make_shared<LevelCondition>(); break;
        case ConditionType::Gold: condition = std::make_shared<GoldCondition>(); break;
        case ConditionType::Coupon: condition = std::make_shared<CouponCondition>(); break;
        case ConditionType::Free: condition = std::make_shared<FreeCondition>(); break;
    }
    if (condition) condition->_conditionTypeID = kind;
    return condition;
}

/// Null, with a log line, for what can't be read.
std::shared_ptr<BaseCondition> ReadCondition(const std::string& text) {
    auto pieces = Split(text, '&');
    if (pieces.size() > 1) {
        auto condition = MakeCondition(ConditionType(ParseInt(pieces[0]).value_or(0)));
        if (!condition) return nullptr;
        bool isRange = condition->_conditionTypeID == ConditionType::Level;
        if (isRange) condition->_consumeDataList = ShopModule::StringSplitBySymbol(pieces[1], ';');
        else condition->_consumeDataList = {int(ParseInt(pieces[1]).value_or(0))};
        if (!isRange || condition->_consumeDataList.size() >= 2) return condition;
    }
    if (!text.empty()) Log::Error("The sale condition \"" + text + "\" can't be read and is left out");
    return nullptr;
}

}  // namespace

std::shared_ptr<ConditionData> SellConditionModule::GetBigCondition(const std::string& bigConditionString,
                                                                    int _PriorityID) {
    auto data = std::make_shared<ConditionData>();
    for (const std::string& group : Split(bigConditionString, '#')) {
        ConditionData::Group& conditions = data->_ConditionDic[int(data->_ConditionDic.Count()) + 1];
        for (const std::string& piece : Split(group, '+'))
            if (auto condition = ReadCondition(piece)) conditions.Add(int(condition->_conditionTypeID), condition);
    }
    data->_IsPriority = _PriorityID != 0 && data->_ConditionDic.Contains(_PriorityID);
    if (data->_IsPriority) data->_PriorityID = _PriorityID;
    return data;
}

void SellConditionModule::Init() {
    _AllSellCondition.Clear();
    for (auto& [id, row] : ExcelData::Instance()->comboConditionDataDic)
        _AllSellCondition.Add(id, GetBigCondition(row.m_conditionGroup, row.m_priorityIndex));
}

std::shared_ptr<ConditionData> SellConditionModule::GetSellConditionData(int id) const {
    auto found = _AllSellCondition.Find(id);
    return found ? *found : nullptr;
}

std::shared_ptr<BaseCondition> SellConditionModule::GetSellConditionDataFirstCurrency(int id, int idx) const {
    auto data = GetSellConditionData(id);
    if (!data) return Log::Error("id:" + ToText(id) + "不存在"), nullptr;
    const ConditionData::Group* group = data->_ConditionDic.Find(idx);
    return group && !group->IsEmpty() ? group->begin()->second : nullptr;
}

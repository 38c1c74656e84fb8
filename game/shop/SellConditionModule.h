// What a player must have or be to get something in the shops. The table writes it as text: groups "#", in them
// conditions "+", each a kind and its value: "1&10;20+2&500#3&50" is level 10 to 20 and 500 coins, or 50 tickets.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

enum class ConditionType { Level = 1, Gold = 2, Coupon = 3, Free = 888 };

struct BaseCondition {
    static void Describe(ClassDescription<BaseCondition>& about);
    virtual ~BaseCondition() = default;
    /// For money and tickets what is left after paying for `num`, below 0 what is missing; for the level 0, or how far it
    /// is out of range.
    virtual int IsSatisfy(int /*num*/) const { return 0; }

    ConditionType _conditionTypeID = ConditionType::Free;
    std::vector<int> _consumeDataList;  ///< lowest and highest level, or the price of one
};
struct LevelCondition final : BaseCondition {
    static void Describe(ClassDescription<LevelCondition>& about);
    int IsSatisfy(int num) const override;
};
struct GoldCondition final : BaseCondition {
    static void Describe(ClassDescription<GoldCondition>& about);
    int IsSatisfy(int num) const override;
};
struct CouponCondition final : BaseCondition {
    static void Describe(ClassDescription<CouponCondition>& about);
    int IsSatisfy(int num) const override;
};
struct FreeCondition final : BaseCondition {
    static void Describe(ClassDescription<FreeCondition>& about);
};

struct ConditionData {
    static void Describe(ClassDescription<ConditionData>& about);
    using Group = OrderedMap<int, std::shared_ptr<BaseCondition>>;  ///< by kind
    OrderedMap<int, Group> _ConditionDic;                           ///< from 1
    int _PriorityID = 0;                                            ///< the group that counts first; 0 for none
    bool _IsPriority = false;
};

class SellConditionModule final : public Singleton<SellConditionModule> {
public:
    static void Describe(ClassDescription<SellConditionModule>& about);
    void Init();
    const OrderedMap<int, std::shared_ptr<ConditionData>>& GetAllSellCondition() const { return _AllSellCondition; }
    std::shared_ptr<ConditionData> GetSellConditionData(int id) const;  ///< null when there is none
    std::shared_ptr<BaseCondition> GetSellConditionDataFirstCurrency(int id, int idx) const;
    static std::shared_ptr<ConditionData> GetBigCondition(const std::string& bigConditionString, int _PriorityID);

private:
    OrderedMap<int, std::shared_ptr<ConditionData>> _AllSellCondition;
};

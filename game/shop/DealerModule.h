// The dealer: shelves of goods for money or tickets. A shelf sells what its table row lists, or what the server chooses
// for a day. The module keeps what the server tells and has the panel redraw; what is bought, the panel's script asks for.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Singleton.h"
#include "game/net/NetMsg.h"
#include "game/shop/AccessChannel.h"
#include "game/shop/SaleLimits.h"
#include "game/shop/ServerValues.h"
#include "game/tables/TableNames.h"

struct DealerCommodity : SalePeriod {
    static void Describe(ClassDescription<DealerCommodity>& about);
    void SetUpdataDealerCommodityData(uint32_t id, uint32_t value) { _updataDealerCommodityDataArray.Set(id, value); }
    int GetUpdataDealerCommodityData(uint32_t id) const { return int(_updataDealerCommodityDataArray.Get(id)); }
    void CountBought();  ///< anew from the server's values

    const dealerCommodityData* _commodityData = nullptr;
    const propItemData* _propItemData = nullptr;      ///< null when the item table lacks it
    int _haveBuyNum = 0, _remainNum = 0;              ///< by the player; how many he may still buy
    ServerValues<3> _updataDealerCommodityDataArray;  ///< by Enum_DealerCommodityProp
};

struct DealerShelfData : LevelRange {
    static void Describe(ClassDescription<DealerShelfData>& about);
    void SetDealerUpdateDataArray(uint32_t id, uint32_t value) { _dealerUpdateDataArray.Set(id, value); }
    uint32_t GetDealerUpdateDataByIdx(uint32_t id) const;
    void CountRefreshes();  ///< anew from the server's values

    int _id = 0;
    std::string _name;  ///< tag of its text
    int _isPutaway = 0, _priority = 0;
    int _canRefresh = 0;                          ///< 0: sells what the table lists; 1: what the server sends
    int _resetMaxNum = 0, _remainRefreshNum = 0;  ///< refreshes that the player may ask for, in all and still
    int _resetType = 0;  ///< refreshed every period since the world opened (0) or since the last time (1)
    int _resetTime = 0;  ///< that period, s
    OrderedMap<int, int> _resetConditionDic;  ///< what a refresh costs: kind of condition, amount
    int _canRefreshCommodityNum = 0, _isFreeze = 0;
    int _isRetain = 0, _retainTime = 0;  ///< s for which nothing is refreshed
    /// By commodity, or by place from 0 on a shelf that the server fills.
    OrderedMap<int, std::shared_ptr<DealerCommodity>> _dealerCommodityDic;
    ServerValues<5> _dealerUpdateDataArray;  ///< by Enum_DealerShelfProp
};

class DealerModule final : public Singleton<DealerModule> {
public:
    using Shelves = OrderedMap<int, std::shared_ptr<DealerShelfData>>;
    static void Describe(ClassDescription<DealerModule>& about);

    void Init();
    void RegisterNetmsgFunc();  ///< once in a run
    void ClearModule();         ///< at logout

    const Shelves& GetAllDealerShelfData() const { return _DealerShelfDataDic; }     ///< by priority
    std::shared_ptr<DealerCommodity> GetCommodityDataByID(int id) const;             ///< a new one; null without a row
    int GetRefreshTime(const std::shared_ptr<DealerShelfData>& currentShelf) const;  ///< s until the shelf changes
    static OrderedMap<int, int> SetResetCondition(const std::string& resetCondition);  ///< "2;100+3;20"

    /// Adds the shelves that may ever sell the car. Leaves its items in ShopModule::needFromShopModuleGetPropList.
    void CanGetCheckedCarByDealerShelfID(int carID, AccessChannels& currentAccessChannel);
    static void GetDealerCommodityIDByPropID(const std::vector<const propItemData*>& propList,
                                             std::vector<int>& dealerCommodityIDList);

private:
    void InitDealerShelf();
    void InitDealerShelfDataDicByExcel();
    void UpdateDealerShelf(const NetMsgPtr& msg);
    void UpdateCommodityData(const NetMsgPtr& msg);
    void OnDealerShelfPropData(const NetMsgPtr& msg);

    Shelves _DealerShelfDataDic;
    Shelves _DealerShelfDataDicByExcel;  ///< the same shelves with everything that they may ever sell
    bool _finishRegisterNetmsgFunc = false;
};

// The bank: shelves of tickets, gifts and welfare that a player can have a certain number of times.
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

struct BankCommodity : SalePeriod {
    static void Describe(ClassDescription<BankCommodity>& about);
    int GetUpdateBankCommodityByID(uint32_t id) const;

    const bankCommodityData* m_commodityData = nullptr;
    const propItemData* m_propData = nullptr;      ///< null when the item table lacks it
    ServerValues<4> updateBankCommodityDataArray;  ///< by Enum_BankCommodityProp
};

struct BankShelf : LevelRange {
    static void Describe(ClassDescription<BankShelf>& about);
    const bankShelfData* m_shelfData = nullptr;
    OrderedMap<int, std::shared_ptr<BankCommodity>> m_bankCommodityDic;
};

class BankModule final : public Singleton<BankModule> {
public:
    using Shelves = OrderedMap<int, std::shared_ptr<BankShelf>>;
    static void Describe(ClassDescription<BankModule>& about);

    void Init();
    void ClearModule();  ///< at logout

    const Shelves& GetAllBankShelfData() const { return _BankShelfDataDic; }
    std::shared_ptr<BankShelf> GetBankShelfDataByID(int id) const;  ///< null when there is none

    /// Adds the shelves that sell one of ShopModule::needFromShopModuleGetPropList; the car's number isn't read.
    void CanGetCheckedCarByBackShelfID(int carID, AccessChannels& currentAccessChannel);

private:
    void InitBanckShelf();
    static std::shared_ptr<BankCommodity> SetBackCommodityData(int commodityID);
    void UpdateBankShelf(const NetMsgPtr& msg);

    Shelves _BankShelfDataDic;
    bool isRegistered = false;
};

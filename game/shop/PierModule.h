// The pier: shelves of boxes from which one draws. A box (container) holds prizes (commodities) by weight; the server
// draws, this module knows what is in there and what the chances are.
//
// Its bodies lie in two sources: PierModule.cpp and PierModule_Odds.cpp.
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

struct ProbabilityData {
    static void Describe(ClassDescription<ProbabilityData>& about);
    float _number = 0;  ///< share, 0 to 1
    std::string _name;
};
using ProbabilityList = std::vector<std::shared_ptr<ProbabilityData>>;

/// The chances of a box: for each kind of item, for each sub-type, and for the items within a sub-type.
struct ProbabilityInfo {
    static void Describe(ClassDescription<ProbabilityInfo>& about);
    ProbabilityList _typeProbabilityList, _subProbabilityList;  ///< the likeliest first
    OrderedMap<std::string, ProbabilityList> _propProbabilityDic;
};

struct PierCommodity {
    static void Describe(ClassDescription<PierCommodity>& about);
    const pierCommodityData* _commodityData = nullptr;
    const propItemData* _propItemData = nullptr;
};

struct PierContainer : LevelRange, SalePeriod {
    static void Describe(ClassDescription<PierContainer>& about);
    int GetUpdatePierContainerList(uint32_t id) const { return int(updatePierContainerList.Get(id, "下标超出索引值")); }

    const pierContainerData* _containerData = nullptr;
    std::vector<int> _commodityDataIDList;
    OrderedMap<int, std::shared_ptr<PierCommodity>> _commodityDataDic;  ///< those that can be drawn
    std::shared_ptr<ProbabilityInfo> _probabilityInfo = std::make_shared<ProbabilityInfo>();
    ServerValues<4> updatePierContainerList;  ///< by Enum_PierContainerProp
};

struct PierShelfData {
    static void Describe(ClassDescription<PierShelfData>& about);
    int _id = 0;
    std::string _name;
    std::vector<int> _containerIDList;
    OrderedMap<int, std::shared_ptr<PierContainer>> _containerDic;  ///< those on sale
    ServerValues<1> _updatePierShelfDataList;                       ///< by Enum_PierShelfProp
};

class PierModule final : public Singleton<PierModule> {
public:
    using Shelves = OrderedMap<int, std::shared_ptr<PierShelfData>>;
    static void Describe(ClassDescription<PierModule>& about);

    void Init();
    void RegisterNetmsgFunc();  ///< once in a run
    void ClearModule();         ///< at logout

    // finding things; null, with a log line, when there is none
    const Shelves& GetAllPierShelfData() const { return _allPierShelfDataDic; }
    std::shared_ptr<PierShelfData> GetPierShelfDataByID(int shelfID) const;
    std::shared_ptr<PierContainer> GetPierContainerDataByID(int shelfID, int pierContainerID) const;
    static std::shared_ptr<PierCommodity> GetPierGoodsDataByID(const std::shared_ptr<PierContainer>& currentContainer,
                                                               int id);

    // figures for the panel
    using Commodities = std::vector<std::shared_ptr<PierCommodity>>;
    static OrderedMap<const propItemData*, int> CalculatePierRecord(const Commodities& CommodityList);  ///< in all
    /// For each item that can be drawn: 1, and the most that one draw gives.
    static OrderedMap<const propItemData*, std::vector<int>> GetCurrentContainerAllPierCommodityDataDic(
        const std::shared_ptr<PierContainer>& currentContainer);
    static std::shared_ptr<ProbabilityInfo> GetTypProbability(int probailityID);

    /// Adds the boxes that hold one of ShopModule::needFromShopModuleGetPropList, as the dealer left it; the car's number
    /// isn't read.
    void CanGetCheckedCarByPierShelfID(int carID, AccessChannels& currentAccessChannel);
    static void GetPierCommodityIDByPropID(const std::vector<const propItemData*>& propList,
                                           std::vector<int>& pierCommodityIDList);

private:
    void SetPierShelf();
    static std::shared_ptr<PierContainer> SetPierContainer(const pierContainerData& row);
    static std::shared_ptr<PierCommodity> SetPierCommodity(int pierCommodityID);
    static ProbabilityList GetPropProbability(int subType);
    void UpdatePierShelfData(const NetMsgPtr& msg);
    void UpdatePierContainerData(const NetMsgPtr& msg);

    Shelves _allPierShelfDataDic;
    bool isRegistered = false;
};

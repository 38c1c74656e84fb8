// What the views of parts show for the car that stands in the garage: which slots it has and what is fitted there, what
// the player could fit instead, three sets kept for later, and what can be fed to a part to raise its level.
//
// Its bodies lie in two sources: CarRefitModule.cpp (the lists) and CarRefitModule_Levels.cpp (what a level does).
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/player/PropItemInfo.h"

namespace engine {
struct Value;
}

/// One entry of a list of parts. Each piece of a pile has its own; all of them share the item.
struct CarRefitPropInfo {
    static void Describe(ClassDescription<CarRefitPropInfo>& about);

    std::shared_ptr<PropItemInfo> propItemInfo = std::make_shared<PropItemInfo>();
    bool isUsed = false;                                                           ///< fitted to a car
    std::string carId;                                                             ///< that car
    float speedAdd = 0, accAdd = 0, steerAdd = 0, jetAdd = 0, performanceAdd = 0;  ///< on the car in the garage
};

class CarRefitModule final : public Singleton<CarRefitModule> {
public:
    using Entry = std::shared_ptr<CarRefitPropInfo>;
    using Entries = std::vector<Entry>;

    static void Describe(ClassDescription<CarRefitModule>& about);
    static constexpr int SizeOfPart = 15, SizeOfPreInstall = 3;
    using Slots = std::array<Entry, SizeOfPart>;

    // life; a view begins and ends in pairs
    void InitCarRefitModule();
    void Destroy() { UnRegistEvent(); }
    void RegisterEvent();  ///< hears from the storage; twice is heard twice
    void UnRegistEvent();
    void UpdateOwnedRefitPropList(std::shared_ptr<PropItemInfo> item, Prop_Operate_Package operation);

    // taking in what has changed
    void Reset();  ///< another car is shown, or its parts have changed
    void ResetCurrentCarInfo();
    void ResetRefitDatas();
    void ResetRefitedData();
    void ResetRefitPreInstallData();

    // the car's slots, from 0
    uint32_t GetPropEidBy_Part(int part) const;  ///< fitted item; 0: none
    uint32_t GetPreInstallPropEidBy_GroupIdxAndPart(int group, int part) const;
    void SetPreInstallPropEid(int group, int part, uint32_t eid);  ///< as the server keeps it; `Reset` shows it
    Entry GetPropInfoByPart(int part) const;                       ///< fitted entry
    Entry GetPropInforByIndex(int part, int index) const;
    /// -1: the car has no such slot; above 0: the player's level that opens it; -2: something is fitted; 0: free.
    int GetPartState(int part) const;
    void SavePreInstallRifitInfo(int group);  ///< keeps what is fitted now as that set

    // raising a part's level
    void ResetRefitUpgradeMatList(int upgradePropPdbId, bool useUpgradeMat, bool useRefitProp);
    void SortRefitUpgradeMatList() { Sort(refitUpgradeMatList); }
    static int MaxRefitLv();
    static int GetPropLv(int exp);  ///< the level that this experience reaches
    static float GetLvRefitFieldChangeRatio(int lv);
    /// From the table's values on, so that scaling twice changes nothing.
    void CalcRefitPropUpgradeFields(carRefitPropData& copy, float ratio) const;
    Entry CalcOneUpgradeCopyRefitData(const Entry& entry, int lv) const;  ///< how it would be at that level
    static void CopyValue(const Value& origin, const Value& target);      ///< fields of the same name

    int sortType = 0;  ///< the gain that orders the lists: 0 speed, 1 acceleration, 2 nitro, 3 handling
    bool reverse = false;
    bool IsShowUsedItems = false;                                              ///< for the views
    OrderedMap<int, Entries> refitItemDatas;                                   ///< by slot, what fits there
    Entries refitUpgradeMatList;                                               ///< what can be fed to a part
    std::shared_ptr<Slots> refitedItemDatas;                                   ///< what is fitted
    std::array<std::shared_ptr<Slots>, SizeOfPreInstall> preInstallItemDatas;  ///< null: an empty set
    std::vector<int> partStateCfgList;  ///< level that opens each slot; -1: none. Empty for a car without parts
    std::shared_ptr<CarProp> currentCarInfo = std::make_shared<CarProp>();
    /// Columns of a part's row that don't depend on its level.
    std::vector<std::string> upgradeWithoutFieldNames = {
        "m_id", "m_name", "m_type", "m_quality", "m_place", "m_modleRefitPart", "m_modleRefitIndex", "m_description"};

private:
    void AddEquipItemToList(const std::shared_ptr<PropItemInfo>& item, bool isUsed, const std::string& carId,
                            Entries& list) const;
    void ScaleToLevel(PropItemInfo& item) const;
    Entry FittedEntry(uint32_t eid) const;  ///< null when the storage doesn't hold a part of that number
    void Sort(Entries& list) const;
};

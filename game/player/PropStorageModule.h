// The client's copy of what the player owns. The server describes each thing as an entity with numbered properties, and
// packages put entities on numbered places; from both the storage derives the lists that views show:
//
//     auto& storage = *PropStorageModule::instance();
//     for (auto& item : *storage.GetPropListByType(int(PropType::Materials), Prop_Sort_Type::QUALITY_INC)) ...
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/net/NetMsg.h"
#include "game/player/PropItemInfo.h"

namespace ClientMessage {
class MsgPackage_CreatePackageData_Res;
}

class PropStorageModule final : public Singleton<PropStorageModule> {
public:
    using Item = std::shared_ptr<PropItemInfo>;
    using Items = std::vector<Item>;
    using DelegateUpdateEntity = Delegate<Item, Prop_Operate_Package>;  ///< the item may be null

    static void Describe(ClassDescription<PropStorageModule>& about);
    PropStorageModule();
    ~PropStorageModule();

    // life
    void RegisterNetmsgFunc(bool bRegist);
    void InitPropStorageModule();  ///< builds all lists anew; from then on entities are read as they come
    void ClearData();              ///< at logout
    void Destroy();

    // looking things up
    Item GetItemInfo(uint32_t pdbId) const;           ///< listed or not; null when there is none
    uint32_t GetEntityCountByCfgId(int cfgId) const;  ///< over all entities of that item row
    /// Ordered anew only when something has changed; `MAX_PROP_TYPE` is the list of everything. Null when nothing of that
    /// type was ever there. What was handed out before keeps its order.
    std::shared_ptr<Items> GetPropListByType(int propType, Prop_Sort_Type sortType);
    const std::vector<const propTypesData*>& GetPropFlagsList() const { return flagsList; }  ///< the tabs
    const OrderedMap<uint32_t, Item>& GetCountingDownPropItemSet();

    // the lists
    void ResetPropList();
    void AddPropItem(const Item& item, bool checkExist);
    static void AddPropItem(const Item& item, Items& list, bool checkExist);
    void DeletePropItem(const Item& item);
    static void DeletePropItem(uint32_t pdbid, Items& list);

    void RegistEntityUpdateEvent(const DelegateUpdateEntity& listener) { delegateUpdateEntityEvent.Add(listener); }
    void UnRegistEntityUpdateEvent(const DelegateUpdateEntity& listener) { delegateUpdateEntityEvent.Remove(listener); }

    static void RequestUseGoods(uint32_t eidGoods);

    OrderedMap<int, std::shared_ptr<Items>> propItemList;  ///< by item type
    OrderedMap<uint32_t, Item> countingPropItemSet;        ///< what will expire, by entity
    OrderedMap<uint32_t, Item> propItemDic;                ///< listed ones, by entity
    OrderedMap<uint32_t, Item> entityItemDic;              ///< all, by entity
    OrderedMap<int, Prop_Sort_Type> propSortFlag;          ///< how each type's list is ordered
    int MAX_PROP_TYPE = 0;                                 ///< number of item types, and key of the list of everything
    std::vector<const propTypesData*> flagsList;           ///< by id
    OrderedMap<int, const propTypesData*> flagDic;
    bool bInitialized = false;
    DelegateUpdateEntity delegateUpdateEntityEvent;

private:
    using Properties = OrderedMap<uint32_t, uint32_t>;
    using Package = ClientMessage::MsgPackage_CreatePackageData_Res;

    // what the server says
    void ResponseCreateGoods(const NetMsgPtr& msg);
    void ResponseCreateComponents(const NetMsgPtr& msg);
    void ResponseCreateEntityProp(const NetMsgPtr& msg);
    void ResponseUpdateEntityProp(const NetMsgPtr& msg);
    void ResponseDestroyEntity(const NetMsgPtr& msg);
    void ResponseCreatePackage(const NetMsgPtr& msg);
    void ResponseUpdatePackageGood(const NetMsgPtr& msg);
    void ResponseUpdatePackageSize(const NetMsgPtr& msg);

    // from properties to items
    template <class List>
    void AddEntityItem(OrderedMap<uint32_t, Properties>& entities, uint32_t eid, const List& proplist);
    Item ReadEntity(uint32_t eid);  ///< null for an unknown one
    Item PropGoodsMsg2PropItemInfo(uint32_t eid, const Properties& properties);
    Item PropComponentsMsg2PropItemInfo(uint32_t eid, const Properties& properties);
    void UpdateHrefInfo(PropItemInfo& item);
    void AddEnityPropItem(const Item& reading);

    void InitFlagList();
    void InitEntityList();
    void InitDisplayList();
    void ListEntity(uint32_t eid, bool checkExist);
    void ResetSortFlags();

    OrderedMap<uint32_t, Properties> goodsList, componentList;  ///< as received, by entity
    OrderedMap<uint32_t, std::shared_ptr<Package>> packageList;
    OrderedMap<uint32_t, std::vector<PropHrefInfo>> propHrefInfoDic;  ///< by item row
};

/*
 * Finds the ways in which a player can get a car and runs the one that is picked. The car's table
 * row says which kinds of way apply; the managers of chapters and shops, and SignRewardItems for
 * the login rewards, each add their channels to one list. Scripts gather first and then pass
 * GainItem a position in that list, which the module keeps until the next gathering.
 */
#include "game/shop/AccessItemsModule.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/garage/GarageSystem.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/DealerModule.h"
#include "game/shop/PierModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/ui/UIManager.h"

void AccessItemsModule::Describe(ClassDescription<AccessItemsModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.StaticOperation("Destory", &AccessItemsModule::DestoryByScript);
    // Picks the overload that fills the module's own list, the one GainItem reads. It returns a
    // reference, so the next gathering changes what an earlier caller holds.
    about.Operation("GatherCarAccessChannels", [](AccessItemsModule& module, uint32_t car) -> auto& {
        return module.GatherCarAccessChannels(car);
    });
    about.Operation("GainItem", &AccessItemsModule::GainItem);
}

AccessChannels& AccessItemsModule::GatherCarAccessChannels(uint32_t itemId) {
    accessChannels.clear();
    GatherCarAccessChannels(accessChannels, itemId);
    return accessChannels;
}

// Appends without clearing, so a caller can collect into a list of its own. An unknown car adds
// nothing.
void AccessItemsModule::GatherCarAccessChannels(AccessChannels& channels, uint32_t itemId) {
    auto car = GarageSystem::GetCarPropByType(int(itemId));
    const carData* row = car ? ExcelData::Instance()->carDataDic.Find(car->carType) : nullptr;
    if (!row) return;
    int ways = row->m_gainType;
    // The tests are independent, so one car can have several ways; their order here is the order
    // in the list.
    if (ValidChannel(ways, LEVEL_FIRST)) ChapterManager::instance()->FirstSuccessAccess(channels, itemId);
    if (ValidChannel(ways, CHAPTER_BOX)) ChapterManager::instance()->ChapterGiftBoxAccess(channels, itemId);
    if (ValidChannel(ways, SHOP)) {
        DealerModule::instance()->CanGetCheckedCarByDealerShelfID(int(itemId), channels);
        PierModule::instance()->CanGetCheckedCarByPierShelfID(int(itemId), channels);
    }
    if (ValidChannel(ways, SIGN)) SignRewardItems(channels, itemId);
}

void AccessItemsModule::SignRewardItems(AccessChannels& channels, uint32_t itemId) {
    ExcelData& tables = *ExcelData::Instance();
    bool isOpen = GarageSystem::CurSignState >= 1 && GarageSystem::CurSignState <= 7;
    for (int day = 1; day <= int(tables.dailyLoginDataDic.Count()); ++day) {
        const dailyLoginData* reward = tables.dailyLoginDataDic.Find(day);
        const propItemData* item = reward ? tables.propItemDataDic.Find(reward->m_itemid) : nullptr;
        // A negative id is ruled out before the cast, which would turn -1 into 4294967295.
        if (!item || item->m_tableId < 0 || uint32_t(item->m_tableId) != itemId) continue;
        auto channel = std::make_shared<AccessChannel>();
        channel->itemId = itemId;
        channel->accessDes = Phrasebook::Say("第%1天登陆", {ToText(day)});
        // The way is listed even when sign-in is closed, with the reason as its error.
        if (!isOpen) channel->error = "已经错过签到日期！";
        channel->accessItemDelegate = [](uint32_t, std::shared_ptr<AccessChannel>) {
            GarageSystem::instance()->ShowSignRewardUI(false);
            UIManager::instance()->HideUI("AccessChannels");
        };
        channels.push_back(std::move(channel));
    }
}

// The index counts from 0 in the list gathered last; one outside it is ignored.
void AccessItemsModule::GainItem(int index) {
    if (index < 0 || index >= int(accessChannels.size())) return;
    auto channel = accessChannels[size_t(index)];  // its action may gather anew
    channel->accessItemDelegate(channel->itemId, channel);
}

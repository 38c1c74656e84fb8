/*
 * Holds the gained items while their view is open. A caller either hands over a whole list with
 * Init, or adds items one by one with LuaInit and then calls ShowUIAfterLuaInit.
 */
#include "game/ui/AwardMgr.h"

#include "engine/classes/Describe.h"
#include "game/ui/UIManager.h"

void AwardMgr::Describe(ClassDescription<AwardMgr>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &AwardMgr::instance);
    about.Operation("LuaInit", &AwardMgr::LuaInit);
    about.Operation("ShowUIAfterLuaInit", &AwardMgr::ShowUIAfterLuaInit);
}

void AwardMgr::Init(Items items, Delegate<> callback) {
    _itemInforList = std::move(items);
    // Read from the member, as items is empty after the move. The list must not be null.
    _totalItemNum = int(_itemInforList->size());
    ShowView(std::move(callback));
}

void AwardMgr::LuaInit(const std::string& name, int num, const std::string& iconName) {
    _itemInforList->push_back({name, iconName, num, 0});
    ++_totalItemNum;
}

void AwardMgr::ShowUIAfterLuaInit() { ShowView({}); }

void AwardMgr::ShowView(Delegate<> callback) {
    UIManager::instance()->ShowUI(viewName, "ui/common", GameLayer::MASK, true);
    // A callback replaces the closing, so it has to close the view itself.
    oKCallBack = callback ? std::move(callback) : [] { UIManager::instance()->DestroyUI(viewName); };
}

const AwardMgr::ItemInfor* AwardMgr::GetItemInfor(int dataIdx) const {
    // The pointer leads into the list and holds only until that changes.
    return dataIdx >= 0 && size_t(dataIdx) < _itemInforList->size() ? &(*_itemInforList)[dataIdx] : nullptr;
}

void AwardMgr::ClearMoudleData() {
    _totalItemNum = 0;
    _itemInforList->clear();
    oKCallBack = {};
}

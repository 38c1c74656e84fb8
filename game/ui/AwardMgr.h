// Shows any number of gained items in one or two rows, the best of them with an effect.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class AwardMgr final : public Singleton<AwardMgr> {
public:
    static void Describe(ClassDescription<AwardMgr>& about);
    struct ItemInfor {
        std::string sName, sIcon;  ///< icon: a picture of the bundle ui/items
        int nNum = 0;
        int propID = 0;  ///< row of the item table that tells its quality; 0 for none
    };
    using Items = std::shared_ptr<std::vector<ItemInfor>>;
    static constexpr const char* viewName = "AwardPanel";

    /// Keeps the caller's list until the view closes, which empties it. Without a callback a click closes the view.
    void Init(Items items, Delegate<> callback);
    void LuaInit(const std::string& name, int num, const std::string& iconName);  ///< one more item
    void ShowUIAfterLuaInit();

    int TotalItemNum() const { return _totalItemNum; }
    const ItemInfor* GetItemInfor(int dataIdx) const;  ///< null past the end
    void OnClick() { oKCallBack(); }
    void ClearMoudleData();

private:
    void ShowView(Delegate<> callback);

    int _totalItemNum = 0;
    Items _itemInforList = std::make_shared<std::vector<ItemInfor>>();
    Delegate<> oKCallBack;
};

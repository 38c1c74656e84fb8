// Tells the player which items were gained: up to three of them and a button.
#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

class TipsOnGetItems {
public:
    struct ItemInfor {
        std::string sName, sIcon;  ///< icon: a picture of the bundle ui/items
        int nNum = 0;
    };
    static constexpr const char* viewName = "TipsOnGetItemsPanel";

    /// Ignored while other items are showing. Of more than three items the first three are shown.
    static void ShowTips(const std::vector<ItemInfor>& items, Delegate<> okCallback = {}, Delegate<> closeCallback = {});
    static void OnOkCallBack();
    static void OnCloseCallBack();

    static void SetItemInfo(SceneObject& item, const std::string& name, const std::string& icon, int num);
    static std::string TransformNum(int num);  ///< 20000 is "2万", 15000 stays

private:
    static void Show(const std::vector<ItemInfor>& items, Delegate<> okCallback, Delegate<> closeCallback);
    static void End(const Delegate<>& callback);
    static bool IsShowing();

    inline static Delegate<> OKCallBack, CancelCallBack;
    inline static bool isShowing = false;
};

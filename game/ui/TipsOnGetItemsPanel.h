#pragma once

#include <vector>

#include "game/core/Game.h"

/// The view of AwardMgr: rows of copies of an item template, filled when the background's animation reaches its cue.
class TipsOnGetItemsPanel final : public Component {
public:
    static void Describe(ClassDescription<TipsOnGetItemsPanel>& about);

    int _maxNumEachLayer = 5;  ///< more items than this make two rows

    static void ShowUI();  ///< places the items, once per view

    void OnStart() override;
    void OnDestroyed() override;

private:
    struct UIView {
        UIView(SceneObject& view, int itemNum, int startIdx);
        void Fill() const;
        Ref<SceneObject> view;
        int itemNum = 0, startIdx = 0;
    };
    void MakeRows();
    void StartBackground();

    Ref<SceneObject> _layoutView, _layoutTemp;
    inline static Ref<SceneObject> _itemPrefab;
    inline static std::vector<UIView> _UIViewList;
    inline static bool _canShow = false;  ///< the items have been placed
};

/// On the background's animation: tells the view when the items may appear.
class AwardBgAnimationEvent final : public Component {
public:
    static void Describe(ClassDescription<AwardBgAnimationEvent>& about);
    void OnStart() override;
    void FinishEnevt() { TipsOnGetItemsPanel::ShowUI(); }
};

// Leads a new player through the menus once, step by step: each is a row of the table uiGuideData, a dialogue or a click on
// one control of one view. Steps form guides ("states"), which are shown in their order; the server keeps the last one done.
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class UIGuideView;
struct uiGuideData;

class UIGuideModule final : public Singleton<UIGuideModule> {
public:
    void Init();     ///< once, when the tables are there
    void Destroy();  ///< at logout

    void AddGuide(int b, int e);                  ///< these guides wait to be shown
    void StartGuide();                            ///< unless the first one waiting isn't the player's next
    void OnFinishGuide(int state, int step);      ///< told up to three times for one click; the first counts
    void OnPanelEnable(const std::string& name);  ///< a view came, for which a step may wait
    const uiGuideData* GetUIGuideData(int state, int step) const;  ///< null, with a log line, when missing

    int CurState() const { return m_curState; }
    uint32_t NetState() const;  ///< the last guide done, as the server keeps it
    bool isNotFirstGuide() const { return m_curStep.value_or(0) > 1; }
    Ref<SceneObject> GuidePanel();  ///< opens it
    Ref<UIGuideView> GuideView();

    bool m_isGuiding = false;
    bool m_need2WaitPushWnd = false;  ///< the push window is up
    bool need2WaitSignWnd = false;    ///< the daily sign-in window is up

private:
    void Guide(int state);
    void ParseGuideData(const uiGuideData& row);
    void GuideDialog(const uiGuideData& row, const char* panel);
    void GuideClick(const uiGuideData& row);
    Routine Wait2GoOn(const uiGuideData* row);
    static void PointAt(const uiGuideData& row, SceneObject& control, UIGuideView& view);
    void EndGuides();

    using Steps = OrderedMap<int, const uiGuideData*>;
    OrderedMap<int, Steps> m_guideStateDic;  ///< by state, then step
    std::deque<int> m_guides;                ///< still to be shown, rising
    Ref<SceneObject> m_guidePanel;
    Ref<UIGuideView> m_guideView;
    RoutineHandle uiGuideClickCo;                 ///< waits for the control that has to be clicked
    std::optional<std::pair<int, int>> finished;  ///< state and step told last
    int m_curState = 0;
    std::optional<int> m_curStep;
    std::vector<const uiGuideData*> m_readyGuides;  ///< steps whose view isn't open yet
};

// The guide through the menus, on a message box in place of a menu.
#include "engine/ui/Button.h"
#include "game/start/LuaGameInterface.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/UIGuideClicks.h"
#include "game/tutorial/UIGuideModule.h"
#include "tests/game/GameViews.h"

namespace {

// Each test writes its own guide into the shared table, starts it with Begin and then presses
// controls as a player would. The table is emptied at the start of a test, not at its end.
struct MenuGuide : GameViews {
    MenuGuide() {
        root->AddComponent<GameConfig>();
        rows.Clear();
    }
    ~MenuGuide() override { UIGuideModule::Destory(); }

    uiGuideData& Step(int state, int step, int type, const std::string& next) {
        // Keys count up from 1, which holds only as long as no single row is removed.
        uiGuideData& row = rows[int(rows.Count()) + 1];
        row.m_state = state, row.m_step = step, row.m_type = type, row.m_nextStep = next;
        return row;
    }
    // A forced step on one control of the message box. The two effects are named so that tests can
    // look for them as parts of the guide's panel.
    void Click(int state, int step, const std::string& control, const std::string& next) {
        uiGuideData& row = Step(state, step, 4, next);
        row.m_isForce = 1, row.m_panel = "UIMessageBox", row.m_component = control;
        row.m_effClick = "fx_click", row.m_effHintClick = "fx_hint";
    }
    static UIGuideModule& Begin() {
        UIGuideModule& guide = *UIGuideModule::instance();
        guide.Init();
        guide.AddGuide(1, 2);
        guide.StartGuide();
        return guide;
    }
    static void OpenMenu() { views().ShowUINoAsync("UIMessageBox", "ui/messagebox", GameLayer::PANEL, true); }
    static bool IsPartShown(const std::string& path) {
        Ref<SceneObject> part = Part("UIGuidePanel", path);
        // A part that does not exist counts as hidden, so a false result does not tell the two
        // apart.
        return part && part->IsActive();
    }

    OrderedMap<int32_t, uiGuideData>& rows = ExcelData::Instance()->uiGuideDataDic;
};

}  // namespace

TEST_F(MenuGuide, LeadsFromOneClickToTheNextAndEnds) {
    // State 1 shows a text and then asks for btn2, and state 2 asks for btn1. A next step of "0"
    // ends its state, and after the last state the guide is over.
    Step(1, 1, 1, "2").m_text = 201;
    Click(1, 2, "btn2", "0");
    Click(2, 1, "btn1", "0");
    UIGuideModule& guide = Begin();
    Run(0.2f);
    Press("UIGuidePanel", "Guide_CenterDialog");  // its text is still being written
    EXPECT_TRUE(IsPartShown("Guide_CenterDialog"));
    EXPECT_TRUE(LuaGameInterface::IsAtUIGuide());
    Run(6);
    Press("UIGuidePanel", "Guide_CenterDialog");
    EXPECT_FALSE(IsPartShown("Guide_CenterDialog"));

    OpenMenu();
    // The menu opened after the guide had reached this step, so the guide is told of it here.
    guide.OnPanelEnable("UIMessageBox");
    Run(0.2f);
    EXPECT_TRUE(IsPartShown("fx_click"));
    int presses = 0;
    // The counter tells whether a press got through to the button itself, whatever the guide made
    // of it.
    for (const char* button : {"btn1", "btn2"})
        Part("UIMessageBox", button)->GetComponent<Button>()->onClick = [&] { ++presses; };
    Press("UIMessageBox", "btn1");  // lies below the shade
    EXPECT_EQ(presses, 0);
    EXPECT_TRUE(IsPartShown("fx_hint"));
    Press("UIMessageBox", "btn2");
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(guide.CurState(), 2);
    Run(1.5f);  // the same click is told once more
    EXPECT_EQ(guide.CurState(), 2);
    Press("UIMessageBox", "btn1");
    EXPECT_EQ(presses, 2);
    EXPECT_FALSE(guide.m_isGuiding);
    EXPECT_FALSE(LuaGameInterface::IsAtUIGuide());
    EXPECT_FALSE(views().GetUI("UIGuidePanel"));
    // With the guide gone, btn1 answers as an ordinary button again.
    Press("UIMessageBox", "btn1");
    EXPECT_EQ(presses, 3);
}

TEST_F(MenuGuide, LetsGoWhileItsControlIsHidden) {
    Click(1, 1, "btn2", "0");
    OpenMenu();
    Begin();
    Run(0.2f);
    EXPECT_TRUE(IsPartShown("Guide_Click"));
    for (bool isShown : {false, true}) {  // a view that was asked for just before the guide covers the menu, and goes
        // The mark goes while the menu is hidden and comes back with it, without a new start of
        // the guide.
        views().GetUI("UIMessageBox")->SetActive(isShown);
        Run(0.2f);
        EXPECT_EQ(IsPartShown("Guide_Click"), isShown);
    }
    Press("UIMessageBox", "btn2");
    EXPECT_FALSE(IsPartShown("Guide_Click"));
}

TEST_F(MenuGuide, AQuestionThatComesMeanwhileCanBeAnswered) {
    Click(1, 1, "btn2", "0");
    OpenMenu();
    Begin();
    Run(0.2f);
    constexpr int saveReplay = 133;
    bool isAnswered = false;
    // The question opens while the guide holds the menu to btn2, and its own button still has to
    // take the press.
    MessageBox::ShowMsgBox(saveReplay, [&] { isAnswered = true; });
    Run(0.1f);
    Press("MessageBoxPanel", "Btn_Confirm");
    EXPECT_TRUE(isAnswered);
}

TEST_F(MenuGuide, RowsThatLeadNowhereStopNobody) {
    // A next step that is not in the table, an empty one, and a control that the menu does not
    // have.
    struct {
        const char *control, *next;
    } const cases[] = {{"btn2", "7"}, {"btn2", ""}, {"missing", "0"}};
    for (auto& [control, next] : cases) {
        rows.Clear();
        Click(1, 1, control, next);
        OpenMenu();
        Begin();
        Run(0.2f);
        int presses = 0;
        Part("UIMessageBox", "btn2")->GetComponent<Button>()->onClick = [&] { ++presses; };
        // The first press may move the guide on, and the second shows that nothing is left in the
        // way, so both have to count.
        Press("UIMessageBox", "btn2");
        Press("UIMessageBox", "btn2");
        EXPECT_EQ(presses, 2) << control << " " << next;
        // The button's handler refers to this round's `presses`, so the menu is destroyed before
        // the counter goes. The guide is ended too, and the next round starts with a new one.
        views().DestroyUI("UIMessageBox");
        UIGuideModule::Destory();
    }
}

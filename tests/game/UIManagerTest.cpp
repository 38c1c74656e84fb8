/*
 * Drives UIManager and UIUtil with real panels: the fixture writes three identical ones to a
 * bundle, and a Lua handler on each button adds the panel's name to `heard`. Views opened with
 * Open are there at once, while ShowUI delivers later, so its tests run frames before they look
 * for the result. Shown tells which panels are active, Heard which button took a tap. Both
 * singletons are destroyed after each test, and the next fixture asks for them anew.
 */
#include "engine/assets/Assets.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/script/ScriptState.h"
#include "engine/tween/Tween.h"
#include "engine/ui/LayoutGroup.h"
#include "game/core/GameConfig.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIUtil.h"
#include "tests/game/LuaGame.h"

namespace {

/// The view manager with three full-screen panels, each with a button in its middle.
class UIManagerTest : public LuaGame {
protected:
    UIManagerTest() {
        std::string panel =
            R"({ "rect": "stretch", "components": [ { "type": "Image", "color": "#203040" } ], "children": [
            { "name": "Btn_Go", "rect": { "size": [200, 100] }, "components": [ { "type": "Image" }, { "type": "Button" } ] } ] })";
        Bundle::Write(folder / "bundles/ui/test",
                      {{"PanelA.json", panel}, {"PanelB.json", panel}, {"PanelC.json", panel}});
        GameConfig::InitLayers();
        root = SceneObject::Create("Root");
        views.Init(root.Get());
        // Lua makes a new `name` for each turn of the loop, so each click handler keeps the name
        // of its own panel.
        Run("heard = '' for _, name in ipairs{'PanelA', 'PanelB', 'PanelC'} do _G[name] = { Awake = function(view)\n"
            "view:GetComponent(LuaBehaviour):AddClick(UIManager.FindChild(view, 'Btn_Go'), function() heard = heard .. "
            "name end) end } end");
    }
    ~UIManagerTest() override { UIManager::Destory(), UIUtil::Destory(); }

    void Open(const char* name, GameLayer layer = GameLayer::PANEL) {
        views.ShowUINoAsync(name, "ui/test", layer, true);
    }
    // Letters come in the order of this list, not of showing: name[5] is the letter after "Panel",
    // so B and C active give "BC". Hidden panels and ones not loaded add nothing.
    std::string Shown() const {
        std::string shown;
        for (const char* name : {"PanelA", "PanelB", "PanelC"})
            if (Ref<SceneObject> view = views.GetUI(name); view && view->IsActive()) shown += name[5];
        return shown;
    }
    static void Tap(Vector2 at) {
        Input::InjectTouch(0, TouchPhase::Began, at);
        Engine::RunFrame();
        Input::InjectTouch(0, TouchPhase::Ended, at);
        Engine::RunFrame();
    }

    UIManager& views = *UIManager::instance();
    Ref<SceneObject> root;
};

TEST_F(UIManagerTest, PanelsGoBackInTheOrderTheyWereShown) {
    for (const char* name : {"PanelA", "PanelB", "PanelC"}) Open(name);
    EXPECT_EQ(views.GetCurPanelName(), "PanelC");
    Open("PanelA");  // shown again: it moves to the end
    // The argument is the panel to fall back on, not the one to close. The order is now B, C, A:
    // this call closes A, the next one C, and the last closes B and brings A as the default.
    views.BackToLastPanel("PanelA", "ui/test");
    EXPECT_EQ(Shown(), "BC");
    EXPECT_EQ(views.GetCurPanelName(), "PanelC");
    views.BackToLastPanel("PanelA", "ui/test");
    views.BackToLastPanel("PanelA", "ui/test");  // the last one gives way to the default
    Engine::RunFrame();
    Engine::RunFrame();
    EXPECT_EQ(Shown(), "A");

    views.DestroyAllUI();
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(views.panelLayer()->Place().ChildCount(), 0);
    EXPECT_EQ(views.GetCurPanelName(), "PanelA");
    views.BackToLastPanel("PanelA", "ui/test");
    EXPECT_EQ(Shown(), "");
}

TEST_F(UIManagerTest, AViewOnItsWayIsLoadedOnce) {
    std::string called;
    views.ShowUI("PanelA", "ui/test", GameLayer::DIALOG, true, [&](SceneObject* view) { called += view->Name(); });
    // PanelA is already on its way, so this request is dropped with its layer and its callback:
    // the view lands on the dialog layer.
    views.ShowUI("PanelA", "ui/test", GameLayer::TIP, false, [&](SceneObject*) { called += "second"; });
    views.ShowUI("Missing", "ui/test", GameLayer::TIP, true, [&](SceneObject*) { called += "missing"; });
    EXPECT_EQ(called, "");
    Engine::RunFrame();
    Engine::RunFrame();
    EXPECT_EQ(called, "PanelA");
    EXPECT_EQ(views.GetUI("PanelA")->Place().Parent(), &views.dialogLayer()->Place());
}

TEST_F(UIManagerTest, ASceneChangeCallsOffViewsOnTheirWay) {
    std::string called;
    auto note = [&](SceneObject* view) { called += view->Name(); };
    views.ShowUI("PanelA", "ui/test", GameLayer::PANEL, true, note);
    views.ShowUI("PanelB", "ui/test", GameLayer::PANEL, true, note);
    views.DestroyAllUI();
    // The requests before DestroyAllUI are dropped, yet PanelB can be asked for again at once, and
    // note hears of it once, not twice.
    views.ShowUI("PanelB", "ui/test", GameLayer::PANEL, true, note);  // of the next scene
    Engine::RunFrame();
    Engine::RunFrame();
    EXPECT_EQ(called, "PanelB");
    EXPECT_FALSE(views.GetUI("PanelA"));
}

TEST_F(UIManagerTest, AViewOnItsWayOutlivesTheManagerThatWasAsked) {
    views.ShowUI("PanelA", "ui/test", GameLayer::PANEL, true);
    // `views` was bound to the old manager, so from here on the result is read through instance().
    UIManager::Destory();  // as scripts may
    Engine::RunFrame();
    Engine::RunFrame();
    EXPECT_TRUE(UIManager::instance()->GetUI("PanelA"));
}

TEST_F(UIManagerTest, TheMaskLayerCoversAllOthers) {
    Open("PanelA");
    Open("PanelB", GameLayer::TIP);
    Engine::RunFrame();
    // All buttons lie over each other here, at 667, 375, so a tap goes to the highest layer with
    // an active panel: MASK before TIP before PANEL.
    Vector2 middle{1334 / 2, 750 / 2};
    Tap(middle);
    EXPECT_EQ(Heard(), "PanelB");
    Open("PanelC", GameLayer::MASK);
    Engine::RunFrame();
    Tap(middle);
    EXPECT_EQ(Heard(), "PanelC");
    views.HideUI("PanelC");
    views.HideUI("PanelB");
    Engine::RunFrame();
    Tap(middle);
    EXPECT_EQ(Heard(), "PanelA");
}

TEST_F(UIManagerTest, CanvasPositionsMeetWhatIsDrawn) {
    Open("PanelA");
    Engine::RunFrame();
    SceneObject& button = *UIManager::FindChild(views.canvas().Get(), "Btn_Go");
    Rect seen = UIUtil::instance()->GetScreenUIRect(button);
    // The button is 200 x 100 around 667, 375: x is its left edge, 667 - 100, and y the edge with
    // the larger value, 375 + 50.
    EXPECT_NEAR(seen.x, 567, 0.1f);
    EXPECT_NEAR(seen.y, 425, 0.1f);
    Vector2 corner = UIUtil::instance()->ScreenPosToCanvasPos({0, 750});
    EXPECT_NEAR(corner.x, 0, 0.01f);
    EXPECT_NEAR(corner.y, 0, 0.01f);
    EXPECT_EQ(UIUtil::instance()->GetUIRelativeCanvasPosition(button, 1.5f, 0), Vector3());
}

TEST_F(UIManagerTest, ScriptsCentreItemsAndMoveThem) {
    Ref<SceneObject> list = SceneObject::CreateRect("List", &views.panelLayer()->Place());
    list->Rect().SetSize({400, 100});
    GridLayoutGroup& grid = list->AddComponent<GridLayoutGroup>();
    grid.cellSize = {100, 100};
    grid.spacing = {10, 10};
    Manager().GetLuaState()->SetGlobal("list", Ref<Object>(list.Get()));
    // Three cells of 100 and two gaps of 10 take 320 of the 400 units; half of the remaining 80
    // becomes the left padding.
    Run("UIManager.SetGridLayoutGroupCenter(list, 3, true, false)");
    EXPECT_EQ(grid.padding.left, 40);

    // Tweens wait for TweenPlayAll, so the first six frames move nothing. Both calls move the same
    // object, and it ends at the goal of the later one, 100 and not 90.
    Run("UIManager.TweenLocalMoveInSine(list, 90, 0, 0, 0.05)\n"
        "UIManager.TweenLocalMoveInSine(list, Vector3(100, 0, 0), 0.05, function() heard = heard .. 'there' end)");
    for (int i = 0; i < 6; ++i) Engine::RunFrame();
    EXPECT_EQ(list->Place().LocalPosition().x, 0);
    Run("UIManager.TweenPlayAll()");
    for (int i = 0; i < 6; ++i) Engine::RunFrame();
    EXPECT_NEAR(list->Place().LocalPosition().x, 100, 0.01f);
    EXPECT_EQ(Heard(), "there");
    EXPECT_THROW(Run("UIManager.TweenPause(nil)"), Error);
}

}  // namespace

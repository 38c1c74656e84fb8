/*
 * Builds widgets by hand on the panel layer, lets frames run and reads back what they drew, moved
 * or reported. Make creates a bare object of a given size, and MakeList and Cells set up and read
 * the lists that reuse their cells. Tests that send touches run frames first and place them with
 * On, whose offsets count from the middle of an object. Scripts are tried through Lua, which hands
 * results back as text, while cutting texts and the shape of the wipe are checked as plain
 * functions without a scene.
 */
#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/render/Texture.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/Button.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiEvents.h"
#include "game/core/AudioCommon.h"
#include "game/ui/DyncMask.h"
#include "game/ui/RegionButton.h"
#include "game/ui/ReversalMask.h"
#include "game/ui/RichEffectHandler.h"
#include "game/ui/ScrollLoopCellWidget.h"
#include "game/ui/ScrollScaleWidget.h"
#include "game/ui/SwipeControls.h"
#include "game/ui/TextRich.h"
#include "game/ui/UIBoostCircleProgress.h"
#include "game/ui/UIRadar.h"
#include "game/ui/UIScene.h"
#include "game/ui/UISceneWidget.h"
#include "game/ui/UISpeedMaxLine.h"
#include "game/ui/UISwitchButton.h"
#include "game/ui/UIV2ALine.h"
#include "tests/game/GameViews.h"

namespace {

struct WidgetsTest : GameViews {
    Transform& Layer() { return views().panelLayer()->Place(); }
    Ref<SceneObject> Make(const char* name, Vector2 size, Transform* parent = nullptr) {
        Ref<SceneObject> made = SceneObject::CreateRect(name, parent ? parent : &Layer());
        made->SetLayer(GameConfig::LayerUI);
        made->Rect().SetSize(size);
        return made;
    }
    /// 600 x 500, with cells of 100 x 100.
    ScrollLoopCellWidget& MakeList(eLayoutType type) {
        Ref<SceneObject> view = Make("List", {600, 500});
        Ref<SceneObject> content = Make("Content", {600, 500}, &view->Place()), cell = Make("Cell", {100, 100});
        view->SetActive(false);  // set up before it comes to life, as a template is
        view->AddComponent<ScrollView>().content = &content->Rect();
        auto& list = view->AddComponent<ScrollLoopCellWidget>();
        list.mapContentRect = &content->Rect();
        list.item = &cell->Rect();
        list.lType = type;
        view->SetActive(true);
        return list;
    }
    /// Names of the active cells, which are the numbers of their items, from the top and the left.
    static std::string Cells(ScrollLoopCellWidget& list) {
        // Hidden children are sorted too, so each needs a number for its name. Sorted as text,
        // "10" would come before "9".
        std::vector<Transform*> cells = list.mapContentRect->Children();
        std::sort(cells.begin(), cells.end(), [](Transform* a, Transform* b) {
            return std::stoi(a->Owner().Name()) < std::stoi(b->Owner().Name());
        });
        std::string shown;
        for (Transform* cell : cells)
            if (cell->Owner().IsActive()) shown += (shown.empty() ? "" : " ") + cell->Owner().Name();
        return shown;
    }
};

TEST_F(WidgetsTest, ALongListLivesOnAFewCells) {
    ScrollLoopCellWidget& list = MakeList(eLayoutType::Vertical);
    Ref<ScrollView> view = list.GetComponent<ScrollView>();
    int fills = 0;
    list.refreshItemDel = [&](RectTransform* cell, int id) {
        EXPECT_FLOAT_EQ(cell->AnchoredPosition().y, -(id * 100.0f + 50));
        ++fills;
    };
    list.Init(50);
    // Five cells fill the height of 500; the sixth covers the gap when the list stands between two
    // cells.
    EXPECT_EQ(Cells(list), "0 1 2 3 4 5");
    // Normalized 0 is the bottom. Items 6 to 43 are skipped and never filled: six fills at the
    // start and six here make 12.
    view->SetVerticalNormalizedPosition(0);
    EXPECT_EQ(Cells(list), "44 45 46 47 48 49") << "one jump to the end";
    EXPECT_EQ(fills, 12);
    // Half of the range of 5000 - 500 is 2250, so the view covers 2250 to 2750, which touches
    // items 22 to 27.
    view->SetVerticalNormalizedPosition(0.5f);
    EXPECT_EQ(Cells(list), "22 23 24 25 26 27");
    list.Init(3);
    EXPECT_EQ(Cells(list), "0 1 2");
    // Three of these four are active, so one is kept as a hidden spare and the rest of the six are
    // gone.
    EXPECT_EQ(list.mapContentRect->ChildCount(), 4);
    list.Init(0);
    view->SetVerticalNormalizedPosition(0.7f);
    EXPECT_EQ(Cells(list), "");
}

TEST_F(WidgetsTest, AGridOfRowsNumbersItsCellsDownEachColumn) {
    ScrollLoopCellWidget& list = MakeList(eLayoutType::Grid);
    // The constraint counts rows here, so the column is id / 2 and the row id % 2. Item 2 starts
    // the second column, and item 39 is in column 19, row 1: x = 19 * 100 + 50.
    list.isConstraintRow = true;
    list.constraintCount = 2;
    std::map<int, Vector2> at;
    list.refreshItemDel = [&](RectTransform* cell, int id) { at[id] = cell->AnchoredPosition(); };
    list.Init(40);
    EXPECT_EQ(at[1], (Vector2{50, -150}));
    EXPECT_EQ(at[2], (Vector2{150, -50}));
    list.GetComponent<ScrollView>()->SetHorizontalNormalizedPosition(1);
    EXPECT_EQ(at[39], (Vector2{1950, -150}));
}

TEST_F(WidgetsTest, ACarouselStopsAtTheNearestItem) {
    Ref<SceneObject> view = Make("Carousel", {200, 200}), content = Make("Content", {1100, 200}, &view->Place());
    view->AddComponent<Image>();
    view->SetActive(false);
    auto& group = content->AddComponent<HorizontalLayoutGroup>();
    // Half of the view's 200 less half of an item's 100, so that the first and the last item can
    // reach the middle.
    group.padding.left = group.padding.right = 50;
    std::vector<Ref<Toggle>> toggles;
    for (int i = 0; i < 12; ++i) {  // every other one is switched off
        Ref<SceneObject> item = Make("Item", {100, 100}, &content->Place());
        // Inactive items take no room: toggles[i] is item 2 * i + 1 but stands at place i. Six
        // items and the padding make the 700 set below.
        item->SetActive(i % 2);
        if (i % 2) toggles.push_back(&item->AddComponent<Toggle>());
    }
    content->Rect().SetSize({700, 200});
    view->AddComponent<ScrollView>().content = &content->Rect();
    auto& carousel = view->AddComponent<ScrollScaleWidget>();
    carousel.horizentalGroup = &group;
    view->SetActive(true);
    auto scale = [&](int item) { return toggles[item]->Place().LocalScale().x; };
    // The scale falls by 1 for every 400 units from the middle and goes on below zero: 300 away
    // gives 1 - 0.75, 500 away gives 1 - 1.25.
    EXPECT_FLOAT_EQ(scale(0), 1);
    EXPECT_FLOAT_EQ(scale(3), 0.25f);
    EXPECT_FLOAT_EQ(scale(5), -0.25f);

    toggles[4]->SetIsOn(true);
    Run(0.6f);
    EXPECT_NEAR(scale(4), 1, 0.001f);
    Vector2 middle = On(*view);
    // With item 4 in the middle the offset is 400. The swipe brings it to about 270, nearest to
    // the 300 of item 3, and settling there switches that toggle on.
    Swipe(middle, middle + Vector2{130, 0});
    Run(0.6f);
    EXPECT_NEAR(scale(3), 1, 0.001f);
    EXPECT_TRUE(toggles[3]->IsOn());
}

TEST_F(WidgetsTest, OneSwipeTurnsOnePage) {
    Ref<SceneObject> area = Make("Area", {1000, 600});
    area->AddComponent<Image>();
    area->AddComponent<ScrollControl>();
    Lua("heard = '' ChapterPanel = { OnNextChapter = function() heard = heard .. 'n' end, OnLastChapter = function() "
        "heard = heard .. 'l' end }");
    Run(0.1f);
    // Twenty units are too few and 21 are enough, while a swipe of 300 still turns a single page.
    // To the left is next, to the right is last.
    Swipe({600, 400}, {580, 400});
    EXPECT_EQ(Lua("return heard"), "");
    Swipe({600, 400}, {579, 400});
    Swipe({600, 400}, {300, 400});
    Swipe({600, 400}, {700, 400});
    EXPECT_EQ(Lua("return heard"), "nnl");
}

TEST_F(WidgetsTest, PostersTurnWhereTheyHang) {
    Ref<SceneObject> area = Make("Area", {1000, 600});
    area->AddComponent<Image>();
    area->AddComponent<DealePosterDragEvent>();
    Lua("heard = '' DealerPanel = { PosterToRight = function() heard = heard .. 'r' end, PosterToLeft = function() "
        "heard = heard .. 'l' end }");
    Run(0.1f);
    Swipe({600, 400}, {579, 400});
    Swipe({600, 400}, {621, 400});
    // An area 1000 wide in the middle of a screen 1334 wide starts at x = 167, so this swipe
    // begins beside it and counts for nothing.
    Swipe({160, 400}, {600, 400});
    EXPECT_EQ(Lua("return heard"), "rl");
}

TEST_F(WidgetsTest, LinksAreClickedOnEachOfTheirLines) {
    Ref<SceneObject> object = Make("Text", {240, 200});
    TextRich& text = object->AddComponent<TextRich>();
    text.SetText("<a href=shop><color=#ff0000>去商店购买一辆新的赛车吧</color>不显示</a>");
    std::vector<std::string> heard;
    text.m_OnHrefClick.Add([&](std::string name, int index) { heard.push_back(name + std::to_string(index)); });
    Run(0.1f);
    // 12 characters of 24 units: ten on the first line, the rest below
    Tap(On(*object, {0, 86}));
    // The two characters of the second line reach from -120 to -72, so -100 hits the link and 60
    // is past its end.
    Tap(On(*object, {-100, 58}));
    Tap(On(*object, {60, 58}));
    EXPECT_EQ(heard, (std::vector<std::string>{"shop0", "shop0"}));

    // The tap below falls where the first line of the link was, so new text has to drop the old
    // link's areas.
    text.SetText("没有链接");
    Run(0.1f);
    Tap(On(*object, {-100, 86}));
    EXPECT_EQ(heard.size(), 2);
}

TEST_F(WidgetsTest, PicturesTakeTheirPlaceInATextAndAreUsedAgain) {
    std::string picture = "<quad name=item_2001 size=40 width=1 offsetX=0 offsetY=2 assetbundle=ui/items />";
    Ref<SceneObject> object = Make("Text", {600, 100});
    TextRich& text = object->AddComponent<TextRich>();
    text.SetText(picture + "两" + picture);
    Run(0.1f);
    text.CurrentMesh();  // pictures take their place when the text is drawn
    auto images = object->GetComponentsInTree<RawImage>();
    ASSERT_EQ(images.size(), 2);
    ASSERT_TRUE(images[1]->Texture());
    // The text starts at -300, so a picture 40 wide has its middle at -280. The second follows
    // after that picture and one character of 24.
    EXPECT_NEAR(images[0]->Rect().AnchoredPosition().x, -280, 0.1f);
    EXPECT_NEAR(images[1]->Rect().AnchoredPosition().x, -280 + 40 + 24, 1);
    // A size of 50% makes no picture. The one that is left takes the first image again, and the
    // second is disabled but kept.
    text.SetText("<quad name=item_2001 size=50% width=1 offsetX=0 offsetY=2 assetbundle=ui/items />" + picture);
    Run(0.1f);
    EXPECT_TRUE(images[0]->IsEnabled());
    EXPECT_FALSE(images[1]->IsEnabled());
}

TEST(TypewriterTest, TextsAreNeverCutThroughATag) {
    struct Case {
        const char* text;
        int index;
        const char* cut;
        bool hasMore;
    };
    // Positions count tags too: in colored the tag takes 1 to 12, and B is at 13. broken holds a
    // backslash and an n, two characters that are shown as one line break.
    const char *colored = "A<color=#ff0>BC</color>D", *bold = "ab <b>hello</b>", *broken = "a\\nb";
    // A cut includes the character at index and closes open tags: bold at 6 gives h and its
    // closing tag. An index inside a tag stops before the tag, as colored at 3 does. Once index
    // reaches the number of visible characters, 4 for colored and 8 for bold, the whole text comes
    // back, and bold shows that the result can be true even then.
    const Case cases[] = {
        {"hello", 0, "h", true},       {"hello", 3, "hell", true},     {"hello", 4, "hello", false},
        {"hello", 99, "hello", false}, {colored, 0, "A", true},        {colored, 3, "A", true},
        {colored, 4, colored, false},  {bold, 6, "ab <b>h</b>", true}, {bold, 8, bold, true},
        {broken, 1, "a", true},        {broken, 2, "a\n", true},       {"", 0, "", false},
        {"好的", 0, "好", true},
    };
    for (const Case& c : cases) {
        std::string cut;
        EXPECT_EQ(RichEffectHandler(c.text).SubRichEffect(c.index, cut), c.hasMore) << c.text << " at " << c.index;
        EXPECT_EQ(cut, c.cut) << c.text << " at " << c.index;
    }
    EXPECT_EQ(RichEffectHandler(colored).GetContentLength(), 4);
    // Position 1 opens a tag, so it moves on to B at 13. 24 is past the last character and gives
    // -1.
    EXPECT_EQ(RichEffectHandler(colored).FixIndex(1), 13);
    EXPECT_EQ(RichEffectHandler(colored).FixIndex(24), -1);
    const std::string name = "<color=red>Ada</color> is here";
    // FirstLetters counts visible characters only: 5 are Ada, the space and i, and 11 are the
    // whole of "Ada is here".
    EXPECT_EQ(RichEffectHandler(name).FirstLetters(0), "");
    EXPECT_EQ(RichEffectHandler(name).FirstLetters(1), "<color=red>A</color>");
    EXPECT_EQ(RichEffectHandler(name).FirstLetters(5), "<color=red>Ada</color> i");
    EXPECT_EQ(RichEffectHandler(name).FirstLetters(11), name);
}

TEST_F(WidgetsTest, ChartsShowWhatScriptsHandThem) {
    Ref<SceneObject> ring = Make("Ring", {100, 100});
    auto& progress = ring->AddComponent<UIBoostCircleProgress>();
    progress.imgProgress = &ring->AddComponent<Image>();
    progress.txtProgress = &Make("Label", {100, 40})->AddComponent<Text>();
    progress.SetProgress(0.0042f);
    EXPECT_EQ(progress.txtProgress->GetText(), "0.42%");
    progress.SetProgress(0.5f);
    EXPECT_EQ(progress.txtProgress->GetText(), "50.00%");
    EXPECT_EQ(progress.imgProgress->FillAmount(), 0.5f);

    Ref<SceneObject> marks = Make("Marks", {100, 50});
    RawImage& surface = marks->AddComponent<RawImage>();
    marks->AddComponent<UISpeedMaxLine>().ResetLine(55, 100);
    auto pixel = [&](int x, int y) { return surface.Texture()->Pixel(x, y); };
    EXPECT_EQ(pixel(50, 24), Color32(255, 0, 0, 255));
    EXPECT_EQ(pixel(50, 25), Color32(0, 0, 0, 0));
    EXPECT_EQ(pixel(60, 29), Color32(0, 255, 0, 255));

    auto& line = Make("Line", {200, 150})->AddComponent<UIV2ALine>();
    line.thickness = 2;
    line.ResetLine({{0, 0}, {100, 150}});
    // A new line replaces the old one, with two corners for each point. 75 is half of the height,
    // so the line runs at y = 0 and a corner is half the thickness, 1, away from it.
    line.ResetLine({{0, 75}, {50, 75}, {100, 75}});
    ASSERT_EQ(line.verts.size(), 6);
    EXPECT_EQ(line.objList.size(), 6);
    EXPECT_NEAR(std::fabs(line.verts[2].y), 1, 0.001f);
    line.ResetLine({{0, 150}, {50, 150}, {50, 75}, {100, 75}});  // a step
    // The point furthest out, (0, 150), is (-100, 75) from the middle, which adds up to 175. Half
    // the thickness makes 176, so the corners at the turns may not stick out beyond that.
    for (const Vector3& corner : line.verts) EXPECT_LE(std::fabs(corner.x) + std::fabs(corner.y), 176) << corner.x;
    line.ResetLine({{5, 75}});
    EXPECT_TRUE(line.verts.empty());

    auto& radar = Make("Radar", {100, 100})->AddComponent<UIRadar>();
    radar.PointColorList = {{{0, 50, 0}, {}}, {{50, 0, 0}, {}}, {{0, -50, 0}, {}}, {{-50, 0, 0}, {}}};
    std::vector<float> data{150, 50, 100, 0};
    radar.ResetData(data);
    Run(0.05f);
    // Values are held to 110 in the caller's own vector. A corner is its point times value / 100:
    // 50 * 1.1 = 55 and 50 * 0.5 = 25.
    EXPECT_EQ(data[0], 110);
    EXPECT_EQ(radar.CurrentMesh().vertices[0].position, (Vector3{0, 55, 0}));
    EXPECT_EQ(radar.CurrentMesh().vertices[1].position, (Vector3{25, 0, 0}));
}

TEST_F(WidgetsTest, APressIsHeardAlsoWhenItClosesItsView) {
    AudioSounds::AudioCommon::LoadBankAssetBundle(AudioSounds::EnumAudioBank::Bank_UI_Panel, false);
    Run(0.2f);
    views().ShowUINoAsync("SettingPanel", "ui/setting", GameLayer::MASK, true);
    Run(1.5f);  // until its own sound has ended
    Ref<SceneObject> close = Part("SettingPanel", "Panel/Btn_Close");
    // Capture starts after the sound of opening has ended, so what is heard comes from the click,
    // though the view is hidden by it.
    Audio::BeginCapture();
    UiEvents::Click(*close);
    Run(1);
    std::vector<float> heard = Audio::EndCapture();
    EXPECT_FALSE(IsShown("SettingPanel"));
    ASSERT_FALSE(heard.empty());
    EXPECT_GT(*std::max_element(heard.begin(), heard.end()), 0.01f);
}

TEST_F(WidgetsTest, ScriptsReachTheWidgets) {
    Ref<SceneObject> view = Make("View", {400, 200});
    view->AddComponent<TextRich>().SetText("<a href=a>第一</a> <a href=b>第二</a>");
    Ref<SceneObject> radar = Make("Radar", {100, 100}), line = Make("Line", {200, 150});
    radar->AddComponent<UIRadar>().PointColorList.resize(4);
    line->AddComponent<UIV2ALine>();
    LuaManager::instance()->GetLuaState()->SetGlobal("view", Ref<Object>(&Layer().Owner()));
    Lua("heard = ''\n"
        "local rich = UIManager.FindChild(view, 'View'):GetComponent(TextRich)\n"
        "rich:AddClick(function(info) heard = heard .. info.idx .. (info.touchType == TextTouchType.Href and 'href' or "
        "'') end)\n"
        "rich.onHrefClick:Add(function(name, index) heard = heard .. name .. index end)");
    Run(0.05f);
    // 80 units from the left is past the first link, two characters or 48 units, and the space, so
    // the second is hit: index 1, name b. The handler of AddClick is called before that of
    // onHrefClick.
    Tap(On(*view, {-200 + 80, 88}));
    EXPECT_EQ(Lua("return heard"), "1hrefb1");
    // The value held to 110 is written back into the script's own table, which counts from 1.
    EXPECT_EQ(Lua("local values = {150, 10, 10, 10}\n"
                  "UIManager.FindChild(view, 'Radar'):GetComponent(UIRadar):ResetData(values)\n"
                  "return values[1]"),
              "110");
    EXPECT_EQ(Lua("local line = UIManager.FindChild(view, 'Line'):GetComponent(UIV2ALine)\n"
                  "line:ResetLine({Vector2(0, 10), Vector2(100, 60)})\n"
                  "return line.verts.Count .. ' ' .. line.objList.Count"),
              "4 4");
}

TEST_F(WidgetsTest, TheWipeGrowsClockwiseFromTheBottom) {
    auto lit = [](float share) {
        int count = 0;
        for (int i = 0; i < DyncMask::size; ++i)
            for (int j = 0; j < DyncMask::size; ++j) count += DyncMask::IsLit(i, j, share);
        return count;
    };
    EXPECT_EQ(lit(0), 0);
    EXPECT_EQ(lit(1), DyncMask::size * DyncMask::size);
    // (10, 10) lies in the first quarter and (100, 10) in the second. Clockwise from the bottom
    // these are lower left and upper left, so i is the row from below and j the column.
    EXPECT_TRUE(DyncMask::IsLit(10, 10, 0.25f));
    EXPECT_FALSE(DyncMask::IsLit(10, 64, 0.25f));
    EXPECT_FALSE(DyncMask::IsLit(100, 10, 0.25f));
    EXPECT_TRUE(DyncMask::IsLit(100, 10, 0.5f));
    EXPECT_FALSE(DyncMask::IsLit(100, 100, 0.5f));

    Ref<SceneObject> objects[] = {Make("A", {100, 100}), Make("B", {100, 100})};
    for (auto& object : objects) object->AddComponent<RawImage>(), object->AddComponent<DyncMask>();
    // Only the first object asks, yet the textures of both change: they share one mask.
    objects[0]->GetComponent<DyncMask>()->ReCalcMask(1);
    auto isLit = [](Ref<SceneObject>& object) {
        return object->GetComponent<RawImage>()->Texture()->Pixel(5, 5).a == 255;
    };
    // a thread reckons the mask, and on a busy machine its turn comes late
    auto latest = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!(isLit(objects[0]) && isLit(objects[1])) && std::chrono::steady_clock::now() < latest) Engine::RunFrame();
    EXPECT_TRUE(isLit(objects[0]) && isLit(objects[1]));
    objects[0]->DestroyAtOnce();
}

TEST_F(WidgetsTest, ClicksReachBeyondAButtonAndThroughAHole) {
    int clicks = 0;
    Ref<SceneObject> button = Make("Button", {100, 50});
    button->AddComponent<Image>();
    button->AddComponent<Button>().onClick = [&] { ++clicks; };
    // The extra is split between both sides: the width reaches 50 + 20 = 70 from the middle, the
    // height 25 + 10 = 35.
    button->AddComponent<RegionButton>().extraPixels = {40, 20};
    button->GetComponent<RegionButton>()->Expand();
    auto tap = [&](Vector2 beside) {
        int before = clicks;
        Tap(On(*button, beside));
        return clicks > before;
    };
    Run(0.05f);
    EXPECT_TRUE(tap({69, 0}));
    EXPECT_FALSE(tap({71, 0}));
    EXPECT_TRUE(tap({0, 34}));
    EXPECT_FALSE(tap({0, 36}));

    Ref<SceneObject> hole = Make("Hole", {60, 60});
    hole->AddComponent<Image>();
    hole->AddComponent<ReversalMask>();
    Ref<SceneObject> cover = Make("Cover", {2000, 2000}, &hole->Place());
    cover->AddComponent<ReversalImage>();
    Run(0.05f);
    // The hole reaches 30 from the middle. At 40 the tap is still over the button, but the cover
    // takes it.
    EXPECT_TRUE(tap({0, 0}));
    EXPECT_FALSE(tap({40, 0}));
}

TEST_F(WidgetsTest, ASwitchAndTheWidgetsOfAScreenHearTheirClicks) {
    Ref<SceneObject> screen = Make("Screen", {400, 400});
    screen->SetActive(false);
    Ref<SceneObject> first = Make("Name", {100, 100}, &screen->Place()),
                     second = Make("Name", {100, 100}, &first->Place());
    // Moved aside, it spans 150 to 250 and stays clear of touches on the first, which ends at 50.
    second->Rect().SetAnchoredPosition({200, 0});
    for (auto& object : {first, second}) {
        object->AddComponent<Image>();
        object->AddComponent<UISceneWidget>();
    }
    UIScene& scene = screen->AddComponent<UIScene>();
    screen->SetActive(true);
    Run(0.05f);
    Ref<UISceneWidget> widget = scene.GetWidget("Name");
    // Both widgets have the same name, and the outer one is found.
    ASSERT_EQ(&widget->Owner(), first.Get());
    EXPECT_FALSE(scene.GetWidget("Other"));
    std::string heard;
    widget->BeginDrag.Add([&](PointerData&) { heard += "b"; });
    widget->EndDrag.Add([&](PointerData&) { heard += "e"; });
    widget->PointerClick.Add([&](PointerData&) { heard += "c"; });
    Vector2 at = On(*first);
    Swipe(at, at + Vector2{40, 0});
    Tap(at);
    // The swipe ends 40 from the middle, still on the widget, so its release is also a click,
    // heard before EndDrag. The last c is the tap.
    EXPECT_EQ(heard, "bcec");

    auto& toggled = first->AddComponent<UISwitchButton>();
    toggled.SelectBtn = look::Picture("round");
    Tap(at);
    EXPECT_EQ(first->GetComponent<Image>()->Picture(), "round");
    // Without AutoSwitch a tap leaves the state alone; otherwise this second one would have
    // switched back from Select.
    toggled.AutoSwitch = false;
    Tap(at);
    EXPECT_EQ(toggled.BtnStatus, UISwitchButton::Status::Select);
}

}  // namespace

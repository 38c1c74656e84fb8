/*
 * Drives the interface of a headless engine by injecting touches, keys and text, and reads the
 * outcome from the controls, from what listeners noted, or from draw lists and pixels. Injected
 * input takes effect in a frame, so the helpers inject and then run one; On finds the screen point
 * to touch. A view is built on a bare canvas from MakeCanvas or is the full UiShowcase. Engine,
 * input and scene are global, hence the start and stop around each test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/assets/TemplateReader.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/input/InputEvent.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Time.h"
#include "engine/ui/CanvasDrawing.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Mask.h"
#include "tests/engine/UiShowcase.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct UiTest : testing::Test {
    void SetUp() override {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    }
    void TearDown() override { Engine::Stop(); }

    Ref<SceneObject> MakeCanvas() {
        Ref<SceneObject> root = SceneObject::CreateRect("Canvas");
        root->AddComponent<Canvas>();
        root->AddComponent<Raycaster>();
        return root;
    }
    /// Where a component stands on the screen; the test canvases lie straight on it.
    static Vector2 On(Component& component) {
        // Takes the middle of the rectangle rather than the object's own position, which is the
        // pivot and may lie at an edge or outside.
        Vector3 at = component.Place().PointToWorld(
            {component.Owner().Rect().LocalRect().Center().x, component.Owner().Rect().LocalRect().Center().y, 0});
        return {at.x, at.y};
    }
    // Runs one frame per phase, so the beginning and the end of a touch are handled apart and the
    // listeners have run when this returns.
    static void Touch(TouchPhase phase, Vector2 at) {
        Input::InjectTouch(0, phase, at);
        Engine::RunFrame();
    }
    static void Tap(Vector2 at) {
        Touch(TouchPhase::Began, at);
        Touch(TouchPhase::Ended, at);
    }
    static void Frames(int count) {
        while (count-- > 0) Engine::RunFrame();
    }
};

TEST_F(UiTest, RectanglesFollowAnchorsPivotAndParent) {
    Ref<SceneObject> parent = SceneObject::CreateRect("parent");
    parent->Rect().SetSizeDelta({400, 200});
    struct Case {
        Vector2 anchorMin, anchorMax, pivot, sizeDelta, anchored;
        Vector2 size, position;  // expected; the position is the pivot's place around the parent's middle
    };
    // The third case hangs at the parent's upper left corner, (-200, 100), and (5, -5) from there
    // is (-195, 95). The fourth stretches along the lower edge: it is 400 - 40 = 360 wide, and its
    // pivot of 0.25 is placed from a quarter of the way, -200 + 0.25 * 400 = -100, at a height of
    // -100 + 10 = -90. The last has its pivot outside the rectangle, which must not shift its
    // place.
    const Case cases[] = {
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {100, 50}, {10, 20}, {100, 50}, {10, 20}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}, {400, 200}, {0, 0}},
        {{0, 1}, {0, 1}, {0, 1}, {60, 40}, {5, -5}, {60, 40}, {-195, 95}},
        {{0, 0}, {1, 0}, {0.25f, 0}, {-40, 30}, {0, 10}, {360, 30}, {-100, -90}},
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {2.4f, -0.8f}, {10, 10}, {0, 0}, {10, 10}, {0, 0}},
    };
    for (const Case& c : cases) {
        Ref<SceneObject> child = SceneObject::CreateRect("child", &parent->Place());
        RectTransform& rect = child->Rect();
        rect.SetPivot(c.pivot), rect.SetAnchorMin(c.anchorMin), rect.SetAnchorMax(c.anchorMax);
        rect.SetSizeDelta(c.sizeDelta), rect.SetAnchoredPosition(c.anchored);
        EXPECT_EQ(rect.Size(), c.size);
        EXPECT_EQ(rect.LocalPosition(), (Vector3{c.position.x, c.position.y, 0}));
        EXPECT_NEAR((rect.OffsetMax() - rect.OffsetMin() - c.sizeDelta).Length(), 0, 1e-4f);
    }

    // A place that was written directly keeps its distance to the anchors when the parent grows.
    Ref<SceneObject> corner = SceneObject::CreateRect("corner", &parent->Place());
    corner->Rect().SetAnchorMin({1, 1}), corner->Rect().SetAnchorMax({1, 1});
    corner->Rect().SetLocalPosition({190, 90, 0});
    parent->Rect().SetSizeDelta({600, 300});
    // The parent's corner was at (200, 100), so (190, 90) is 10 short of it both ways. The corner
    // moves to (300, 150), and the child with it to (290, 140).
    EXPECT_EQ(corner->Rect().AnchoredPosition(), (Vector2{-10, -10}));
    EXPECT_EQ(corner->Rect().LocalPosition(), (Vector3{290, 140, 0}));

    // A stretched template fills what it is put into, and a scale of zero does no harm.
    Ref<SceneObject> view = SceneObject::CreateRect("view");
    view->Rect().Stretch();
    Ref<SceneObject> copy = SceneObject::Instantiate(*view, &parent->Place());
    EXPECT_EQ(copy->Rect().Size(), (Vector2{600, 300}));
    // A parent scaled to zero has no inverse to convert places with; moving a child out of it must
    // still leave finite numbers.
    copy->Rect().SetLocalScale({0, 0, 0});
    Ref<SceneObject> inside = SceneObject::CreateRect("inside", &copy->Place());
    inside->Place().SetParent(&parent->Place());
    EXPECT_TRUE(inside->Place().Position().IsFinite());
}

// Characters are counted in UTF-16 units, and those of tags count as well, so index * 4 finds a
// character's quad. A quad that shows nothing is told by opposite corners with the same uv.
TEST_F(UiTest, TextHasFourVerticesPerCharacterOfItsMarkup) {
    TextSettings settings;
    settings.size = {1000, 100};
    TextLayout layout;
    auto visible = [&](const std::string& text) {  // positions of the characters that show something
        layout.Build(text, settings);
        EXPECT_EQ(layout.vertices.size(), ToUtf16(text).size() * 4) << text;
        std::vector<int> shown;
        for (size_t i = 0; i < layout.vertices.size(); i += 4)
            if (!(layout.vertices[i].uv == layout.vertices[i + 2].uv)) shown.push_back(int(i / 4));
        return shown;
    };
    EXPECT_THAT(visible("赛 车"), ElementsAre(0, 2));
    EXPECT_THAT(visible("<b>a</b>b"), ElementsAre(3, 8));
    EXPECT_THAT(visible("<size=40>米</size>"), ElementsAre(9));
    // Looks at the layout that the call just above has left, so the two lines belong together.
    EXPECT_EQ(layout.lines[0].height, TextLayout::Measure("<size=40>米</size>", settings).y);
    EXPECT_THAT(visible("a<b"), ElementsAre(0, 1, 2));      // no tag
    EXPECT_THAT(visible("<b>a"), ElementsAre(0, 1, 2, 3));  // no partner
    visible("<color=#ff0000>a<color=lime>b</color></color>");
    // The first tag is 15 characters long, so a is number 15; the second takes 16 to 27, so b is
    // 28. The inner colour wins over the outer.
    EXPECT_EQ(layout.vertices[15 * 4].color, Color32(255, 0, 0));
    EXPECT_EQ(layout.vertices[28 * 4].color, Color32(0, 255, 0));

    // The place of a picture is the quad of its tag's last character, starting at the lower right.
    std::string picture = "a<quad name=x size=30 width=2 offsetX=0 offsetY=0 assetbundle=y />b";
    visible(picture);
    // The last character is b, the one before it the tag's closing bracket; bytes and characters
    // agree because the text is ASCII. Size 30 times width 2 gives the 60.
    const UiVertex* place = &layout.vertices[(picture.size() - 2) * 4];
    EXPECT_FLOAT_EQ(place[0].position.x - place[1].position.x, 60);
    EXPECT_FLOAT_EQ(place[2].position.y - place[0].position.y, 30);

    // Lines break between Chinese characters, not before a comma, and what doesn't fit is left out.
    settings.size = {24 * 4 + 1, 70};
    settings.overflowsVertically = false;
    layout.Build("一二三四，五六七八九十", settings);
    ASSERT_EQ(layout.lines.size(), 2u);
    // Four characters of 24 fit into 97, but then the comma would begin the second line, so the
    // fourth goes down with it. The second line takes four as well, and the other four find no
    // room in the height of 70: 3 + 4 = 7 are left.
    EXPECT_EQ(layout.lines[0].end, 3);
    EXPECT_EQ(layout.vertices.size(), 7u * 4);
    settings.isBestFit = true, settings.minSize = 8, settings.maxSize = 40;
    layout.Build("一二三四，五六七八九十", settings);
    EXPECT_EQ(layout.lines.back().end, 11);
    // The 11 characters must fit by a smaller size, yet not a needlessly small one: at 16, six fit
    // into a line, so two lines are enough.
    EXPECT_GE(layout.usedFontSize, 16);
}

// Both buttons stand at the same place, and the one made later lies on top. From the drag on, the
// list of what was heard is no longer cleared, so the later expectations contain the earlier
// entries.
TEST_F(UiTest, EventsGoToTheTopmostAndUpToWhoHandlesThem) {
    Ref<SceneObject> root = MakeCanvas();
    std::vector<std::string> heard;
    Button& below = Controls::MakeButton(root->Place(), "below", "");
    below.onClick.Add(Delegate<>([&] { heard.push_back("below"); }));
    Button& above = Controls::MakeButton(root->Place(), "above", "label");
    Delegate<> shout([&] { heard.push_back("above"); });
    above.onClick.Add(shout);
    // Lets the label itself take the touch, so the click has to climb from the text to the button.
    above.Owner().GetComponentInTree<Text>()->isRaycastTarget = true;
    Engine::RunFrame();
    Vector2 at = On(above);
    ASSERT_EQ(UiEvents::ObjectAt(at)->Name(), "Text");  // which handles nothing itself
    Tap(at);
    EXPECT_THAT(heard, ElementsAre("above"));

    // All handlers of the object hear a click, in order; a drag elsewhere is no click.
    heard.clear();
    above.Owner().AddComponent<EventTrigger>().AddListener(PointerEventKind::PointerClick, [&](PointerData& data) {
        heard.push_back("trigger " + data.receiver->Name());
    });
    Tap(at);
    EXPECT_THAT(heard, ElementsAre("above", "trigger above"));
    heard.clear();
    Touch(TouchPhase::Began, at);
    Touch(TouchPhase::Moved, at + Vector2{0, 200});
    Touch(TouchPhase::Ended, at + Vector2{0, 200});
    EXPECT_TRUE(heard.empty());

    // What lets points through, is off, or stands on a canvas without raycaster takes none.
    above.Owner().AddComponent<CanvasGroup>().blocksRaycasts = false;
    Tap(at);
    EXPECT_THAT(heard, ElementsAre("below"));
    above.GetComponent<CanvasGroup>()->blocksRaycasts = true;
    // A button that is off stays quiet but still covers what is below it; the trigger on the same
    // object goes on hearing clicks.
    above.SetInteractable(false);
    Tap(at);
    EXPECT_THAT(heard, ElementsAre("below", "trigger above"));
    // The new canvas has no raycaster of its own, and the root's doesn't reach into it, so the tap
    // falls through.
    above.Owner().AddComponent<Canvas>();
    Tap(at);
    EXPECT_THAT(heard, ElementsAre("below", "trigger above", "below"));
}

TEST_F(UiTest, NestedCanvasWithItsOwnOrderLiesOnTop) {
    Ref<SceneObject> root = MakeCanvas();
    Button& raised = Controls::MakeButton(root->Place(), "raised", "");
    Controls::MakeButton(root->Place(), "later", "");
    Engine::RunFrame();
    Vector2 at = On(raised);
    EXPECT_EQ(UiEvents::ObjectAt(at)->Name(), "later");
    Canvas& layer = raised.Owner().AddComponent<Canvas>();
    raised.Owner().AddComponent<Raycaster>();
    layer.SetOverrideSorting(true);
    layer.SetSortingOrder(5);
    // No frame runs between setting an order and asking, so the order has to count at once. 5 puts
    // the button before the rest of the outer canvas, -5 behind it.
    EXPECT_EQ(UiEvents::ObjectAt(at)->Name(), "raised");
    layer.SetSortingOrder(-5);
    EXPECT_EQ(UiEvents::ObjectAt(at)->Name(), "later");
}

TEST_F(UiTest, CanvasFillsTheViewOfItsCamera) {
    Ref<SceneObject> eye = SceneObject::Create("UICamera");
    Camera& camera = eye->AddComponent<Camera>();
    camera.fieldOfView = 13;
    // With this crooked pose, the screen points below come out right only if the canvas follows
    // its camera.
    eye->Place().SetPose({30, 5, -7}, Quaternion::Euler(10, 40, 0));
    Ref<SceneObject> root = MakeCanvas();
    Canvas& canvas = *root->GetComponent<Canvas>();
    canvas.worldCamera = &camera;
    Button& corner = Controls::MakeButton(root->Place(), "corner", "");
    corner.Owner().Rect().SetAnchorMin({1, 1}), corner.Owner().Rect().SetAnchorMax({1, 1});
    corner.Owner().Rect().SetPivot({1, 1});
    corner.Owner().Rect().SetAnchoredPosition({});
    Engine::RunFrame();
    Vector2 pixels = camera.PixelSize(), size = canvas.Rect().Size();
    EXPECT_NEAR(size.x, 1334, 0.01f);
    EXPECT_NEAR(size.x / size.y, pixels.x / pixels.y, 1e-4f);
    EXPECT_EQ(UiEvents::ObjectAt(pixels - Vector2{3, 3}), Ref<SceneObject>(&corner.Owner()));
    // ScaleFactor turns canvas units into pixels. A point 195 units from the right edge still hits
    // the button and one 10 pixels further left misses, which pins down its width on the screen.
    Vector2 inside = Vector2{195, 50} * canvas.ScaleFactor();
    EXPECT_EQ(UiEvents::ObjectAt(pixels - inside), Ref<SceneObject>(&corner.Owner()));
    EXPECT_FALSE(UiEvents::ObjectAt(pixels - inside - Vector2{10, 0}));
}

TEST_F(UiTest, ThingsInTheSceneTakeClicksBehindTheInterface) {
    Ref<SceneObject> eye = SceneObject::Create("eye");
    Camera& camera = eye->AddComponent<Camera>();
    eye->AddComponent<ColliderRaycaster>();
    Ref<SceneObject> car = SceneObject::Create("car");
    car->AddComponent<BoxCollider>();
    car->Place().SetPosition({0, 0, 10});
    int clicks = 0;
    car->AddComponent<EventTrigger>().AddListener(PointerEventKind::PointerClick, [&](PointerData&) { ++clicks; });
    Frames(2);
    Vector2 middle = camera.PixelSize() * 0.5f;
    Tap(middle);
    EXPECT_EQ(clicks, 1);
    // Stands in the middle of the screen as well, before the box, and takes the second tap from
    // it.
    Controls::MakeButton(MakeCanvas()->Place(), "above", "");
    Frames(2);
    Tap(middle);
    EXPECT_EQ(clicks, 1);
}

TEST_F(UiTest, ViewsShowWhatTheyHold) {
    Engine::Stop();
    // Starts again with graphics, which the fixture leaves off, because pixels are read here.
    Engine::Start({.isHeadless = true, .isConstantStep = true});
    UiShowcase view;
    Ref<SceneObject> eye = SceneObject::Create("eye");
    Camera& camera = eye->AddComponent<Camera>();
    camera.fieldOfView = 13, camera.depth = 100, camera.clearMode = ClearMode::Color;
    view.canvas->worldCamera = &camera;
    auto target = std::make_shared<RenderTexture>(60, 20);
    Camera& other = SceneObject::Create("other")->AddComponent<Camera>();
    // The empty culling mask keeps objects out, so the texture is plain green, and green in the
    // picture shows that the camera's target arrived there.
    other.targetTexture = target, other.clearMode = ClearMode::Color, other.backgroundColor = {0, 1, 0, 1},
    other.cullingMask = 0;
    view.picture->SetTexture(target);
    Frames(12);
    std::shared_ptr<Texture> shown = Graphics::DrawPicture(1334, 750);
    if (Graphics::IsRecording()) GTEST_SKIP() << "no OpenGL here";
    auto at = [&](Component& component, Vector2 by) {
        Vector2 pixel = view.canvas->ScreenPoint(component.Place().Position()) + by;
        return Color(shown->Pixel(int(pixel.x), int(pixel.y)));
    };
    auto isNear = [](Color a, Color b) {
        return std::fabs(a.r - b.r) + std::fabs(a.g - b.g) + std::fabs(a.b - b.b) < 0.1f;
    };
    EXPECT_TRUE(isNear(at(*view.start, {-100, 10}), look::accent));
    EXPECT_TRUE(isNear(at(*view.picture, {0, 0}), {0, 1, 0, 1}));
    int dark = 0;  // strokes of the label on the accent colour
    // Walks 100 pixels across the middle of the label. More than 8 dark ones show that text was
    // drawn, fewer than 70 that the button's colour still appears between the strokes.
    for (float x = -50; x < 50; ++x) dark += at(*view.start, {x, 0}).r < 0.5f;
    EXPECT_GT(dark, 8);
    EXPECT_LT(dark, 70);
}

TEST_F(UiTest, HandlerDestroysItsOwnViewAndGoesOn) {
    Ref<SceneObject> root = MakeCanvas();
    Button& button = Controls::MakeButton(root->Place(), "close", "关闭");
    Ref<Button> handle = &button;
    std::string after;
    // The closure holds name by value and is running while its own button is destroyed. It has to
    // outlive the call, or name would be gone by the time it is read.
    button.onClick.Add(Delegate<>([&, name = std::string("kept")] {
        root->DestroyAtOnce();
        EXPECT_FALSE(handle);
        after = name + (button.Interactable() ? " usable" : "");  // its memory stays until the frame ends
    }));
    Engine::RunFrame();
    Tap(On(button));
    EXPECT_EQ(after, "kept usable");
    // Touches and frames afterwards must cope with the pressed button being gone.
    Tap({600, 300});
    Frames(2);
}

TEST_F(UiTest, BackKeyPressesTheWayOutOfWhatLiesOnTop) {
    Ref<SceneObject> root = MakeCanvas();
    std::string pressed;
    auto addWayBack = [&](const char* name, Vector2 place) {
        Button& button = Controls::MakeButton(root->Place(), name, name);
        button.Owner().Rect().SetAnchoredPosition(place);
        button.isWayBack = true;
        button.onClick.Add(Delegate<>([&pressed, name] { pressed += name; }));
    };
    auto press = [&] {
        Input::InjectKey(Key::Back, true);
        Frames(2);
        Input::InjectKey(Key::Back, false);
        Engine::RunFrame();
    };
    // Lies under the window made next, which is 1000 by 600 and covers it, so the back key passes
    // it over until the window is gone.
    addWayBack("view ", {-200, 100});
    Ref<SceneObject> window = SceneObject::CreateRect("window", &root->Place());
    window->Rect().SetSizeDelta({1000, 600});
    window->AddComponent<Image>();
    // A sibling lying over the window, not its child, so it has to be switched off by itself
    // further down.
    addWayBack("window ", {200, 100});
    Controls::MakeInputField(window->Place(), "field", "").ActivateInputField();
    Input::Inject(InputEvent::OfComposing("hai"));
    // This press goes to the text being composed and reaches no button, which is why three presses
    // give two names.
    press();  // ends the composition
    Input::Inject(InputEvent::OfComposing(""));
    press();
    window->SetActive(false);
    root->Find("window ")->SetActive(false);
    press();
    EXPECT_EQ(pressed, "window view ");
}

TEST_F(UiTest, AFieldTakesAVeryLongTextAtOnce) {
    InputField& field = Controls::MakeInputField(MakeCanvas()->Place(), "field", "");
    field.ActivateInputField();
    std::string text;
    for (int i = 0; i < 100'000; ++i) text += char('a' + i % 26);
    Input::InjectText(text);
    Engine::RunFrame();
    // The text component gets just the part that fits the field: the end, where the caret is,
    // while editing, and the beginning afterwards.
    std::string end = field.textComponent->GetText();
    field.DeactivateInputField();
    std::string begin = field.textComponent->GetText();
    EXPECT_TRUE(text.ends_with(end) && text.starts_with(begin)) << begin << " ... " << end;
    for (const std::string& part : {begin, end})
        EXPECT_THAT(part.size(), testing::AllOf(testing::Ge(20u), testing::Le(50u))) << part;
}

TEST_F(UiTest, ControlsNotifyAlikeByHandAndByCode) {
    UiShowcase view;
    Frames(3);
    std::vector<std::string> heard;
    auto hear = [&](const char* name) {
        return Delegate<bool>(
            [&heard, name](bool isOn) { heard.push_back(std::string(name) + (isOn ? " on" : " off")); });
    };
    view.low->onValueChanged = hear("low");
    view.middle->onValueChanged = hear("middle");
    view.high->onValueChanged = hear("high");
    // The showcase starts with middle on. Switching high on lets middle go first, so off is heard
    // before on; setting it again changes nothing and is silent.
    view.high->SetIsOn(true);
    view.high->SetIsOn(true);
    // This hook is static and refers to a local list, so it is emptied again before the test ends.
    Control::Pressed = [&heard](SceneObject&) { heard.push_back("press"); };
    Tap(On(*view.low));
    Tap(On(*view.low));  // the last one of a group stays on, without a sound
    Control::Pressed = {};
    EXPECT_THAT(heard, ElementsAre("middle off", "high on", "press", "high off", "low on"));
    EXPECT_EQ(view.quality->ActiveToggle(), view.low);

    std::vector<float> volumes;
    view.volume->onValueChanged = [&](float value) { volumes.push_back(value); };
    // The range ends at 1: 7 is cut and reported as 1, and 2 is cut to the same value and so
    // changes nothing. The tap in the middle brings the second notice, 0.5.
    view.volume->SetValue(7);
    view.volume->SetValue(2);
    Tap(On(*view.volume));
    ASSERT_EQ(volumes.size(), 2u);
    EXPECT_EQ(volumes[0], 1);
    EXPECT_NEAR(volumes[1], 0.5f, 0.01f);

    int chosen = -1;
    view.track->onValueChanged = [&](int index) { chosen = index; };
    Tap(On(*view.track));
    ASSERT_TRUE(view.track->IsOpen());
    Engine::RunFrame();
    // Entries of the open list are found by their index, counted from 0, so this is the third
    // track.
    Tap(On(*SceneObject::Find("Option2")->GetComponent<Button>()));
    EXPECT_EQ(chosen, 2);
    EXPECT_FALSE(view.track->IsOpen());
    EXPECT_EQ(view.track->captionText->GetText(), "沙漠环道");
}

TEST_F(UiTest, ViewsAreReadFromText) {
    std::shared_ptr<Template> view = ReadTemplate("ui/test", "View.json", R"({
        "name": "View", "rect": { "anchors": "stretch" }, "components": [{ "type": "Canvas" }, { "type": "Raycaster" }],
        "children": [
            { "name": "Volume", "rect": { "size": [200, 40] },
              "components": [{ "type": "Slider", "value": 50, "maxValue": 100, "fillRect": "Volume/Fill",
                               "onValueChanged": { "object": "Label", "type": "Text", "call": "MarkDirty" } }],
              "children": [{ "name": "Fill", "components": [{ "type": "Image", "picture": "pill", "color": "#ff9e1c" }] }] },
            { "name": "Label", "components": [{ "type": "Text", "text": "音量", "fontSize": 30, "alignment": "MiddleCenter" }] }
        ] })");
    ASSERT_TRUE(view);
    Ref<SceneObject> copy = view->Instantiate();
    Engine::RunFrame();
    Ref<Slider> slider = copy->Place().Find("Volume")->GetComponent<Slider>();
    // The text gives value before maxValue, and 50 still arrives whole: it isn't cut by the range
    // that held before the maximum was read.
    EXPECT_EQ(slider->Value(), 50);
    EXPECT_EQ(slider->onValueChanged.Count(), 1u);
    EXPECT_EQ(slider->fillRect->AnchorMax().x, 0.5f);
    // The path in the text has to lead to the child of this copy, not to a part of the template.
    EXPECT_EQ(slider->fillRect->Parent(), &slider->Place());
    EXPECT_EQ(slider->fillRect->Owner().GetComponent<Image>()->Sprite(), look::Picture("pill"));
    Ref<Text> label = copy->Place().Find("Label")->GetComponent<Text>();
    EXPECT_EQ(label->GetText() + " " + std::to_string(label->FontSize()), "音量 30");
}

TEST_F(UiTest, FieldTakesTypedPastedAndCheckedText) {
    UiShowcase view;
    Frames(2);
    std::vector<std::string> changes, ends;
    view.name->onValueChanged = [&](const std::string& text) { changes.push_back(text); };
    view.name->onEndEdit = [&](const std::string& text) { ends.push_back(text); };
    // Returning 0 refuses the character. The Chinese ones take three bytes each: two make 6, the
    // third 9, and a fourth would make 12.
    view.name->onValidateInput = [](const std::string& text, int, char32_t c) {
        return (text + ToUtf8(std::u32string(1, c))).size() <= 9 ? c : 0;
    };
    Tap(On(*view.name));
    ASSERT_TRUE(view.name->IsFocused());
    auto type = [&](const char* text) {
        Input::InjectText(text);
        Engine::RunFrame();
    };
    auto press = [&](Key key) {
        Input::InjectKey(key, true);
        Engine::RunFrame();
        Input::InjectKey(key, false);
        Engine::RunFrame();
    };
    type("漂移");
    type("王者");  // the fourth would make more than nine bytes
    EXPECT_EQ(view.name->GetText(), "漂移王");
    press(Key::Left);
    // Left has put the caret before the last character, so this takes the one in the middle.
    press(Key::Backspace);
    EXPECT_EQ(view.name->GetText(), "漂王");
    Input::InjectKey(Key::LeftControl, true);
    // With control held, A selects the whole text and C copies it; what is typed next replaces the
    // selection.
    press(Key::A), press(Key::C);
    Input::InjectKey(Key::LeftControl, false);
    type("<b>");
    EXPECT_EQ(view.name->textComponent->GetText(), "<b>");
    EXPECT_EQ(Input::Clipboard(), "漂王");
    int confirmed = 0;
    view.start->onClick = [&] { ++confirmed; };
    view.name->confirm = view.start;
    // Presses the button in confirm and leaves the field focused, so the following character still
    // arrives and the end of editing isn't reported yet.
    press(Key::Enter);
    type("!");  // the press may have been refused
    EXPECT_THAT(changes, ElementsAre("漂移", "漂移王", "漂王", "<b>", "<b>!"));
    // Covers the whole canvas as its last child. Enter presses the button only where a finger
    // could reach it, so the count of confirmations stays at 1.
    Ref<SceneObject> shade = SceneObject::CreateRect("shade", &view.canvas->Place());
    shade->Rect().Stretch();
    shade->AddComponent<Image>();
    press(Key::Enter);
    EXPECT_EQ(confirmed, 1);
    Tap({5, 5});
    EXPECT_THAT(ends, ElementsAre("<b>!"));
    view.name->SetContentType(InputContent::Password);
    view.name->SetText("密码");
    EXPECT_EQ(view.name->textComponent->GetText(), "••");
}

TEST_F(UiTest, ListScrollsByHandAndByCode) {
    UiShowcase view;
    Frames(3);
    std::vector<Vector2> positions;
    view.cars->onValueChanged = [&](Vector2 at) { positions.push_back(at); };
    EXPECT_EQ(view.cars->NormalizedPosition(), (Vector2{0, 1}));
    view.cars->SetVerticalNormalizedPosition(0);
    ASSERT_EQ(positions.size(), 1u);
    EXPECT_NEAR(positions[0].y, 0, 1e-4f);
    view.cars->SetVerticalNormalizedPosition(1);

    // A drag beyond the end follows the finger less, and the list springs back.
    Vector2 at = On(*view.cars);
    Touch(TouchPhase::Began, at);
    // Nine steps of 15 pull the list 135 down from its top, where the position is 1, and so push
    // the position above 1.
    for (int i = 1; i < 10; ++i) Touch(TouchPhase::Moved, at - Vector2{0, float(i) * 15});
    EXPECT_GT(view.cars->VerticalNormalizedPosition(), 1);
    Touch(TouchPhase::Ended, at - Vector2{0, 135});
    Frames(90);
    EXPECT_NEAR(view.cars->VerticalNormalizedPosition(), 1, 1e-3f);

    // Let go in motion it glides on.
    Touch(TouchPhase::Began, at);
    // Upwards this time, which moves the list towards its end and lowers the position; it has to
    // go on falling after the finger has left.
    for (int i = 1; i < 6; ++i) Touch(TouchPhase::Moved, at + Vector2{0, float(i) * 15});
    Touch(TouchPhase::Ended, at + Vector2{0, 75});
    float released = view.cars->VerticalNormalizedPosition();
    Frames(20);
    EXPECT_LT(view.cars->VerticalNormalizedPosition(), released);
}

TEST_F(UiTest, GroupsPlaceWhatIsActive) {
    Ref<SceneObject> root = MakeCanvas();
    Ref<SceneObject> group = SceneObject::CreateRect("group", &root->Place());
    group->Rect().SetSize({300, 200});
    auto& row = group->AddComponent<HorizontalLayoutGroup>();
    // The negative top lifts the cells out of the group: from its upper edge at 100 it is 18 up,
    // then half a cell, 10, down to the middle, which makes 108.
    row.padding = {.left = 10, .right = 0, .top = -18, .bottom = 0};
    row.spacing = 22.5f;
    std::vector<Ref<SceneObject>> cells;
    for (int i = 0; i < 3; ++i) {
        cells.push_back(SceneObject::CreateRect("cell", &group->Place()));
        cells.back()->Rect().SetSize({40, 20});
    }
    // Turns a cell's middle into its left edge, counted from the left edge of the group: half a
    // cell is 20, half the group 150.
    auto left = [&](int i) { return cells[size_t(i)]->Rect().LocalPosition().x - 20 + 150; };
    Engine::RunFrame();
    // A cell and a gap take 40 + 22.5 = 62.5, and the third cell comes after two of them. With the
    // second switched off it moves up to 10 + 62.5.
    EXPECT_FLOAT_EQ(left(2), 10 + 2 * 62.5f);
    EXPECT_FLOAT_EQ(cells[0]->Rect().LocalPosition().y, 100 + 18 - 10);
    cells[1]->SetActive(false);
    Engine::RunFrame();
    EXPECT_FLOAT_EQ(left(2), 10 + 62.5f);
    row.spacing = 0;
    row.fitsWidth = true;
    Engine::RunFrame();
    EXPECT_FLOAT_EQ(group->Rect().Size().x, 90);

    // The row goes before the grid comes, so that two groups don't place the same children; the
    // reference must not be used after this.
    SceneObject::DestroyAtOnce(row);
    auto& grid = group->AddComponent<GridLayoutGroup>();
    grid.cellSize = {30, 30}, grid.spacing = {5, 5};
    grid.constraint = GridConstraint::FixedColumnCount, grid.constraintCount = 1;
    Engine::RunFrame();
    // The second cell is still off, so the third follows the first directly: 30 + 5.
    EXPECT_FLOAT_EQ(cells[0]->Rect().LocalPosition().y - cells[2]->Rect().LocalPosition().y, 35);
}

TEST_F(UiTest, UnchangedViewsAreNotDrawnAnew) {
    UiShowcase view;
    Frames(30);
    // Refers to the canvas's own list, so Version is read live. It must stand still through frames
    // without a change and differ once the slider has moved.
    const DrawList& list = view.canvas->Drawing().list;
    Canvas::DrawAll();
    uint32_t version = list.Version();
    Frames(5);
    Canvas::DrawAll();
    EXPECT_EQ(list.Version(), version);
    view.volume->SetValue(0.1f);
    Canvas::DrawAll();
    EXPECT_NE(list.Version(), version);
}

TEST_F(UiTest, MasksCutWhatLiesBelowThem) {
    Ref<SceneObject> root = MakeCanvas();
    Ref<SceneObject> window = SceneObject::CreateRect("window", &root->Place());
    window->AddComponent<RectMask>();
    RawImage& picture = Controls::MakeRawImage(window->Place(), "picture", {100, 100});
    picture.SetTexture(std::make_shared<Texture>(4, 4));
    picture.Rect().SetAnchoredPosition({50, 0});
    Canvas::DrawAll();
    const DrawList& list = root->GetComponent<Canvas>()->Drawing().list;
    Vector2 middle = On(picture);
    float highestU = 0;
    // Goes through the indices, since they decide which vertices are drawn. Cutting has to move
    // the uv along: half the picture ends at u = 0.5 and isn't squeezed to 1.
    for (uint32_t index : list.indices) {
        EXPECT_LE(list.vertices[index].position.x, middle.x + 0.01f);  // its right half is gone
        highestU = std::max(highestU, list.vertices[index].uv.x);
    }
    EXPECT_NEAR(highestU, 0.5f, 1e-4f);
    EXPECT_EQ(UiEvents::ObjectAt(middle - Vector2{10, 0}), Ref<SceneObject>(&picture.Owner()));
    EXPECT_FALSE(UiEvents::ObjectAt(middle + Vector2{10, 0}));

    // A mask by shape writes a bit of its own, what it holds tests all bits above it.
    Image& outer = Controls::MakeImage(root->Place(), "outer", {90, 90});
    Image& inner = Controls::MakeImage(outer.Place(), "inner", {60, 60});
    Controls::MakeImage(inner.Place(), "held", {30, 30});
    outer.Owner().AddComponent<Mask>();
    inner.Owner().AddComponent<Mask>();
    Canvas::DrawAll();
    std::vector<std::pair<int, int>> uses;  // id and bits written
    for (const DrawList::Draw& draw : list.draws)
        if (draw.stencil.compare != StencilCompare::Always || draw.stencil.operation != StencilOperation::Keep)
            uses.emplace_back(draw.stencil.id, draw.stencil.writeMask);
    // The outer mask writes bit 1. The inner one writes bit 2 and, lying within the outer, has the
    // id 3; the held picture tests 3 and writes nothing. Then the masks take their bits back in
    // reverse order, which leaves 1 and at last 0.
    EXPECT_EQ(uses, (std::vector<std::pair<int, int>>{{1, 1}, {3, 2}, {3, 0}, {1, 2}, {0, 1}}));
    EXPECT_EQ(Mask::StencilDepth(inner.Place()), 1);
}

// Notes what a component sees of the input: a letter per touch by its phase, z when the key went
// down, and a dot that closes the frame or step. Steps and frames go to separate strings, so the
// two can be compared.
class StepProbe : public Component {
public:
    void OnFixedStep() override { Note(steps); }
    void OnFrame() override { Note(frames); }
    static void Note(std::string& to) {
        // The phase's number picks the letter, so the letters must stand in the order of
        // TouchPhase.
        for (const engine::Touch& touch : Input::Touches()) to += "BMSEC"[int(touch.phase)];
        if (Input::WentDown(Key::Z)) to += 'z';
        to += '.';
    }
    std::string steps, frames;
};

TEST_F(UiTest, EachPhaseIsSeenOnceByFramesAndBySteps) {
    RegisterClass<StepProbe>("StepProbe");
    StepProbe& probe = SceneObject::Create("probe")->AddComponent<StepProbe>();
    auto run = [&](float step, int frames) {
        Time::SetFixedStep(step);
        probe.steps.clear(), probe.frames.clear();
        Frames(frames);
    };
    run(1 / 60.0f, 1);
    // A whole tap between two frames, with steps of two frames each.
    Input::InjectTouch(0, TouchPhase::Began, {10, 10});
    Input::InjectTouch(0, TouchPhase::Ended, {12, 10});
    Input::InjectKey(Key::Z, true);
    run(1 / 30.0f, 6);
    // Both phases arrived before the first frame, yet the end waits for the second, so neither is
    // lost. Six frames give six dots.
    EXPECT_EQ(probe.frames, "Bz.E.....");
    // Six frames of 1/60 s hold three steps of 1/30 s, and the two phases still get a step each
    // although they are just one frame apart.
    EXPECT_EQ(probe.steps, "Bz.E..");

    // Losing the keyboard lets go of everything.
    Input::InjectTouch(0, TouchPhase::Began, {10, 10});
    Engine::RunFrame();
    Input::Inject(InputEvent::OfFocus(false));
    Engine::RunFrame();
    // The key has been down since the tap above and no release was injected. The lost focus lets
    // go of it and turns the touch into a canceled one, which is seen for one frame and then gone.
    EXPECT_FALSE(Input::IsHeld(Key::Z));
    ASSERT_EQ(Input::TouchCount(), 1);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Canceled);
    Engine::RunFrame();
    EXPECT_EQ(Input::TouchCount(), 0);
}

}  // namespace

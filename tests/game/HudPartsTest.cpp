// The small parts of the race view: texts, speed table, swipes, buttons that are held, numbers that fade.
#include <gtest/gtest.h>

#include "engine/assets/Json.h"
#include "engine/input/Input.h"
#include "engine/render/Graphics.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "game/hud/ButtonCtrl.h"
#include "game/hud/FadeInOutAnimatorNumber.h"
#include "game/hud/GameResultView.h"
#include "game/hud/SingleRaceView.h"
#include "game/race/TaskModule.h"
#include "tests/game/GameViews.h"

// Race times are minutes, seconds and hundredths, cut off and not rounded: 59.999 stays 00:59:99.
// Minutes go past 99 without turning into hours, so 6000 s is 100:00:00.
TEST(HudTexts, TimesAreReadable) {
    for (auto& [seconds, text] : std::vector<std::pair<float, std::string>>{{5.07f, "00:05:07"},
                                                                            {59.999f, "00:59:99"},
                                                                            {60, "01:00:00"},
                                                                            {75.5f, "01:15:50"},
                                                                            {700, "11:40:00"},
                                                                            {6000, "100:00:00"}})
        EXPECT_EQ(SingleRaceView::GetTimeString(seconds), text);
    // Results put hours in front and milliseconds at the end: 65123 ms is 1 min, 5 s and 123 ms.
    // Zero stands for a race that was not finished and gives a text instead of a time.
    for (auto& [ms, text] : std::vector<std::pair<uint32_t, std::string>>{
             {0, "未完成比赛"}, {65123, "00:01:05:123"}, {61005, "00:01:01:005"}, {3600000, "01:00:00:000"}})
        EXPECT_EQ(GameResultView::Millisecond2String(ms), text);
    // Below a minute the bare seconds are shown; above it come minutes, seconds and a fixed 00.
    for (auto& [seconds, text] :
         std::vector<std::pair<int, std::string>>{{59, "59"}, {65, "01:05:00"}, {725, "12:05:00"}, {6000, "100:00:00"}})
        EXPECT_EQ(TaskModule::TimeShow(seconds), text);
    // 83456 ms is 1 min 23 s and 456 ms, of which the hundredths 45 are kept.
    EXPECT_EQ(TaskModule::ResultTime(83456), "01:23:45");
    // The two texts are joined for one comparison. 1000 shows as 999ms, so the number keeps three
    // digits.
    EXPECT_EQ(SingleRaceView::ms2secTime(999) + SingleRaceView::ms2secTime(1000), "999ms999ms");
}

class HudParts : public GameViews {};

TEST_F(HudParts, SpeedsGoThroughTheTable) {
    auto& view = SceneObject::CreateRect("View", &root->Place())->AddComponent<SingleRaceView>();
    EXPECT_EQ(view.GetScaleSpeed(150), 150) << "without a table";
    // Fills the field by name through the class info, from the same kind of JSON a stored view
    // would give it.
    ClassInfo::Of<SingleRaceView>()
        .FindField("speedMappingLst")
        ->Set(&view,
              ParseJson(R"([{ "realSpeed": 100, "scaleFactor": 1.2 }, { "realSpeed": 200, "scaleFactor": 0.8 }])"),
              nullptr);
    // Has to run after the table is filled, as both conversions below depend on what it works out.
    view.PreCalSpeedMapping();
    // Up to 100 the first factor applies: 50 × 1.2 = 60 and 100 × 1.2 = 120. At 200 the result is
    // not 200 × 0.8 = 160 but 120 + 100 × 0.8 = 200, so the shown speed doesn't drop where a new
    // row begins. 300 lies beyond the last row and must convert as well, in both directions.
    for (auto [real, shown] : {std::pair{50.0f, 60.0f}, {100, 120}, {101, 121.79f}, {200, 200}, {300, 279}}) {
        EXPECT_NEAR(view.GetScaleSpeed(real), shown, 0.01f);
        EXPECT_NEAR(view.GetRealSpeed(shown), real, 0.02f);
    }
}

TEST_F(HudParts, SwipesNeedLengthAndTellTheirDirection) {
    CarGestureEventHandler gestures;
    // Each callback adds a word, so one string checks which swipes were heard, how often and in
    // what order.
    std::string heard;
    gestures.swipeUpEvt = [&] { heard += "up "; };
    gestures.swipeDownEvt = [&] { heard += "down "; };
    gestures.swipeRightEvt = [&] { heard += "right "; };
    gestures.Init();
    // A swipe has to be longer than a tenth of the screen's height; exactly that length is not
    // enough.
    float shortest = Graphics::ScreenSize().y / 10;
    // Puts a finger down and moves it, with a frame and a handler update for each phase. The
    // finger stays down until lift is called.
    auto swipe = [&](int finger, Vector2 way) {
        for (auto [phase, at] :
             {std::pair{TouchPhase::Began, Vector2{200, 200}}, {TouchPhase::Moved, Vector2{200, 200} + way}}) {
            Input::InjectTouch(finger, phase, at);
            Engine::RunFrame();
            gestures.ProcessGestureFrameUpdate();
        }
    };
    // The second round gives the handler an update after the frame in which the touch ended.
    auto lift = [&](int finger) {
        Input::InjectTouch(finger, TouchPhase::Ended, {200, 200});
        for (int i = 0; i < 2; ++i) Engine::RunFrame(), gestures.ProcessGestureFrameUpdate();
    };
    swipe(0, {0, shortest}), lift(0);
    EXPECT_EQ(heard, "") << "just too short";
    swipe(0, {0, shortest + 1});
    // The first finger is still down here, so the second one's upward swipe is long enough but
    // stays silent.
    swipe(1, {10, 200}), lift(0), lift(1);
    EXPECT_EQ(heard, "up ") << "once until all fingers are lifted";
    swipe(0, {100, 100}), lift(0);
    // 104 down against 100 across is about 46 degrees, just past the diagonal, so it counts as
    // down.
    swipe(0, {100, -104}), lift(0);
    EXPECT_EQ(heard, "up right down ") << "45 degrees still count as sideways";
}

TEST_F(HudParts, AHeldButtonGoesOnTelling) {
    SceneObject& object = *SceneObject::CreateRect("Button", &views().dialogLayer()->Place());
    object.AddComponent<Image>();
    ButtonCtrl& button = object.AddComponent<ButtonCtrl>();
    int downs = 0, ups = 0, leaves = 0, repeats = 0;
    button.PointerDownEvent = [&] { ++downs; };
    button.PointerUpEvent = [&] { ++ups; };
    button.PointerLeaveEvent = [&] { ++leaves; };
    button.LongPressEvent = [&] { ++repeats; };
    PointerData finger;
    button.OnPointerDown(finger);
    // Holding for 0.35 s gives three repeats. The 0.2 s after the release must add none.
    Run(0.35f);
    button.OnPointerUp(finger);
    Run(0.2f);
    EXPECT_EQ(std::vector({downs, ups, repeats}), std::vector({1, 1, 3}));
    button.OnPointerDown(finger);
    // Leaving the button ends the repeating just as a release does, although no OnPointerUp
    // follows.
    button.OnPointerExit(finger);
    Run(0.2f);
    EXPECT_EQ(std::vector({downs, leaves, repeats}), std::vector({2, 1, 3})) << "dragged off";
}

TEST_F(HudParts, NumbersFadeSecondBySecond) {
    Image& image = SceneObject::CreateRect("Number", &root->Place())->AddComponent<Image>();
    std::vector<std::shared_ptr<Sprite>> numbers;
    // The sprites are empty and differ only by address, which is how the shown picture is
    // identified later.
    for (int i = 0; i < 3; ++i) numbers.push_back(std::make_shared<Sprite>());
    FadeInOutAnimatorNumber countdown(image, numbers);
    int ends = 0;
    // Four seconds with three pictures, so the first second has no picture of its own.
    countdown.SetFadeTime(4);
    countdown.SetTimeOutCallBack([&] { ++ends; });
    countdown.Play();
    std::string shown;
    // Runs 300 frames, a second more than the countdown needs at 60 frames each, to show that it
    // ends once and stays ended.
    for (int frame = 0; frame < 60 * 5; ++frame) {
        Engine::RunFrame();
        countdown.Update();
        // Samples the middle of each second, where the picture is half faded. Once the countdown
        // is over nothing more is sampled.
        if (frame % 60 != 30 || !countdown.IsPlaying()) continue;
        // The position in the list plus one is the number shown. Four seconds give 3, 3, 2, 1.
        shown += std::to_string(std::find(numbers.begin(), numbers.end(), image.Sprite()) - numbers.begin() + 1);
        EXPECT_NEAR(image.Alpha(), 0.5f, 0.05f);
    }
    EXPECT_EQ(shown, "3321") << "the highest picture stands for all above it";
    EXPECT_EQ(ends, 1);
    // The number switches off its own object at the end, so an active parent would not matter
    // here.
    EXPECT_FALSE(image.Owner().IsActiveSelf());
}

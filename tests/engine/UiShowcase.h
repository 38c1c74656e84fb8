// One of each control, as a view would have them.
#pragma once

#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

// Builds a settings view in its constructor and keeps Refs to the controls that tests act on. The
// struct doesn't own the view: the objects belong to the scene, and the Refs become empty when
// these are destroyed. The engine must be running before one is made.
struct UiShowcase {
    engine::Ref<engine::Canvas> canvas;
    engine::Ref<engine::Button> start, close;
    engine::Ref<engine::Slider> volume;
    engine::Ref<engine::ToggleGroup> quality;
    engine::Ref<engine::Toggle> low, middle, high;
    engine::Ref<engine::InputField> name;
    engine::Ref<engine::Dropdown> track;
    engine::Ref<engine::ScrollView> cars;
    engine::Ref<engine::RawImage> picture;

    UiShowcase() {
        using namespace engine;
        auto at = [](Component& component, float x, float y) { component.Owner().Rect().SetAnchoredPosition({x, y}); };
        Ref<SceneObject> root = SceneObject::CreateRect("Canvas");
        canvas = &root->AddComponent<Canvas>();
        root->AddComponent<Raycaster>();

        // Later children lie over earlier ones, so the background and the glow come before the
        // things that must stay visible and reachable.
        Image& sky = Controls::MakeImage(root->Place(), "Background", {});
        sky.Rect().Stretch();
        sky.SetColor({0.16f, 0.24f, 0.38f, 1});
        Image& glow = Controls::MakeImage(root->Place(), "Glow", {1500, 1100});
        glow.SetSprite(look::Picture("glow"));
        glow.SetColor({0.35f, 0.55f, 0.85f, 0.55f});
        at(glow, 250, 250);

        Text& title = Controls::MakeText(root->Place(), "Title", "赛道设置", 52);
        title.SetBold(true);
        title.SetShadow({0, -3});
        title.Rect().SetSize({500, 80});
        title.SetAlignment(TextAnchor::MiddleLeft);
        // The blocks share their outer edges: the title begins at -367 - 250 = -617, like the
        // panel at -317 - 300, and the tip ends at 357 + 260 = 617, like the list at 317 + 300.
        at(title, -367, 310);
        Text& tip = Controls::MakeText(
            root->Place(), "Tip",
            "最佳成绩 <color=#ffb23e><b>01:23.456</b></color>  排名 <size=34><color=#7fe08a>3</color></size>/128", 24);
        tip.Rect().SetSize({520, 60});
        tip.SetAlignment(TextAnchor::MiddleRight);
        at(tip, 357, 310);

        Image& left = Controls::MakePanel(root->Place(), "Settings", {600, 540});
        at(left, -317, -10);
        // The text serves as the object's name too. A label spans -260 to -130 within the panel,
        // which leaves -100 to 220 to the control beside it.
        auto label = [&](const char* text, float y) {
            Text& made = Controls::MakeText(left.Place(), text, text, 24);
            made.SetAlignment(TextAnchor::MiddleLeft);
            made.SetColor(look::faintText);
            made.Rect().SetSize({130, 40});
            at(made, -195, y);
        };
        label("车手名字", 205);
        name = &Controls::MakeInputField(left.Place(), "Name", "请输入名字");
        at(*name, 60, 205);
        label("赛道", 130);
        track = &Controls::MakeDropdown(left.Place(), "Track", {"海湾公路", "雪山隧道", "沙漠环道", "城市夜景"});
        track->Owner().Rect().SetSize({320, 52});
        at(*track, 60, 130);
        label("音量", 55);
        volume = &Controls::MakeSlider(left.Place(), "Volume");
        volume->Owner().Rect().SetSize({320, 40});
        // Set before a test attaches its listener, so this first value isn't among what the test
        // hears; the same goes for the toggle switched on below.
        volume->SetValue(0.65f);
        at(*volume, 60, 55);
        label("画质", -15);
        // Must exist before choice runs, which hands it to the toggles.
        quality = &left.Owner().AddComponent<ToggleGroup>();
        auto choice = [&](const char* text, float x) {
            Toggle& toggle = Controls::MakeToggle(left.Place(), text, text);
            toggle.Owner().Rect().SetSize({100, 44});
            at(toggle, x, -15);
            toggle.SetGroup(quality);
            return Ref<Toggle>(&toggle);
        };
        low = choice("低", -50), middle = choice("中", 60), high = choice("高", 170);
        // Comes after the three have joined the group, so that the group can take this choice back
        // when another is switched on.
        middle->SetIsOn(true);
        Text& note = Controls::MakeText(
            left.Place(), "Note", "高画质会打开阴影、后视镜和天气效果。在较慢的设备上，建议选择“低”，这样画面更流畅。",
            20);
        note.SetColor(look::faintText);
        note.SetAlignment(TextAnchor::UpperLeft);
        note.Rect().SetSize({520, 70});
        at(note, 0, -95);
        close = &Controls::MakeButton(left.Place(), "Close", "返回");
        at(*close, -115, -205);
        start = &Controls::MakeButton(left.Place(), "Start", "开始比赛");
        Controls::MakePrimary(*start);
        start->Owner().Rect().SetSize({240, 60});
        at(*start, 130, -205);

        // Has no texture until a test sets one.
        picture = &Controls::MakeRawImage(root->Place(), "Picture", {600, 200});
        at(*picture, 317, 160);
        cars = &Controls::MakeScrollView(root->Place(), "Cars", {600, 320});
        at(*cars, 317, -120);
        cars->horizontal = false;
        auto& column = cars->content->Owner().AddComponent<VerticalLayoutGroup>();
        column.spacing = 8;
        column.padding = {4, 4, 4, 4};
        // The content grows to its rows: 12 of 64, 11 gaps of 8, and 4 above and below make 864,
        // far more than the 320 of the view, so there is something to scroll.
        column.fitsHeight = true;
        for (int i = 0; i < 12; ++i) {
            Image& row = Controls::MakeImage(*cars->content, "Car" + std::to_string(i), {574, 64});
            row.SetSprite(look::Picture("button"));
            row.SetColor(i % 2 ? Color{0.17f, 0.22f, 0.33f, 1} : Color{0.20f, 0.26f, 0.38f, 1});
            Text& text = Controls::MakeText(row.Place(), "Name", "疾风 " + std::to_string(100 + i * 7) + " 型", 24);
            text.SetAlignment(TextAnchor::MiddleLeft);
            text.Rect().Stretch();
            // Comes after Stretch, which makes the text fill the row and would undo the margin.
            // Name and speed both span the row and keep apart by their alignment.
            text.Rect().SetOffsetMin({20, 0});
            Text& speed = Controls::MakeText(row.Place(), "Speed",
                                             "<size=30><b>" + std::to_string(220 + i * 3) + "</b></size> 公里/时", 18);
            speed.SetColor(look::faintText);
            speed.SetAlignment(TextAnchor::MiddleRight);
            speed.Rect().Stretch();
            speed.Rect().SetOffsetMax({-20, 0});
        }
    }
};

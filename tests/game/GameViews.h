// The game's views on the shipped content: tables are loaded, and the view manager stands below an object "Root".
#pragma once

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/start/GameManager.h"
#include "game/tables/ExcelData.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

class GameViews : public testing::Test {
protected:
    explicit GameViews(bool hasGraphics = false) {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = hasGraphics, .seed = 1});
        RegisterGameClasses();
        GameConfig::InitLayers();
        root = SceneObject::Create("Root");
        views().Init(root.Get());
        LuaManager::instance()->Init();
        GameManager::Instance()->StartRoutine(ExcelData::Instance()->LoadData());
        for (int i = 0; i < 60 && !ExcelData::Instance()->HasInit(); ++i) Engine::RunFrame();
        MessageBox::LoadData();
        MessageBox::Reset();
        Engine::RunFrame();  // the canvas takes its place
    }
    ~GameViews() override {
        Engine::Stop();
        LuaManager::Destory();
        UIManager::Destory();
    }

    static UIManager& views() { return *UIManager::instance(); }
    static void Run(float seconds) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) Engine::RunFrame();
    }
    static std::string Lua(const std::string& text) {
        auto results = LuaManager::instance()->DoString(text);
        return results.empty() ? "" : Convert<std::string>::From(results.front(), nullptr);
    }

    static Ref<SceneObject> Part(const std::string& view, const std::string& path) {
        Ref<SceneObject> open = views().GetUI(view);
        return open ? open->Place().Find(path) : nullptr;
    }
    static bool IsShown(const std::string& view) {
        Ref<SceneObject> open = views().GetUI(view);
        return open && open->IsActive();
    }
    static std::string TextOf(const std::string& view, const std::string& path) {
        return Part(view, path)->GetComponent<Text>()->GetText();
    }

    /// The middle of a rectangle on the screen, or a point beside it, in units.
    static Vector2 On(SceneObject& object, Vector2 beside = {}) {
        Vector2 middle = object.Rect().LocalRect().Center() + beside;
        return object.GetComponentInParents<Canvas>()->Root().ScreenPoint(
            object.Place().PointToWorld({middle.x, middle.y, 0}));
    }
    static void Touch(TouchPhase phase, Vector2 at) {
        Input::InjectTouch(0, phase, at);
        Engine::RunFrame();
    }
    static void Tap(Vector2 at) {
        Touch(TouchPhase::Began, at);
        Touch(TouchPhase::Ended, at);
    }
    static void Press(const std::string& view, const std::string& button) { Tap(On(*Part(view, button))); }
    static void Swipe(Vector2 from, Vector2 to) {
        Touch(TouchPhase::Began, from);
        for (int i = 1; i <= 8; ++i) Touch(TouchPhase::Moved, from + (to - from) * (i / 8.0f));
        Touch(TouchPhase::Ended, to);
    }

    Ref<SceneObject> root;
};

#include "game/start/Walk.h"

#include <cstdio>
#include <set>

#include "engine/Engine.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/platform/Files.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiEvents.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/race/AutoTestManager.h"
#include "game/race/RaceMode.h"
#include "game/start/GameManager.h"
#include "game/tables/Phrasebook.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

void Walk::Describe(ClassDescription<Walk>& about) {
    about.ForScripts();
    about.StaticOperation("Now", &Walk::Now);
    about.StaticOperation("IsShown", &Walk::IsShown);
    about.StaticOperation("Obstacle", &Walk::Obstacle);
    about.StaticOperation("Touch", &Walk::Touch);
    about.StaticOperation("MoveTouch", &Walk::MoveTouch);
    about.StaticOperation("TypeText", &Walk::TypeText);
    about.StaticOperation("TouchKey", &Input::InjectKey);
    about.StaticOperation("TextOf", &Walk::TextOf);
    about.StaticOperation("Say", static_cast<std::string (*)(const std::string&)>(&Phrasebook::Say));
    about.StaticOperation("TakePicture", &Walk::TakePicture);
    about.StaticOperation("Tell", &Walk::Tell);
    about.StaticOperation("Quit", &Walk::Quit);
}

void Walk::Begin(const std::string& file, bool isDrivenByItself, int laps) {
    RaceMode::instance()->lapsAskedFor = laps;
    GameManager::Instance()->Owner().AddComponent<Walk>().file = file;
    if (!isDrivenByItself) return;
    BaseCar::CarLoadComplete.Add([](Ref<SceneObject> car) {
        BaseCar& entity = *car->GetComponent<BaseCar>();
        if (entity.IsLocalCar) entity.EnableAutoDrive = true;
    });
}

/// Once each, and to the walk's end, so that one run names them all.
static void ComplainOfChinese() {
    static std::set<std::string> told;
    for (const Ref<Text>& label : SceneObject::FindAll<Text>()) {
        std::string shown = label->IsEnabled() && label->IsRich() ? Phrasebook::Say(label->GetText()) : "";
        if (!Phrasebook::HasChinese(shown) || !told.insert(shown).second) continue;
        std::fprintf(stderr, "%s shows Chinese: %s\n", label->Owner().Name().c_str(), shown.c_str());
        Engine::NoteFailure();
    }
}

void Walk::OnFrame() {
    ScriptState* scripts = LuaManager::instance()->GetLuaState();
    if (!scripts) return;
    if (GameConfig::S_Language == LanguageType::EN) ComplainOfChinese();
    if (!std::exchange(hasStarted, true)) Start();
    else LuaManager::CallMethod("WalkSteps", "Next");
}

/// The walk becomes a coroutine that goes on by one frame at a time. Its first line stays the first, for error messages.
void Walk::Start() {
    auto text = Files::Read(file);
    if (!text) return Quit("there is no file " + file);
    try {
        LuaManager::Require("game/WalkSteps");
        std::string name = file.substr(file.rfind('/') + 1);
        auto walk = LuaManager::instance()->GetLuaState()->Run("return function() " + *text + "\nend", name);
        LuaManager::CallMethod("WalkSteps", "Begin", walk);
    } catch (const std::exception& error) {
        Quit(error.what());
    }
}

Ref<SceneObject> Walk::FindNode(const std::string& path) {
    for (GameLayer layer :
         {GameLayer::MASK, GameLayer::CONSOLE, GameLayer::TIP, GameLayer::GUIDE, GameLayer::DIALOG, GameLayer::PANEL}) {
        Ref<SceneObject> views = UIManager::instance()->GetLayer(layer);
        if (Ref<SceneObject> node = views ? AutoTestManager::FindNode(&views->Place(), path) : nullptr) return node;
    }
    return nullptr;
}

namespace {

Vector2 MiddleOf(SceneObject& control) {
    Vector2 middle = control.Rect().LocalRect().Center();
    return control.GetComponentInParents<Canvas>()->Root().ScreenPoint(
        control.Place().PointToWorld({middle.x, middle.y, 0}));
}

std::string ViewOf(SceneObject& part) {
    for (Transform* at = &part.Place(); at; at = at->Parent())
        if (UIManager::instance()->GetUI(at->Owner().Name()) == Ref<SceneObject>(&at->Owner()))
            return at->Owner().Name();
    return "no view";
}

}  // namespace

double Walk::Now() { return Time::RealTime(); }
bool Walk::IsShown(const std::string& path) { return !!FindNode(path); }

std::string Walk::Obstacle(const std::string& path) {
    Ref<SceneObject> control = FindNode(path);
    if (!control) return "isn't shown";
    static std::pair<std::string, Vector2> before;
    std::pair<std::string, Vector2> now{path, MiddleOf(*control)};
    if (std::exchange(before, now) != now) return "doesn't stand still";
    Ref<SceneObject> hit = UiEvents::ObjectAt(now.second);
    if (!hit) return "can't be touched";
    auto receiver = [](SceneObject& object) { return UiEvents::FindReceiver(&object, PointerEventKind::PointerClick); };
    if (receiver(*hit) != receiver(*control)) return "is covered by " + hit->Name() + " of " + ViewOf(*hit);
    Ref<Control> button = control->GetComponent<Control>();
    return button && !button->IsUsable() ? "can't be pressed now" : "";
}

namespace {
Vector2 finger;  ///< what it pressed may be gone when it leaves
}

void Walk::Touch(const std::string& path, bool isDown) {
    if (isDown) finger = MiddleOf(*FindNode(path));
    Input::InjectTouch(0, isDown ? TouchPhase::Began : TouchPhase::Ended, finger);
}

void Walk::MoveTouch(float x, float y) {
    finger += {x, y};
    Input::InjectTouch(0, TouchPhase::Moved, finger);
}

void Walk::TypeText(const std::string& path, const std::string& text) {
    Ref<SceneObject> object = FindNode(path);
    Ref<InputField> field = object ? object->GetComponent<InputField>() : nullptr;
    if (!field) return Quit(path + " is no input field");
    field->SetText("");
    Input::InjectText(text);
}

std::string Walk::TextOf(const std::string& path) {
    Ref<SceneObject> object = FindNode(path);
    Ref<Text> text = object ? object->GetComponent<Text>() : nullptr;
    return text ? Phrasebook::Say(text->GetText()) : "";
}

void Walk::TakePicture(const std::string& file) { Engine::TakePicture(file); }

void Walk::Tell(const std::string& text) {
    std::puts(text.c_str());
    std::fflush(stdout);
}

void Walk::Quit(const std::string& error) {
    if (!error.empty()) std::fprintf(stderr, "%s\n", error.c_str());
    Engine::Quit(error.empty() ? 0 : 1);
}

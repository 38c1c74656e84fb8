/*
 * Tests loading content from bundles: templates, text, pictures and scenes, with the JSON reader
 * tested on its own at the end. The fixture writes small bundles into a temporary folder, starts a
 * headless engine on it and collects log lines that are not plain information, so tests can check
 * what was complained about as well as what was loaded. Some tests write further bundles into the
 * same folder. Scene changes and later loads take effect in frames, so those tests call
 * Engine::RunFrame between a request and its check.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Json.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Files.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Sprite.h"

using namespace engine;

namespace {

struct Wheel {
    static void Describe(ClassDescription<Wheel>& about) { about.Field("size", &Wheel::size); }
    float size = 1;
};
// Has one field for each kind of value a template can fill here: a number, references to a
// component and to an object, a list, a separately owned value, an asset and a call. The created
// list and presses record what happened.
class Holder : public Component {
public:
    static void Describe(ClassDescription<Holder>& about) {
        about.Field("count", &Holder::count);
        about.Field("other", &Holder::other);
        about.Field("object", &Holder::object);
        about.Field("wheels", &Holder::wheels);
        about.Field("spare", &Holder::spare);
        about.Field("text", &Holder::text);
        about.Field("pressed", &Holder::pressed);
        // Counts on the instance it is called on, which shows whether a bound call reached the
        // right copy.
        about.Operation("Press", [](Holder& self) { ++self.presses; });
    }
    // Notes the names in the order of creation, which the scene test compares as one string.
    void OnCreate() override { created.push_back(Owner().Name()); }
    int count = 7, presses = 0;
    Ref<Holder> other;
    Ref<SceneObject> object;
    std::vector<Wheel> wheels;
    std::shared_ptr<Wheel> spare;
    std::shared_ptr<TextAsset> text;
    Delegate<> pressed;
    // Shared by all holders and alive between tests, so SetUp has to clear it.
    static inline std::vector<std::string> created;
};

struct AssetsTest : testing::Test {
    void SetUp() override {
        // The process number keeps test processes that run side by side out of each other's
        // folders.
        folder = std::filesystem::temp_directory_path() / ("assets_test_" + std::to_string(getpid()));
        std::filesystem::remove_all(folder);
        // In Box, references are paths from the object that holds them: "Lid/Knob" goes down, "."
        // is the object itself and "/" is the top of the copy. Two uses Box from the same bundle
        // and overrides parts of it by child name and component type.
        Bundle::Write(
            folder / "bundles/ui/box",
            {{"note.txt", "hello"},
             {"Broken.json", "{ \"name\": \n }"},
             {"Box.json", R"({
            "name": "Box", "rect": { "anchors": "stretch" },
            "components": [ { "type": "Holder", "count": 3, "other": "Lid/Knob", "object": ".", "spare": { "size": 5 },
                              "wheels": [ { "size": 2 }, {} ], "text": "note", "nonsense": 1,
                              "pressed": { "object": "Lid/Knob", "type": "Holder", "call": "Press" } } ],
            "children": [ { "name": "Lid", "active": false, "children": [
                { "name": "Knob", "rect": { "size": [20, 10], "position": [5, 5] }, "components": [ { "type": "Holder", "other": "/" } ] } ] } ] })"},
             {"Half.json",
              R"({ "rect": "stretch", "children": [ { "name": "Half", "rect": { "anchors": [0, 0, 0.5, 1] } } ] })"},
             {"Frame.json",
              R"({ "rect": { "size": [200, 100] }, "children": [ { "name": "Inside", "use": "Half" } ] })"},
             {"Two.json", R"({ "name": "Two", "children": [ { "name": "Own", "use": "ui/box:Box",
                              "children": [ { "name": "Lid", "active": true } ], "components": [ { "type": "Holder", "count": 9 } ] } ] })"}});
        // A refers to B, which comes later in the list, so references can be resolved only after
        // both objects exist.
        Bundle::Write(folder / "bundles/scenes/yard", {{"Yard.scene.json", R"({ "objects": [
            { "name": "A", "components": [ { "type": "Holder", "other": "B" } ] }, { "name": "B", "components": [ { "type": "Holder" } ] } ] })"}});
        // Not a readable archive, for the test of damaged bundles.
        std::ofstream(folder / "bundles/torn") << "PK nothing";
        Engine::Start(
            {.contentFolder = folder, .isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterClass<Wheel>("Wheel");
        RegisterClass<Holder>("Holder");
        Holder::created.clear();
        // Plain information is left out, so an empty list means there was no complaint, and tests
        // can count exact numbers of lines.
        listener = Log::AddListener([this](const std::string& text, const std::string&, LogKind kind) {
            if (kind != LogKind::Info) lines.push_back(text);
        });
    }
    void TearDown() override {
        // The listener captures this fixture, so it goes before the fixture does, and what the
        // engine logs while stopping is no longer collected.
        Log::RemoveListener(listener);
        Engine::Stop();
        std::filesystem::remove_all(folder);
    }
    std::filesystem::path folder;
    std::vector<std::string> lines;
    int listener = 0;
};

// Two copies of one template must share its assets but nothing else: references, owned values and
// bound calls belong to the copy they are in.
TEST_F(AssetsTest, TemplateFillsFieldsAndPointsIntoEachCopy) {
    auto box = Assets::Load<Template>("ui/box", "Box");
    ASSERT_TRUE(box);
    ASSERT_EQ(lines.size(), 1u);  // the field that does not exist, with its place
    // The message names the line where the Holder begins. The unknown field itself stands on the
    // fourth line of the text.
    EXPECT_NE(lines[0].find("ui/box/Box.json, line 3: Holder has no field nonsense"), std::string::npos) << lines[0];
    auto first = box->Instantiate(), second = box->Instantiate();
    Holder &a = *first->GetComponent<Holder>(), &b = *second->GetComponent<Holder>();
    EXPECT_EQ(a.count, 3);
    EXPECT_EQ(a.wheels.size(), 2u);
    EXPECT_EQ(a.wheels[0].size, 2);
    EXPECT_EQ(a.text->bytes, "hello");
    // The asset is one object for both copies, while spare below is a value of its own in each.
    EXPECT_EQ(a.text, b.text);
    EXPECT_NE(a.spare, b.spare);
    EXPECT_EQ(a.spare->size, 5);
    EXPECT_EQ(&a.other->Owner(), first->Place().Find("Lid/Knob").Get());
    EXPECT_EQ(&b.other->Owner(), second->Place().Find("Lid/Knob").Get());
    // Knob's "/" leads back to the top of its own copy, not to the template or to the first copy.
    EXPECT_EQ(b.other->other.Get(), &b);
    EXPECT_EQ(b.object, second);
    // The call was bound by path to Lid/Knob, so calling it on the second copy must leave the
    // first copy's knob at 0.
    b.pressed();
    EXPECT_EQ(a.other->presses, 0);
    EXPECT_EQ(b.other->presses, 1);
    EXPECT_EQ(a.other->Owner().Rect().Size(), Vector2(20, 10));

    auto frame = Assets::Load<Template>("ui/box", "Frame")->Instantiate();
    // Half stretches over the 200 by 100 of Frame. Its child is anchored from 0 to 0.5 across and
    // from 0 to 1 upwards, which gives 100 by 100.
    EXPECT_EQ(frame->Place().Find("Inside")->Rect().Size(), Vector2(200, 100));
    EXPECT_EQ(frame->Place().Find("Inside/Half")->Rect().Size(), Vector2(100, 100));

    // The name also works with its suffix. The overrides replace just what they mention: Lid
    // becomes active and count goes from 3 to 9, but the two wheels of Box remain.
    auto two = Assets::Load<Template>("ui/box", "Two.json")->Instantiate();
    auto own = two->Place().Find("Own");
    EXPECT_TRUE(own->Place().Find("Lid")->IsActiveSelf());
    EXPECT_EQ(own->GetComponent<Holder>()->count, 9);
    EXPECT_EQ(own->GetComponent<Holder>()->wheels.size(), 2u);
}

// A missing bundle is answered inside LoadLater itself with an empty result. Requests to a bundle
// that exists are answered in the next frame, in the order they were made, even if the asset is
// missing.
TEST_F(AssetsTest, LoadsCallBackOnceLaterAndInOrder) {
    std::vector<std::string> done;
    auto note = [&](const char* name) {
        return
            [&done, name](std::shared_ptr<TextAsset> text) { done.push_back(std::string(name) + (text ? "+" : "-")); };
    };
    auto load = Assets::LoadLater<TextAsset>("ui/box", "note", note("note"));
    EXPECT_FALSE(Assets::LoadLater<TextAsset>("ui/none", "note", note("none")));
    Assets::LoadLater<TextAsset>("ui/box", "missing", note("missing"));
    EXPECT_EQ(Join(done, " "), "none-");
    Assets::Unload("ui/box");  // a request outlives the bundle
    Engine::RunFrame();
    EXPECT_EQ(Join(done, " "), "none- note+ missing-");
    EXPECT_TRUE(load->IsDone());
    auto kept = Assets::Load<TextAsset>("ui/box", "note");
    // Unloading twice, or unloading a name never loaded, must do no harm. The kept pointer still
    // holds its text.
    Assets::Unload("ui/box"), Assets::Unload("ui/box"), Assets::Unload("never/heard");
    EXPECT_EQ(kept->bytes, "hello");
    // While someone holds the asset, loading it again after Unload gives the same object, not a
    // second copy.
    EXPECT_EQ(Assets::Load<TextAsset>("ui/box", "note"), kept);
}

TEST_F(AssetsTest, DamagedAndUnsafeNamesAreOneLineEach) {
    EXPECT_FALSE(Assets::Load<Template>("ui/box", "Broken"));
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_NE(lines[0].find("ui/box/Broken.json, line 2"), std::string::npos) << lines[0];
    lines.clear();
    // Asking for the bundle is enough to find the damage: the answer is false, with one line in
    // the log.
    EXPECT_FALSE(Assets::HasBundle("torn"));
    EXPECT_EQ(lines.size(), 1u);
    // These names climb out of the folder, start at the root, have an empty or dot part, are
    // empty, or contain a backslash or colon.
    for (const char* name : {"../ui/box", "/etc", "ui//box", "ui/./box", "", "a\\b", "c:x"})
        EXPECT_FALSE(Assets::IsSafeName(name)) << name;
    // A dot inside a part is allowed, unlike a part that is just a dot.
    EXPECT_TRUE(Assets::IsSafeName("sound/master_bank.strings"));
}

// Each file is wrong in its own way, in its syntax or in the type of a value. Loading has to log
// at least one line, and each logged line must name the file.
TEST_F(AssetsTest, MistakesOfEveryKindLeaveOneLineAndADefault) {
    const char* const templates[] = {
        R"({ "rect": "stretch", "children": 5 })",
        R"({ "name": [1], "children": [ {} ] })",
        "[1]",
        "7",
        "",
        R"({ "rect": { "anchors": 3 } })",
        R"({ "components": [ 1, { "type": 2 } ] })",
        R"({ "use": "ui/odd:0" })",
        R"({ "children": [ { "name": "x", "components": [ { "type": "Holder", "count": {} } ] } ] })",
        R"({ "layer": "nowhere", "scale": "big" })"};
    std::vector<std::pair<std::string, std::string>> files{
        {"a.mat.json", "5"},     {"b.mat.json", R"({ "values": 3, "shader": 9 })"},
        {"c.Sprite.json", "[]"}, {"d.png", "no"},
        {"e.mesh", "no"},        {"f.clip.json", "no"},
        {"g.shader", "no"},      {"h.scene.json", R"({ "objects": 1, "environment": 2 })"}};
    // The name comes from the number of files so far. Eight stand before, so the templates are
    // called 8.json to 17.json, and the one that uses "ui/odd:0" asks for a name that is not
    // there.
    for (const char* text : templates) files.emplace_back(std::to_string(files.size()) + ".json", text);
    Bundle::Write(folder / "bundles/ui/odd", files);
    for (auto& [name, bytes] : files) {
        lines.clear();
        // The type comes from the file's suffix, so each file goes to the reader meant for it.
        auto asset = Assets::Load(std::string("ui/odd"), name, *Assets::TypeOf(name));
        EXPECT_GE(lines.size(), 1u) << name << ": " << bytes;
        for (auto& line : lines) EXPECT_NE(line.find("ui/odd/" + name), std::string::npos) << line;
        // A template that loaded in spite of its mistakes must also survive being instantiated.
        // For other types and for null the cast gives null.
        if (auto made = std::dynamic_pointer_cast<Template>(asset)) made->Instantiate();
    }
}

// Flips one bit in every 97th byte of the bundle file, headers and directory included, and loads
// the text again after each.
TEST_F(AssetsTest, FlippedBytesAreNoticed) {
    std::string text;
    for (int i = 0; i < 3000; ++i) text += std::to_string(i * i);
    std::string file = folder / "bundles/flip";
    Bundle::Write(file, {{"text.txt", text}});
    std::string good = *Files::Read(file);
    for (size_t at = 0; at < good.size(); at += 97) {
        std::string bad = good;
        bad[at] ^= 4;
        Files::Write(file, bad);
        // Drops what is in memory, so the next Load has to read the file just written.
        Assets::Unload("flip");
        auto read = Assets::Load<TextAsset>("flip", "text");
        // Either nothing is returned or the text is right: a flipped bit may hit a byte that does
        // not matter. Changed text is never accepted.
        EXPECT_TRUE(!read || read->bytes == text) << "byte " << at;
    }
}

// One file can answer to two types. The type asked for decides which reader is used, so the
// texture and the sprite share the name dot.
TEST_F(AssetsTest, APictureIsATextureAndASprite) {
    const unsigned char picture[] = {0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 0, 24, 0, 10, 20, 30};
    std::string bytes(reinterpret_cast<const char*>(picture), sizeof picture);
    // This reader ignores the bytes and returns an empty Sprite, as the test only asks whether one
    // arrives.
    Assets::AddReader(".tga", ClassInfo::Of<Sprite>(),
                      [](const std::string&, const std::string&, std::string) { return std::make_shared<Sprite>(); });
    Bundle::Write(folder / "bundles/ui/pictures", {{"dot.tga", bytes}});
    auto texture = Assets::Load<Texture>("ui/pictures", "dot");
    auto sprite = Assets::Load<Sprite>("ui/pictures", "dot");
    ASSERT_TRUE(texture && sprite);
    EXPECT_EQ(texture->Width(), 1);
    // With or without the suffix, the name leads to the same texture object.
    EXPECT_EQ(Assets::Load<Texture>("ui/pictures", "dot.tga"), texture);
}

// Runs physics from content alone: a floor, two crates above it and one beside it.
TEST_F(AssetsTest, AContentSceneRuns) {
    Bundle::Write(
        folder / "bundles/scenes/drop",
        {{"Floor.shape.json", R"({ "ground": [20, 20] })"},
         {"Crate.json", R"({ "components": [ { "type": "BoxCollider" }, { "type": "RigidBody", "mass": 5 } ] })"},
         {"Drop.scene.json", R"({ "objects": [
            { "name": "Floor", "components": [ { "type": "MeshCollider", "mesh": "Floor" } ] },
            { "name": "Low", "use": "Crate", "position": [0, 2, 0] },
            { "name": "High", "use": "Crate", "position": [0.1, 5, 0.1] },
            { "name": "Beside", "use": "Crate", "position": [30, 2, 0] } ] })"}});
    Scenes::Load("Drop");
    // At 60 steps a second, 400 frames are more than six seconds, enough for the crates to fall
    // and come to rest.
    for (int i = 0; i < 400; ++i) Engine::RunFrame();
    EXPECT_EQ(Join(lines, "; "), "");
    // A crate is one unit high, so the lower one rests with its centre at 0.5 and the other on top
    // of it at 1.5.
    EXPECT_NEAR(SceneObject::Find("Low")->Place().Position().y, 0.5f, 0.05f);
    EXPECT_NEAR(SceneObject::Find("High")->Place().Position().y, 1.5f, 0.1f);
    // Its x of 30 is off the 20 by 20 floor, so it keeps falling.
    EXPECT_LT(SceneObject::Find("Beside")->Place().Position().y, -10);
}

/// Under the sanitizers this also shows that nothing is left behind.
TEST_F(AssetsTest, StartsAndStopsManyTimesWithContentLoaded) {
    for (int i = 0; i < 20; ++i) {
        auto box = Assets::Load<Template>("ui/box", "Two");
        box->Instantiate()->KeepAcrossScenes();
        Scenes::Load("Yard");
        Assets::LoadLater<TextAsset>("ui/box", "note");
        // Runs 0 to 3 frames in turn, so the engine is stopped at different stages of the scene
        // change and of the requests.
        for (int frame = 0; frame < i % 4; ++frame) Engine::RunFrame();
        Assets::LoadLater<TextAsset>("ui/box", "note");
        if (i % 2) box.reset();  // else it outlives its engine
        // The object kept across scenes and the request made just before are still there when the
        // engine stops. The new engine lets the next round, or TearDown, find one running.
        Engine::Stop();
        Engine::Start(
            {.contentFolder = folder, .isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    }
}

/// Each destroys one and wakes another.
struct Phoenix : Component {
    void OnCreate() override {}
    // Makes a replacement each time one is destroyed, so unloading until no object is left would
    // never end.
    void OnDestroyed() override { SceneObject::Create("ash")->AddComponent<Phoenix>(); }
};
// The main check is that the frame returns at all. Afterwards the first object must be gone,
// whatever was made in its place.
TEST_F(AssetsTest, ASceneEndsThoughItsObjectsMakeNewOnes) {
    RegisterClass<Phoenix>("Phoenix");
    SceneObject::Create("first")->AddComponent<Phoenix>();
    Scenes::Unload();
    Engine::RunFrame();
    EXPECT_FALSE(SceneObject::Find("first"));
}

// Follows a scene load that is held back, then released, with one object kept across scenes and
// one not.
TEST_F(AssetsTest, SceneWaitsForItsActivationAndTellsBeforeStarts) {
    auto kept = SceneObject::Create("kept"), gone = SceneObject::Create("gone");
    kept->KeepAcrossScenes();
    // An unknown scene gives no load to wait for.
    EXPECT_FALSE(Scenes::Load("Nowhere"));
    auto load = Scenes::Load("Yard");
    load->isActivationAllowed = false;
    std::string told;
    // When Loaded calls, both objects have been created and A's reference to B, later in the file,
    // already works.
    Scenes::Loaded().Add([&](Scene& scene) {
        told = scene.Name() + Join(Holder::created, "");
        EXPECT_EQ(SceneObject::Find("A")->GetComponent<Holder>()->other->Owner().Name(), "B");
    });
    for (int i = 0; i < 5; ++i) Engine::RunFrame();
    // While activation is not allowed, progress stops at 0.9 and the old scene stays, so gone
    // still exists.
    EXPECT_FLOAT_EQ(load->Progress(), 0.9f);
    EXPECT_TRUE(gone);
    auto unload = Scenes::Unload();  // does not wait for the one that is held back
    Engine::RunFrame();
    EXPECT_TRUE(unload->IsDone());
    EXPECT_EQ(told, "");
    load->isActivationAllowed = true;
    Engine::RunFrame();
    // "Yard" is the scene's name, and "AB" shows that OnCreate ran in file order before Loaded
    // called.
    EXPECT_EQ(told, "YardAB");
    EXPECT_TRUE(load->IsDone());
    // A reference turns false when its object is destroyed, which is how the kept object is told
    // from the other.
    EXPECT_TRUE(kept);
    EXPECT_FALSE(gone);
    Scenes::Unload();
    Engine::RunFrame();
    EXPECT_FALSE(SceneObject::Find("A"));
    EXPECT_TRUE(kept);
}

TEST(JsonTest, ReadsCommentsAndNamesTheLine) {
    // Besides both kinds of comment, a comma after the last member is accepted.
    Value value = ParseJson("// top\n{ \"a\": [1, 2.5, true, null, \"x\\u4f60\\n\"], /* c */ \"b\": { }, }");
    // The escaped character comes back as itself, while the line break is written as an escape
    // again.
    EXPECT_EQ(WriteJson(value), "{\"a\":[1,2.5,true,null,\"x\u4f60\\n\"],\"b\":{}}");
    for (auto [text, line] : {std::pair{"{\n\"a\" 1}", "line 2"},
                              {"[1,\n2\n", "line 3"},
                              {"{\"a\":1,\n\"a\":2}", "line 2"},
                              {"[1] 2", "line 1"}}) {
        try {
            ParseJson(text);
            // Reached only if the broken text was accepted.
            ADD_FAILURE() << text;
        } catch (const std::exception& e) {
            EXPECT_TRUE(std::string(e.what()).starts_with(line)) << e.what();
        }
    }
}

}  // namespace

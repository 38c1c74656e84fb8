/*
 * Checks the renderer at three levels. RenderTest runs without graphics and reads from DrawRecord
 * what would have been drawn and in which order. ParticleTest advances game time and counts
 * particles. PictureTest draws with real OpenGL, reads pixels back and is skipped where there is
 * no device. The objects, cameras and particle systems come from the helpers in RenderScene.h, and
 * each fixture starts its own engine and stops it at the end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/DrawList.h"
#include "engine/render/DrawRecord.h"
#include "engine/render/ScreenPass.h"
#include "engine/scene/Time.h"
#include "tests/engine/RenderScene.h"

using namespace engine;
using namespace engine::scene_for_pictures;
using testing::ElementsAre;

namespace {

// The shortest complete fragment shader. Tests put their own tags and uniforms in front of it.
constexpr const char* plain = "@fragment\nvoid main() { color = vec4(1.0); }\n";

/// No OpenGL: what would be drawn is listed.
struct RenderTest : testing::Test {
    void SetUp() override {
        // The size is stated because the test of screen points relies on the middle being (200,
        // 100).
        Engine::Start({.width = 400, .height = 200, .isHeadless = true, .hasGraphics = false, .seed = 1});
        // The sky would otherwise appear among the listed draws.
        Environment::Current().hasSky = false;
    }
    void TearDown() override {
        // Ends the recording, so that it does not run on into the next test.
        DrawRecord::Stop();
        Engine::Stop();
    }
    // Starts a new recording, runs one frame and returns the material names in drawing order.
    // Records of other kinds, such as copies, are left out.
    static std::vector<std::string> DrawnMaterials() {
        DrawRecord::Start();
        Engine::RunFrame();
        std::vector<std::string> names;
        for (const DrawRecord& record : DrawRecord::All())
            if (record.kind == DrawRecord::Kind::Draw) names.push_back(record.material);
        return names;
    }
    static SceneObject& Thing(const char* name, float z, int queue = -1, int sortingOrder = 0) {
        SceneObject& object = Add(name, MakeBox(), {}, {0, 0, z});
        auto renderer = object.GetComponent<MeshRenderer>();
        // The records carry names of materials, not of objects, so the material gets the object's
        // name.
        renderer->SharedMaterial()->name = name;
        renderer->SharedMaterial()->SetRenderQueue(queue);
        renderer->sortingOrder = sortingOrder;
        return object;
    }
};

// Shows the order of the sorting keys. In the default queue near things go first; from queue 3000
// on the far ones do, as blending needs. A higher queue goes later whatever the distance, so
// "late" follows "far" although it is closest. The sorting order outranks the queue: "on top"
// comes after "glass last" with its 3100.
TEST_F(RenderTest, DrawsWhatTheCameraSeesInOrder) {
    Camera& camera = AddCamera({}, {0, 0, 1});
    Thing("far", 20), Thing("near", 5), Thing("late", 3, 2100);
    Thing("glass far", 21, 3000), Thing("glass near", 6, 3000), Thing("glass last", 30, 3100),
        Thing("on top", 40, 3000, 1);
    // These four and the next are left out for different reasons: behind the camera, too far,
    // switched off, and on a layer that the mask excludes.
    Thing("behind the camera", -5), Thing("beyond the far plane", 2000), Thing("switched off", 7).SetActive(false);
    Thing("other layer", 8).SetLayer(9);
    camera.cullingMask = ~LayerBit(9);
    EXPECT_THAT(DrawnMaterials(),
                ElementsAre("near", "far", "late", "glass far", "glass near", "glass last", "on top"));

    // One distance for each of the 32 layers. What stands at 20 m or more drops out, and the
    // things at 3, 5 and 6 m remain.
    camera.layerCullDistances.assign(32, 10);
    EXPECT_THAT(DrawnMaterials(), ElementsAre("near", "late", "glass near"));
    camera.SetEnabled(false);
    EXPECT_THAT(DrawnMaterials(), ElementsAre());
}

TEST_F(RenderTest, OwnMaterialIsMadeOnceAndLeavesTheSharedOneAlone) {
    auto shared = Material::Make("World");
    shared->SetFloat("_Cutoff", 0.25f);
    SceneObject &a = Thing("a", 5), &b = Thing("b", 6);
    auto first = a.GetComponent<MeshRenderer>(), second = b.GetComponent<MeshRenderer>();
    first->SetSharedMaterial(shared), second->SetSharedMaterial(shared);

    auto own = first->OwnMaterial();
    EXPECT_NE(own, shared);
    // The first call makes the copy and later calls return the same one. The renderer now also
    // reports it as its shared material, while the other renderer keeps the original.
    EXPECT_EQ(own, first->OwnMaterial());
    EXPECT_EQ(own, first->SharedMaterial());
    own->SetMainColor({1, 0, 0, 1});
    own->SetKeyword("LIGHT_MAP", true);
    EXPECT_EQ(shared->MainColor(), Color());
    EXPECT_FALSE(shared->HasKeyword("LIGHT_MAP"));
    EXPECT_EQ(second->SharedMaterial(), shared);
    auto given = Material::Make("World");
    first->SetOwnMaterial(given);
    // A material that was handed over as the renderer's own must not be copied again.
    EXPECT_EQ(first->OwnMaterial(), given);
}

// Defaults come from the shader text: a value after "// =" for a uniform, and lines with @ for
// queue, blending, keywords and tags. Values set on the material go before them.
TEST_F(RenderTest, MaterialsAskTheShaderForWhatTheyDoNotSet) {
    auto shader = Shader::FromText("Test",
                                   "@queue 3000\n@blend alpha\n@keywords RAIN\n@tag Kind Road\n"
                                   "uniform float _WetLevel; // = 0.4\nuniform sampler2D _MainTex; // = black\n" +
                                       std::string(plain));
    Material material(shader);
    EXPECT_TRUE(material.HasProperty("_WetLevel"));
    EXPECT_FLOAT_EQ(material.GetFloat("_WetLevel"), 0.4f);
    material.SetFloat("_Unknown", 3);
    // Setting a value does not make it a property; the shader has to declare it.
    EXPECT_FALSE(material.HasProperty("_Unknown"));
    EXPECT_EQ(material.RenderQueue(), 3000);
    EXPECT_EQ(material.State().destination, BlendFactor::OneMinusSourceAlpha);
    // These three numbers replace the shader's own blending and depth writing, with 1 for One and
    // 0 for Zero.
    material.SetInt("_SrcBlend", 1), material.SetInt("_DstBlend", 0), material.SetInt("_ZWrite", 0);
    EXPECT_EQ(material.State().source, BlendFactor::One);
    EXPECT_EQ(material.State().destination, BlendFactor::Zero);
    EXPECT_FALSE(material.State().writesDepth);
    EXPECT_EQ(material.Tag("Kind"), "Road");
    material.SetOverrideTag("Kind", "Wall");
    EXPECT_EQ(material.Tag("Kind"), "Wall");
    EXPECT_EQ(material.KeywordBits(), 0u);
    material.SetKeyword("RAIN", true), material.SetKeyword("OF_ANOTHER_SHADER", true);
    // RAIN is the one keyword the shader declares and takes the lowest bit. The foreign keyword
    // adds no bit, and a copy keeps the result.
    EXPECT_EQ(material.Copy()->KeywordBits(), 1u);
    EXPECT_THROW(Shader::FromText("Empty", "uniform float a;"), Error);
}

// Signs on when enabled and off when disabled, so that no disabled hook is called. While a camera
// is about to draw, it may render another one, as a mirror does.
struct Hook final : Component, DrawHook {
    void OnEnabled() override { DrawHook::Add(*this, *this); }
    void OnDisabled() override { DrawHook::Remove(*this); }
    void OnWillDraw(Camera& camera) override {
        seen.push_back(camera.Owner().Name());
        if (other) other->Render();
    }
    std::vector<std::string> seen;
    Ref<Camera> other;
};

TEST_F(RenderTest, HooksHearOfEnabledCamerasThatSeeTheirLayer) {
    RegisterClass<Hook>("HookOfTest");
    Camera &first = AddCamera({}, {0, 0, 1}), &second = AddCamera({}, {0, 0, 1}), &byHand = AddCamera({}, {0, 0, 1}),
           &blind = AddCamera({}, {0, 0, 1});
    first.Owner().SetName("first"), second.Owner().SetName("second");
    // The lower depth draws first, which is why "second" is heard before "first".
    first.depth = 2, second.depth = 1;
    byHand.SetEnabled(false), blind.cullingMask = LayerBit(9);
    Thing("thing", 5);
    Hook& hook = SceneObject::Create("Mirror")->AddComponent<Hook>();
    hook.other = &byHand;
    EXPECT_EQ(DrawnMaterials().size(), 4u);  // two cameras, and by hand before each of them
    // The camera rendered by hand inside the hook does not call the hook again, and the blind one,
    // whose mask leaves out the hook's layer, is not heard either.
    EXPECT_THAT(hook.seen, ElementsAre("second", "first"));
}

// The list of runs belongs to the class, so that passes on one camera write into it in their
// order. The stored addresses serve for comparison and are not followed.
struct NumberedPass final : ScreenPass {
    static std::vector<std::pair<const void*, const void*>> runs;
    bool fails = false;
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override {
        // Noted before the failure, so that a failing pass also leaves its entry.
        runs.push_back({source.get(), destination.get()});
        if (fails) throw Error("as the test wants it");
        Graphics::Copy(source, destination);
    }
};
std::vector<std::pair<const void*, const void*>> NumberedPass::runs;

TEST_F(RenderTest, ScreenPassesFormAChainThatEndsInTheTarget) {
    RegisterClass<NumberedPass>("NumberedPassOfTest");
    // Links the class to its base in the class descriptions, where RegisterClass was given just a
    // name.
    ClassInfo::Of<NumberedPass>().base = &ClassInfo::Of<ScreenPass>();
    Camera& camera = AddCamera({}, {0, 0, 1});
    camera.targetTexture = std::make_shared<RenderTexture>(64, 32, 24);
    camera.Owner().AddComponent<NumberedPass>();
    camera.Owner().AddComponent<NumberedPass>().SetEnabled(false);
    camera.Owner().AddComponent<NumberedPass>().fails = true;
    NumberedPass::runs.clear();
    // The error that the third pass throws is wanted, so its message is kept out of the log.
    Log::SetEnabled(false);
    DrawnMaterials();
    Log::SetEnabled(true);
    // The disabled pass in the middle is skipped. What the first writes is what the next reads,
    // and the last writes into the camera's target.
    ASSERT_EQ(NumberedPass::runs.size(), 2u);
    EXPECT_EQ(NumberedPass::runs[0].second, NumberedPass::runs[1].first);
    EXPECT_EQ(NumberedPass::runs[1].second, camera.targetTexture.get());
    // The failing one is replaced by a plain copy, so that the picture survives.
    EXPECT_EQ(DrawRecord::All().back().target, camera.targetTexture.get());
}

TEST_F(RenderTest, ReplacementShaderDrawsOnlyWhatSharesItsTag) {
    Camera& camera = AddCamera({}, {0, 0, 1});
    // Switched off, so that it draws just when the test calls it.
    camera.SetEnabled(false);
    Thing("car", 5).GetComponent<MeshRenderer>()->SharedMaterial()->SetOverrideTag("Mask", "Car");
    Thing("house", 6);
    auto mask = Shader::FromText("Mask", "@tag Mask Car\n" + std::string(plain));
    auto draws = [&](const std::string& tag) {
        DrawRecord::Start();
        camera.RenderWithShader(mask, tag);
        return DrawRecord::Shaders();
    };
    // With a tag name, a thing is drawn if its material has the same value for that tag as the
    // replacement shader, here Car. With an empty name both things are drawn.
    EXPECT_THAT(draws("Mask"), ElementsAre("Mask"));
    EXPECT_THAT(draws(""), ElementsAre("Mask", "Mask"));
}

TEST_F(RenderTest, TemporariesComeBackFromThePool) {
    auto first = RenderTexture::GetTemporary(64, 64, 24);
    const void* was = first.get();
    RenderTexture::ReleaseTemporary(first);
    RenderTexture::ReleaseTemporary(first);  // twice must not hand it out twice
    // Size and depth both have to match: without depth bits the returned texture does not fit,
    // with 24 it is handed out again.
    auto other = RenderTexture::GetTemporary(64, 64, 0), again = RenderTexture::GetTemporary(64, 64, 24);
    EXPECT_NE(other.get(), was);
    EXPECT_EQ(again.get(), was);
    // The second release must not have put the same texture into the pool again.
    EXPECT_NE(RenderTexture::GetTemporary(64, 64, 24).get(), was);
}

// Runs the same checks with a perspective and a flat camera. The third screen coordinate is the
// distance ahead, here 7, and pixels count upwards from the lower edge, so a point further up has
// a greater y.
TEST_F(RenderTest, CamerasTurnPointsIntoPixelsAndBack) {
    Camera& camera = AddCamera({3, 2, -4}, {0, 1, 5});
    for (bool isFlat : {false, true}) {
        camera.isOrthographic = isFlat;
        Vector3 ahead = camera.Place().Position() + camera.Place().Forward() * 7;
        Vector3 middle = camera.WorldToScreen(ahead);
        EXPECT_NEAR(middle.x, 200, 0.01f);
        EXPECT_NEAR(middle.y, 100, 0.01f);
        EXPECT_NEAR(middle.z, 7, 1e-3f);
        Vector3 point = ahead + camera.Place().Right() * 2 + camera.Place().Up(), pixels = camera.WorldToScreen(point);
        EXPECT_GT(pixels.x, 200);
        EXPECT_GT(pixels.y, 100);
        EXPECT_LT(Distance(camera.ScreenToWorld(pixels), point), 1e-3f);
        Ray ray = camera.ScreenPointToRay({pixels.x, pixels.y});
        // The projection onto the ray gives the distance along it. The ray's point there has to be
        // the one whose pixel was asked for.
        EXPECT_LT(Distance(ray.Point(Dot(point - ray.origin, ray.direction)), point), 1e-3f);
    }
}

TEST_F(RenderTest, ShapesFaceOutwards) {
    for (auto& mesh : {MakeQuad(), MakeBox(), MakeSphere(), MakeGround(4, 4, 3), MakeCylinder()})
        for (size_t i = 0; i + 2 < mesh->triangles[0].size(); i += 3) {
            const uint32_t* t = &mesh->triangles[0][i];
            // The cross product of two edges shows which way the corners run. It has to point to
            // the same side as the corner normals, or the triangle would be seen from inside.
            Vector3 normal =
                Cross(mesh->positions[t[1]] - mesh->positions[t[0]], mesh->positions[t[2]] - mesh->positions[t[0]]);
            ASSERT_GT(Dot(normal, mesh->normals[t[0]] + mesh->normals[t[1]] + mesh->normals[t[2]]), 0)
                << mesh->name << " " << i / 3;
        }
}

struct ParticleTest : testing::Test {
    void SetUp() override {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    }
    void TearDown() override { Engine::Stop(); }
    static void Seconds(float seconds) {
        // Counts game time, not frames. The thousandth of a second absorbs rounding in the summed
        // steps, which could otherwise add a frame.
        for (double end = Time::GameTime() + seconds; Time::GameTime() < end - 0.001;) Engine::RunFrame();
    }
};

TEST_F(ParticleTest, OneShotEffectEndsWithItsLastParticle) {
    ParticleSystem& system = AddParticles("Burst", "Particles/Add", {});
    system.duration = 0.5f, system.isLooping = false, system.rate = 20, system.startLifetime = 1;
    system.bursts = {{0, 5}};
    Seconds(0.25f);
    // After 0.25 s there are 5 from the burst and 20 * 0.25 = 5 from the rate.
    EXPECT_NEAR(system.ParticleCount(), 10, 2);
    EXPECT_TRUE(system.IsPlaying());
    Seconds(0.75f);
    // At 1 s the emission has been over for half a second, but particles born just before 0.5 s
    // live until 1.5 s, so the system still plays. At 2 s it is over.
    EXPECT_FALSE(system.IsEmitting());
    EXPECT_TRUE(system.IsPlaying());
    Seconds(1);
    EXPECT_TRUE(system.IsStopped());
    system.Play();
    Seconds(60);  // nobody looked for a long time
    EXPECT_TRUE(system.IsStopped());
}

// Each case runs twice: one system is asked after every tenth of a second, the other just once at
// the end. Both have to tell the same, so catching up in one go may not differ from small steps.
TEST_F(ParticleTest, WhoLooksLateSeesWhatOthersSee) {
    struct {
        float delay, duration, lifetime;
        bool isLooping;
    } cases[] = {{0, 5, 0.5f, true}, {1, 5, 0.5f, true}, {0, 1.8f, 0.5f, false}, {0.5f, 0.4f, 0.2f, false}};
    std::vector<std::pair<ParticleSystem*, ParticleSystem*>> pairs;
    for (auto& one : cases) {
        auto add = [&] {
            ParticleSystem& system = AddParticles("Smoke", "Particles/Add", {});
            system.rate = 40, system.startDelay = one.delay, system.duration = one.duration;
            system.startLifetime = one.lifetime, system.isLooping = one.isLooping;
            // The system may already have begun with its default values when it was added, so it
            // is started again with the new ones.
            system.Stop(), system.Play();  // the delay counts from here
            return &system;
        };
        pairs.emplace_back(add(), add());
    }
    for (int i = 0; i < 20; ++i) {
        Seconds(0.1f);
        for (auto& [watched, unseen] : pairs) watched->ParticleCount();
    }
    for (auto& [watched, unseen] : pairs) {
        EXPECT_NEAR(unseen->ParticleCount(), watched->ParticleCount(), 2);
        EXPECT_EQ(unseen->IsEmitting(), watched->IsEmitting());
    }
}

TEST_F(ParticleTest, HandMadeParticlesFlyAsTheyWereTold) {
    ParticleSystem& system = AddParticles("Dust", "Particles/Alpha", {5, 0, 0});
    // With a rate of 0 nothing but the emitted particles exists, and the limit of 2 holds although
    // three are emitted.
    system.rate = 0, system.maxParticles = 2, system.gravity = 1;
    for (int i = 0; i < 3; ++i)
        system.Emit({.position = {0, 10, 0}, .velocity = {2, 0, 0}, .lifetime = 2, .size = 3, .color = {255, 0, 0}});
    Seconds(1);
    ASSERT_EQ(system.ParticleCount(), 2);
    const Particle& one = system.Particles()[0];
    // The system stands at x = 5 and is turned, yet the particle goes from 0 to 2 at 2 m/s: given
    // positions and speeds are used as they are.
    EXPECT_NEAR(one.position.x, 2, 0.01f);
    EXPECT_NEAR(one.position.y, 10 - 9.81f / 2, 0.2f);
    EXPECT_EQ(one.color, Color32(255, 0, 0));
    Seconds(1.1f);
    EXPECT_EQ(system.ParticleCount(), 0);
}

// --- pictures, with the real renderer --------------------------------------------------------------------------------

struct PictureTest : testing::Test {
    void SetUp() override {
        Engine::Start({.width = 320, .height = 180, .isHeadless = true, .isConstantStep = true, .seed = 1});
        // Skipping here leaves out the test body, while TearDown still stops the engine.
        if (Graphics::DeviceName() == "none") GTEST_SKIP() << "no OpenGL here";
    }
    void TearDown() override { Engine::Stop(); }
};

// Compares red, green and blue and leaves alpha out.
MATCHER_P2(Near, color, tolerance, "") {
    return std::abs(arg.r - color.r) <= tolerance && std::abs(arg.g - color.g) <= tolerance &&
           std::abs(arg.b - color.b) <= tolerance;
}

TEST_F(PictureTest, EveryAuthoredShaderCompilesWithEachOfItsKeywords) {
    std::vector<std::string> files;
    // The folders are relative, so the test has to run from the directory that contains them.
    for (const char* folder : {"engine/render/shaders", "content"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".shader") files.push_back(entry.path());
    // Guards against passing with an empty list.
    ASSERT_GT(files.size(), 10u);
    auto target = std::make_shared<RenderTexture>(8, 8, 24);
    for (const std::string& file : files) {
        std::ifstream in(file);
        std::string text((std::istreambuf_iterator<char>(in)), {});
        EXPECT_TRUE(Shader::FromText(file, text)->IsSupported()) << file;
        auto shader = Shader::FromText(file, text);
        for (const std::string& keyword : shader->keywords) {
            // Puts a line such as "#define RAIN 1" in front of the text, so that the branch for
            // that keyword is compiled too, one keyword at a time.
            std::string withKeyword = ReplaceAll("#define K 1\n", "K", keyword) + text;
            EXPECT_TRUE(Shader::FromText(file, withKeyword)->IsSupported()) << file << " with " << keyword;
        }
    }
}

TEST_F(PictureTest, TexturesStandUprightInThePicture) {
    Environment::Current().hasSky = false;
    Camera& camera = AddCamera({0, 0, -2}, {0, 0, 0});
    camera.clearMode = ClearMode::Color, camera.backgroundColor = {0, 0, 1, 1};
    auto texture = std::make_shared<Texture>(2, 2);
    // Without smoothing and smaller copies each quarter of the quad has one flat colour that a
    // pixel can be compared with.
    texture->isSmooth = texture->hasMipMaps = false;
    texture->SetPixels(
        {Color32(255, 0, 0), Color32(0, 255, 0), Color32(255, 255, 0), Color32(255, 255, 255)});  // lower row first
    Add("Quad", MakeQuad(), {}, {}, "Unlit/Texture")
        .GetComponent<MeshRenderer>()
        ->SharedMaterial()
        ->SetMainTexture(texture);
    auto picture = Graphics::DrawPicture(320, 180);
    // The quad is centred on (160, 90). The pixel to the left and below shows the first texel, so
    // both picture and texture count rows from the bottom.
    EXPECT_THAT(picture->Pixel(145, 75), Near(Color32(255, 0, 0), 2));
    EXPECT_THAT(picture->Pixel(175, 75), Near(Color32(0, 255, 0), 2));
    EXPECT_THAT(picture->Pixel(145, 105), Near(Color32(255, 255, 0), 2));
    EXPECT_THAT(picture->Pixel(5, 5), Near(Color32(0, 0, 255), 2));

    // The same picture through a file, and a change of some rows.
    auto read = Texture::FromPicture(picture->ToPng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Pixels(), picture->Pixels());
    // The texture has been drawn before, so the changed pixel must also reach the copy on the
    // graphics device.
    texture->SetPixel(0, 0, {0, 255, 255});
    EXPECT_THAT(Graphics::DrawPicture(320, 180)->Pixel(145, 75), Near(Color32(0, 255, 255), 2));
}

// The near quad shows a target that nothing has drawn into, so it is first needed in the middle of
// a draw. Setting it up must not redirect the drawing: the far quad still has to arrive in the
// picture, and the near one comes out black.
TEST_F(PictureTest, TargetsFirstMetWhileDrawingDisturbNothing) {
    Environment::Current().hasSky = false;
    AddCamera({0, 0, -2}, {0, 0, 0}).clearMode = ClearMode::Color;
    auto unused = std::make_shared<RenderTexture>(16, 16, 24);
    Add("Near", MakeQuad(0.2f, 0.2f), {}, {}, "Unlit/Texture")
        .GetComponent<MeshRenderer>()
        ->SharedMaterial()
        ->SetMainTexture(unused);
    Add("Far", MakeQuad(), {1, 0, 0, 1}, {0, 0, 1}, "Unlit/Texture");
    auto picture = Graphics::DrawPicture(320, 180);
    EXPECT_THAT(picture->Pixel(160, 90), Near(Color32(0, 0, 0), 1));
    EXPECT_THAT(picture->Pixel(160, 110), Near(Color32(255, 0, 0), 1));
}

TEST_F(PictureTest, ListsAreClippedMaskedAndDrawnInTheirOrder) {
    Environment::Current().hasSky = false;
    DrawList list;
    list.isOnScreen = true;
    // Adds one rectangle in pixels as two triangles and one draw. Indices are shifted by the
    // vertices already there, so the second rectangle uses 4, 5, 6, 4, 6, 7.
    auto quad = [&](Rect r, Color32 color, StencilUse stencil, Rect clip) {
        auto first = uint32_t(list.vertices.size());
        for (Vector2 p :
             {Vector2{r.x, r.y}, Vector2{r.x, r.Top()}, Vector2{r.Right(), r.Top()}, Vector2{r.Right(), r.y}})
            list.vertices.push_back({{p.x, p.y, 0}, color, {}, {}});
        DrawList::Draw draw;
        // The first index is read before the six new ones are appended; afterwards it would point
        // behind them.
        draw.stencil = stencil, draw.clip = clip, draw.firstIndex = uint32_t(list.indices.size()), draw.indexCount = 6;
        list.indices.insert(list.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        list.draws.push_back(draw);
    };
    // Clipped to x below 50, so pixel 40 is red and pixel 60 stays black.
    quad({0, 0, 100, 100}, {255, 0, 0}, {}, {0, 0, 50, 100});
    // Writes 1 into the stencil on 40 x 40 pixels. The green square is drawn where the stencil
    // equals 1, so it shows at x = 120 and not at 160.
    quad({100, 0, 40, 40}, {255, 255, 255}, {1, StencilOperation::Replace, StencilCompare::Always, 0}, {});
    quad({100, 0, 100, 100}, {0, 255, 0}, {1, StencilOperation::Keep, StencilCompare::Equal, 15}, {});
    // Half transparent over the red one: 255 * 127 / 255 leaves 127 of red, and 128 of blue is
    // added.
    quad({0, 0, 20, 20}, {0, 0, 255, 128}, {}, {});
    // Follows the filling, so that the list is announced with its vertices, indices and draws
    // complete.
    list.Changed();
    auto picture = Graphics::DrawPicture(320, 180);
    EXPECT_THAT(picture->Pixel(40, 50), Near(Color32(255, 0, 0), 1));
    EXPECT_THAT(picture->Pixel(60, 50), Near(Color32(0, 0, 0), 1));
    EXPECT_THAT(picture->Pixel(120, 20), Near(Color32(0, 255, 0), 1));
    EXPECT_THAT(picture->Pixel(160, 20), Near(Color32(0, 0, 0), 1));
    EXPECT_THAT(picture->Pixel(10, 10), Near(Color32(127, 0, 128), 2));
}

TEST_F(PictureTest, SunShadesFogHidesAndOtherCamerasShowOnScreens) {
    AddSun().shadowStrength = 1;
    Graphics::Quality().shadows = ShadowQuality::HardOnly;
    // The ground lies about 30 m from the camera, nearer than the start of the fog, so the first
    // two pictures are free of it.
    Environment::Current().fogStart = 50, Environment::Current().fogEnd = 100;
    // Looks almost straight down. The small offset in z keeps the view from being parallel to the
    // up direction, which would leave the camera's turn undefined.
    AddCamera({0, 30, -0.1f}, {0, 0, 0}).fieldOfView = 40;
    Add("Ground", MakeGround(60, 60), {0.5f, 0.5f, 0.5f, 1}, {}).GetComponent<MeshRenderer>()->castsShadows = false;
    auto bare = Graphics::DrawPicture(320, 180);
    // The sun stands to the right behind the camera, so that shadows fall to the left and ahead.
    Add("Roof", MakeBox({4, 0.2f, 4}), {1, 0, 0, 1}, {2, 4, 0});
    Engine::RunFrame();
    auto shaded = Graphics::DrawPicture(320, 180);
    int darker = 0;
    for (int y = 0; y < 180; ++y)
        for (int x = 0; x < 320; ++x) {
            Color32 before = bare->Pixel(x, y), after = shaded->Pixel(x, y);
            // Counts pixels that became darker in red and green and are still grey. The last
            // condition leaves out the red roof, which also changes the picture.
            darker += after.r < before.r - 30 && after.g < before.g - 30 && std::abs(after.r - after.g) < 25;
        }
    EXPECT_GT(darker, 300);
    Environment::Current().fogStart = 1, Environment::Current().fogEnd = 2;
    // With the fog complete at 2 m, the ground 30 m away must show nothing but the fog's colour.
    EXPECT_THAT(Graphics::DrawPicture(320, 180)->Pixel(160, 60), Near(Color32(Environment::Current().fogColor), 2));
}

TEST_F(PictureTest, OnlyAskedForPicturesAreDrawnInAConstantStepRun) {
    AddAll();
    for (int i = 0; i < 10; ++i) Engine::RunFrame();
    // Ten frames have run, but nobody asked for a picture, so none of them was drawn.
    EXPECT_EQ(Graphics::LastDrawnFrame(), -1);
    std::string file = testing::TempDir() + "render-test/frame.png";
    // The request is met by the next frame, and the file can be read as soon as that frame has
    // run.
    Engine::TakePicture(file);
    Engine::RunFrame();
    EXPECT_EQ(Graphics::LastDrawnFrame(), Time::FrameCount());
    std::ifstream in(file, std::ios::binary);
    auto picture = Texture::FromPicture(std::string((std::istreambuf_iterator<char>(in)), {}));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width(), 320);
    // Row 175 of 180 is near the upper edge, since rows count from the bottom.
    EXPECT_GT(picture->Pixel(160, 175).b, picture->Pixel(160, 175).r + 30);  // the sky above
    std::filesystem::remove_all(testing::TempDir() + "render-test");
}

}  // namespace

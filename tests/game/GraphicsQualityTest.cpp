/*
 * Checks how the chosen picture quality reaches effects, weather, fog, mirrors and glowing
 * materials, and how measured frame rates advise a quality. The GraphicsQuality tests run on a
 * bare headless engine, while the RaceGame tests first wait for a running race; the mirror
 * matrices need neither. Modules are reached as singletons, so a test sets state through
 * EffectSettingModule, lets a module act, and reads the result from preferences, the scene's
 * Environment or a material. Order matters: a quality is set before InitModule, a later change
 * takes effect on ApplyEffectsOnClose, and weather is switched on before it is created.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/LensFlare.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/FrameManager.h"
#include "game/render/RoadMirror.h"
#include "game/render/WeatherKinds.h"
#include "game/render/WeatherTonemapper.h"
#include "game/track/WayPointTypes.h"
#include "tests/game/RaceGame.h"

// GoogleTest builds a new fixture for each test, so the engine starts and stops around each one
// and no scene object is carried over.
class GraphicsQuality : public testing::Test {
protected:
    // The engine must run and the game classes be registered before GameConfig is added as a
    // component. The fixed seed and constant step make the random draws and frame times below
    // repeatable.
    GraphicsQuality() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        SceneObject::Create("GameConfig")->AddComponent<GameConfig>();
        Preferences::SetInt("DEFAULT_LANDINGGAMENUM", 3);
    }
    ~GraphicsQuality() override { Engine::Stop(); }
    // Asks for the instance on each call, so no reference outlives the engine it belongs to.
    EffectSettingModule& Settings() { return *EffectSettingModule::instance(); }
};

TEST_F(GraphicsQuality, EachQualityHasItsEffects) {
    // Set before InitModule, so that the effects come up for quality 1 without any closing of the
    // settings.
    Settings().SetPictureConfiguration(1);
    EffectSettingModule::InitModule();
    EXPECT_EQ(Settings().GetCurrentPlaceEffectNameString(), "   eMotionBlur   eGaragePostFX");
    EXPECT_TRUE(Settings().GetEffectState(GameInterfaceEffect::eMotionBlur));
    EXPECT_FALSE(Settings().GetEffectState(GameInterfaceEffect::eSkidMark));

    // Choosing a quality records the choice alone; the effect states stay those of quality 1 until
    // ApplyEffectsOnClose.
    Settings().SetPictureConfiguration(2);
    EXPECT_FALSE(Settings().GetEffectState(GameInterfaceEffect::eSkidMark))
        << "nothing is switched before the settings close";
    Settings().ApplyEffectsOnClose();
    // Quality 2 turns on this whole list, also the skid marks that were still off a moment ago,
    // and stores each as 1.
    for (const char* key : {"DEFAULT_MOTIONBLUR", "DEFAULT_REARVIEWMIRROR", "DEFAULT_LOWNONE", "DEFAULT_WEATHER",
                            "DEFAULT_SECONDNITROGEN", "DEFAULT_COLORGRADING", "DEPTHOFFIELDDEPRECATED",
                            "DEFAULT_SOFTPARTICLES", "DEFAULT_SKIDMARK", "DEFAULT_GARAGE_POST_FX"})
        EXPECT_EQ(Preferences::GetInt(key), 1) << key;

    // A number outside the known qualities falls back to the low one instead of failing.
    Settings().SetPictureConfiguration(7);
    EXPECT_EQ(EffectSettingModule::CurrentPictureConfiguration(), HighMiddleLowPlace::eLowPlace);
}

TEST_F(GraphicsQuality, FrameRatesAdviseAQuality) {
    // Plays races at one quality: PrepareForRecord opens a race and RecordData hands in its frame
    // rate.
    auto play = [&](int quality, std::vector<float> races) {
        Settings().SetPictureConfiguration(quality);
        for (float frames : races) {
            FrameManager::instance()->PrepareForRecord();
            FrameManager::instance()->RecordData(frames);
        }
    };
    // AutomationCheck may change the current configuration itself, so the advice is read back from
    // there and turned into its index.
    auto advised = [&] {
        FrameManager::instance()->AutomationCheck();
        return EffectSettingModule::GetPictureConfigurationToIdx(EffectSettingModule::CurrentPictureConfiguration());
    };
    FrameManager::instance()->Init();
    EXPECT_EQ(advised(), 1) << "without any race";
    // Slots count from 0, so 31 lands in eHighPlace1 and 28 in eHighPlace4. The sixth race would
    // fill eHighPlace5, but 61 is refused and the slot stays 0.
    play(2, {30, 31, 29, 32, 28, 61});  // above the target rate: not a measurement
    EXPECT_EQ(Preferences::GetFloat("eHighPlace1"), 31);
    EXPECT_EQ(Preferences::GetFloat("eHighPlace4"), 28);
    EXPECT_EQ(Preferences::GetFloat("eHighPlace5"), 0);
    // The refused race left slot 5 free, and this value fills it without another PrepareForRecord.
    // The limit thus has some slack: 60.02 passes, 61 does not.
    FrameManager::instance()->RecordData(60.02f);
    EXPECT_EQ(Preferences::GetFloat("eHighPlace5"), 60.02f) << "the target rate, as it is measured";
    EXPECT_EQ(advised(), 2);
    // A single race of 27.5 at quality 1 is enough to bring the advice down from 2.
    play(1, {27.5f});
    EXPECT_EQ(advised(), 1);
    FrameManager::instance()->Init();  // as the next start reads it
    EXPECT_EQ(advised(), 1);
}

TEST_F(GraphicsQuality, WeatherIsDrawnByWeight) {
    // Draws 20000 times and returns the fraction that hit the wanted index. At an even chance the
    // standard error is about 0.0035, so the tolerance of 0.012 below spans more than three of
    // them.
    auto share = [](WeatherModule::Weights weights, int wanted) {
        int hits = 0;
        for (int i = 0; i < 20000; ++i) hits += WeatherModule::instance()->RandomIdx(weights) == wanted;
        return float(hits) / 20000;
    };
    EXPECT_NEAR(share({50, 50, 0, 0, 0}, 0), 0.51f, 0.012f);
    // The first weight is 0 and must never win, not even on the lowest roll; one miss in 20000
    // would fail the exact comparison.
    EXPECT_EQ(share({0, 100, 0, 0, 0}, 1), 1);
    // With no weight at all the draw still returns a valid index, the last one.
    EXPECT_EQ(share({0, 0, 0, 0, 0}, 4), 1);
}

/// Two fogs share the scene's; it comes back with the last of them, also when the weather was switched off meanwhile.
TEST_F(GraphicsQuality, FogGivesTheSceneItsOwnBack) {
    Settings().SetPictureConfiguration(2);
    EffectSettingModule::InitModule();
    Environment& scene = Environment::Current();
    // These two values are the scene's own. Both fogs overwrite them, and they must be back at the
    // end.
    scene.hasFog = false;
    scene.fogEnd = 700;
    // The test keeps its own pointer to the sky, because the scene's is cleared further down while
    // the colour must still be restored.
    auto sky = scene.skyBox = Material::Make("Sky/Gradient");  // as rain brings one
    Color horizon = sky->GetColor("_FogColor");
    // Runs a frame after adding the component, so that one fog has taken effect before the next is
    // made. The returned Ref lets the test destroy them in a chosen order.
    auto fog = [](float end) {
        Ref<SceneObject> object = SceneObject::Create("Fog");
        object->AddComponent<WeatherFog>().sceneEndDistance = end;
        Engine::RunFrame();
        return object;
    };
    // Declarators are initialised from left to right, so the fog ending at 200 comes second and
    // its distance wins.
    Ref<SceneObject> first = fog(300), second = fog(200);
    EXPECT_EQ(scene.fogEnd, 200);
    EXPECT_NE(sky->GetColor("_FogColor"), horizon);
    // From here the sky can't be found through the scene, so giving back its colour has to go to
    // the material that was changed.
    scene.skyBox = nullptr;
    first->DestroyAtOnce();
    EXPECT_TRUE(scene.hasFog);
    // Switching the weather off before the last fog goes must not keep that fog from restoring the
    // scene.
    Settings().ControlEffectAndChangeStateValue(GameInterfaceEffect::eWeather, false);
    second->DestroyAtOnce();
    EXPECT_FALSE(scene.hasFog);
    EXPECT_EQ(scene.fogEnd, 700);
    EXPECT_EQ(sky->GetColor("_FogColor"), horizon);
}

/// What a mirrored view shows begins at the road.
TEST(RoadMirrorTest, MirrorsAndCutsAtThePlane) {
    Matrix4 mirror = RoadMirror::CalculateReflectionMatrix({0, 1, 0, -2});  // a road 2 m up
    // The plane is y - 2 = 0. The point at y = 7 lies 5 above it and lands 5 below, at -3, while x
    // and z stay.
    EXPECT_EQ(mirror.Point({3, 7, -4}), (Vector3{3, -3, -4}));

    Matrix4 projection = Matrix4::Perspective(60, 1.6f, 0.3f, 500);
    Vector3 normal = Vector3{0.2f, 1, 0.1f}.Normalized(), onPlane{0, -2, -10};
    // The last component makes Dot(normal, p) + w zero for points on the plane. Here w comes out
    // at about 2.93, so the next line flips the plane and its normal points away from the camera
    // at the origin.
    Vector4 plane{normal.x, normal.y, normal.z, -Dot(normal, onPlane)};
    if (plane.w > 0) plane = {-plane.x, -plane.y, -plane.z, -plane.w};  // the camera stands behind it
    Matrix4 oblique = RoadMirror::CalculateObliqueMatrix(projection, plane);
    // Divides by w to get normalised depth, where -1 is the near plane. Points below -1 are
    // clipped.
    auto depthOf = [&](Vector3 point) {
        Vector4 clip = oblique * Vector4{point.x, point.y, point.z, 1};
        return clip.z / clip.w;
    };
    // Taken after the flip, so it points to the far side of the plane: half a unit along it is
    // drawn, half a unit back is cut.
    Vector3 beyond{plane.x, plane.y, plane.z};
    EXPECT_NEAR(depthOf(onPlane), -1, 1e-3f);
    EXPECT_GT(depthOf(onPlane + beyond * 0.5f), -1);
    EXPECT_LT(depthOf(onPlane - beyond * 0.5f), -1);
}

/// Stretches of road with glare brighten what they list, where the picture's quality has it; elsewhere nothing changes.
TEST_F(RaceGame, GlareGivesMaterialsTheirColourBack) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    auto lamp = Material::Make("World");
    lamp->SetMainColor({0.25f, 0.25f, 0.25f, 0.25f});
    Ref<SceneObject> object = SceneObject::Create("Lamp");
    // Builds a new list entry on each call, so switching off arrives with another
    // ToneMappingMaterial than switching on did. What they share is the lamp's material.
    auto stretch = [&](int enables) {
        ToneMappingSetting setting{.enableTonemapping = enables};
        setting.autoWhiteObjs.push_back(std::make_shared<ToneMappingMaterial>());
        *setting.autoWhiteObjs[0] = {.lightScale = 2, .obj = object, .material = lamp};
        return setting;
    };
    for (bool isGood : {false, true}) {
        EffectSettingModule::instance()->ControlEffectAndChangeStateValue(GameInterfaceEffect::eColorGrading, isGood);
        WeatherModule::instance()->EnableTonemapping(stretch(1));
        // With colour grading on, 0.25 × lightScale 2 gives 0.5; with it off the colour stays
        // 0.25.
        EXPECT_EQ(lamp->MainColor().r, isGood ? 0.5f : 0.25f);
        // Leaving the stretch must give exactly 0.25 back, or the next round would start from a
        // brightened lamp.
        WeatherModule::instance()->EnableTonemapping(stretch(0));
        EXPECT_EQ(lamp->MainColor().r, 0.25f);
    }
}

TEST_F(RaceGame, RainHidesTheSunAndMirrorsForTheRaceCameraAlone) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    // Switched on before the rain is set and created, so the result doesn't depend on the stored
    // quality.
    EffectSettingModule::instance()->ControlEffectAndChangeStateValue(GameInterfaceEffect::eWeather, true);
    WeatherModule::instance()->SetWeatherInfo({{WeatherType::Rain, WeatherLevel::Light}});
    WeatherModule::instance()->CreateWeatherEffect(nullptr);
    Engine::RunFrame();
    Ref<LensFlare> sun = SceneObject::FindAny<LensFlare>();
    ASSERT_TRUE(sun);
    EXPECT_EQ(sun->color.r, 0);

    RoadMirror& mirror = SceneObject::Create("RoadMirror")->AddComponent<RoadMirror>();
    // Picks a road material that has a reflection slot; if several do, the last one found is used.
    std::shared_ptr<Material> road;
    for (auto& object : SceneObject::FindAllByTag("Road"))
        for (auto& material : object->GetComponent<MeshRenderer>()->sharedMaterials)
            if (material->HasProperty("_ReflectionTex")) road = material;
    ASSERT_TRUE(road);
    mirror.OnWillDraw(*Race()->traceCameraObj->GetComponent<Camera>());
    EXPECT_TRUE(road->GetTexture("_ReflectionTex"));
    // The texture sits on a shared material, so a camera other than the race's has to clear it,
    // not merely skip drawing its own.
    mirror.OnWillDraw(SceneObject::Create("LooksBack")->AddComponent<Camera>());
    EXPECT_FALSE(road->GetTexture("_ReflectionTex")) << "it would see the player's car behind itself";
}

/// A race was left where no weather is shown, and the one after it had none.
TEST_F(RaceGame, RainRunsDownTheGlassInLaterRaces) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    EffectSettingModule::instance()->ControlEffectAndChangeStateValue(GameInterfaceEffect::eWeather, true);
    WeatherModule& weather = *WeatherModule::instance();
    auto rain = [&] {
        weather.SetWeatherInfo({{WeatherType::Rain, WeatherLevel::Light}});
        weather.CreateWeatherEffect(nullptr);
    };
    rain();
    // Leaves the first race in the order that matters: the weather is hidden first and destroyed
    // while hidden. The rain made afterwards must still find the camera's root node active.
    weather.EnabledWeather(false);
    weather.DestroyWeather();
    weather.EnabledWeather(true);
    rain();
    EXPECT_TRUE(weather.CameraRootNode()->IsActive());
}

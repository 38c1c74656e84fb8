// Looks of the shipped cars, and what cars leave on the ground.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/physics/SurfaceMaterial.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarEffects.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/cars/looks/Skidmarks.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/garage/GarageSystem.h"
#include "game/physics/WheelCollision.h"
#include "game/start/GameManager.h"
#include "game/tables/ExcelData.h"
#include "game/ui/LuaManager.h"

namespace {

class CarLooks : public testing::Test {
protected:
    CarLooks() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        GameConfig::InitLayers();
        listener = Log::AddListener([this](const std::string& text, const std::string&, LogKind kind) {
            if (kind != LogKind::Info) log += text + "\n";
        });
        LuaManager::instance()->Init();
        Finish(ExcelData::Instance()->LoadData());
    }
    ~CarLooks() override {
        Engine::Stop();
        LuaManager::Destory();
        Log::RemoveListener(listener);
    }

    static void Finish(Routine routine) {
        RoutineHandle run = GameManager::Instance()->StartRoutine(std::move(routine));
        for (int i = 0; run.IsRunning() && i < 600; ++i) Engine::RunFrame();
        ASSERT_FALSE(run.IsRunning());
    }
    static BaseCar& Car(int id, const std::string& model, bool isHigh) {
        Ref<SceneObject> object = Assets::Load<Template>("car/" + std::to_string(id), model)->Instantiate();
        BaseCar& car = object->GetOrAddComponent<BaseCar>();
        car.CarId = id;
        car.CarPrefab = std::to_string(id);
        Finish(car.GetCarShowSystem()->Init(car, isHigh));
        return car;
    }
    static void Dress(BaseCar& car, std::array<int, 7> look) {
        Finish(
            car.GetCarShowSystem()->SetCarOutlookData(look[0], look[1], look[2], look[3], look[4], look[5], look[6]));
    }
    static std::shared_ptr<Material> Shown(const BaseCar& car, const char* path) {
        return car.Place().Find(path)->GetComponent<MeshRenderer>()->OwnMaterial();
    }

    static GroundMaterialManager& Grounds() {
        Assets::Load<Template>("effects/ground", "GroundMaterialManager")->Instantiate();
        Engine::RunFrame();  // it starts without any trail
        return *GroundMaterialManager::GetInstance();
    }

    std::string log;
    int listener;
};

constexpr Color bayBlue{24 / 255.0f, 84 / 255.0f, 196 / 255.0f, 0};

}  // namespace

TEST_F(CarLooks, ACarWearsWhatItsFileOffers) {
    BaseCar& car = Car(10003, "10003_high", true);
    CarShowSystem& show = *car.GetCarShowSystem();
    EXPECT_EQ(show.CarMaterLength(), 4);
    EXPECT_EQ(show.ColourName(0, 0), "海湾蓝");

    Dress(car, {0, 0, 0, 1, 0, 0, 0});
    EXPECT_EQ(Shown(car, "LOD0/Body")->GetColor("_CarPaintColor"), bayBlue);
    EXPECT_FLOAT_EQ(Shown(car, "LOD0/Glass")->GetColor("_Color").a, 178 / 255.0f);

    // another type of paint, a decal with colours of its own, other parts
    Dress(car, {2, 1, 1, 1, 1, 1, 1});
    auto body = Shown(car, "LOD0/Body");
    EXPECT_FLOAT_EQ(body->GetFloat("_Smoothness"), 0.12f);
    EXPECT_EQ(body->GetTexture("_DecalPaintTex")->name, "10003_Decal_001");
    EXPECT_FLOAT_EQ(body->GetColor("_CarPaintColor").r, 232 / 255.0f);
    EXPECT_EQ(car.Place().Find("LOD0/Spoiler/Spoiler")->GetComponent<MeshHolder>()->mesh->name,
              "10003_Spoiler_002_High");
    EXPECT_EQ(car.Place().Find("LOD0/Wheel_BR/Wheel")->GetComponent<MeshHolder>()->mesh->name, "10003_Wheel_002_High");
    EXPECT_EQ(log, "");

    Dress(car, {7, 0, 0, 1, 1, 1, 1});
    EXPECT_EQ(log, "invalid material index : 7\n");
    EXPECT_EQ(show.OutlookData().materialType, 2);
    EXPECT_EQ(show.GetBodyPaintTexture(), nullptr);
}

TEST_F(CarLooks, AFaultInTheFileLeavesTheLookOfTheModel) {
    auto folder = std::filesystem::temp_directory_path() / ("looks_" + std::to_string(getpid()));
    Bundle::Write(folder / "car/faulty", {{"CarPaint_faulty.lua", "error('no such colour')"}});
    Assets::folderOf = [&](const std::string& bundle) { return bundle == "car/faulty" ? folder.string() : ""; };
    BaseCar& car = Assets::Load<Template>("car/10003", "10003_high")->Instantiate()->GetOrAddComponent<BaseCar>();
    car.CarPrefab = "faulty";
    Finish(car.GetCarShowSystem()->Init(car, true));
    std::filesystem::remove_all(folder);
    EXPECT_TRUE(car.GetCarShowSystem()->GetCarPartMaterial(CarParts::Body)) << "set-up was broken off";
}

TEST_F(CarLooks, NearAndFarModelsWearTheSame) {
    BaseCar& car = Car(10003, "10003", false);
    Dress(car, {1, 1, 0, 0, 1, 1, 1});
    car.GetCarShowSystem()->SetIsGhostCar(true);
    for (const char* part : {"Body", "Cover/Cover", "Spoiler/Spoiler"}) {
        auto near = Shown(car, (std::string("LOD0/") + part).c_str());
        EXPECT_EQ(Shown(car, (std::string("LOD1/") + part).c_str()), near) << part;
        EXPECT_TRUE(near->HasKeyword("GHOST_ON")) << part;
    }
    EXPECT_TRUE(Shown(car, "LOD0/Wheel_BR/Wheel")->HasKeyword("GHOST_ON"));
    SceneObject& spoiler = *car.Place().Find("LOD1/Spoiler/Spoiler");
    EXPECT_EQ(spoiler.GetComponent<MeshHolder>()->mesh->name, "10003_Spoiler_002");
    EXPECT_GT(spoiler.GetComponent<MeshRenderer>()->shownFrom, 0);
}

TEST_F(CarLooks, TheGarageShowsOnlyWholeLooks) {
    SceneObject::Create("GameMain")->AddComponent<GameConfig>();
    GarageSystem& garage = *GarageSystem::instance();
    garage.ClearGarageData();
    auto owned = GarageSystem::GetCarPropByType(10003);
    GarageSystem::CarType = 10003;
    GarageSystem::CarPropListCopyTocarCanUsePropList();
    BaseCar& car = Car(10003, "10003_high", true);
    garage.OnGarageCarLoaded(&car.Owner());
    for (int stored : {6, 7}) {
        for (int slot = 0; slot < stored; ++slot) owned->paintInfoProp.Set(slot, 1);
        garage.SetCurCarOutlook();
        for (int i = 0; i < 60; ++i) Engine::RunFrame();
        EXPECT_EQ(car.GetCarShowSystem()->OutlookData().coverId, stored == 7) << stored;
    }
    EXPECT_EQ(garage.GetSkinPart(CARPAINT_PROP_WHEEL), 1);
    garage.Clear();
}

TEST_F(CarLooks, UnlockTexts) {
    BaseCar& car = Car(10003, "10003_high", true);
    struct Case {
        const char* text;
        size_t locks, colors;
        const char* problem;
    };
    for (const Case& one : std::initializer_list<Case>{{"", 0, 0, ""},
                                                       {"1", 0, 0, ""},
                                                       {"0#0;2#7#0-1", 2, 2, ""},
                                                       {"1#-1", 1, 0, ""},
                                                       {"1#-2", 0, 0, "无法解析配置"},
                                                       {"1#x", 0, 0, "无法解析配置"},
                                                       {"9#0", 0, 0, "无法解析配置"},
                                                       {"2#5#3", 0, 0, "颜色配置有误"},
                                                       {"2#5#3-1", 1, 0, ""},
                                                       {"2#5#2-3", 1, 1, "颜色配置有误"}}) {
        log.clear();
        auto locks = car.GetCarShowSystem()->ParseUnlockConfigData(one.text, 0, 4);
        EXPECT_EQ(locks.size(), one.locks) << one.text;
        EXPECT_EQ(locks.empty() ? 0 : locks.back().viewIds.size(), one.colors) << one.text;
        EXPECT_EQ(log.find(one.problem) != std::string::npos, true) << one.text << ": " << log;
        EXPECT_EQ(log.empty(), !*one.problem) << one.text << ": " << log;
    }
}

TEST_F(CarLooks, GroundsAreFoundByTheirSurface) {
    GroundMaterialManager& registry = Grounds();
    auto asphalt = Assets::LoadBuiltIn<SurfaceMaterial>("surfaces/Asphalt");
    const GroundMaterial* road = registry.GetGroundMaterial(asphalt.get());
    ASSERT_TRUE(road);
    EXPECT_FALSE(road->envSetting.smokeEmmiters.empty());
    SurfaceMaterial copy, unknown;
    copy.name = asphalt->name + " (Instance)", unknown.name = "Lava";
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(registry.GetGroundMaterial(&copy), road);
        EXPECT_EQ(registry.GetGroundMaterial(&unknown), nullptr);
    }

    // a trail ends where the ground does
    const GroundMaterial* grass =
        registry.GetGroundMaterial(Assets::LoadBuiltIn<SurfaceMaterial>("surfaces/Grass").get());
    WheelCollision& wheel = SceneObject::Create("Wheel_BL")->AddComponent<WheelCollision>();
    EXPECT_EQ(registry.ProcessSkidMark(road, {0, 0, 0}, Vector3::Up(), 1, wheel), 0);
    EXPECT_EQ(registry.ProcessSkidMark(road, {0, 0, 1}, Vector3::Up(), 1, wheel), 1);
    EXPECT_EQ(registry.ProcessSkidMark(grass, {0, 0, 2}, Vector3::Up(), 1, wheel), 0);
    size_t open = 0;
    for (auto& [trail, section] : registry.LastSkidIndexInfo()) open += section >= 0;
    EXPECT_EQ(open, 1u);
}

TEST_F(CarLooks, SkidMarksGoOnInTheNextMesh) {
    for (int i = 0; i < 130; ++i) SceneObject::Create("Earlier race")->AddComponent<Skidmarks>();
    GroundMaterialManager& registry = Grounds();
    const GroundMaterial* road =
        registry.GetGroundMaterial(Assets::LoadBuiltIn<SurfaceMaterial>("surfaces/Asphalt").get());
    Skidmarks& marks = *road->skidSetting.skidmarks;
    EXPECT_EQ(marks.AddSkidMark({}, Vector3::Up(), -0.1f, -1), -1);

    std::vector<Ref<WheelCollision>> wheels;
    for (int i = 0; i < 3; ++i) wheels.push_back(&SceneObject::Create("Wheel_BL")->AddComponent<WheelCollision>());
    auto drive = [&](int from, int to) {
        for (int step = from; step < to; ++step)
            for (size_t i = 0; i < wheels.size(); ++i)
                registry.ProcessSkidMark(road, {float(i), 0, float(step) * 0.5f}, Vector3::Up(), 1, *wheels[i]);
    };
    Camera& camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    drive(0, 341);  // 1023 of 1024 sections
    marks.OnWillDraw(camera);
    ASSERT_EQ(marks.Place().ChildCount(), 1);
    EXPECT_EQ(marks.Place().Child(0).Owner().GetComponent<MeshHolder>()->OwnMesh()->triangles[0].size(), 340u * 3 * 6);
    drive(341, 343);
    marks.OnWillDraw(camera);
    ASSERT_EQ(marks.Place().ChildCount(), 2);
    // three trails carried over, with all that came since joined to them
    const Mesh& next = *marks.Place().Child(1).Owner().GetComponent<MeshHolder>()->OwnMesh();
    EXPECT_EQ(next.triangles[0].size(), 5u * 6);
    EXPECT_LT(next.LocalBounds().HalfSize().x, 1.4f);
}

TEST_F(CarLooks, EffectsWaitForTheirObjects) {
    Ref<SceneObject> car = SceneObject::Create("car");
    for (const char* mount : {"P1", "P2"}) SceneObject::Create(mount, &car->Place());
    EffectManager effects;
    auto make = [&](const char* list, const char* mounts) {
        auto effect = std::make_shared<EffectController::EffectBase>();
        bool isLoading = effects.CreateEffectOnMountpoint(*effect, EffectManager::Effect_Type::FX_Nitrogen_Stay, list,
                                                          mounts, &car->Place(), 5);
        effects.AddEffect(effect);
        return std::pair(effect, isLoading);
    };
    EXPECT_FALSE(make("fx_nitro#fx_turbo;fx_exhaust", "P1").second);
    EXPECT_FALSE(make("", "P1").second);
    auto [effect, isLoading] = make("fx_nitro#fx_turbo;fx_exhaust", "P1;P2");
    EXPECT_TRUE(isLoading);
    effects.SetActive(effect->effectType, true);
    while (!effect->effectObject->IsAssetLoaded()) Engine::RunFrame();
    auto& objects = effect->effectObject->GameObjs();
    ASSERT_EQ(objects.size(), 3u);
    EXPECT_EQ(objects[2]->Place().Parent()->Owner().Name(), "P2");
    EXPECT_EQ(objects[1]->Layer(), 5);
    effects.SetAllActive(false);
    EXPECT_EQ(objects[1]->Layer(), GameConfig::LayerIgnoreObject);
    effects.SetActive(effect->effectType, true);
    EXPECT_EQ(objects[1]->Layer(), 5);
}

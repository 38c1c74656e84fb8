// What the client's smaller parts do for players and for those who look after the game, on the shipped content.
#include <chrono>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/render/Material.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiEvents.h"
#include "game/core/AssetManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/Delay.h"
#include "game/garage/GarageSystem.h"
#include "game/login/LoadingMode.h"
#include "game/race/AutoTestManager.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/services/ProfileCollector.h"
#include "game/tables/TableRows.h"
#include "game/ui/AwardMgr.h"
#include "game/ui/DirtyTextFilter.h"
#include "game/ui/LuaBehaviour.h"
#include "game/ui/UIDepth.h"
#include "game/ui/UILanguageText.h"
#include "tests/game/GameViews.h"

using AudioSounds::AudioCommon;

namespace {

struct ClientServices : GameViews {
    ClientServices() { SceneObject::Create("GameMain")->AddComponent<GameConfig>().CollectCrashDump = false; }
};

TEST_F(ClientServices, BannedWordsAreFoundInAnyCaseButReplacedOnlyAsListed) {
    DirtyTextFilter::Init();
    EXPECT_TRUE(DirtyTextFilter::ContainsDirty("我是管理员"));
    EXPECT_EQ(DirtyTextFilter::FilterText("我是管理员"), "我是***");
    Lua("DirtyTextFilters = { 'BAD', '', 5, 'worse' }");
    DirtyTextFilter::Init();
    EXPECT_TRUE(DirtyTextFilter::ContainsDirty("so bad"));
    EXPECT_TRUE(DirtyTextFilter::ContainsDirty("ｂａＤ"));
    EXPECT_EQ(DirtyTextFilter::FilterText("so bad, BAD and worse"), "so bad, *** and *****");
    EXPECT_FALSE(DirtyTextFilter::ContainsDirty("good"));
    Lua("DirtyTextFilters = nil");
    DirtyTextFilter::Init();
    EXPECT_EQ(DirtyTextFilter::FilterText("BAD"), "BAD");
}

TEST_F(ClientServices, EachViewHasItsMusicAtThePlayersVolume) {
    AudioCommon::SetTotalVolume(0.5f);
    AudioCommon::SetSoundVolume(0.8f);
    EXPECT_FLOAT_EQ(AudioCommon::SoundVolume(), 0.4f);
    EXPECT_FLOAT_EQ(AudioCommon::TotalVolume(), 0.5f);

    GameManager::Instance()->StartRoutine(views().InitUiBgmMusic());
    Run(0.5f);
    Lua("GaragePanel, ChapterPanel = nil");  // their scripts would miss the rest of the view
    auto hear = [](const char* view) {
        Ref<SceneObject> shown = SceneObject::Create(view);
        shown->AddComponent<LuaBehaviour>();
        EXPECT_EQ(views().CurMusicName(), std::string(view));
        Audio::BeginCapture();
        Run(1);
        return Audio::EndCapture();
    };
    std::vector<float> garage = hear("GaragePanel"), chapters = hear("ChapterPanel");
    auto loudest = [](const std::vector<float>& sound) { return *std::max_element(sound.begin(), sound.end()); };
    EXPECT_GT(loudest(garage), 0.01f);
    EXPECT_GT(loudest(chapters), 0.01f);
    EXPECT_NE(garage, chapters);
    SceneObject::Create("MessageBoxPanel")->AddComponent<LuaBehaviour>();
    EXPECT_EQ(views().CurMusicName(), "ChapterPanel") << "a view without music leaves it playing";
    AudioCommon::SetTotalVolume(1);
    AudioCommon::SetSoundVolume(1);
}

TEST_F(ClientServices, ADelayedObjectComesBack) {
    Ref<SceneObject> late = SceneObject::Create("Late");
    late->AddComponent<Delay>();
    Run(0.5f);
    EXPECT_FALSE(late->IsActive());
    Run(0.6f);
    EXPECT_TRUE(late->IsActive());
}

TEST_F(ClientServices, AssetsArriveLaterAndMissingBundlesAtOnce) {
    std::string heard;
    AssetManager::LoadAssetAsync<Texture>("ui/none", "item_2001",
                                          [&](auto&, auto texture) { heard += texture ? "?" : "none"; });
    EXPECT_EQ(heard, "none");
    AssetManager::LoadAssetAsync<Texture>("ui/items", "item_2001",
                                          [&](auto& name, auto texture) { heard = texture ? name : "?"; });
    EXPECT_EQ(heard, "none");
    Run(0.1f);
    EXPECT_EQ(heard, "item_2001");
}

TEST_F(ClientServices, TextsFollowTheLanguage) {
    const stringUIData& row = ExcelData::Instance()->stringUIDataDic.begin()->second;
    Text& label = SceneObject::CreateRect("Label", &views().panelLayer()->Place())->AddComponent<Text>();
    UILanguageText& text = label.Owner().AddComponent<UILanguageText>();
    text.Text = row.m_stringTag;
    text.SetLanguageText();
    EXPECT_EQ(label.GetText(), row.m_CN);
    GameConfig::S_Language = LanguageType::EN;
    text.SetLanguageText();
    EXPECT_EQ(label.GetText(), row.m_EN);
    GameConfig::S_Language = LanguageType::CN;
}

TEST_F(ClientServices, ARaisedPartTakesClicksOnlyWhenAsked) {
    auto add = [](const char* name) {
        Ref<SceneObject> made = SceneObject::CreateRect(name, &views().panelLayer()->Place());
        made->AddComponent<Image>();
        return made;
    };
    Ref<SceneObject> raised = add("Raised"), neighbour = add("Neighbour");
    Engine::RunFrame();
    EXPECT_EQ(UiEvents::ObjectAt(On(*raised)), neighbour);
    UIDepth& depth = raised->AddComponent<UIDepth>();
    depth.isUI = depth.Interactable = true;
    depth.sortingOrder = 5;
    depth.ResetSortingOrder();
    Engine::RunFrame();
    EXPECT_EQ(UiEvents::ObjectAt(On(*raised)), raised);
    depth.Interactable = false;
    depth.ResetSortingOrder();
    Engine::RunFrame();
    EXPECT_EQ(UiEvents::ObjectAt(On(*raised)), neighbour);
}

TEST_F(ClientServices, AViewThatIsOpenedWhileItClosesStaysOpen) {
    auto open = [] {
        views().ShowUINoAsync("SettingPanel", "ui/setting", GameLayer::MASK, true);
        return views().GetUI("SettingPanel");
    };
    Ref<SceneObject> view = open();
    Run(0.5f);
    UIManager::HideUIScale(view.Get(), 0.3f);
    Run(0.1f);
    EXPECT_EQ(open(), view);
    Run(0.5f);
    EXPECT_TRUE(view->IsActive());
    EXPECT_EQ(view->Place().LocalScale(), Vector3(1, 1, 1));
}

TEST_F(ClientServices, SevenAwardsStandInTwoRows) {
    auto items = std::make_shared<std::vector<AwardMgr::ItemInfor>>();
    for (int i = 1; i <= 7; ++i) items->push_back({"奖品" + std::to_string(i), "item_2001", i, 2001});
    AwardMgr::instance()->Init(items, {});
    Run(1.5f);
    Ref<SceneObject> rows = Part(AwardMgr::viewName, "LayoutView");
    ASSERT_TRUE(rows);
    ASSERT_EQ(rows->Place().ChildCount(), 2);
    EXPECT_EQ(rows->Place().Child(0).ChildCount(), 4);
    EXPECT_EQ(rows->Place().Child(1).ChildCount(), 3);
    AwardMgr::instance()->OnClick();
    Run(0.1f);
    EXPECT_FALSE(views().GetUI(AwardMgr::viewName));
    EXPECT_TRUE(items->empty());
}

TEST_F(ClientServices, AwardsThatASceneChangeCallsOffAreNotAmongTheNext) {
    AwardMgr::instance()->LuaInit("奖品", 1, "item_2001");
    AwardMgr::instance()->ShowUIAfterLuaInit();
    views().DestroyAllUI();
    EXPECT_EQ(AwardMgr::instance()->TotalItemNum(), 0);
}

TEST_F(ClientServices, LogoutForgetsTheCarsOfThePlayer) {
    GarageSystem::instance()->InitCarList();
    GarageSystem::carNewGainPropList = GarageSystem::carAllPropList;
    LoadingMode::instance()->OnUnregistAccount();
    EXPECT_EQ(GarageSystem::carAllPropList.size(), ExcelData::Instance()->carDataDic.Count());
    EXPECT_TRUE(GarageSystem::carNewGainPropList.empty());
    EXPECT_TRUE(GarageSystem::instance()->NeedShowSignUI);
}

TEST_F(ClientServices, TestScriptsPressThroughOpenViews) {
    Ref<SceneObject> panel = SceneObject::CreateRect("ShopPanel", &views().panelLayer()->Place());
    Ref<SceneObject> button = SceneObject::CreateRect("Buy", &panel->Place());
    int presses = 0;
    button->AddComponent<Button>().onClick.Add([&] { ++presses; });
    std::string press =
        "local layer = UIManager.instance.panelLayer.transform "
        "local found = AutoTestManager.FindNode(layer, 'ShopPanel/Buy') "
        "if found then AutoTestManager.TriggerNode(found) end "
        "return found and AutoTestManager.ParentPanel(layer, 'ShopPanel/Buy').object.name or 'none'";
    EXPECT_EQ(Lua(press), "ShopPanel");
    EXPECT_EQ(presses, 1);
    panel->SetActive(false);
    EXPECT_EQ(Lua(press), "none");
    EXPECT_EQ(presses, 1);
}

/// Drawn for real.
struct ViewPictures : GameViews {
    ViewPictures() : GameViews(true) {}
    static SceneObject& Add(const char* shader, Transform* parent, float x) {
        SceneObject& part = *SceneObject::Create(shader, parent);
        part.AddComponent<MeshHolder>().mesh = MakeBox();
        part.AddComponent<MeshRenderer>().SetSharedMaterial(Material::Make(shader));
        part.GetComponent<MeshRenderer>()->sharedMaterials[0]->SetMainColor({0.4f, 0.5f, 0.6f, 0.4f});
        part.Place().SetLocalPosition({x, 0, 6});
        return part;
    }
};

TEST_F(ViewPictures, TheBackgroundShowsThroughGlassButNotThroughTheBody) {
    Ref<SceneObject> model = SceneObject::Create("Model");
    SceneObject& body = Add("Unlit/Texture", &model->Place(), -1);
    SceneObject& glass = Add("Unlit/Transparent", &model->Place(), 1);
    glass.SetLayer(GameConfig::LayerCarBody);
    auto picture = views().RenderGameObject(model.Get(), "model", 128, 128);
    auto alphaAt = [&](int x, int y) { return int(picture->ReadBack()->Pixels()[y * 128 + x].a); };
    EXPECT_EQ(alphaAt(42, 64), 255);
    EXPECT_GT(alphaAt(88, 64), 30);
    EXPECT_LT(alphaAt(88, 64), 220);
    EXPECT_EQ(alphaAt(64, 10), 0);
    EXPECT_EQ(body.Layer(), 0);
    EXPECT_EQ(glass.Layer(), GameConfig::LayerCarBody);
    EXPECT_EQ(views().RenderGameObject(model.Get(), "model", 128, 128), picture);
    EXPECT_NE(views().RenderGameObject(model.Get(), "model", 128, 64), picture);
    views().ReleaseRenderTexture("model");
}

TEST_F(ViewPictures, AClosedViewLeavesNoTraceWhereNoSceneIsDrawn) {
    std::string file = std::filesystem::temp_directory_path() / ("views_" + std::to_string(getpid()) + ".png");
    auto picture = [&] {
        Run(0.1f);
        Engine::TakePicture(file);
        Run(0.1f);
        std::stringstream bytes;
        bytes << std::ifstream(file).rdbuf();
        return bytes.str();
    };
    std::string before = picture();
    views().ShowUINoAsync("SettingPanel", "ui/setting", GameLayer::PANEL, true);
    std::string shown = picture();
    views().DestroyUI("SettingPanel");
    EXPECT_NE(shown, before);
    EXPECT_EQ(picture(), before);
    std::filesystem::remove(file);
}

/// A race without cars, on a machine that takes as long for a frame as the test says.
TEST(ProfilingLog, CountsSlowFramesOfARaceAfterTheFirstLoading) {
    auto folder = std::filesystem::temp_directory_path() / ("profiling_" + std::to_string(getpid()));
    Engine::Start({.dataFolder = folder, .isHeadless = true, .hasGraphics = false});
    RegisterGameClasses();
    SceneObject::Create("GameMain")->AddComponent<GameConfig>().CollectCrashDump = false;
    ProfileCollector::Destory();  // it may know of an earlier race
    ProfileCollector& log = *ProfileCollector::Instance();
    log.Start();
    auto frame = [&](int milliseconds) {
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
        Engine::RunFrame();
        log.Update();
    };
    auto race = RaceMode::instance()->CreateRaceController(RaceType::eRacing);
    race->SetCurrentRaceStatus(RaceStatus::eRaceOver);
    frame(0);
    EXPECT_EQ(log.MinFps(), -1) << "nothing was loaded yet";
    log.WriteLogOnStartLoading("start", "Race_Ring01");
    log.WriteLogOnStepLoading("step");
    log.WriteLogOnStopLoading("stop");
    frame(125);
    frame(60);
    EXPECT_EQ(log.Lower10Count(), 1);
    EXPECT_EQ(log.Lower24Count(), 2);
    EXPECT_LE(log.MinFps(), 8);
    log.WriteLogOnStartLoading("start", "Scene_Garage02");

    std::stringstream text;
    text << std::ifstream(folder / "ProfileData.txt").rdbuf();
    for (const char* part : {"设备信息：", "锁帧帧数 = 60", "[开始加载 = \"Race_Ring01\"]", "step - 耗时(", "总耗时(",
                             "[统计帧数 = 2]", "[低于10FPS的数量 = 1] [低于24FPS的数量 = 2]"})
        EXPECT_NE(text.str().find(part), std::string::npos) << part;
    Engine::Stop();
    RaceMode::Destory();
    ProfileCollector::Destory();
    std::filesystem::remove_all(folder);
}

}  // namespace

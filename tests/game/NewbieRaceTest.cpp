// The newbie race on the shipped content, without a server.
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "game/core/SceneChange.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SettingSystem.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/NoobGuideView.h"
#include "tests/game/RaceGame.h"

namespace {

constexpr int newbieStage = 18001;

struct NewbieRace : RaceGame {
    NewbieRace() {
        RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); });
        LoadingSceneMode::LoadScene(DravikSceneConfig::GARAGE_02);
        RunUntil(60, IsHallOpen);
    }

    static Ref<NoobGuideView> View() {
        Ref<SceneObject> view = UIManager::instance()->GetUI("NoobGuideView");
        return view ? view->GetComponent<NoobGuideView>() : nullptr;
    }
    static bool IsPanelShown(const char* panel) { return View() && hud::IsShown(hud::Find(View()->Owner(), panel)); }
};

}  // namespace

TEST_F(NewbieRace, WhoDoesWhatIsAskedArrivesAlsoWithoutAnAnswerAndWithLessonsMissing) {
    NoobGuideModule& guide = *NoobGuideModule::instance();
    guide.EnterNoobGuide();
    ASSERT_TRUE(RunUntil(60, [] { return IsPanelShown("Choose_Operation"); }));
    RunUntil(0.5f, [] { return false; });  // it comes to rest on its wheels
    Vector3 start = Race()->carObject->Place().Position();
    RunUntil(1, [] { return false; });
    EXPECT_EQ(Race()->carObject->Place().Position(), start);

    guide.SetPrePostGuide("1;2;3;998", "13;999");
    View()->SetOperation();
    for (Key key : {Key::A, Key::D, Key::N, Key::Space}) Input::InjectKey(key, true);
    ASSERT_TRUE(RunUntil(120, [] { return IsPanelShown("Choose_Camera"); }));
    View()->FinishSetCamera();
    EXPECT_TRUE(RunUntil(30, IsHallOpen));
}

TEST_F(NewbieRace, TheBackKeyShowsAWayOutAlsoBehindADialogue) {
    NoobGuideModule::instance()->EnterNoobGuide();
    ASSERT_TRUE(RunUntil(60, [] { return !NoobGuideModule::instance()->run.m_curOnOperation.empty(); }));
    View()->SetOperation();
    ASSERT_TRUE(RunUntil(30, [] { return IsPanelShown("ClickNFinishGuide"); }));
    Input::InjectKey(Key::Back, true);
    auto settings = [] { return UIManager::instance()->GetUI("SettingPanel"); };
    ASSERT_TRUE(RunUntil(5, [&] { return !!settings(); }));
    settings()->GetComponent<SettingSystem>()->LeaveGame();
    EXPECT_TRUE(RunUntil(30, IsHallOpen));
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(NewbieRace, WhoLogsOutBeforeTheGarageComesStaysAtTheLogin) {
    NoobGuideModule::instance()->FinishSetCamera();
    LoadingMode::instance()->BackToLoginScene();
    EXPECT_FALSE(RunUntil(8, [] { return GameMode::Current() != LoadingMode::instance(); }));
}

TEST_F(NewbieRace, WithoutADriveItLeadsToTheGarage) {
    for (const char* record : {"missing", "../NewbieDrive", "Race_Ring01_minimap"}) {
        ExcelData::Instance()->stageDataDic.Find(newbieStage)->m_RecordName = record;
        NoobGuideModule::instance()->EnterNoobGuide();
        ASSERT_TRUE(RunUntil(60, [] { return !IsHallOpen(); }));
        EXPECT_TRUE(RunUntil(60, IsHallOpen)) << record;
    }
}

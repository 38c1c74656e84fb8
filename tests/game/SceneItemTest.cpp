#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/start/GameManager.h"
#include "game/track/ItemBase.h"
#include "game/track/ItemManager.h"
#include "game/track/LevelManager.h"
#include "tests/game/LuaGame.h"

/// The boost strip of the shipped tracks, with its script, through two races on the same track.
TEST_F(LuaGame, ABoostWakesAgainAndAgain) {
    Bundle::Write(
        folder / "bundles/levels",
        {{"Int_boost01.json",
          "{ \"layer\": \"SceneItem\", \"components\": [ { \"type\": \"BoxCollider\", \"isTrigger\": true } ] }"}});
    SceneObject& main = *SceneObject::Create("GameMain");
    main.AddComponent<GameConfig>().CollectCrashDump = false;
    main.AddComponent<GameManager>();
    LevelManager& level = SceneObject::Create("Level")->AddComponent<LevelManager>();
    level.objPoints = {&SceneObject::Create("Item1", &level.Place())->Place(),
                       &SceneObject::Create("Item2", &level.Place())->Place()};
    level.lstObjs = {{1, "Int_boost01"}, {2, "Missing"}, {7, "Int_boost01"}};
    BaseCar& car = SceneObject::Create("Car")->AddComponent<BaseCar>();
    car.SetEnabled(false);
    LuaManager::Require("game/SceneItem");  // the race mode does
    auto touch = [&](CAR_TYPE kind) {
        car.carType = kind;
        ItemManager::ActiveItem(level.itemMgr->items[0]->Owner(), car.Owner());
    };

    for (int race = 0; race < 2; ++race) {
        GameManager::Instance()->StartRoutine(level.itemMgr->setItemList(&level, level.lstObjs));
        for (int i = 0; i < 10; ++i) Engine::RunFrame();
        ASSERT_EQ(level.itemMgr->items.size(), 1u) << race;  // what is missing keeps nobody waiting
        level.itemMgr->InitItems();
        ItemBase& boost = *level.itemMgr->items[0];
        EXPECT_TRUE(boost.isReady());

        touch(CAR_TYPE::NpcCar);
        touch(CAR_TYPE::UNKOWN);
        EXPECT_TRUE(boost.isReady());
        touch(CAR_TYPE::Local);
        EXPECT_FALSE(boost.isReady());
        double asleepSince = Time::GameTime();
        while (!boost.isReady() && Time::GameTime() < asleepSince + 10) Engine::RunFrame();
        EXPECT_NEAR(Time::GameTime() - asleepSince, 3, 0.05);
        level.itemMgr->ClearItems();
        EXPECT_TRUE(level.itemMgr->items.empty());
    }
}

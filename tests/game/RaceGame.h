// Races on the shipped content, started as the program itself starts them.
#pragma once

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/scene/Scenes.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameClasses.h"
#include "game/core/GlobalStrings.h"
#include "game/login/LoadingMode.h"
#include "game/login/LoadingSceneMode.h"
#include "game/race/DirectRace.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/RecordModel.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

class RaceGame : public testing::Test {
protected:
    explicit RaceGame(bool isDrivenByItself = true) {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        Scenes::Load(DravikSceneConfig::LOADER);
        DirectRace::Begin({.track = "Race_Ring01", .isDrivenByItself = isDrivenByItself, .laps = 1});
    }
    ~RaceGame() override {
        Engine::Stop();
        LuaManager::Destory();
        UIManager::Destory();
        RaceMode::Destory();
        LoadingMode::Destory();
        LoadingSceneMode::Destory();
        RecordModel::Destory();
    }

    static RaceBase* Race() { return RaceMode::instance()->RaceController().get(); }
    static bool IsIn(RaceStatus status) { return Race() && Race()->CurrentRaceStatus() == status; }
    /// Runs frames until it is so; false when that takes more than the given seconds of game time.
    template <class Test>
    static bool RunUntil(float seconds, Test test) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            if (test()) return true;
            Engine::RunFrame();
        }
        return test();
    }
};

class KeyboardRace : public RaceGame {
protected:
    KeyboardRace() : RaceGame(false) {}
};

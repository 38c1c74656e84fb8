// A whole race on the shipped content, started like the program starts it.
#pragma once

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/scene/Scenes.h"
#include "game/cars/BaseCar.h"
#include "game/cars/RecordModel.h"
#include "game/core/GameClasses.h"
#include "game/core/GlobalStrings.h"
#include "game/garage/GarageSystem.h"
#include "game/login/LoadingMode.h"
#include "game/login/LoadingSceneMode.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/services/ProfileCollector.h"
#include "game/start/DirectRace.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

/// Every manager goes with the engine, so that the next test starts afresh.
inline void EndGame() {
    Engine::Stop();
    GarageSystem::CarType = 0;
    DestroyAllSingletons();
}

class RaceGame : public testing::Test {
protected:
    explicit RaceGame(bool isDrivenByItself = true, float (*frameLength)(int) = nullptr) {
        Engine::Start(
            {.isHeadless = true, .isConstantStep = true, .frameLength = frameLength, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        Scenes::Load(DravikSceneConfig::LOADER);
        DirectRace::Begin({.track = "Race_Ring01", .isDrivenByItself = isDrivenByItself, .laps = 1});
    }
    ~RaceGame() override {
        Log::RemoveListener(listener);
        EndGame();
    }

    bool HasSaid(const std::string& text) const { return said.find(text) != std::string::npos; }
    static bool IsHallOpen() {
        return UIManager::instance()->GetUI("MainHallPanel") && !GarageSystem::instance()->IsCurCarLoading();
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

    std::string said;  ///< everything that was logged
    int listener =
        Log::AddListener([this](const std::string& text, const std::string&, LogKind) { said += text + "\n"; });
};

class KeyboardRace : public RaceGame {
protected:
    KeyboardRace() : RaceGame(false) {}
};

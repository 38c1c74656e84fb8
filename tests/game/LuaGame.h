// A running client for tests of scripts: the engine, the shipped script bundle packed for it, and the scripts started.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/Engine.h"
#include "engine/assets/Bundle.h"
#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/ui/LuaManager.h"

// Everything is up when this constructor ends, so a derived fixture can run scripts in its own
// constructor, and its destructor still finds the engine and the scripts running.
class LuaGame : public testing::Test {
protected:
    LuaGame() {
        // The process id keeps test processes that run side by side out of each other's folder.
        folder = std::filesystem::temp_directory_path() / ("lua_game_" + std::to_string(getpid()));
        std::vector<std::pair<std::string, std::string>> files;
        // The path is relative, so the tests have to be started from the directory that holds
        // `content`.
        for (auto& file : std::filesystem::directory_iterator("content/bundles/lua/lua_game")) {
            std::stringstream text;
            text << std::ifstream(file.path()).rdbuf();
            files.emplace_back(file.path().filename().string(), text.str());
        }
        Bundle::Write(folder / "bundles/lua/lua_game", files);

        EngineSettings settings;
        settings.contentFolder = folder;
        // A constant step lets tests count frames in place of waiting for real time.
        settings.isHeadless = settings.isConstantStep = true;
        settings.hasGraphics = false;
        settings.seed = 1;
        Engine::Start(settings);
        RegisterGameClasses();
        // Added before Init, so that what the scripts log while starting is kept too. It captures
        // this object and has to be removed before the object goes.
        listener =
            Log::AddListener([this](const std::string& text, const std::string&, LogKind) { log += text + "\n"; });
        Manager().Init();
    }
    ~LuaGame() override {
        Engine::Stop();
        LuaManager::Destory();
        Log::RemoveListener(listener);
        std::filesystem::remove_all(folder);
    }
    static LuaManager& Manager() { return *LuaManager::instance(); }
    /// The first result as text.
    static std::string Run(const std::string& text) {
        auto results = Manager().DoString(text);
        return results.empty() ? "" : Convert<std::string>::From(results.front(), nullptr);
    }
    /// What scripts wrote into the global `heard` since the last call.
    static std::string Heard() { return Run("local said = heard heard = '' return said"); }

    std::filesystem::path folder;
    std::string log;
    int listener;
};

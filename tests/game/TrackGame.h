// Tracks made in memory and loaded as a race would, for tests of whatever drives on them.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Files.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/start/GameManager.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "game/track/WayPointManager.h"
#include "tools/track/TrackMaker.h"

inline std::string ReadContent(const std::string& path) { return Files::Read("content/" + path).value_or(""); }

class TrackGame : public testing::Test {
protected:
    TrackGame() {
        folder = std::filesystem::temp_directory_path() / ("track_" + std::to_string(getpid()));
        std::vector<std::pair<std::string, std::string>> builtIn;
        for (const char* place : {"track", "surfaces"})
            for (auto& file : std::filesystem::directory_iterator("content/builtin/" + std::string(place))) {
                std::string name = std::string(place) + "/" + file.path().filename().string();
                builtIn.emplace_back(name, ReadContent("builtin/" + name));
            }
        builtIn.emplace_back("shaders/Track/Road.shader", ReadContent("builtin/shaders/Track/Road.shader"));
        Bundle::Write(folder / "builtin", builtIn);

        EngineSettings settings;
        settings.contentFolder = folder;
        settings.isHeadless = settings.isConstantStep = true;
        settings.hasGraphics = false;
        settings.seed = 1;
        Engine::Start(settings);
        RegisterGameClasses();
        GameConfig::InitLayers();
        listener = Log::AddListener([this](const std::string& text, const std::string&, LogKind kind) {
            if (kind != LogKind::Info) log += text + "\n";
        });
    }
    ~TrackGame() override {
        Engine::Stop();
        Log::RemoveListener(listener);
        std::filesystem::remove_all(folder);
    }

    /// With models there are woods and houses as well, which takes longer.
    static std::vector<PackedFile> Make(const std::string& text, const std::string& modelFolder = "") {
        return track::MakeTrack(
            "scenes/test", text, [](const std::string& name) { return name != "FinishFlag"; }, modelFolder);
    }
    /// Makes the track, loads its scene and puts its level there.
    void Load(const std::string& text, const std::string& scene = "Test", const std::string& modelFolder = "") {
        std::string bundle = "scenes/" + ToLower(scene);
        std::vector<std::pair<std::string, std::string>> files;
        for (PackedFile& file : Make(text, modelFolder)) files.emplace_back(file.name, std::move(file.bytes));
        Bundle::Write(folder / "bundles" / bundle, files);
        auto load = Scenes::Load(scene);
        while (load && !load->IsDone()) Engine::RunFrame();
        level = Assets::Load<Template>(bundle, "LevelManager")->Instantiate()->GetComponent<LevelManager>();
        const char* name =
            level->reversed ? WayPointManager::wayPointManagerNameReversed : WayPointManager::wayPointManagerName;
        graph = SceneObject::Find(name)->GetComponent<WayPointManager>();
        if (level->reversed) SceneObject::Find(WayPointManager::wayPointManagerName)->SetActive(false);
        graph->SetLevelInfo(level.Get());
    }

    std::filesystem::path folder;
    std::string log;
    int listener;
    Ref<WayPointManager> graph;
    Ref<LevelManager> level;
};

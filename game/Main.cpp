// The program: reads its command line, starts the engine and runs frames until somebody ends it.
#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/Engine.h"
#include "engine/base/Language.h"
#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/core/GlobalStrings.h"
#include "game/garage/ShotPhoto.h"
#include "game/login/LoadingMode.h"
#include "game/start/AssetPicture.h"
#include "game/start/CommandLine.h"
#include "game/start/DirectRace.h"
#include "game/start/Walk.h"
#include "game/tables/Phrasebook.h"

using namespace engine;

/// "en", "zh", or none for the one that the start scene configures.
static void UseLanguage(const std::string& chosen) {
    if (!chosen.empty()) GameConfig::S_Language = chosen == "en" ? LanguageType::EN : LanguageType::CN;
    if (GameConfig::S_Language != LanguageType::EN) return;
    Language::wording = [](const std::string& text) { return Phrasebook::Say(text); };
    Language::ending = "_en";
}

int main(int count, char** arguments) {
    std::string problem;
    auto line = CommandLine::Parse(count, arguments, problem);
    if (!line) {
        std::fputs(problem.empty() ? CommandLine::Help() : (problem + "\n").c_str(), problem.empty() ? stdout : stderr);
        return problem.empty() ? 0 : 2;
    }

    EngineSettings settings;
    settings.title = "Dravik";
    bool isPictureOnly = !line->drawAsset.empty();
    settings.isHeadless = line->isHeadless || isPictureOnly;
    settings.isConstantStep = line->isFast || isPictureOnly;
    settings.seed = line->seed;
    settings.player = line->player;
    if (!line->isVerbose && !settings.isConstantStep) settings.logFile = "log.txt";
    if (line->width) settings.width = line->width, settings.height = line->height;
    Engine::Start(settings);
    RegisterGameClasses();
    if (isPictureOnly) {
        UseLanguage(line->language);
        bool isDrawn = DrawAssetPicture(line->drawAsset, line->drawFile);
        Engine::Stop();
        return isDrawn ? Engine::ExitCode() : 1;
    }

    if (line->isFresh) {
        LoadingMode::ResetLoginInfo();
        ShotPhoto::ForgetAll();  // the next player has the same number
    }
    Scenes::Loaded().Add([chosen = line->language](Scene&) { UseLanguage(chosen); });
    if (!Scenes::Load(DravikSceneConfig::LOADER)) return 1;
    bool isWalk = !line->walk.empty();
    if (line->IsRace())
        DirectRace::Begin({line->raceScene, line->isDrivenByItself, line->laps, line->car, line->recordFile,
                           line->isFast && !isWalk, line->isFast && !isWalk && line->seconds <= 0});
    if (isWalk) Walk::Begin(line->walk, line->isDrivenByItself, line->laps);
    LoadingMode::directoryPort = line->serverPort;
    size_t nextShot = 0;
    do {
        if (nextShot < line->shots.size() && Time::GameTime() >= line->shots[nextShot].seconds)
            Engine::TakePicture(line->shots[nextShot++].file);
        if (line->seconds > 0 && Time::GameTime() >= line->seconds) Engine::Quit();
        // Time in a fast run must not fly past what a server needs for its answer.
        if (line->isFast && !line->IsRace()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    } while (Engine::RunFrame());
    for (; nextShot < line->shots.size(); ++nextShot) {
        Log::TellPlayer("the run ended before the moment of the picture " + line->shots[nextShot].file);
        Engine::NoteFailure();
    }
    Engine::Stop();
    return Engine::ExitCode();
}

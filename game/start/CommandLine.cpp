#include "game/start/CommandLine.h"

#include <algorithm>
#include <cctype>
#include <functional>

#include "engine/base/Text.h"

using namespace engine;

namespace {
bool IsPlain(char letter) { return std::isalnum(uint8_t(letter)) || letter == '-' || letter == '_'; }
}  // namespace

bool CommandLine::IsRace() const {
    if (!walk.empty()) return !raceScene.empty();  // a walk starts at the login unless it names a track
    return !raceScene.empty() || isDrivenByItself || isFast || laps > 0 || car > 0 || seconds > 0 || !shots.empty() ||
           !recordFile.empty();
}

const char* CommandLine::Help() {
    return "usage: play [options]\n"
           "Without options: to the login, on the practice server of this machine.\n"
           "  --player NAME           as somebody else, with data of his own\n"
           "  --server PORT           of another login directory on this machine\n"
           "  --fresh                 forget all accounts and who played last\n"
           "  --language en|zh        what the game speaks\n"
           "  --run FILE.lua          walk through the game as this script says\n"
           "Straight into a race, without a server:\n"
           "  --race SCENE            race on this track\n"
           "  --laps N                how many laps\n"
           "  --auto                  your car drives itself\n"
           "  --car ID                drive this car of the car table\n"
           "  --record FILE.txt       race alone, and keep your drive as a record\n"
           "  --headless              no window; pictures can still be taken\n"
           "  --fast                  as fast as the machine can, always in steps of 1/60 s\n"
           "  --seed N                the same race every time, together with --fast\n"
           "  --for SECONDS           end after this much game time\n"
           "  --shot SECONDS:FILE.png take a picture at this moment; may be repeated\n"
           "  --draw ASSET FILE.png   draw a view, car or scene to a picture and end\n"
           "  --size WxH              size of the picture\n"
           "  --verbose               the whole log here instead of in the data folder; --fast does the same\n"
           "  --help                  this text\n";
}

std::optional<CommandLine> CommandLine::Parse(int count, const char* const* arguments, std::string& problem) {
    CommandLine line;
    problem.clear();
    int at = 1;
    auto fail = [&](std::string text) {
        problem = std::move(text);
        return std::nullopt;
    };
    while (at < count) {
        std::string option = arguments[at++];
        auto next = [&]() -> std::string { return at < count ? arguments[at++] : ""; };
        auto isPicture = [](const std::string& file) { return file.size() > 4 && file.ends_with(".png"); };

        if (option == "--help") return std::nullopt;
        if (option == "--headless") {
            line.isHeadless = true;
        } else if (option == "--fast") {
            line.isFast = true;
        } else if (option == "--verbose") {
            line.isVerbose = true;
        } else if (option == "--auto") {
            line.isDrivenByItself = true;
        } else if (option == "--seed") {
            auto seed = ParseInt(next());
            if (!seed || *seed < 0) return fail("--seed wants a whole number");
            line.seed = uint64_t(*seed);
        } else if (option == "--for") {
            auto seconds = ParseNumber(next());
            if (!seconds || !(*seconds > 0)) return fail("--for wants a number of seconds");
            line.seconds = float(*seconds);
        } else if (option == "--laps") {
            auto laps = ParseInt(next());
            if (!laps || *laps < 1 || *laps > 99) return fail("--laps wants a number from 1 to 99");
            line.laps = int(*laps);
        } else if (option == "--car") {
            auto car = ParseInt(next());
            if (!car || *car < 1 || *car > INT32_MAX) return fail("--car wants the id of a car");
            line.car = int(*car);
        } else if (option == "--record") {
            line.recordFile = next();
            if (!line.recordFile.ends_with(".txt")) return fail("--record wants FILE.txt");
        } else if (option == "--race") {
            line.raceScene = next();
            if (line.raceScene.empty() || line.raceScene.starts_with("--"))
                return fail("--race wants the name of a track");
        } else if (option == "--language") {
            line.language = next();
            if (line.language != "en" && line.language != "zh") return fail("--language wants en or zh");
        } else if (option == "--player") {
            line.player = next();
            if (line.player.empty() || !std::all_of(line.player.begin(), line.player.end(), IsPlain))
                return fail("--player wants a name of letters and digits");
        } else if (option == "--server") {
            auto port = ParseInt(next());
            if (!port || *port < 1 || *port > 65535) return fail("--server wants a port");
            line.serverPort = int(*port);
        } else if (option == "--fresh") {
            line.isFresh = true;
        } else if (option == "--run") {
            line.walk = next();
            if (!line.walk.ends_with(".lua")) return fail("--run wants a script");
        } else if (option == "--size") {
            auto parts = Split(next(), 'x');
            auto width = ParseInt(parts[0]), height = ParseInt(parts.size() == 2 ? parts[1] : "");
            if (!width || !height || *width < 64 || *height < 64 || *width > 8192 || *height > 8192)
                return fail("--size wants WIDTHxHEIGHT, such as 1280x720");
            line.width = int(*width), line.height = int(*height);
        } else if (option == "--shot") {
            std::string shot = next();
            size_t colon = shot.find(':');
            auto seconds = ParseNumber(shot.substr(0, colon));
            if (colon == std::string::npos || !seconds || *seconds < 0 || !isPicture(shot.substr(colon + 1)))
                return fail("--shot wants SECONDS:FILE.png");
            line.shots.push_back({float(*seconds), shot.substr(colon + 1)});
        } else if (option == "--draw") {
            line.drawAsset = next();
            line.drawFile = next();
            if (line.drawAsset.empty() || !isPicture(line.drawFile)) return fail("--draw wants ASSET FILE.png");
        } else {
            return fail("unknown option " + option + "; --help lists them");
        }
    }
    std::stable_sort(line.shots.begin(), line.shots.end(),
                     [](const Shot& a, const Shot& b) { return a.seconds < b.seconds; });
    return line;
}

// What the program was asked for on its command line.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct CommandLine {
    struct Shot {
        float seconds;  ///< of game time
        std::string file;
    };

    bool isHeadless = false;    ///< no window, real pictures
    bool isFast = false;        ///< constant step, as fast as it can, drawing only asked-for pictures
    bool isVerbose = false;     ///< the whole log on the terminal
    uint64_t seed = 0;          ///< 0: from the clock
    float seconds = 0;          ///< of game time until the program ends; 0: until the player ends it
    int width = 0, height = 0;  ///< 0: as large as the machine draws smoothly
    std::vector<Shot> shots;
    std::string drawAsset, drawFile;  ///< draws a view, template or scene to a picture, then ends

    std::string walk;      ///< a script that plays instead of somebody
    std::string player;    ///< whose data; empty: the usual one's
    std::string language;  ///< "en" or "zh"; empty: as the start scene configures it
    int serverPort = 0;    ///< of the login directory; 0: as it is built in
    bool isFresh = false;  ///< nobody has ever logged in here
    bool IsRace() const;   ///< straight into a race, without a server

    std::string raceScene;  ///< the track to race on; empty: the first one
    bool isDrivenByItself = false;
    int laps = 0;            ///< 0: as the track says
    int car = 0;             ///< 0: the first one of the garage
    std::string recordFile;  ///< the drive is kept here

    /// Wrong use gives nothing and one line in `problem`; "--help" gives nothing and an empty `problem`.
    static std::optional<CommandLine> Parse(int count, const char* const* arguments, std::string& problem);
    static const char* Help();
};

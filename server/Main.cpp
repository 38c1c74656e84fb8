// The practice server: ./practice_server --help

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "server/PracticeServer.h"

namespace {

constexpr const char* help = R"(Plays the game's servers for everybody on this machine.

  --port N       of the login directory, 9701 when left out. Who plays keeps a connection to it open: the server ends
                 by itself some seconds after the last one
  --content DIR  the game's content folder, for its tables; "content" when left out
  --data DIR     where the accounts are kept; the user's data folder when left out
  --salt TEXT    what login requests must be signed with; not looked at when left out
  --skip-guides  new players have driven the newbie race and seen the menus
  --fresh        deletes all accounts first
  --line D,J,L   the datagrams of races take D ms, J more or less, and L percent of them get lost
)";

// Counted only once somebody has connected to the presence door and left, so a server that nobody
// has joined yet goes on.
constexpr double stayAlone = 10;  ///< s

std::string UsualDataFolder() {
    // Only absolute paths count. With neither variable the result is empty, and accounts are kept
    // in memory alone.
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    if (data && *data == '/') return std::string(data) + "/Dravik server";
    return home && *home == '/' ? std::string(home) + "/.local/share/Dravik server" : "";
}

Line ReadLine(const char* text) {
    Line line;
    float percent = 0;
    // Reading stops at the first part that doesn't fit: "80,20,5" gives 80 ms, 20 ms and a loss of
    // 0.05, while "80" leaves jitter as it was and loss at 0.
    std::sscanf(text, "%d,%d,%f", &line.delay, &line.jitter, &percent);
    line.loss = percent / 100;
    return line;
}

// A signal's handler may do little more than set such a flag; the loop in main looks at it about
// every 200 ms.
volatile std::sig_atomic_t hasToEnd = 0;

}  // namespace

int main(int count, char** arguments) {
    ServerSettings settings{.contentFolder = "content", .dataFolder = UsualDataFolder(), .isTalkative = true};
    int port = 9701;
    bool isFresh = false;
    for (int i = 1; i < count; ++i) {
        std::string option = arguments[i];
        // An option whose value is missing matches none of the branches below and ends with the
        // help text and code 2.
        bool hasValue = i + 1 < count;
        if (option == "--port" && hasValue) port = std::atoi(arguments[++i]);
        else if (option == "--content" && hasValue) settings.contentFolder = arguments[++i];
        else if (option == "--data" && hasValue) settings.dataFolder = arguments[++i];
        else if (option == "--salt" && hasValue) settings.salt = arguments[++i];
        else if (option == "--skip-guides") settings.skipsGuides = true;
        else if (option == "--fresh") isFresh = true;
        else if (option == "--line" && hasValue) settings.line = ReadLine(arguments[++i]);
        else return std::fputs(help, option == "--help" ? stdout : stderr), option == "--help" ? 0 : 2;
    }
    // One takes datagrams, the other connections. Any free port is for tests, which need no presence.
    settings.ports = {{Door::Directory, port}, {Door::Presence, port}};
    // Checked before --fresh is carried out, so that a wrong content folder doesn't cost the
    // accounts.
    if (Tables(settings.contentFolder).Rows("carData").empty()) {  // every car would stand still
        std::fprintf(stderr, "There are no tables in %s; --content names the game's folder\n",
                     settings.contentFolder.c_str());
        return 1;
    }
    // Has to come before the server is made, which loads the accounts that are there.
    if (isFresh) Accounts::DeleteAll(settings.dataFolder);
    std::signal(SIGINT, [](int) { hasToEnd = 1; });
    std::signal(SIGTERM, [](int) { hasToEnd = 1; });
    try {
        // Its destructor joins the thread at the end of this block; a failure to start lands in
        // the catch.
        PracticeServer server(settings);
        std::printf("The login directory answers on 127.0.0.1:%d\n", server.Port(Door::Directory));
        // A program that reads the output through a pipe would otherwise get the line late, as
        // stdout is buffered there.
        std::fflush(stdout);
        while (!hasToEnd && server.TimeAlone() < stayAlone) std::this_thread::sleep_for(std::chrono::milliseconds(200));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}

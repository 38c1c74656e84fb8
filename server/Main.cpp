// The practice server: ./practice_server --help

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "server/PracticeServer.h"

namespace {

constexpr const char* help = R"(Plays the game's servers for one player on this machine.

  --port N       the login directory's datagram port, 9701 when left out
  --content DIR  the game's content folder, whose cars the player gets; "content" when left out
  --salt TEXT    what login requests must be signed with; not looked at when left out
  --new-player   the player has no character yet
)";

volatile std::sig_atomic_t hasToEnd = 0;

}  // namespace

int main(int count, char** arguments) {
    ServerSettings settings{.ports = {{Door::Directory, 9701}}, .contentFolder = "content", .isTalkative = true};
    for (int i = 1; i < count; ++i) {
        std::string option = arguments[i];
        bool hasValue = i + 1 < count;
        if (option == "--port" && hasValue) settings.ports[Door::Directory] = std::atoi(arguments[++i]);
        else if (option == "--content" && hasValue) settings.contentFolder = arguments[++i];
        else if (option == "--salt" && hasValue) settings.salt = arguments[++i];
        else if (option == "--new-player") settings.hasCharacter = false;
        else return std::fputs(help, option == "--help" ? stdout : stderr), option == "--help" ? 0 : 2;
    }
    std::signal(SIGINT, [](int) { hasToEnd = 1; });
    std::signal(SIGTERM, [](int) { hasToEnd = 1; });
    try {
        PracticeServer server(settings);
        std::printf("The login directory answers on 127.0.0.1:%d\n", server.Port(Door::Directory));
        std::fflush(stdout);
        while (!hasToEnd) std::this_thread::sleep_for(std::chrono::milliseconds(200));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}

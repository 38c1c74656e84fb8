// Where players meet. Both last as long as somebody is in them: a session keeps its own one alive and leaves it at its end.
#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

class Session;

/// One opens it, the others find it; all wait for the owner to start the race.
struct Room {
    struct Place {
        Session* who = nullptr;  ///< null while it is free
        bool isReady = false;
    };
    std::string id;
    std::string password;  ///< empty: everybody may come in
    uint32_t method = 1, map = 1;
    Session* owner = nullptr;
    std::array<Place, 6> places;
};

/// Strangers who wait for each other, and then say whether they come.
struct Match {
    struct Member {
        Session* who;
        bool isComing = false;
    };
    std::vector<Member> members;
    bool isOffered = false;  ///< nobody joins any more
    std::chrono::steady_clock::time_point deadline;
};

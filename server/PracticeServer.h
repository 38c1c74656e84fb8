// The servers of the game in one small program, on this machine only: for playing without the real ones, and for tests.
// Each file in server/answers/ declares what one of them answers:
//
//     void AnswerMail(PracticeServer& server) {
//         server.On<MsgMail_GetMailList_Req>(MSG_MAIL_GETMAILLIST_REQ, [&server](auto&) { server.Send(...); });
//     }
#pragma once

#include <google/protobuf/message_lite.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "server/Player.h"
#include "server/Race.h"
#include "server/Wire.h"

/// Where a client can knock.
enum class Door { Directory, Login, Gate, BattleGate, Battle, Count };  // Directory and Battle take datagrams

struct ServerSettings {
    std::map<Door, int> ports;  ///< any free one for those left out
    std::string contentFolder;  ///< the game's, for its tables
    std::string salt;           ///< that login requests are signed with; empty: signatures are not looked at
    bool hasCharacter = true;   ///< new accounts need not create one
    bool isTalkative = false;   ///< prints a line for each message that comes in, except pings
    int pingPause = 200;        ///< ms before a ping is answered: its answer brings the next one at once
};

/// One message that came in.
struct Arrival {
    Door door;
    Frame frame;
    double time;  ///< s since the server's start
};

class PracticeServer {
public:
    explicit PracticeServer(ServerSettings settings);
    ~PracticeServer();

    int Port(Door door) const;
    const ServerSettings& Settings() const { return settings; }

    // for the answers
    template <class Message>
    void On(uint32_t id, std::function<void(const Message&)> answer) {
        answers[id] = [answer](const std::string& body) {
            Message message;
            bool isGood = message.ParseFromString(body);
            if (isGood) answer(message);
            return isGood;
        };
    }
    void Send(Door door, uint32_t id, const google::protobuf::MessageLite& message);  ///< to who came last
    void Send(Door door, uint32_t id) { SendBody(door, id, ""); }
    void Later(int milliseconds, std::function<void()> action);
    Player player;  ///< there is one at a time
    Room room;
    Race race;
    bool isInQueue = false;  ///< for a match

    // for tests: spoiling what the server sends
    void HoldBack(uint32_t id);  ///< it never leaves
    void Repeat(uint32_t id, int times);
    void Cut(uint32_t id, size_t bytes);  ///< only so many bytes of its frame leave
    void SplitWrites(size_t bytes);       ///< connections get pieces of at most so many bytes
    void Behave();                        ///< as if none of this had been asked for
    void Open(Door door);
    void Shut(Door door);   ///< refuses who knocks; who is in stays
    void Reset(Door door);  ///< throws everybody out, without a word
    void SendBody(Door door, uint32_t id, const std::string& body);
    void SendBytes(Door door, const std::string& bytes);  ///< as they are

    // for tests: what came in
    int Visits(Door door);  ///< connections so far
    std::vector<Arrival> Arrivals();
    std::optional<Arrival> WaitFor(uint32_t id, int count = 1, int milliseconds = 5000);  ///< the count-th one

private:
    struct Guest {
        Door door;
        Descriptor socket;
        std::string stream;
    };
    struct Spoiling {
        bool isHeldBack = false;
        int times = 1;
        size_t bytes = SIZE_MAX;
    };

    static bool TakesDatagrams(Door door) { return door == Door::Directory || door == Door::Battle; }
    void Run();
    void RunOnce();
    void LetIn(Door door);
    bool Hear(Guest& guest);  ///< false when the guest has left
    void HearDatagram(Door door);
    void Answer(Door door, const Frame& frame);
    void RunDue();
    double Now() const;

    ServerSettings settings;
    std::map<uint32_t, std::function<bool(const std::string& body)>> answers;

    std::recursive_mutex lock;  ///< answers and tests send alike
    std::condition_variable_any hasArrived;
    std::map<Door, Descriptor> doors;
    std::map<Door, int> ports;
    std::map<Door, sockaddr_in> lastSender;  ///< of datagrams
    std::vector<Guest> guests;
    std::map<Door, int> visits;
    std::vector<Arrival> arrivals;
    std::vector<std::pair<double, std::function<void()>>> due;
    std::map<uint32_t, Spoiling> spoilings;
    size_t longestWrite = SIZE_MAX;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::atomic<bool> isRunning = true;
    std::thread thread;
};

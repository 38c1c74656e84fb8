// The servers of the game in one small program, on this machine only: for playing without the real ones, and for tests.
// Each file in server/answers/ declares what one of them answers:
//
//     void AnswerMail(PracticeServer& server) {
//         server.On<MsgMail_GetMailList_Req>(MSG_MAIL_GETMAILLIST_REQ, [](Session& who, auto&) { who.Send(...); });
//         server.OnCall("RequestPrize", [](Session& who, const ScriptCall& call) { who.Answered(call.name, "2001#1"); });
//     }
//
// Everything runs on one thread, the server's own. What an answer changes in a player is stored before the answer leaves.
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
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "server/Accounts.h"
#include "server/ScriptCall.h"
#include "server/Session.h"
#include "server/Tables.h"
#include "server/Wire.h"

/// Where a client can knock.
enum class Door {
    Directory,   ///< datagrams: where the login server is
    Login,       ///< accounts and worlds
    Gate,        ///< everything outside of races
    BattleGate,  ///< an online race
    Battle,      ///< datagrams: how the cars of a race move
    Presence,    ///< says nothing; as long as somebody is here, somebody plays
    Count
};

/// How the datagrams of a race travel from client to client.
struct Line {
    int delay = 0, jitter = 0;  ///< ms; each takes from delay - jitter to delay + jitter
    float loss = 0;             ///< share of those that never arrive
};

struct ServerSettings {
    std::map<Door, int> ports;  ///< any free one for those left out
    std::string contentFolder;  ///< the game's, for its tables
    std::string dataFolder;     ///< of the accounts; empty: they end with the server
    std::string salt;           ///< that login requests are signed with; empty: signatures are not looked at
    bool skipsGuides = false;   ///< new players have finished the newbie race and the guide through the menus
    bool isTalkative = false;   ///< prints a line for each message that comes in, except pings
    int pingPause = 200;        ///< ms before a ping is answered: its answer brings the next one at once
    double patience = 90;       ///< s for which a session waits for a client that lost its gate
    Line line;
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
    double TimeAlone()
        const;  ///< s since the last one who was present left; 0 while somebody is, or before anybody came

    // --- for the answers ---
    /// From clients that have logged in; at the gates, from those who have shown there who they are.
    template <class Message>
    void On(uint32_t id, std::function<void(Session&, const Message&)> answer) {
        Add<Message>(id, answer, false);
    }
    /// From anybody: what leads to the login, and the gates' handshakes.
    template <class Message>
    void OnStranger(uint32_t id, std::function<void(Session&, const Message&)> answer) {
        Add<Message>(id, answer, true);
    }
    void OnCall(const std::string& name, std::function<void(Session&, const ScriptCall&)> answer);
    /// When a client has lost that connection, for whatever reason; its session may wait for it to come back.
    void OnLost(Door door, std::function<void(Session&)> action);
    /// When a session ends: its player has left every room, match and race for good.
    void OnEnd(std::function<void(Session&)> action);
    void Later(int milliseconds, std::function<void()> action);

    /// The login is done: throws out whoever plays with the same account.
    void LogIn(Session& who, std::shared_ptr<Player> player);
    /// The stranger at `door` is the client of `known`: from now on that one hears what comes in there.
    void Admit(Session& stranger, Session& known, Door door);
    void End(Session& who);  ///< and closes its connections
    /// Out of the game, but not out of the login, where he may just be choosing another account.
    void LeaveGame(Session& who);
    bool IsConnected(const Session& who, Door door) const;
    /// For the datagrams of a race; the address that first uses it keeps it.
    uint32_t NewNumber(Session& who);
    void Call(Session& who, const std::string& text);       ///< as if a script of the client had asked
    std::vector<std::shared_ptr<Session>> Players() const;  ///< the sessions that have logged in

    Accounts accounts;
    Tables tables;

    // --- for tests: spoiling what the server sends ---
    void HoldBack(uint32_t id);  ///< it never leaves
    void Repeat(uint32_t id, int times);
    void Cut(uint32_t id, size_t bytes);  ///< only so many bytes of its frame leave
    void SplitWrites(size_t bytes);       ///< connections get pieces of at most so many bytes
    void Worsen(Line line);
    void Behave();  ///< as if none of this had been asked for
    void Open(Door door);
    void Shut(Door door);                                            ///< refuses who knocks; who is in stays
    void Reset(Door door);                                           ///< throws everybody out, without a word
    void SendBody(Door door, uint32_t id, const std::string& body);  ///< to who came last
    void SendBytes(Door door, const std::string& bytes);             ///< as they are

    // --- for tests: what came in ---
    int Visits(Door door);  ///< connections so far
    std::vector<Arrival> Arrivals();
    std::optional<Arrival> WaitFor(uint32_t id, int count = 1, int milliseconds = 5000);  ///< the count-th one
    /// Runs on the caller's thread while the server's own stands.
    void Do(const std::function<void()>& action);

private:
    friend class Session;
    struct Answerer {
        std::function<bool(Session&, const std::string& body)> answer;  ///< false for a body that can't be read
        bool isForStrangers;
    };
    struct Guest {  ///< one connection
        Guest(Door door, Descriptor socket, std::shared_ptr<Session> who)
            : door(door), socket(std::move(socket)), who(std::move(who)) {}
        Door door;
        Descriptor socket;  ///< closed: the guest has left, and is forgotten at the end of the round
        std::shared_ptr<Session> who;
        std::string stream, unsent;
        bool isAdmitted = false;  ///< has shown at a gate who it is
    };
    struct Spoiling {
        bool isHeldBack = false;
        int times = 1;
        size_t bytes = SIZE_MAX;
    };

    template <class Message>
    void Add(uint32_t id, std::function<void(Session&, const Message&)> answer, bool isForStrangers) {
        answerers[id] = {[answer](Session& who, const std::string& body) {
                             Message message;
                             bool isGood = message.ParseFromString(body);
                             if (isGood) answer(who, message);
                             return isGood;
                         },
                         isForStrangers};
    }

    static bool TakesDatagrams(Door door) { return door == Door::Directory || door == Door::Battle; }
    static Door DoorOf(uint32_t id);
    void Run();
    void RunOnce();
    void LetIn(Door door);
    bool Hear(Guest& guest);  ///< false when the guest has left
    void HearDatagram(Door door);
    std::shared_ptr<Session> SenderOf(uint32_t number, const sockaddr_in& from);
    void Answer(Session& who, Door door, const Frame& frame, bool isKnown);
    void Remember(Arrival arrival);
    void RunDue();
    void PartWithTheLost();
    double Now() const;

    void Deliver(Session& who, uint32_t id, const std::string& body);
    void Write(Guest& guest, const std::string& bytes);
    void Flush(Guest& guest);
    void Dismiss(Guest& guest);
    void WriteDatagram(Door door, const sockaddr_in& to, const std::string& bytes);
    void SendLate(const sockaddr_in& to, const std::string& bytes);
    void SendWhatIsDue();
    std::string Spoil(uint32_t id, const std::string& body);  ///< all the bytes that leave for one message

    ServerSettings settings;
    std::map<uint32_t, Answerer> answerers;
    std::map<std::string, std::function<void(Session&, const ScriptCall&)>> calls;
    std::vector<std::pair<Door, std::function<void(Session&)>>> lostActions;
    std::vector<std::function<void(Session&)>> endActions;

    mutable std::recursive_mutex lock;  ///< answers and tests send alike
    std::condition_variable_any hasArrived;
    std::map<Door, Descriptor> doors;
    std::map<Door, int> ports;
    std::vector<std::shared_ptr<Session>> sessions;  ///< logged in
    uint32_t lastNumber = 0;
    std::map<Door, sockaddr_in> lastSender;  ///< of datagrams
    std::vector<std::unique_ptr<Guest>> guests;
    std::map<Door, int> visits;
    double aloneSince = -1;
    std::vector<Arrival> arrivals;
    size_t arrivedBytes = 0;   ///< of the bodies in them
    bool isAnswering = false;  ///< what is said meanwhile waits until the changes that it tells of are stored
    std::vector<std::pair<double, std::function<void()>>> due;
    std::map<uint32_t, Spoiling> spoilings;
    size_t longestWrite = SIZE_MAX;
    Line line;
    struct Travelling {
        sockaddr_in to;
        std::string bytes;
    };
    std::multimap<double, Travelling> travelling;  ///< by when they arrive
    std::minstd_rand luck{1};
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::atomic<int> rounds = 0;
    std::atomic<bool> isRunning = true;
    std::thread thread;
};

/*
 * Runs the game's servers on one thread behind several doors, some for connections and some for
 * datagrams. Each round of RunOnce polls the sockets, takes in newcomers, reads frames, has Answer
 * look up what was registered for a message, and then runs what is due and removes closed
 * connections. Replies go through Deliver, which picks the door and lets Spoil alter them for
 * tests. Guests are connections and sessions are logged-in players; Admit ties the two together.
 * One lock guards the shared state, and calls made under it take it again, so it has to allow
 * that.
 */
#include "server/PracticeServer.h"

#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <algorithm>
#include <cstdio>

#include "engine/base/Log.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr const char* doorNames[] = {"directory", "login", "gate", "battle gate", "battle", "presence"};
constexpr int longestWait = 5;  ///< ms; what is due later keeps to it this closely
constexpr size_t mostArrivals = 100'000, mostArrivedBytes = 64 << 20;
constexpr size_t mostUnread = 8 << 20;      ///< bytes that may wait for a client that doesn't read
constexpr uint32_t reasonOtherLogin = 182;  ///< a text of the client's message table

void Print(const Arrival& arrival) {
    if (arrival.frame.id == MSG_C2G_PING_REQ || arrival.frame.id == MSG_BATTLEPERSON_SENDACTIONINFO_REQ) return;
    std::string name = ClientMsgID_Name(ClientMsgID(arrival.frame.id));
    if (name.empty()) name = std::to_string(arrival.frame.id);
    std::printf("%8.2f s  %-11s  %s, %zu bytes\n", arrival.time, doorNames[int(arrival.door)], name.c_str(),
                arrival.frame.body.size());
    std::fflush(stdout);
}

bool IsSame(const sockaddr_in& a, const sockaddr_in& b) {
    return a.sin_port == b.sin_port && a.sin_addr.s_addr == b.sin_addr.s_addr;
}

}  // namespace

// Members are initialised in the order of their declaration: settings must stay declared after
// accounts and tables, which read from the given settings before these are moved away.
PracticeServer::PracticeServer(ServerSettings given)
    : accounts(given.dataFolder), tables(given.contentFolder), settings(std::move(given)) {
    ports = settings.ports;
    line = settings.line;
    for (int i = 0; i < int(Door::Count); ++i) Open(Door(i));
    AnswerEverything(*this);
    // Last, as the thread uses the open doors and the registered answers at once. OnCall, OnLost
    // and OnEnd take no lock and belong before this point.
    thread = std::thread([this] { Run(); });
}

PracticeServer::~PracticeServer() {
    isRunning = false;
    // The thread sees the flag after its current round, whose poll waits 5 ms at most.
    thread.join();
}

int PracticeServer::Port(Door door) const { return ports.at(door); }

double PracticeServer::Now() const {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double PracticeServer::TimeAlone() const {
    std::lock_guard guard(lock);
    return aloneSince < 0 ? 0 : Now() - aloneSince;
}

// Runs an action while the server's thread can't change the state; it should be short, since that
// thread waits for the lock meanwhile.
void PracticeServer::Do(const std::function<void()>& action) {
    std::lock_guard guard(lock);
    action();
}

// --- what answers ask for -------------------------------------------------------------------------------------------

void PracticeServer::OnCall(const std::string& name, std::function<void(Session&, const ScriptCall&)> answer) {
    calls[name] = std::move(answer);
}
void PracticeServer::OnLost(Door door, std::function<void(Session&)> action) {
    lostActions.emplace_back(door, std::move(action));
}
void PracticeServer::OnEnd(std::function<void(Session&)> action) { endActions.push_back(std::move(action)); }

void PracticeServer::Later(int milliseconds, std::function<void()> action) {
    std::lock_guard guard(lock);
    // Kept as seconds since the start: 1500 ms asked for at 12.0 becomes 13.5. RunDue picks it up.
    due.emplace_back(Now() + milliseconds / 1000.0, std::move(action));
}

// A copy, so that End can remove sessions while a caller loops over them.
std::vector<std::shared_ptr<Session>> PracticeServer::Players() const { return sessions; }

void PracticeServer::LogIn(Session& who, std::shared_ptr<Player> player) {
    for (auto& other : Players()) {
        // Players are compared by pointer, which works because Accounts hands out one shared
        // object per account.
        if (other.get() == &who || other->player != player) continue;
        MsgGateWay_SendKickOutReason_Res reason;
        reason.set_nreason(reasonOtherLogin);
        // Sent before End, which closes the connections after flushing what is waiting.
        other->Send(MSG_C2G_SENDKICKOUT_RES, reason);
        End(*other);
    }
    who.player = std::move(player);
    auto session = who.shared_from_this();
    if (std::find(sessions.begin(), sessions.end(), session) == sessions.end()) sessions.push_back(session);
    who.lostSince = Now();  // until it comes to the gate
}

void PracticeServer::Admit(Session& stranger, Session& known, Door door) {
    auto newcomer = std::find_if(guests.begin(), guests.end(), [&](const auto& guest) {
        return guest->socket && guest->door == door && guest->who.get() == &stranger;
    });
    if (newcomer == guests.end()) return;
    for (auto& guest : guests)  // a client that lost its line may be back before that shows here
        if (guest != *newcomer && guest->door == door && guest->who.get() == &known) {
            // The old connection gets an empty session before it closes. Otherwise PartWithTheLost
            // would find the known one there and start its time of being lost, although the client
            // is back.
            guest->who = std::make_shared<Session>(*this);
            guest->socket.Close();
        }
    (*newcomer)->who = known.shared_from_this();
    (*newcomer)->isAdmitted = true;
    // Stops the countdown that LogIn or a lost gate connection started.
    if (door == Door::Gate) known.lostSince = -1;
}

void PracticeServer::End(Session& who) {
    auto session = who.shared_from_this();
    // A second call for the same session ends here, also one that an end action makes.
    if (std::erase(sessions, session) == 0) return;
    // These come before Store, so that what they change is saved too. The guests are only closed
    // below, not erased, which keeps loops over them valid.
    for (auto& action : endActions) action(who);
    if (who.player) accounts.Store(*who.player);
    for (auto& guest : guests)
        if (guest->who == session) Dismiss(*guest);
}

// Back to the login: while that connection stands, the session survives with its player and only
// the other doors are closed. The countdown starts anew, until the client comes to the gate again.
void PracticeServer::LeaveGame(Session& who) {
    if (!IsConnected(who, Door::Login)) return End(who);
    for (auto& action : endActions) action(who);
    if (who.player) accounts.Store(*who.player);
    for (auto& guest : guests)
        if (guest->who.get() == &who && guest->door != Door::Login) Dismiss(*guest);
    who.lostSince = Now();
}

uint32_t PracticeServer::NewNumber(Session& who) {
    // The new number has no address yet; SenderOf ties it to the first sender that uses it.
    who.address.reset();
    return who.number = ++lastNumber;
}

bool PracticeServer::IsConnected(const Session& who, Door door) const {
    return std::any_of(guests.begin(), guests.end(), [&](const auto& guest) {
        return guest->socket && guest->door == door && guest->who.get() == &who;
    });
}

// --- sending --------------------------------------------------------------------------------------------------------

Door PracticeServer::DoorOf(uint32_t id) {
    // Single messages are settled first; the rest go by module, the upper 16 bits of the id:
    // 0x00030005 belongs to module 3.
    if (id == MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES || id == MSG_BATTLEFIELD_CREATEFAILD_RES) return Door::Gate;
    if (id == MSG_BATTLEPERSON_SENDACTIONINFO_RES) return Door::Battle;
    if (id == MSG_C2L_NOTIFYMESSAGEANDCALLBACK_RES) return Door::Login;
    switch (id >> 16) {  // the module
        case MSG_C2LD_ENDPOINT_RES >> 16: return Door::Directory;
        case MSG_C2L_HANDSHAKE_RES >> 16: return Door::Login;
        case MSG_BATTLEGATE_CLIENT_HANDSHAKE_RES >> 16:
        case MSG_BATTLEFIELD_PLAYINGSTART_RES >> 16:
        case MSG_BATTLEPERSON_BATTLERUNOVER_RES >> 16: return Door::BattleGate;
        default: return Door::Gate;
    }
}

void PracticeServer::Deliver(Session& who, uint32_t id, const std::string& body) {
    std::lock_guard guard(lock);
    Door door = DoorOf(id);
    if (TakesDatagrams(door)) {
        if (who.address) SendLate(*who.address, Spoil(id, body));
        return;
    }
    // These also reach those who have only come to the login; whoever went back there must hear nothing else of the game.
    bool isNotice = id == MSG_COMMON_NOTIFYMESSAGE_RES || id == MSG_C2G_SENDKICKOUT_RES;
    if (isNotice && !IsConnected(who, door)) door = Door::Login;
    for (auto& guest : guests)
        if (guest->socket && guest->door == door && guest->who.get() == &who) Write(*guest, Spoil(id, body));
}

std::string PracticeServer::Spoil(uint32_t id, const std::string& body) {
    Spoiling spoiling = spoilings.contains(id) ? spoilings[id] : Spoiling();
    std::string bytes;
    if (spoiling.isHeldBack) return bytes;
    // With 2 times and 3 bytes this gives the first three bytes of the frame twice. The copies
    // form one string, so a datagram carries them together.
    for (int i = 0; i < spoiling.times; ++i) bytes += MakeFrame(id, body).substr(0, spoiling.bytes);
    return bytes;
}

void PracticeServer::Write(Guest& guest, const std::string& bytes) {
    guest.unsent += bytes;
    if (guest.unsent.size() > mostUnread) return guest.socket.Close();
    // During an answer the bytes only gather. The next round sends them, and its poll asks for
    // POLLOUT, so it returns as soon as the socket has room.
    if (!isAnswering) Flush(guest);
}

/// Never waits: who doesn't read must not hold up the others.
void PracticeServer::Flush(Guest& guest) {
    size_t at = 0;
    while (at < guest.unsent.size()) {
        size_t length = std::min(longestWrite, guest.unsent.size() - at);
        // MSG_NOSIGNAL turns a broken connection into an error; otherwise SIGPIPE would end the
        // program.
        ssize_t count = send(guest.socket.Number(), guest.unsent.data() + at, length, MSG_NOSIGNAL | MSG_DONTWAIT);
        // A full buffer and an error end the loop alike: the rest stays queued, and a dead
        // connection shows itself in Hear.
        if (count <= 0) break;
        at += size_t(count);
    }
    guest.unsent.erase(0, at);
}

/// After his last words.
void PracticeServer::Dismiss(Guest& guest) {
    if (guest.socket) Flush(guest);
    guest.socket.Close();
}

void PracticeServer::WriteDatagram(Door door, const sockaddr_in& to, const std::string& bytes) {
    if (bytes.empty()) return;
    sendto(doors[door].Number(), bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT,
           reinterpret_cast<const sockaddr*>(&to), sizeof to);
}

void PracticeServer::SendLate(const sockaddr_in& to, const std::string& bytes) {
    if (line.delay + line.jitter <= 0 && line.loss <= 0) return WriteDatagram(Door::Battle, to, bytes);
    if (std::uniform_real_distribution<float>(0, 1)(luck) < line.loss) return;
    // A delay of 80 with a jitter of 20 gives 60 to 100 ms. As travelling is sorted by the time of
    // arrival, a later datagram can overtake an earlier one.
    int way = std::uniform_int_distribution<int>(line.delay - line.jitter, line.delay + line.jitter)(luck);
    travelling.emplace(Now() + way / 1000.0, Travelling{to, bytes});
}

void PracticeServer::SendWhatIsDue() {
    auto end = travelling.upper_bound(Now());
    for (auto at = travelling.begin(); at != end; ++at) WriteDatagram(Door::Battle, at->second.to, at->second.bytes);
    travelling.erase(travelling.begin(), end);
}

// --- for tests ------------------------------------------------------------------------------------------------------

void PracticeServer::SendBody(Door door, uint32_t id, const std::string& body) {
    std::lock_guard guard(lock);
    SendBytes(door, Spoil(id, body));
}

void PracticeServer::SendBytes(Door door, const std::string& bytes) {
    std::lock_guard guard(lock);
    if (TakesDatagrams(door)) {
        if (lastSender.contains(door)) WriteDatagram(door, lastSender[door], bytes);
        return;
    }
    auto last = std::find_if(guests.rbegin(), guests.rend(),
                             [door](const auto& guest) { return guest->socket && guest->door == door; });
    if (last != guests.rend()) Write(**last, bytes);
}

void PracticeServer::HoldBack(uint32_t id) {
    std::lock_guard guard(lock);
    spoilings[id].isHeldBack = true;
}

void PracticeServer::Repeat(uint32_t id, int times) {
    std::lock_guard guard(lock);
    spoilings[id].times = times;
}

void PracticeServer::Cut(uint32_t id, size_t bytes) {
    std::lock_guard guard(lock);
    spoilings[id].bytes = bytes;
}

void PracticeServer::SplitWrites(size_t bytes) {
    std::lock_guard guard(lock);
    longestWrite = bytes;
}

void PracticeServer::Worsen(Line wanted) {
    std::lock_guard guard(lock);
    line = wanted;
}

void PracticeServer::Behave() {
    std::lock_guard guard(lock);
    spoilings.clear();
    longestWrite = SIZE_MAX;
    line = {};
}

void PracticeServer::Open(Door door) {
    std::lock_guard guard(lock);
    doors[door] = TakesDatagrams(door) ? OpenDatagrams(ports[door]) : Listen(ports[door]);
    // Port 0 lets the system choose, so the real number is read back; a door that is shut and
    // opened again asks for the same one.
    ports[door] = PortOf(doors[door]);
}

// Not for the server's own thread: rounds would stand still and the wait would not end.
void PracticeServer::Shut(Door door) {
    {
        std::lock_guard guard(lock);
        doors[door].Close();
    }
    // The port is free only when nobody waits for the socket any more.
    for (int before = rounds; rounds == before;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void PracticeServer::Reset(Door door) {
    std::lock_guard guard(lock);
    // On with zero seconds: close then sends a reset and drops unsent data, instead of the usual
    // orderly end.
    linger atOnce{1, 0};
    for (auto& guest : guests) {
        if (guest->door != door || !guest->socket) continue;
        setsockopt(guest->socket.Number(), SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
        guest->socket.Close();
    }
}

int PracticeServer::Visits(Door door) {
    std::lock_guard guard(lock);
    return visits[door];
}

std::vector<Arrival> PracticeServer::Arrivals() {
    std::lock_guard guard(lock);
    return arrivals;
}

std::optional<Arrival> PracticeServer::WaitFor(uint32_t id, int count, int milliseconds) {
    std::unique_lock guard(lock);
    std::optional<Arrival> found;
    // Looks through everything remembered, also what came before the call: a count of 2 finds the
    // second arrival of that id. When the time is up the result is empty. The wait gives the lock
    // up once, so a caller must not hold it already.
    hasArrived.wait_for(guard, std::chrono::milliseconds(milliseconds), [&] {
        int seen = 0;
        for (const Arrival& arrival : arrivals)
            if (arrival.frame.id == id && ++seen == count) found = arrival;
        return found.has_value();
    });
    return found;
}

// --- the server's thread --------------------------------------------------------------------------------------------

void PracticeServer::Run() {
    while (isRunning) RunOnce();
}

void PracticeServer::RunOnce() {
    std::vector<pollfd> asked;
    std::vector<Door> askedDoors;
    int patience = longestWait;
    {
        // The descriptors are copied under the lock and polled without it, so that other threads
        // can send or shut doors meanwhile.
        std::lock_guard guard(lock);
        if (!travelling.empty()) patience = 1;
        for (auto& [door, socket] : doors)
            if (socket) {
                asked.push_back({socket.Number(), POLLIN, 0});
                askedDoors.push_back(door);
            }
        for (auto& guest : guests)
            asked.push_back({guest->socket.Number(), short(guest->unsent.empty() ? POLLIN : POLLIN | POLLOUT), 0});
    }
    poll(asked.data(), asked.size(), patience);
    ++rounds;

    std::lock_guard guard(lock);
    for (size_t i = 0; i < askedDoors.size(); ++i) {
        // The door may have been shut or opened anew during the poll; then this result belongs to
        // another socket.
        if (!asked[i].revents || doors[askedDoors[i]].Number() != asked[i].fd) continue;
        if (TakesDatagrams(askedDoors[i])) HearDatagram(askedDoors[i]);
        else LetIn(askedDoors[i]);
    }
    // Each open guest is tried, whatever the poll said: the calls don't wait, and those just let
    // in weren't part of it.
    for (size_t i = 0; i < guests.size(); ++i) {
        Guest& guest = *guests[i];
        if (guest.socket && !guest.unsent.empty()) Flush(guest);
        if (guest.socket && !Hear(guest)) guest.socket.Close();
    }
    RunDue();
    SendWhatIsDue();
    PartWithTheLost();
}

void PracticeServer::LetIn(Door door) {
    Descriptor socket(accept4(doors[door].Number(), nullptr, nullptr, SOCK_CLOEXEC));
    if (!socket) return;
    int yes = 1;
    setsockopt(socket.Number(), IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    // A session of its own, without a player, until LogIn gives it one or Admit puts a known one
    // in its place.
    guests.push_back(std::make_unique<Guest>(door, std::move(socket), std::make_shared<Session>(*this)));
    ++visits[door];
}

bool PracticeServer::Hear(Guest& guest) {
    char piece[4096];  // so little at a time that nobody who floods the server holds up the others
    ssize_t count = recv(guest.socket.Number(), piece, sizeof piece, MSG_DONTWAIT);
    if (count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR)) return false;
    if (count < 0) return true;
    guest.stream.append(piece, size_t(count));
    for (const Frame& frame : TakeFrames(guest.stream)) {
        auto who = guest.who;  // an answer may give the connection to another session
        // At the login a player is enough; the other doors ask for Admit. It is worked out for
        // each frame, since the one before may have changed it.
        bool isKnown = guest.door == Door::Login ? who->player != nullptr : guest.isAdmitted;
        Answer(*who, guest.door, frame, isKnown);
        if (!guest.socket) return false;
    }
    return true;
}

void PracticeServer::HearDatagram(Door door) {
    std::string datagram(65536, '\0');
    sockaddr_in from{};
    socklen_t size = sizeof from;
    ssize_t count = recvfrom(doors[door].Number(), datagram.data(), datagram.size(), MSG_DONTWAIT,
                             reinterpret_cast<sockaddr*>(&from), &size);
    if (count < 0) return;
    lastSender[door] = from;
    datagram.resize(size_t(count));
    for (const Frame& frame : ReadDatagram(datagram)) {
        if (door == Door::Battle) {
            auto sender = SenderOf(frame.sender, from);
            // A number that doesn't fit its sender gets a fresh session and only those answers
            // that are meant for strangers.
            Answer(sender ? *sender : *std::make_shared<Session>(*this), door, frame, sender != nullptr);
            continue;
        }
        auto stranger = std::make_shared<Session>(*this);
        stranger->address = from;
        Answer(*stranger, door, frame, false);
    }
}

/// Who first used a number keeps it: nobody else can send in that one's name.
std::shared_ptr<Session> PracticeServer::SenderOf(uint32_t number, const sockaddr_in& from) {
    for (auto& session : sessions) {
        if (number == 0 || session->number != number) continue;
        if (!session->address) session->address = from;
        return IsSame(*session->address, from) ? session : nullptr;
    }
    return nullptr;
}

void PracticeServer::Answer(Session& who, Door door, const Frame& frame, bool isKnown) {
    // Remembered before anything is decided, so WaitFor also sees messages that get no answer.
    Remember({door, frame, Now()});
    if (settings.isTalkative) Print(arrivals.back());
    hasArrived.notify_all();
    auto answerer = answerers.find(frame.id);
    if (answerer == answerers.end() || !(isKnown || answerer->second.isForStrangers)) return;
    isAnswering = true;
    // One request that goes wrong is no reason to leave all the others alone.
    engine::Guarded("an answer", [&] { answerer->second.answer(who, frame.body); });
    // What a request changed is saved at once, though pings and battle messages don't cause a
    // write.
    if (who.player && door != Door::Battle && frame.id != MSG_C2G_PING_REQ) accounts.Store(*who.player);
    isAnswering = false;
}

/// The newest half stays when they become too many.
void PracticeServer::Remember(Arrival arrival) {
    arrivedBytes += arrival.frame.body.size();
    arrivals.push_back(std::move(arrival));
    if (arrivals.size() < mostArrivals && arrivedBytes < mostArrivedBytes) return;
    auto middle = arrivals.begin() + ptrdiff_t(arrivals.size() / 2);
    for (auto old = arrivals.begin(); old != middle; ++old) arrivedBytes -= old->frame.body.size();
    arrivals.erase(arrivals.begin(), middle);
}

void PracticeServer::Call(Session& who, const std::string& text) {
    ScriptCall call(text);
    if (auto answer = calls.find(call.name); answer != calls.end()) answer->second(who, call);
}

void PracticeServer::RunDue() {
    std::vector<std::function<void()>> now;
    // Taken out of the list first: an action may call Later, which would otherwise change the list
    // during the walk.
    std::erase_if(due, [&](auto& entry) {
        if (entry.first > Now()) return false;
        now.push_back(std::move(entry.second));
        return true;
    });
    if (now.empty()) return;
    isAnswering = true;
    for (auto& action : now) engine::Guarded("something late", action);
    for (auto& session : sessions) accounts.Store(*session->player);
    isAnswering = false;
}

void PracticeServer::PartWithTheLost() {
    for (size_t i = 0; i < guests.size();) {
        if (guests[i]->socket) {
            ++i;
            continue;
        }
        // Out of the list before the actions run, so that they no longer find this connection
        // there.
        auto left = std::move(guests[i]);
        guests.erase(guests.begin() + ptrdiff_t(i));
        // Losing the gate only starts the countdown. The session ends below once that has lasted
        // longer than settings.patience, unless Admit clears it before.
        if (left->door == Door::Gate && left->isAdmitted) left->who->lostSince = Now();
        for (auto& [door, action] : lostActions)
            if (door == left->door && left->isAdmitted) action(*left->who);
    }
    for (auto& session : Players())
        if (session->lostSince >= 0 && Now() - session->lostSince > settings.patience) End(*session);

    bool isSomebodyHere =
        std::any_of(guests.begin(), guests.end(), [](const auto& guest) { return guest->door == Door::Presence; });
    // -1 means not alone. The time starts with the round in which the last presence connection is
    // gone, and only after there has been one.
    if (isSomebodyHere) aloneSince = -1;
    else if (aloneSince < 0 && visits[Door::Presence] > 0) aloneSince = Now();
}

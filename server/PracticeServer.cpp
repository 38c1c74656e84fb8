#include "server/PracticeServer.h"

#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <algorithm>
#include <cstdio>

#include "messages/ids.pb.h"
#include "server/answers/Answers.h"

namespace {

constexpr const char* doorNames[] = {"directory", "login", "gate", "battle gate", "battle"};
constexpr int longestWait = 5;  ///< ms; what is due later keeps to it this closely
constexpr size_t mostArrivals = 100'000;

void Print(const Arrival& arrival) {
    if (arrival.frame.id == ClientMessage::MSG_C2G_PING_REQ) return;
    std::string name = ClientMessage::ClientMsgID_Name(ClientMessage::ClientMsgID(arrival.frame.id));
    if (name.empty()) name = std::to_string(arrival.frame.id);
    std::printf("%8.2f s  %-11s  %s, %zu bytes\n", arrival.time, doorNames[int(arrival.door)], name.c_str(),
                arrival.frame.body.size());
    std::fflush(stdout);
}

}  // namespace

PracticeServer::PracticeServer(ServerSettings given) : player(given.contentFolder), settings(std::move(given)) {
    ports = settings.ports;
    for (int i = 0; i < int(Door::Count); ++i) Open(Door(i));
    AnswerEverything(*this);
    thread = std::thread([this] { Run(); });
}

PracticeServer::~PracticeServer() {
    isRunning = false;
    thread.join();
}

int PracticeServer::Port(Door door) const { return ports.at(door); }

double PracticeServer::Now() const {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// --- sending --------------------------------------------------------------------------------------------------------

void PracticeServer::Send(Door door, uint32_t id, const google::protobuf::MessageLite& message) {
    SendBody(door, id, message.SerializeAsString());
}

void PracticeServer::SendBody(Door door, uint32_t id, const std::string& body) {
    std::lock_guard guard(lock);
    Spoiling spoiling = spoilings.contains(id) ? spoilings[id] : Spoiling();
    if (spoiling.isHeldBack) return;
    for (int i = 0; i < spoiling.times; ++i) SendBytes(door, MakeFrame(id, body).substr(0, spoiling.bytes));
}

void PracticeServer::SendBytes(Door door, const std::string& bytes) {
    std::lock_guard guard(lock);
    if (TakesDatagrams(door)) {
        if (!lastSender.contains(door)) return;
        auto* to = reinterpret_cast<sockaddr*>(&lastSender[door]);
        sendto(doors[door].Number(), bytes.data(), bytes.size(), MSG_NOSIGNAL, to, sizeof(sockaddr_in));
        return;
    }
    auto last = std::find_if(guests.rbegin(), guests.rend(), [door](const Guest& guest) { return guest.door == door; });
    if (last == guests.rend()) return;
    for (size_t at = 0; at < bytes.size();) {
        ssize_t count =
            send(last->socket.Number(), bytes.data() + at, std::min(longestWrite, bytes.size() - at), MSG_NOSIGNAL);
        if (count < 0) return;
        at += size_t(count);
    }
}

void PracticeServer::Later(int milliseconds, std::function<void()> action) {
    std::lock_guard guard(lock);
    due.emplace_back(Now() + milliseconds / 1000.0, std::move(action));
}

// --- for tests ------------------------------------------------------------------------------------------------------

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

void PracticeServer::Behave() {
    std::lock_guard guard(lock);
    spoilings.clear();
    longestWrite = SIZE_MAX;
}

void PracticeServer::Open(Door door) {
    std::lock_guard guard(lock);
    doors[door] = TakesDatagrams(door) ? OpenDatagrams(ports[door]) : Listen(ports[door]);
    ports[door] = PortOf(doors[door]);
}

void PracticeServer::Shut(Door door) {
    std::lock_guard guard(lock);
    doors[door].Close();
}

void PracticeServer::Reset(Door door) {
    std::lock_guard guard(lock);
    linger atOnce{1, 0};
    for (Guest& guest : guests)
        if (guest.door == door) setsockopt(guest.socket.Number(), SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
    std::erase_if(guests, [door](const Guest& guest) { return guest.door == door; });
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
    {
        std::lock_guard guard(lock);
        for (auto& [door, socket] : doors)
            if (socket) {
                asked.push_back({socket.Number(), POLLIN, 0});
                askedDoors.push_back(door);
            }
        for (Guest& guest : guests) asked.push_back({guest.socket.Number(), POLLIN, 0});
    }
    poll(asked.data(), asked.size(), longestWait);

    std::lock_guard guard(lock);
    for (size_t i = 0; i < askedDoors.size(); ++i) {
        if (!asked[i].revents || doors[askedDoors[i]].Number() != asked[i].fd) continue;
        if (TakesDatagrams(askedDoors[i])) HearDatagram(askedDoors[i]);
        else LetIn(askedDoors[i]);
    }
    std::erase_if(guests, [this](Guest& guest) { return !Hear(guest); });
    RunDue();
}

void PracticeServer::LetIn(Door door) {
    Descriptor socket(accept4(doors[door].Number(), nullptr, nullptr, SOCK_CLOEXEC));
    if (!socket) return;
    int yes = 1;
    setsockopt(socket.Number(), IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    timeval longest{3, 0};
    setsockopt(socket.Number(), SOL_SOCKET, SO_SNDTIMEO, &longest, sizeof longest);
    guests.push_back({door, std::move(socket), ""});
    ++visits[door];
}

bool PracticeServer::Hear(Guest& guest) {
    char piece[65536];
    ssize_t count = recv(guest.socket.Number(), piece, sizeof piece, MSG_DONTWAIT);
    if (count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR)) return false;
    if (count < 0) return true;
    guest.stream.append(piece, size_t(count));
    for (const Frame& frame : TakeFrames(guest.stream)) Answer(guest.door, frame);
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
    for (const Frame& frame : ReadDatagram(datagram)) Answer(door, frame);
}

void PracticeServer::Answer(Door door, const Frame& frame) {
    if (arrivals.size() >= mostArrivals) arrivals.erase(arrivals.begin(), arrivals.begin() + mostArrivals / 2);
    arrivals.push_back({door, frame, Now()});
    if (settings.isTalkative) Print(arrivals.back());
    hasArrived.notify_all();
    auto answer = answers.find(frame.id);
    if (answer != answers.end()) answer->second(frame.body);
}

void PracticeServer::RunDue() {
    std::vector<std::function<void()>> now;
    std::erase_if(due, [&](auto& entry) {
        if (entry.first > Now()) return false;
        now.push_back(std::move(entry.second));
        return true;
    });
    for (auto& action : now) action();
}

/*
 * Wraps the system's calls for TCP streams and UDP datagrams, with IPv4 and IPv6 addresses held as
 * raw bytes in one type. Parse or Resolve gives an address, and StartConnect begins to connect
 * without waiting. HasConnected must then be asked until it says yes, because it also switches the
 * socket back to blocking, which Send and Receive rely on for their time limits. Failures mostly
 * become a SocketError with the system's code, while Send and SendTo report them in their result.
 */
#include "engine/platform/Socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <system_error>

#include "engine/base/Text.h"

namespace engine {
namespace {

const sockaddr* Raw(const NetAddress& address) { return reinterpret_cast<const sockaddr*>(address.bytes); }
sockaddr* Raw(NetAddress& address) { return reinterpret_cast<sockaddr*>(address.bytes); }

template <class Raw>
NetAddress Stored(const Raw& raw) {
    // A larger kind of address would overrun the buffer, so it stops the build instead.
    static_assert(sizeof raw <= sizeof NetAddress::bytes);
    NetAddress address;
    std::memcpy(address.bytes, &raw, sizeof raw);
    address.size = sizeof raw;
    return address;
}

int Open(const NetAddress& address, int kind) {
    // Programs that this one starts don't inherit the socket; they would otherwise hold it open
    // after its owner let go.
    int number = socket(Raw(address)->sa_family, kind | SOCK_CLOEXEC, 0);
    if (number < 0) throw SocketError(errno);
    return number;
}

template <class T>
void Set(int number, int level, int option, const T& value) {
    if (setsockopt(number, level, option, &value, sizeof value) != 0) throw SocketError(errno);
}

}  // namespace

SocketError::SocketError(int code) : Error(std::generic_category().message(code)), code(code) {}

bool IsLostConnection(int code) {
    // EAGAIN is not among them: when a time limit runs out, the connection may still be good.
    return code == ECONNRESET || code == EPIPE || code == ESHUTDOWN || code == ENOTCONN || code == ECONNABORTED;
}

// --- addresses ------------------------------------------------------------------------------------------------------

std::optional<NetAddress> NetAddress::Parse(const std::string& number, int port) {
    sockaddr_in four{.sin_family = AF_INET, .sin_port = htons(uint16_t(port))};
    // inet_pton takes only written-out numbers and returns 1 for a valid one. A host name such as
    // "localhost" fails both attempts and gives nothing.
    if (inet_pton(AF_INET, number.c_str(), &four.sin_addr) == 1) return Stored(four);
    sockaddr_in6 six{.sin6_family = AF_INET6, .sin6_port = htons(uint16_t(port))};
    if (inet_pton(AF_INET6, number.c_str(), &six.sin6_addr) == 1) return Stored(six);
    return {};
}

std::vector<NetAddress> NetAddress::Resolve(const std::string& host, int port) {
    // With no socket type named, getaddrinfo would list the same address once for each type.
    addrinfo wanted{.ai_family = AF_UNSPEC, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    int error = getaddrinfo(host.c_str(), ToText(port).c_str(), &wanted, &found);
    if (error) throw Error(host + ": " + gai_strerror(error));
    std::vector<NetAddress> result;
    for (addrinfo* at = found; at; at = at->ai_next) {
        if (at->ai_family == AF_INET) result.push_back(Stored(*reinterpret_cast<sockaddr_in*>(at->ai_addr)));
        if (at->ai_family == AF_INET6) result.push_back(Stored(*reinterpret_cast<sockaddr_in6*>(at->ai_addr)));
    }
    freeaddrinfo(found);
    return result;
}

// The text is a valid address, so the result can be used unchecked. It covers IPv4 only.
NetAddress NetAddress::Any(int port) { return *Parse("0.0.0.0", port); }

std::string NetAddress::Text() const {
    char text[INET6_ADDRSTRLEN] = "";
    bool isSix = Raw(*this)->sa_family == AF_INET6;
    if (isSix) inet_ntop(AF_INET6, &reinterpret_cast<const sockaddr_in6*>(bytes)->sin6_addr, text, sizeof text);
    else inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(bytes)->sin_addr, text, sizeof text);
    // The brackets keep the port apart from the colons of an IPv6 address: "[::1]:80".
    return (isSix ? "[" + std::string(text) + "]" : text) + ":" + ToText(Port());
}

int NetAddress::Port() const {
    return ntohs(Raw(*this)->sa_family == AF_INET6 ? reinterpret_cast<const sockaddr_in6*>(bytes)->sin6_port
                                                   : reinterpret_cast<const sockaddr_in*>(bytes)->sin_port);
}

bool NetAddress::IsSameHost(const NetAddress& other) const {
    if (Raw(*this)->sa_family != Raw(other)->sa_family) return false;
    if (Raw(*this)->sa_family == AF_INET6)
        return std::memcmp(&reinterpret_cast<const sockaddr_in6*>(bytes)->sin6_addr,
                           &reinterpret_cast<const sockaddr_in6*>(other.bytes)->sin6_addr, sizeof(in6_addr)) == 0;
    return reinterpret_cast<const sockaddr_in*>(bytes)->sin_addr.s_addr ==
           reinterpret_cast<const sockaddr_in*>(other.bytes)->sin_addr.s_addr;
}

// --- connections ----------------------------------------------------------------------------------------------------

std::shared_ptr<TcpSocket> TcpSocket::StartConnect(const NetAddress& address, Options options) {
    // Owned from the start, so the destructor closes the socket if a step below throws.
    std::shared_ptr<TcpSocket> made(new TcpSocket(Open(address, SOCK_STREAM | SOCK_NONBLOCK)));
    made->options = options;
    if (options.isSentAtOnce) Set(made->number, IPPROTO_TCP, TCP_NODELAY, 1);
    if (options.timeOut > 0) {
        // Splits milliseconds into seconds and microseconds: 1500 gives 1 and 500 * 1000 = 500000.
        timeval time{options.timeOut / 1000, options.timeOut % 1000 * 1000};
        Set(made->number, SOL_SOCKET, SO_SNDTIMEO, time);
        Set(made->number, SOL_SOCKET, SO_RCVTIMEO, time);
    }
    // EINPROGRESS is the usual answer of a socket that doesn't block; the outcome shows later in
    // HasConnected.
    if (connect(made->number, Raw(address), address.size) != 0 && errno != EINPROGRESS) throw SocketError(errno);
    return made;
}

TcpSocket::~TcpSocket() { close(number); }

bool TcpSocket::HasConnected() {
    if (isConnected) return true;
    pollfd asked{number, POLLOUT, 0};
    // A wait of 0 only looks. The socket becomes writable when the attempt has ended, whether well
    // or badly.
    if (poll(&asked, 1, 0) <= 0) return false;
    int error = 0;
    socklen_t size = sizeof error;
    // Tells the two outcomes apart. Reading the error also clears it in the system, so a failure
    // is reported once.
    getsockopt(number, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error) throw SocketError(error);
    // From here on calls block, and the limits set in StartConnect take effect.
    fcntl(number, F_SETFL, fcntl(number, F_GETFL) & ~O_NONBLOCK);
    return isConnected = true;
}

TcpSocket::Sent TcpSocket::Send(std::string_view bytes) {
    using Clock = std::chrono::steady_clock;
    auto end =
        options.timeOut > 0 ? Clock::now() + std::chrono::milliseconds(options.timeOut) : Clock::time_point::max();
    size_t count = 0;
    while (count < bytes.size()) {
        // Keeps a peer that takes a few bytes at a time from stretching the call without end. With
        // a limit of 1000 ms, a send begun at 900 ms may still wait until 1900 ms, but no further
        // one starts.
        if (count > 0 && Clock::now() >= end) return {count, EAGAIN};  // each call waits for as long again
        // Without MSG_NOSIGNAL, writing to a connection that is gone would raise SIGPIPE, which by
        // default ends the program.
        ssize_t left = send(number, bytes.data() + count, bytes.size() - count, MSG_NOSIGNAL);
        if (left < 0 && errno == EINTR) continue;
        if (left < 0) return {count, errno};
        count += size_t(left);
    }
    return {count, 0};
}

bool TcpSocket::HasPeerLeft() const {
    char next;
    // Looks at one byte without taking it. Unread data gives 1, so the peer counts as gone only
    // after the stream has been emptied.
    ssize_t count = recv(number, &next, 1, MSG_PEEK | MSG_DONTWAIT);
    return count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR);
}

size_t TcpSocket::Available() const {
    int count = 0;
    if (ioctl(number, FIONREAD, &count) != 0) throw SocketError(errno);
    return size_t(count);
}

size_t TcpSocket::Receive(char* buffer, size_t length) {
    ssize_t count;
    do count = recv(number, buffer, length, 0);
    while (count < 0 && errno == EINTR);
    // A time limit that runs out also ends here, with EAGAIN as the code.
    if (count < 0) throw SocketError(errno);
    return size_t(count);
}

// Only shuts the stream down; the number is given back in the destructor.
void TcpSocket::Close() { shutdown(number, SHUT_RDWR); }

// --- datagrams ------------------------------------------------------------------------------------------------------

std::shared_ptr<UdpSocket> UdpSocket::Bind(const NetAddress& local) {
    std::shared_ptr<UdpSocket> made(new UdpSocket(Open(local, SOCK_DGRAM)));
    if (bind(made->number, Raw(local), local.size) != 0) throw SocketError(errno);
    return made;
}

UdpSocket::~UdpSocket() { close(number); }

size_t UdpSocket::SendTo(const NetAddress& address, std::string_view bytes) {
    ssize_t count = sendto(number, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT, Raw(address), address.size);
    // A datagram that can't go out at once is dropped and not tried again. An empty one gives 0 as
    // well.
    return count < 0 ? 0 : size_t(count);
}

bool UdpSocket::HasDatagram(int waitTime) const {
    pollfd asked{number, POLLIN, 0};
    return poll(&asked, 1, waitTime) > 0;
}

size_t UdpSocket::Receive(char* buffer, size_t length, NetAddress& from) {
    socklen_t size = sizeof from.bytes;
    // MSG_TRUNC makes the call return the full length: 1500 bytes into a buffer of 512 fill 512
    // and return 1500, so callers must compare before they read. When nothing has arrived this
    // throws with EAGAIN instead of waiting.
    ssize_t count = recvfrom(number, buffer, length, MSG_TRUNC | MSG_DONTWAIT, Raw(from), &size);
    if (count < 0) throw SocketError(errno);
    from.size = size;
    return size_t(count);
}

}  // namespace engine

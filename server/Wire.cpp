/*
 * Opens loopback sockets and translates between messages and bytes. A frame in a stream is a
 * two-byte length, a four-byte id and the body, with the lowest byte of each number first; the
 * length counts the id and the body but not itself. A datagram has four more bytes for the sender
 * after the id.
 */
#include "server/Wire.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>
#include <utility>

namespace {

void AppendNumber(std::string& to, uint64_t number, int bytes) {
    for (int i = 0; i < bytes; ++i) to += char(number >> 8 * i & 0xFF);
}

uint32_t NumberAt(const std::string& from, size_t position, int bytes) {
    uint32_t number = 0;
    // Without the cast to uint8_t, a byte from 0x80 up could be sign-extended over the higher
    // ones.
    for (int i = 0; i < bytes; ++i) number |= uint32_t(uint8_t(from[position + i])) << 8 * i;
    return number;
}

Descriptor Bind(int kind, int port) {
    Descriptor made(socket(AF_INET, kind | SOCK_CLOEXEC, 0));
    int yes = 1;
    if (kind == SOCK_STREAM) setsockopt(made.Number(), SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    if (!made || bind(made.Number(), reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
        throw std::system_error(errno, std::generic_category(), "port " + std::to_string(port));
    return made;
}

}  // namespace

// The swap leaves the old descriptor to `other`, whose destructor closes it.
Descriptor& Descriptor::operator=(Descriptor&& other) noexcept {
    std::swap(number, other.number);
    return *this;
}

void Descriptor::Close() {
    if (number >= 0) close(number);
    number = -1;
}

// A body "abc" gives length 7 and a frame of 9 bytes; the 16-bit length has room for bodies up to
// 65531 bytes.
std::string MakeFrame(uint32_t id, const std::string& body) {
    std::string frame;
    AppendNumber(frame, 4 + body.size(), 2);
    AppendNumber(frame, id, 4);
    return frame + body;
}

std::vector<Frame> TakeFrames(std::string& stream) {
    std::vector<Frame> frames;
    size_t at = 0;
    while (stream.size() >= at + 2) {
        size_t length = NumberAt(stream, at, 2);
        // The rest hasn't come yet: these bytes stay in `stream` for the next call.
        if (stream.size() < at + 2 + length) break;
        if (length >= 4) frames.push_back({NumberAt(stream, at + 2, 4), 0, stream.substr(at + 6, length - 4)});
        at += 2 + length;
    }
    stream.erase(0, at);
    return frames;
}

std::vector<Frame> ReadDatagram(const std::string& datagram) {
    // Length, id and sender take 10 bytes, so a datagram with a body of 2 has 12 and must say 10.
    if (datagram.size() < 10 || NumberAt(datagram, 0, 2) + 2 != datagram.size()) return {};
    return {{NumberAt(datagram, 2, 4), NumberAt(datagram, 6, 4), datagram.substr(10)}};
}

Descriptor Listen(int port) {
    Descriptor made = Bind(SOCK_STREAM, port);
    listen(made.Number(), 16);
    return made;
}

Descriptor OpenDatagrams(int port) { return Bind(SOCK_DGRAM, port); }

// Tells which port the system chose after binding to port 0.
int PortOf(const Descriptor& socket) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(socket.Number(), reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

// Sockets and frames of the server. It shares none of this with the client, so that a mistake on one side shows.
#pragma once

#include <netinet/in.h>

#include <cstdint>
#include <string>
#include <vector>

/// A descriptor that is closed with its owner.
class Descriptor {
public:
    explicit Descriptor(int number = -1) : number(number) {}
    ~Descriptor() { Close(); }
    Descriptor(Descriptor&& other) noexcept : number(other.number) { other.number = -1; }
    Descriptor& operator=(Descriptor&& other) noexcept;
    explicit operator bool() const { return number >= 0; }
    int Number() const { return number; }
    void Close();

private:
    int number;
};

/// One message as it came from the client.
struct Frame {
    uint32_t id = 0;
    uint32_t sender = 0;  ///< datagrams only
    std::string body;
};

std::string MakeFrame(uint32_t id, const std::string& body);

/// Takes the whole frames off the front of `stream`.
std::vector<Frame> TakeFrames(std::string& stream);
/// Of one datagram; with another length than it says it has no frame.
std::vector<Frame> ReadDatagram(const std::string& datagram);

// all on 127.0.0.1; port 0 takes any free one
Descriptor Listen(int port);
Descriptor OpenDatagrams(int port);
int PortOf(const Descriptor& socket);

// Connections and datagrams. A socket may be used from several threads; one that was closed keeps its number until its
// last owner lets go, so nobody writes into what the system opened next.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Log.h"

namespace engine {

struct SocketError : Error {
    explicit SocketError(int code);
    int code;  ///< of the operating system
};
/// The other side has gone, or this side was closed: no later operation will do better.
bool IsLostConnection(int code);

/// A host and a port, IPv4 or IPv6.
struct NetAddress {
    static std::optional<NetAddress> Parse(const std::string& number, int port);  ///< "127.0.0.1"; asks nobody
    static std::vector<NetAddress> Resolve(const std::string& host, int port);    ///< waits; throws
    static NetAddress Any(int port);                                              ///< each of this machine's

    std::string Text() const;  ///< "127.0.0.1:80"
    int Port() const;
    bool IsSameHost(const NetAddress& other) const;

    alignas(8) unsigned char bytes[32] = {};  ///< as the system wants it
    unsigned size = 0;
};

class TcpSocket {
public:
    struct Options {
        int timeOut = 0;            ///< ms that sending and receiving wait; 0: for ever
        bool isSentAtOnce = false;  ///< small pieces are not gathered
    };
    /// Returns at once; ask HasConnected. Throws when the system has no socket to give.
    static std::shared_ptr<TcpSocket> StartConnect(const NetAddress& address, Options options);
    ~TcpSocket();
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;

    bool HasConnected();  ///< false while it still tries; throws once when the other side refused

    struct Sent {
        size_t count;  ///< bytes that left, perhaps not all
        int error;     ///< 0 when all left
    };
    Sent Send(std::string_view bytes);
    bool HasPeerLeft() const;                     ///< and everything that it sent has been read
    size_t Available() const;                     ///< bytes to receive without waiting; throws
    size_t Receive(char* buffer, size_t length);  ///< 0 at the end of the stream; throws
    void Close();                                 ///< whoever waits in it goes on at once

private:
    explicit TcpSocket(int number) : number(number) {}
    const int number;
    Options options;
    bool isConnected = false;
};

class UdpSocket {
public:
    static std::shared_ptr<UdpSocket> Bind(const NetAddress& local);  ///< throws
    ~UdpSocket();
    UdpSocket(const UdpSocket&) = delete;
    UdpSocket& operator=(const UdpSocket&) = delete;

    size_t SendTo(const NetAddress& address, std::string_view bytes);  ///< bytes that left; 0 when refused
    bool HasDatagram(int waitTime) const;                              ///< waits at most so many ms
    /// One datagram, cut at `length`; its whole length comes back. Throws.
    size_t Receive(char* buffer, size_t length, NetAddress& from);

private:
    explicit UdpSocket(int number) : number(number) {}
    const int number;
};

}  // namespace engine

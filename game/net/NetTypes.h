#pragma once

#include <array>
#include <cstddef>

/// The connections that the client keeps.
enum class TCPType {
    Unknown = -1,
    LOGIN = 0,   ///< login server
    GATE = 1,    ///< gate server; hall, rooms and matchmaking lie behind it
    BATTLE = 2,  ///< battle gate, during an online race
    MaxCount = 3
};

/// Of one connection.
enum class NetState { CONNECTED = 0, RECONNECTING = 1, DISCONNECT = 2, CONNECT_FAILED = 3 };

/// Where the player is; decides how a lost connection is made again.
enum class NetSituation { Null = -1, Login = 0, Lobby = 1, PVPRace = 2, PVERace = 3 };

inline constexpr TCPType allTcpTypes[] = {TCPType::LOGIN, TCPType::GATE, TCPType::BATTLE};

/// One value for each connection.
template <class T>
struct PerConnection {
    T& operator[](TCPType type) { return values.at(size_t(type)); }
    const T& operator[](TCPType type) const { return values.at(size_t(type)); }
    void Fill(const T& value) { values.fill(value); }
    std::array<T, size_t(TCPType::MaxCount)> values{};
};

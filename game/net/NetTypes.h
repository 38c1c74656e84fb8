#pragma once

/// Of one connection.
enum class NetState { CONNECTED = 0, RECONNECTING = 1, DISCONNECT = 2, CONNECT_FAILED = 3 };

/// Where the player is; decides how a lost connection is made again.
enum class NetSituation { Null = -1, Login = 0, Lobby = 1, PVPRace = 2, PVERace = 3 };

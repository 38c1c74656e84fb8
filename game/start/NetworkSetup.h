#pragma once

/// Gives the transport what it asks of login, interface and lobby.
void ConnectNetworkToGame();

/// Closes every connection without telling anybody: the program ends.
void ShutDownNetwork();

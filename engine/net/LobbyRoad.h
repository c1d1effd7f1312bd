// Transports that connect a host and its clients through a LobbyServer. The host has one connection to the
// server for each client: on a shared one, a lost packet of one client would delay all others.
#pragma once
#include "engine/net/Transport.h"
#include <functional>
#include <optional>

using LobbyDoor = std::function<TransportPtr()>; // opens a new connection to the server

// Asks the lobby server one question over a connection of its own.
class LobbyQuestion {
public:
    LobbyQuestion(const LobbyDoor& door, Dict question);
    std::optional<Dict> answer(); // none until it arrives; empty if the server doesn't answer
    bool leaves();                // gives up; call it until it returns false, as the server has to be told

private:
    TransportPtr way;
    Dict question;
    int64_t until; // in microseconds; the server must answer before
    bool closes = false;
};

struct LobbyNews {        // shared with the transport, which may outlive the code that reads this
    std::string code, id; // empty until the lobby is open
    bool lost = false;    // the server can't be reached, or has closed the lobby
};
TransportPtr lobbyHost(LobbyDoor door, Dict announced, std::shared_ptr<LobbyNews> news);
TransportPtr lobbyGuest(const LobbyDoor& door, std::string lobby, std::shared_ptr<LobbyNews> news);

// The ways of a host and its clients that lead over a LobbyServer. Each client has one of its own from the
// server to the host, as a lost packet would hold up all others on a shared one.
#pragma once
#include "engine/net/Transport.h"
#include <functional>
#include <optional>

using LobbyDoor = std::function<TransportPtr()>; // a new way to the server

// A single question and its answer.
class LobbyQuestion {
public:
    LobbyQuestion(const LobbyDoor& door, Dict question);
    std::optional<Dict> answer(); // none yet; an empty one if the server is away
    bool leaves();                // no answer is wanted any more: true until the server knows

private:
    TransportPtr way;
    Dict question;
    int64_t until;
    bool closes = false;
};

struct LobbyNews {        // shared with the transport, which may outlive whoever asks
    std::string code, id; // once the lobby stands
    bool lost = false;    // the server has gone, or the lobby
};
TransportPtr lobbyHost(LobbyDoor door, Dict announced, std::shared_ptr<LobbyNews> news);
TransportPtr lobbyGuest(const LobbyDoor& door, std::string lobby, std::shared_ptr<LobbyNews> news);

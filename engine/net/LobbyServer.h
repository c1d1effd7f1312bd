// Lets players meet who aren't in one network: it lists open lobbies with their codes, and passes packets
// between a host and its clients without reading them. It runs over any transport: sockets in tool/lobby,
// a Road in tests.
//
// Each connection begins with a question, a dictionary:
//   {"open": name, "version", "public"}   -> {"code", "id"}; the lobby closes with this connection
//   {"list": true}                        -> {"lobbies": [{"id", "name", "version"}]}, the public ones
//   {"code": "482913"}                    -> {"id"}, or {"error"}
//   {"xuid": player}                      -> {"xuid": 0}: consoles have numbers of their own, this server knows none
//   {"join": id}                          -> {"go"} once the host has taken it, or {"error"}
//   {"take": number}                      -> {"go"}: the host answers the {"guest": number} that it was told
// After "go" the server passes each packet to the other end.
#pragma once
#include "engine/net/Transport.h"
#include <map>

constexpr int LOBBY_PORT = 8744;

class LobbyServer {
public:
    explicit LobbyServer(TransportPtr transport) : transport(std::move(transport)) {}
    NetFault open() { return transport->open(); }
    void pass(); // handles all packets that have arrived
    size_t lobbies() const { return open_.size(); }

private:
    struct Way {
        int64_t since = 0; // when the connection began, in microseconds
        std::string address;
        int other = NO_LINK; // the link that its packets are passed to
        int host = NO_LINK;  // the host that it has joined or asks to join
        std::string number;  // the one in {"guest": number}, until its host takes it
        bool asked = false;  // each connection has only one question
    };
    struct Lobby {
        std::string id, code, name, version;
        bool isPublic;
        uint64_t number; // grows from lobby to lobby, so that the newest can be listed first
    };
    struct Guesses {
        int wrong = 0;
        int64_t until = 0; // in microseconds; after that the wrong guesses are forgotten
    };
    struct Guess {
        int link;
        std::string code;
        int64_t due;
    };
    void ask(int link, const Dict& question);
    void openLobby(int link, const Dict& question);
    List listed() const;
    void guess(int link, const std::string& code);
    Dict lobbyOf(const std::string& address, const std::string& code);
    void join(int link, const std::string& lobby);
    void take(int link, const std::string& number);
    void end(int link);
    void answer(int link, const Dict& told);
    void cutSilent();
    void cutDeaf();

    TransportPtr transport;
    std::map<int, Way> ways;
    std::map<int, Lobby> open_;             // lobbies by the link of their host
    std::map<std::string, Guesses> guesses; // wrong guesses by address
    std::vector<Guess> delayed;
    uint64_t opened = 0; // number of lobbies opened so far
    int64_t looked = 0;  // when silent connections were last searched for, in microseconds
};

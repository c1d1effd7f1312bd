// Where players meet who have no network in common: keeps open lobbies with their codes, and passes on what a
// host and each of its clients tell each other, unread. It runs over any transport: tool/lobby over sockets,
// tests on a Road.
//
// A way begins with a question, a dictionary:
//   {"open": name, "version", "public"}   -> {"code", "id"}; the lobby stands as long as this way
//   {"list": true}                        -> {"lobbies": [{"id", "name", "version"}]}, the public ones
//   {"code": "482913"}                    -> {"id"}, or {"error"}
//   {"xuid": player}                      -> {"xuid": 0}: consoles have numbers of their own, this server knows none
//   {"join": id}                          -> {"go"} once the host has taken it, or {"error"}
//   {"take": number}                      -> {"go"}: the host answers the {"guest": number} that it was told
// Behind "go" each packet of one end comes out at the other.
#pragma once
#include "engine/net/Transport.h"
#include <map>

constexpr int LOBBY_PORT = 8744;

class LobbyServer {
public:
    explicit LobbyServer(TransportPtr transport) : transport(std::move(transport)) {}
    NetFault open() { return transport->open(); }
    void pass(); // all that has come
    size_t lobbies() const { return open_.size(); }

private:
    struct Way {
        int64_t since = 0; // microseconds
        std::string address;
        int other = NO_LINK; // where its packets go
        int host = NO_LINK;  // whose guest it is, or wants to be
        std::string number;
        bool asked = false;
    };
    struct Lobby {
        std::string id, code, name, version;
        bool isPublic;
        uint64_t number; // in the order in which they were opened
    };
    struct Guesses {
        int wrong = 0;
        int64_t until = 0; // then they are forgotten
        int64_t next = 0;  // earliest answer to the next one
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
    std::map<int, Lobby> open_;             // by their host's way
    std::map<std::string, Guesses> guesses; // by address
    std::vector<Guess> delayed;
    uint64_t opened = 0; // lobbies so far
    int64_t looked = 0;
};

// What a store's program offers to games: the user, friends with their lobbies, achievements and mods. To
// support a store, derive a class from this.
#pragma once
#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "engine/net/Transport.h"

class StoreClient {
public:
    struct User {
        int64_t id = 0;
        std::string name;
        bool isOnline = false, playsThis = false;
        int64_t lobby = 0; // 0: not in a lobby
    };
    static constexpr int LOBBY_JOINED = 1; // response code for success; StoreFacade has the others

    virtual ~StoreClient() = default;
    virtual std::string start() = 0; // returns an error, or "" if it has started
    virtual void dispatch() = 0;     // called once a frame; sends the signals
    virtual User user() const = 0;
    virtual std::vector<User> friends() const = 0;
    virtual std::string branch() const { return ""; } // the installed branch of the game; testers have others
    virtual bool isHandheld() const { return false; }
    Signal<bool> overlayToggled; // the store's menu over the game was opened or closed

    // ---- lobbies, only for friends ----
    virtual int64_t createLobby(int mostMembers) = 0; // 0 if it fails
    virtual void setLobbyData(int64_t lobby, const Dict& data) = 0;
    virtual Dict lobbyData(int64_t lobby) const = 0;
    virtual int64_t lobbyHost(int64_t lobby) const = 0;
    virtual int joinLobby(int64_t lobby) = 0; // returns a response code
    virtual void leaveLobby(int64_t lobby) = 0;
    virtual void invite(const std::string& name, int64_t lobby) = 0;
    Signal<int64_t> joinRequested; // the player has accepted an invitation to this lobby
    virtual TransportPtr hostLobby(int64_t lobby) = 0;
    virtual TransportPtr enterLobby(int64_t lobby) = 0;

    // ---- the workshop, where players share mods: answers are signals with a result code ----
    struct Item {
        int64_t id = 0;
        std::string title, preview, content; // full paths; empty ones aren't changed
    };
    static constexpr int ITEM_DONE = 1;
    virtual void createItem() = 0;
    virtual void updateItem(const Item& item) = 0;
    virtual std::pair<int64_t, int64_t> updateProgress() const = 0; // bytes sent and in all; 0 if unknown
    Signal<int, int64_t, bool> itemCreated; // result, id; must the player accept an agreement?
    Signal<int, bool> itemUpdated;

    // ---- leaderboards of earlier seasons, only to be read ----
    enum Rows { TOP, AROUND_USER, FRIENDS }; // AROUND_USER: `first` and `last` count from the user's rank
    // Finds a board by name; 0 if there is none.
    virtual int64_t findBoard(const std::string&) const { return 0; }
    // Rows of {"steam_id", "global_rank", "score", "details": [number]}.
    virtual List boardRows(int64_t, Rows, int /*first*/, int /*last*/) const { return {}; }

    // ---- what the user has achieved: {"achievements": {id: true}, "stats": {id: number}} ----
    virtual Dict record() const = 0;
    virtual bool keepRecord(const Dict& record) = 0;
};

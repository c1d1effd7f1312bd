// What a store's own program offers the games that it starts: who plays, friends and their lobbies,
// achievements. A store is one class that answers this; StoreFacade makes of it what the game asks of its
// platform.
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
        int64_t lobby = 0; // 0: in none
    };
    static constexpr int JOINED = 1; // the response code of success; for the others see StoreFacade

    virtual ~StoreClient() = default;
    virtual std::string start() = 0; // why it can't; "" if all is well
    virtual void dispatch() = 0;     // once a frame: events come from here
    virtual User user() const = 0;
    virtual std::vector<User> friends() const = 0;
    virtual std::string branch() const { return ""; } // of the game that is installed: testers have their own
    virtual bool isHandheld() const { return false; }
    Signal<bool> overlayToggled; // the store's own menu, over the game

    // ---- lobbies, for friends alone ----
    virtual int64_t createLobby(int mostMembers) = 0; // 0 if it could not
    virtual void setLobbyData(int64_t lobby, const Dict& data) = 0;
    virtual Dict lobbyData(int64_t lobby) const = 0;
    virtual int64_t lobbyHost(int64_t lobby) const = 0;
    virtual int joinLobby(int64_t lobby) = 0; // a response code
    virtual void leaveLobby(int64_t lobby) = 0;
    virtual void invite(const std::string& name, int64_t lobby) = 0;
    Signal<int64_t> joinRequested; // the player has accepted an invitation into this lobby
    virtual TransportPtr hostLobby(int64_t lobby) = 0;
    virtual TransportPtr enterLobby(int64_t lobby) = 0;

    // ---- the workshop, where players share mods: answers come as events, with a result code ----
    struct Item {
        int64_t id = 0;
        std::string title, preview, content; // whole paths; what is empty stays as it was
    };
    static constexpr int DONE = 1;
    virtual void createItem() = 0;
    virtual void updateItem(const Item& item) = 0;
    virtual std::pair<int64_t, int64_t> updateProgress() const = 0; // bytes sent, and all; 0 if unknown
    Signal<int, int64_t, bool> itemCreated;                         // its id; must an agreement be accepted?
    Signal<int, bool> itemUpdated;

    // ---- {"achievements": {id: true}, "stats": {id: number}} ----
    virtual Dict record() const = 0;
    virtual bool keepRecord(const Dict& record) = 0;
};

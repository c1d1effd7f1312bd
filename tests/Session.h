// Whole games in one process that play together: a host and its clients, joined in memory and stepped in
// turn.
//   Session session(2);                     // a host that waits in an empty stage, and two clients
//   session[0].tap("ui_accept");            // the host's program; 1 and 2 are the clients'
//   session.seconds(3);                     // all of them
// session[i] also makes that program the current one. Use it each time before touching the program's nodes or
// services.
#pragma once
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "stages/deviceselection/DeviceSelectionStage.h"
#include "systems/network/Network.h"
#include "tests/Game.h"
#include "tool/departure/Departure.h"

// An empty stage in place of the hall, for tests that are about something else. One press of the host starts
// the run. A client that joins later takes any free Tarrow in the level.
inline const std::pair<std::string, std::string> MEETING{"stages/loadout/MultiplayerloadoutStage.yaml",
                                                         "class: Meeting"};
Files withMeeting();

class Session {
public:
    explicit Session(int clients = 1, Weather weather = {}, Files files = withMeeting())
        : files(files), road(std::make_shared<Road>(weather)) {
        add();
        Network->host(road->host(), ONLINE_ENET);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        steps(30);
        while (clients-- > 0) join(), seconds(0.5); // clients get their numbers in the order of joining
        seconds(1);
    }
    // Adds a program that asks to join; the next steps show whether it may join. `prepare` runs in it first.
    size_t join(const std::function<void()>& prepare = [] {}) {
        add();
        prepare();
        Network->join(road->client(), ONLINE_ENET);
        return games.size() - 1;
    }
    // Adds a program and waits until it is in the level.
    size_t come(const std::function<void()>& meanwhile = [] {}) {
        size_t client = join();
        for (int patience = 60; patience > 0 && stateOf(client) != LEVEL_STAGE_SYNC; --patience)
            meanwhile(), seconds(0.5);
        seconds(1);
        return client;
    }

    Game& operator[](size_t i) {
        games[i]->enter();
        return *games[i];
    }
    size_t size() const { return games.size(); }
    int id(size_t i) { return (*this)[i].room<Net>().ownId(); }
    void steps(int count) {
        while (count-- > 0)
            for (auto& game : games) {
                if (!game) continue;
                game->frame(STEP);
                auto stage = StageManager ? StageManager->currentStage.get() : nullptr;
                if (auto choosing = as<DeviceSelectionStage>(stage); choosing && takesAnyTarrow)
                    choosing->takeFirstFree();
            }
    }
    void seconds(double time) { steps(int(time / STEP + 0.5)); }
    // The state in which the host believes a client to be.
    ConnectionState stateOf(size_t client) {
        int peer = id(client);
        (*this)[0];
        for (auto& record : Network->clients)
            if (record->peerId == peer) return record->connectionState;
        return HANDSHAKE;
    }

    bool takesAnyTarrow = true; // clients that join a running level take the first free Tarrow
    Files files;
    std::shared_ptr<Road> road;
    std::vector<std::unique_ptr<Game>> games;

private:
    void add() {
        games.push_back(std::make_unique<Game>(games.size() + 1, files));
        games.back()->enter();
        makeServices(*games.back());
    }
};

// Players on one floor of rock, each on their own machine. The first one is the host.
//   Diggers party(2);
//   party.on(0); auto drop = Level->drops->networkSpawn({.type = "sand", .position = {0, -20}});
//   party.steps(60);
#pragma once
#include "content/map/drops/DropSynchronizer.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Session.h"

class Diggers : public Session {
public:
    // The host isn't counted in clients, so 0 gives a host alone.
    explicit Diggers(int clients = 1, Weather weather = {}, Files files = withMeeting())
        : Session(clients, weather, files) {
        for (size_t i = 0; i < size(); ++i) enter(i);
    }
    // Chooses the machine that Level, Tarrows, Network and tree() refer to from here on, so call
    // it again before touching another player's world.
    void on(size_t player) { (*this)[player]; }
    static Tarrow* tarrow(size_t player) { return Tarrows->getTarrow("player" + std::to_string(player + 1)); }
    void tellState(size_t player, ConnectionState state) {
        on(player);
        Network->updateLocalConnectionState(state);
        steps(3);
    }

private:
    // Builds the same world on machine i: a Tarrow for every player, not just its own, each under
    // the authority of its owner's peer id. Player ids and their order agree on all machines.
    void enter(size_t i) {
        std::vector<int> ids;
        for (size_t other = 0; other < size(); ++other) ids.push_back(id(other));
        on(i);
        auto floor = make<FixedBody>();
        floor->add(make<Shape>())->setSize({2000, 40});
        // The shape is 40 high around y = 20, so the rock's surface lies at y = 0, and things with
        // a negative y are above it.
        floor->setPosition({0, 20});
        floor->setLayers(layerBit(1) | layerBit(2));
        tree().root()->add(floor);
        Level->drops = tree().root()->add(makeScene<Drops>("content/map/drops/Drops"));
        Level->drops->join("world");
        Tarrows->clear();
        for (size_t other = 0; other < size(); ++other) {
            auto tarrow = tree().root()->add(make<Tarrow>());
            tarrow->playerId = "player" + std::to_string(other + 1);
            tarrow->teamId = "team1";
            tarrow->peerId = ids[other];
            tarrow->setAuthority(ids[other]);
            tarrow->setPosition({50.0 * double(other), -30});
            Tarrows->registerTarrow(tarrow);
        }
        // This has to wait until the loop has registered the Tarrows of all players.
        Tarrows->announceInitialTarrows();
    }
};

// Players on one floor of rock, each on a machine of their own; the first is the host.
//   Diggers party(2);
//   party.on(0); auto drop = Level->drops->network_spawn({.type = "sand", .position = {0, -20}});
//   party.steps(60);
#pragma once
#include "content/map/drops/DropSynchronizer.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "tests/Party.h"

class Diggers : public Party {
public:
    explicit Diggers(int clients = 1, Weather weather = {}) : Party(clients, weather) {
        for (size_t i = 0; i < size(); ++i) enter(i);
    }
    void on(size_t player) { (*this)[player]; }
    // As all others hear it.
    void tellState(size_t player, ConnectionState state) {
        int peer = id(player);
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            for (auto& client : Network->clients)
                if (client->peer_id == peer) client->connection_state = state;
        }
    }
    static Tarrow* tarrow(size_t player) { return Tarrows->getTarrow("player" + std::to_string(player + 1)); }

    void enter(size_t i) {
        std::vector<int> ids;
        for (size_t other = 0; other < size(); ++other) ids.push_back(id(other));
        makeServices((*this)[i]);
        Network->setStepping(true);
        auto floor = make<FixedBody>();
        auto shape = make<Shape>();
        shape->setSize({2000, 40});
        floor->add(shape);
        floor->setPosition({0, 20});
        floor->setLayers(layerBit(1) | layerBit(2));
        tree().root()->add(floor);
        Level->drops = tree().root()->add(makeScene<Drops>("content/map/drops/Drops"));
        for (size_t other = 0; other < size(); ++other) {
            if (other != i) {
                auto client = std::make_shared<Client>();
                client->peer_id = ids[other], client->connection_state = LEVEL_STAGE_SYNC;
                Network->clients.push_back(client);
            }
            auto tarrow = tree().root()->add(make<Tarrow>());
            tarrow->playerId = "player" + std::to_string(other + 1);
            tarrow->teamId = "team1";
            tarrow->peerId = ids[other];
            tarrow->setAuthority(ids[other]);
            tarrow->setPosition({50.0 * double(other), -30});
            Tarrows->registerTarrow(tarrow);
        }
        Tarrows->initialTarrowsSpawned();
    }
};

// The same mine on several machines, with a Tarrow for each machine's player. The first machine is the host.
#pragma once
#include "systems/network/Network.h"
#include "tests/Party.h"
#include "tests/tarrow/Pit.h"

// Builds one game per machine and lets all players join in each of them, so every machine has its
// own copy of every Tarrow. Machines enter in order, because the clients start from the properties
// that the host has saved at the end of its own entry. Asking for a Tarrow also makes its machine
// the current one.
class Crew : public Party {
public:
    explicit Crew(int clients = 1, Weather weather = {}, ConnectionState first = LEVEL_STAGE_SYNC,
                  const std::string& kind = "tarrow1", const Rows& mine = HALL)
        : Party(clients, weather), kind(kind), mine(mine), state(first) {
        for (size_t i = 0; i < size(); ++i) enter(i);
        steps(30);
    }
    void enter(size_t i) {
        std::vector<int> ids;
        for (size_t other = 0; other < size(); ++other) ids.push_back(id(other));
        makeServices((*this)[i]);
        Network->setStepping(true);
        // The deep copy keeps a machine's later changes out of the saved properties, from which
        // the next client starts.
        if (i > 0) Data->replaceAll(properties.deepCopy()); // a client gets the host's properties
        auto trial = dig(mine, kind);
        for (size_t other = 0; other < size(); ++other) {
            if (other != i) {
                auto client = std::make_shared<Client>();
                client->peerId = ids[other], client->connectionState = state;
                Network->clients.push_back(client);
            }
            std::string player = "player" + std::to_string(other + 1);
            // Players stand two tiles apart, at columns 0, 2 and 4, and at the same places on all
            // machines.
            REQUIRE(trial->join(player, ids[other], trial->map->getTilePos({int(other) * 2, 4})));
        }
        Tarrows->announceInitialTarrows();
        if (i == 0) properties = Data->serialize();
    }
    Tarrow* tarrow(size_t machine, size_t player) {
        (*this)[machine];
        return Tarrows->getTarrow("player" + std::to_string(player + 1));
    }
    Vec2 place(size_t machine, size_t player) { return tarrow(machine, player)->globalPosition(); }
    void beginToPlay() { // tells all machines that the clients are in the level now
        for (size_t machine = 0; machine < size(); ++machine) {
            (*this)[machine];
            for (auto& client : Network->clients) client->connectionState = LEVEL_STAGE_SYNC;
        }
    }

private:
    std::string kind;
    Rows mine;
    Dict properties;
    ConnectionState state;
};

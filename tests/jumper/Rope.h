// A host and its clients. Each has a player with the third Tarrow, the jumper, and shows all jumpers.
//   Rope rope(2, {.delay = 0.1, .loss = 0.05});
//   rope.jumper(0, 1)->...                       // the first client's jumper, on the host
#pragma once
#include "game/Tarrows.h"
#include "systems/network/Network.h"
#include "tests/Party.h"
#include "tests/jumper/Course.h"

inline const Rows ROPE_ROOM{"1111111111111111111111", "1....................1", "1....................1",
                            "1....................1", "1....................1", "1....................1",
                            "1..........T.........1", "1111111111111111111111"};

class Rope : public Party { // the first machine is the host
public:
    explicit Rope(int clients, Weather weather = {}, size_t late = 0, Rows mine = ROPE_ROOM)
        : Party(clients, weather), mine(std::move(mine)) {
        for (size_t i = 0; i + late < size(); ++i) enter(i);
        steps(30);
    }
    // Puts a machine into the level, and tells it and the machines there of each other's jumpers.
    void enter(size_t machine) {
        std::vector<int> ids;
        for (size_t other = 0; other < size(); ++other) ids.push_back(id(other));
        makeServices((*this)[machine]);
        Network->setStepping(true);
        if (machine > 0) Data->replaceAll(properties.deepCopy());
        auto trial = digCourse(mine);
        for (size_t other = 0; other < size(); ++other)
            REQUIRE(trial->join("player" + std::to_string(other + 1), ids[other], trial->firstPlace()));
        Tarrows->announceInitialTarrows();
        if (machine == 0) properties = Data->serialize();
        auto tell = [&](size_t one, size_t of) {
            (*this)[one];
            auto client = std::make_shared<Client>();
            client->peerId = ids[of], client->connectionState = LEVEL_STAGE_SYNC;
            Network->clients.push_back(client);
        };
        for (size_t other : present) tell(machine, other), tell(other, machine);
        (*this)[0];
        int64_t tick = Network->tickCount;
        (*this)[machine];
        Network->tickCount = tick;
        present.push_back(machine);
    }
    // Shows a picture for every two steps, as slow machines do.
    void pictures(int count) {
        while (count-- > 0)
            for (auto& game : games) game->frame(2 * STEP);
    }
    Tarrow3* jumper(size_t machine, size_t player) {
        (*this)[machine];
        return as<Tarrow3>(Tarrows->getTarrow("player" + std::to_string(player + 1)));
    }

private:
    Rows mine;
    std::vector<size_t> present;
    Dict properties;
};

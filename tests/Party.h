// A host and its clients in one process, joined in memory and stepped in turn.
//   Party party(2);
//   party[0].steps(1);                      // the host's program; 1 and 2 are the clients'
//   party.steps(60);                        // all of them
// party[i] also makes that program the current one. Use it each time before touching the program's nodes.
#pragma once
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "tests/Game.h"

class Party {
public:
    explicit Party(int clients = 1, Weather weather = {}) : road(std::make_shared<Road>(weather)) {
        for (int i = 0; i <= clients; ++i) games.push_back(std::make_unique<Game>(uint64_t(i) + 1));
        (*this)[0];
        net().open(road->host());
        for (int i = 1; i <= clients; ++i) join(i);
    }
    void join(size_t client) {
        (*this)[client];
        net().open(road->client());
        for (int patience = 600; net().status() != Net::Status::Connected && patience > 0; --patience) {
            steps(1);
            (*this)[client];
        }
    }

    Game& operator[](size_t i) {
        games[i]->enter();
        return *games[i];
    }
    int id(size_t i) { return (*this)[i].room<Net>().ownId(); }
    size_t size() const { return games.size(); }
    void steps(int count) {
        while (count-- > 0)
            for (auto& game : games) game->frame(STEP);
    }

    std::shared_ptr<Road> road;
    std::vector<std::unique_ptr<Game>> games;
};

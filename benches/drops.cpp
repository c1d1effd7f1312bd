// What lies loose in the mine: on the host, which simulates it, and on a client, which follows.
#include "content/map/drops/Drops.h"
#include "benches/Bench.h"
#include "content/drop/Drop.h"
#include "content/map/drops/DropSynchronizer.h"
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "engine/physics/Shape.h"
#include "engine/physics/TileGrid.h"
#include "engine/scene/Scene.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "stages/manager/StageManager.h"
#include "systems/network/Client.h"
#include "systems/network/Network.h"
#include <malloc.h>
#include <string>

namespace {
constexpr int TILES = 2500, STEPS = 120;

struct Peer {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    double took = 0; // milliseconds

    void enter() {
        auto grid = program.root()->add(make<TileGrid>());
        for (int i = 0; i < TILES; ++i) {
            auto tile = make<TileBody>();
            tile->setLayers(layerBit(1) | layerBit(2));
            tile->setPosition(Vec2(i % 100 - 50, i / 100) * 24);
            grid->add(tile);
        }
        Level->drops = program.root()->add(makeScene<Drops>("content/map/drops/Drops"));
        auto tarrow = program.root()->add(make<Tarrow>());
        tarrow->playerId = "player2", tarrow->teamId = "team1";
        tarrow->peerId = Network->is_server() ? Network->clients.at(0)->peer_id : Network->peerId();
        Tarrows->registerTarrow(tarrow);
        Tarrows->initialTarrowsSpawned();
    }
    void step() {
        program.enter();
        took += milliseconds([this] { program.frame(STEP); }, 1);
    }
};

// In the waiting room, with a mine below it.
struct Session {
    std::shared_ptr<Road> road = std::make_shared<Road>();
    Peer host, client;

    Session() {
        makeServices(host.program);
        Network->host(road->host(), ONLINE_ENET);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        steps(30);
        makeServices(client.program);
        Network->join(road->client(), ONLINE_ENET);
        steps(120);
        for (Peer* peer : {&host, &client}) {
            peer->program.enter();
            peer->enter();
        }
    }
    void steps(int count) {
        host.took = client.took = 0;
        for (int i = 0; i < count; ++i) host.step(), client.step();
        host.took /= count, client.took /= count;
    }
    void spawn(int count, double y) {
        host.program.enter();
        for (int i = 0; i < count; ++i)
            Level->drops->network_spawn(
                {.type = "sand", .position = {(i % 80 - 40) * 14.0, y - i / 80 * 16}});
    }
};

size_t memory() { return mallinfo2().uordblks; }
} // namespace

BENCH(drops) {
    Session session;
    session.steps(STEPS);
    double hostIdle = session.host.took, clientIdle = session.client.took;
    for (int count : {100, 400}) {
        std::string name = std::to_string(count) + " drops ";
        session.spawn(count, -1000);
        session.steps(STEPS);
        atMost(name + "falling, host", session.host.took, "ms", 1);
        atMost(name + "falling, client", session.client.took, "ms", 1);
        session.steps(1200);
        session.steps(STEPS);
        atMost(name + "resting, host", session.host.took - hostIdle, "ms more", 0.1);
        atMost(name + "resting, client", session.client.took - clientIdle, "ms more", 0.1);
        session.host.program.enter();
        for (auto& [uid, drop] : Level->drops->get_all_drops()) Level->drops->network_free_drop(uid);
        session.steps(10);
    }
    size_t before = 0;
    for (int round = 0; round < 26; ++round) {
        if (round == 1) before = memory();
        session.spawn(400, -1000);
        session.steps(2);
        session.host.program.enter();
        for (auto& [uid, drop] : Level->drops->get_all_drops()) Level->drops->network_shrink(drop, "team1");
        session.steps(60);
    }
    atMost("left by 10,000 drops", (double(memory()) - double(before)) / 1024, "KB", 64);
}

// The cost of loose drops in the mine of a running level: on the host, which simulates them, and on a client.
#include "content/map/drops/Drops.h"
#include "benches/Bench.h"
#include "content/drop/Drop.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "systems/network/Network.h"
#include "tool/departure/Departure.h"
#include <cstdlib>
#include <malloc.h>
#include <string>
#include <thread>
#include <vector>

namespace {
// The count of steps over which falling drops are measured; idle and resting levels get three
// times as many.
constexpr int STEPS = 100;
// borders of the hall in which drops fall, in cells
constexpr int LEFT = -12, RIGHT = 12, TOP = 1, BOTTOM = 17;

// One of the two programs of a session, with the times of its own steps. Services such as Network
// and Level are those of the program entered last, so each method that uses them enters its own
// first.
struct Peer {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    std::vector<double> steps; // milliseconds of each step
    Peer() {
        program.enter();
        program.log.listen([](auto, auto) {}, true);
        makeServices(program);
    }
    void step() {
        program.enter();
        steps.push_back(milliseconds([this] { program.frame(STEP); }, 1));
    }
    // Reorders the list and needs at least one step in it. Session::steps() empties it first, so
    // the median covers only the latest call.
    double took() { // the median, as other programs slow some steps down
        std::ranges::nth_element(steps, steps.begin() + long(steps.size() / 2));
        return steps[steps.size() / 2];
    }
    bool isInLevel() {
        program.enter();
        return Network->localConnectionState == LEVEL_STAGE_SYNC && StageManager->isInLevel();
    }
};

// A host and a client in one process, joined by a Road and stepped in turn. Once built, both are
// in the level and the hall is dug and free of drops.
struct Session {
    std::shared_ptr<Road> road = std::make_shared<Road>();
    Peer host, client;

    Session() {
        host.program.enter();
        Network->host(road->host(), ONLINE_ENET);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        steps(30);
        client.program.enter();
        Network->join(road->client(), ONLINE_ENET);
        steps(180);
        host.program.enter();
        setOff(true);
        // The two need a varying number of steps to reach the level. After 20,000 the bench aborts
        // rather than hang.
        for (int frames = 0; !host.isInLevel() || !client.isInLevel(); ++frames) {
            if (frames > 20'000) std::abort();
            steps(1);
            // Steps run faster than real time, so a short sleep in every tenth round lets some
            // real time pass as well.
            if (frames % 10 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        steps(900);
        digHall();
    }
    void steps(int count) {
        host.steps.clear(), client.steps.clear();
        for (int i = 0; i < count; ++i) host.step(), client.step();
    }
    // Digs in many rounds, as a cell may have no tile until its neighbours are open. In row 0 only
    // the cell at x = 0 is dug, which leaves the rest of that row as a roof over the hall.
    void digHall() {
        for (int round = 0; round < 60; ++round) {
            host.program.enter();
            Map* map = Level->map;
            for (int y = 0; y < BOTTOM; ++y)
                for (int x = LEFT; x <= RIGHT; ++x)
                    if (Tile* tile = map->getTile({x, y}); tile && (y >= TOP || x == 0))
                        tile->remoteHit({}, 1e6, "team1", "");
            steps(2);
        }
        // Removes whatever drops the digging left, so that the idle measurement starts from an
        // empty hall.
        clear();
        steps(300);
    }
    void clear() {
        host.program.enter();
        for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
        steps(10);
    }
    // Sets the drops in rows of 40, 14 apart, from the hall's second row downward: drop 85 lands
    // in column 5 of row 2, at an offset of (70, 28).
    void spawn(int count) {
        host.program.enter();
        Vec2 corner = Level->map->getTilePos({LEFT, TOP + 1});
        for (int i = 0; i < count; ++i)
            Level->drops->networkSpawn({.type = "sand", .position = corner + Vec2(i % 40, i / 40) * 14});
    }
};

size_t memory() { return mallinfo2().uordblks; }
} // namespace

// Checks that drops leave no memory behind when they come and go all day long.
static void measureMemory() {
    // Of the 35 rounds the first ten only warm up; the other 25 with 400 drops each make the
    // 10,000.
    Session session;
    size_t before = 0;
    for (int round = 0; round < 35; ++round) {
        if (round == 10) before = memory(); // by now the program's lists have grown to their full length
        session.spawn(400);
        session.steps(2);
        session.host.program.enter();
        for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkShrink(drop, "team1");
        session.steps(60);
    }
    // Both sizes become double before the subtraction, as an unsigned difference would wrap round
    // if memory had shrunk.
    atMost("left by 10,000 drops", (double(memory()) - double(before)) / 1024, "KB", 64);
}

BENCH(drops) {
    measureMemory();
    Session session; // the bench ends before the first wave
    session.steps(STEPS * 3);
    // The idle medians are the base for all that follows: falling drops are judged by the time
    // they add, resting ones by the ratio.
    double hostIdle = session.host.took(), clientIdle = session.client.took();
    atMost("a level without drops, host", hostIdle, "ms a step", 2);
    atMost("a level without drops, client", clientIdle, "ms a step", 2);
    for (int count : {100, 400}) {
        std::string name = std::to_string(count) + " drops ";
        session.spawn(count);
        session.steps(STEPS);
        atMost(name + "falling, host", session.host.took() - hostIdle, "ms more", 1);
        atMost(name + "falling, client", session.client.took() - clientIdle, "ms more", 1);
        // Gives the drops time to settle. These steps don't count, as the next call clears the
        // times.
        session.steps(1200);
        session.steps(STEPS * 3);
        atMost(name + "resting, host", session.host.took() / hostIdle, "times", 1.1);
        atMost(name + "resting, client", session.client.took() / clientIdle, "times", 1.1);
        // Without this, the round with 400 drops would also carry the 100 before it.
        session.clear();
    }
}

// The cost of many goblins at work in a wide mine in which tiles break, compared with the same mine without
// them.
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "benches/Bench.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"

namespace {
struct Cost {
    double average = 0, longest = 0; // milliseconds a step
};
// The mine has halls one above the other, three cells high and joined by shafts.
Cost stepWith(bool hasGoblins) {
    constexpr int WIDTH = 81, DEPTH = 56;
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    program.enter();
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    auto trial = make<TarrowTrial>();
    trial->tarrowId = "tarrow4";
    trial->mine.assign(DEPTH, std::string(WIDTH, '.'));
    // Rows 3, 7, 11 and so on up to 55 become floors, which leaves 14 halls. The floors stay open
    // at x = 10, 30, 50 and 70, and these gaps are the shafts.
    for (size_t y = 0; y < DEPTH; ++y)
        for (size_t x = 0; y % 4 == 3 && x < WIDTH; ++x)
            if (x % 20 != 10) trial->mine[y][x] = '1';
    program.root()->add(trial);
    Map* map = trial->map;
    trial->join("player1", 1, map->getTilePos({0, 4}));
    auto kolv = makeScene<Kolv>("content/kolv/kolv1/Kolv1");
    kolv->teamId = "team1";
    // Freed before the kolv joins the tree, so the goblins take no part in the run while the rest
    // of the kolv stays the same.
    if (!hasGoblins) kolv->child("Goblins")->free();
    Level->kolvsByTeamId["team1"] = kolv;
    program.root()->add(kolv);
    auto run = [&](double seconds) {
        for (int i = 0; i < seconds * 60; ++i) program.frame(STEP);
    };
    for (auto [name, value] : {std::pair{".catgoblincount", 20},
                               {".goblinnapduration", 0},
                               {".holesquad", 4},
                               {".holesquadduration", 600},
                               {".squadcount", 2}})
        Data->apply("player1.tarrow4", name, value);
    for (int i = 0; i < 100; ++i)
        Level->drops->networkSpawn(
            {.type = "iron", .position = map->getTilePos({i % 50 - 25, 2 + i / 50 * 8})});
    run(1);
    // Digs six holes at x = -20, 0 and 20 in rows 2 and 10, on the same two rows as the ore. The
    // player is moved to each place first, and reach() spares the time of digging. The first two
    // holes also call a squad.
    for (int i = 0; hasGoblins && i < 6; ++i) {
        Vec2 place = map->getTilePos({i % 3 * 20 - 20, 2 + i / 3 * 8});
        Tarrows->first()->setPosition(place);
        Goblins::of("team1")->spawnHole("player1", place);
        for (Node* hole : tree().group("goblin_holes")) as<GoblinBurrow>(hole)->reach(GoblinBurrow::DUG);
        if (i < 2)
            Goblins::of("team1")->networkTriggerSquad(Tarrows->first(), tree().group("goblin_holes").back());
    }
    run(10);
    Cost cost;
    constexpr int STEPS = 60 * 20;
    for (int step = 0; step < STEPS; ++step) {
        // Breaks a tile with a single hit in each 18th step, 67 in all at most. Hit 0 goes to
        // (-30, 23), hit 59 to (29, 23) and hit 60 to (-30, 27). Cells without a tile are skipped.
        // Both runs break the same cells, so this work cancels out in the difference of the
        // averages.
        if (step % 18 == 0)
            if (Tile* tile = map->getTile({step / 18 % 60 - 30, 23 + step / 18 / 60 * 4}))
                tile->hit({0, 1}, tile->maxHealth, "team1");
        double took = milliseconds([&] { program.frame(STEP); }, 1);
        cost.average += took / STEPS;
        cost.longest = std::max(cost.longest, took);
    }
    return cost;
}
} // namespace

BENCH(goblins) {
    // The averages come from this first pair. The runs below lower the longest step alone, which
    // is judged as it is and not against the mine without goblins.
    Cost with = stepWith(true), without = stepWith(false);
    // The fastest run counts, as other programs slow some runs down.
    for (int i = 0; i < 3; ++i) with.longest = std::min(with.longest, stepWith(true).longest);
    atMost("28 goblins, a step", with.average - without.average, "ms", 0.5);
    atMost("the longest step", with.longest, "ms", 4);
}

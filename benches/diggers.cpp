// Ten robots, six extractors on forty tiles each and a rig with four side drillers, beside the same mine
// without them.
#include "benches/Bench.h"
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/TarrowTrial.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"
#include "systems/data/Data.h"

namespace {
constexpr int WIDE = 80, SEAM = 10, ROWS = 4;

// Halls on a shaft, and between them iron in blocks of ten by four.
std::vector<std::string> mine() {
    std::vector<std::string> rows;
    for (int y = 0; y < 40; ++y) {
        std::string row(WIDE, y % 8 < 3 ? '.' : '4');
        for (int x = 4; y % 8 >= 3 && y % 8 < 3 + ROWS && x + SEAM < WIDE; x += 2 * SEAM)
            row.replace(size_t(x), SEAM, SEAM, 'i');
        row[WIDE / 2] = '.';
        rows.push_back(row);
    }
    return rows;
}

double stepWith(bool diggers) {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    program.enter();
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    auto trial = make<TarrowTrial>();
    trial->mine = mine();
    program.root()->add(trial);
    trial->join("player1", 1, trial->map->getTilePos({0, 1}));
    auto put = [&](const char* type, Vec2i cell) {
        Level->drops->network_spawn(
            {.type = type, .position = trial->map->getTilePos(cell), .team = "team1"});
    };
    if (diggers) {
        Data->apply("team1.extractor.processingtime", 0.3);
        for (int i = 0; i < 10; ++i) put("drillbot", {-36 + i * 7, 1 + i % 4 * 8});
        for (int i = 0; i < 6; ++i) put("extractor", {-32 + i % 3 * 20, 2 + i / 3 * 8});
        auto rig = makeScene<Drill>("content/gadgets/minedriller/Drill");
        rig->teamId = "team1";
        trial->map->add(rig);
        rig->shafts[0]->head->setMotion({.position = {0, 300}});
        Data->apply("team1.drill.sides", 4);
    }
    auto second = [&] {
        for (int step = 0; step < 60; ++step) program.frame(STEP);
    };
    for (int i = 0; i < 30; ++i) second(); // the worms have spread
    Data->apply("team1.extractor.processingtime", 9);
    if (diggers) {
        int worms = 0;
        for (auto& [cell, resource] : trial->map->getVisibleTileCoords())
            if (Tile* tile = trial->map->getTile(cell)) worms += tile->isTileOverlayType(TILE_OVERLAY_WORMS);
        atLeast("tiles with worms", worms, "", 200);
    }
    return milliseconds(second, 20) / 60;
}
} // namespace

BENCH(diggers) { atMost("all that digs by itself, a step", stepWith(true) - stepWith(false), "ms", 0.5); }

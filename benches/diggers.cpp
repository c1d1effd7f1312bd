// The cost of all that digs by itself: ten robots, six extractors on forty tiles each, and a rig with four
// side drillers. Also the cost of events that open or light up much rock at once.
#include "benches/Bench.h"
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/gadgets/probe/ProbeImpulse.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/TarrowTrial.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"
#include "systems/data/Data.h"
#include <functional>

namespace {
constexpr int WIDTH = 80, SEAM_CELLS = 10, SEAM_ROWS = 4;

// A shaft with halls on both sides, and blocks of iron between them, ten by four cells.
std::vector<std::string> mine() {
    std::vector<std::string> rows;
    for (int y = 0; y < 40; ++y) {
        std::string row(WIDTH, y % 8 < 3 ? '.' : '4');
        for (int x = 4; y % 8 >= 3 && y % 8 < 3 + SEAM_ROWS && x + SEAM_CELLS < WIDTH; x += 2 * SEAM_CELLS)
            row.replace(size_t(x), SEAM_CELLS, SEAM_CELLS, 'i');
        row[WIDTH / 2] = '.';
        rows.push_back(row);
    }
    return rows;
}

struct Quarry {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    TarrowTrial* trial = nullptr;

    explicit Quarry(const std::vector<std::string>& mine) {
        program.enter();
        program.log.listen([](auto, auto) {}, true);
        makeServices(program);
        trial = make<TarrowTrial>();
        trial->mine = mine;
        program.root()->add(trial);
        trial->join("player1", 1, trial->map->getTilePos({0, 1}));
    }
};

double stepWith(bool diggers) {
    Quarry quarry(mine());
    auto& [program, trial] = quarry;
    auto put = [&](const char* type, Vec2i cell) {
        Level->drops->networkSpawn({.type = type, .position = trial->map->getTilePos(cell), .team = "team1"});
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
    for (int i = 0; i < 30; ++i) second(); // until the extractors' worms have spread over the ore
    Data->apply("team1.extractor.processingtime", 9);
    if (diggers) {
        int worms = 0;
        for (auto& [cell, resource] : trial->map->getVisibleTileCoords())
            if (Tile* tile = trial->map->getTile(cell)) worms += tile->isTileOverlayType(TILE_OVERLAY_WORMS);
        atLeast("tiles with worms", worms, "", 200);
    }
    return milliseconds(second, 20) / 60;
}

// Measures each step in the two seconds after `strike`, in solid rock. Each step counts with its fastest time
// in several runs, as other programs slow some runs down.
void measureStrike(const std::string& what, size_t cells, const std::function<void(Map&, Vec2)>& strike) {
    constexpr Vec2i MIDDLE(0, 20);
    std::vector<std::string> rock(40, std::string(41, '1'));
    rock[0][20] = rock[1][20] = rock[MIDDLE.y][20] = '.';
    std::vector<double> steps(2 * 60, 1e300);
    size_t found = 0;
    for (int run = 0; run < 7; ++run) {
        Quarry quarry(rock);
        Map& map = *quarry.trial->map;
        map.networkRevealTile(MIDDLE);
        for (int i = 0; i < 60; ++i) quarry.program.frame(STEP);
        size_t before = map.getVisibleTileCoords().size();
        strike(map, map.getTilePos(MIDDLE));
        for (double& step : steps)
            step = std::min(step, milliseconds([&] { quarry.program.frame(STEP); }, 1));
        found = map.getVisibleTileCoords().size() - before;
    }
    atLeast("cells that " + what + " brings to light", double(found), "", double(cells));
    atMost("its longest step", *std::ranges::max_element(steps), "ms", 4);
}
} // namespace

BENCH(diggers) {
    atMost("all that digs by itself, a step", stepWith(true) - stepWith(false), "ms", 0.5);
    measureStrike("a charge of radius 3.5", 50,
                  [](Map& map, Vec2 place) { map.damageTileCircleArea(place, 3.5, "team1", 0.1); });
    measureStrike("a ring of range 8", 200, [](Map& map, Vec2 place) {
        Data->apply("team1.probe.range", 8), Data->apply("team1.probe.permanentrevealrock", true);
        auto impulse = makeScene<ProbeImpulse>("content/gadgets/probe/ProbeImpulse");
        impulse->teamId = "team1";
        map.addTileOverlayEffect(impulse);
        impulse->start(place);
    });
}

// The cost of eight Tarrows with arms that climb, dig and carry, compared with the same mine without players.
#include "benches/Bench.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "game/Level.h"
#include "game/Services.h"
#include <vector>

namespace {
// Gives the milliseconds of one step with `count` Tarrows. Mine, services and drawing of the trial
// are the same for each count, so subtracting the result for 0 leaves what the Tarrows add.
double stepWith(int count) {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    program.enter();
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    auto trial = make<TarrowTrial>();
    trial->tarrowId = "tarrow4";
    trial->mine = std::vector<std::string>(17, std::string(20, '.') + std::string(60, '4'));
    // Even rows are solid, odd rows start with 20 open cells, which gives eight galleries in 17
    // rows. Tarrow i gets row i * 2 - 1, so eight of them use rows 1 to 15, and a ninth would need
    // row 17, beyond the last one.
    for (size_t y = 0; y < trial->mine.size(); y += 2) trial->mine[y] = std::string(80, '4');
    program.root()->add(trial);
    std::vector<Tarrow4*> all;
    for (int i = 1; i <= count; ++i) {
        Vec2 place = trial->map->getTilePos({-30 + i, i * 2 - 1});
        all.push_back(as<Tarrow4>(trial->join("player" + std::to_string(i), 1, place)));
        // Eight Tarrows carry 1, 2, 3, 0, 1, 2, 3 and 0 pieces, 12 in all.
        for (int load = 0; load < i % 4; ++load)
            all.back()->attachCarry(Level->drops->networkSpawn({.type = "iron", .position = place}));
    }
    int step = 0;
    auto second = [&] {
        for (int end = step + 60; step < end; ++step) {
            for (size_t i = 0; i < all.size(); ++i) {
                // `step` runs on from call to call, so the ways change every 600 steps. At step 0,
                // Tarrows 0, 3 and 6 go left and the others right.
                Vec2 way((step / 600 + int(i)) % 3 ? 1 : -1, 0);
                all[i]->moveDirectionInput = way;
                // Stops first, so that the check below can start the new direction in the same
                // step.
                if (all[i]->isMiningMode && way != all[i]->currentMiningDirection)
                    all[i]->networkStopMining();
                if (!all[i]->isMiningMode && all[i]->getTileInDirectionForStart(way))
                    all[i]->networkStartMining(way);
            }
            program.frame(STEP);
        }
    };
    // The first second isn't timed.
    second();
    return milliseconds(second, 30) / 60;
}
} // namespace

BENCH(arms) { atMost("eight with arms, a step", stepWith(8) - stepWith(0), "ms", 0.5); }

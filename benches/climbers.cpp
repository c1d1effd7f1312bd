// Eight climbers that run and jump about a hall, beside the same hall with nobody in it.
#include "benches/Bench.h"
#include "content/map/Map.h"
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "game/Services.h"
#include <vector>

namespace {
// Gives the milliseconds of one step with this many climbers, so that the bench can subtract the
// empty hall's time from the full one's.
double stepWith(int climbers) {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    program.enter();
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    auto trial = make<TarrowTrial>();
    trial->tarrowId = "tarrow3";
    trial->mine = std::vector<std::string>(8, std::string(40, '.'));
    // Pillars two cells high stand on the floor in every sixth column, from 4 to 34.
    for (size_t x = 4; x < 40; x += 6) trial->mine[7][x] = trial->mine[6][x] = '1';
    program.root()->add(trial);
    std::vector<Tarrow3*> all;
    for (int i = 1; i <= climbers; ++i)
        all.push_back(as<Tarrow3>(
            trial->join("player" + std::to_string(i), 1, trial->map->getTilePos({i * 4 - 18, 5}))));
    int step = 0;
    auto second = [&] {
        for (int end = step + 60; step < end; ++step) {
            for (size_t i = 0; i < all.size(); ++i) {
                // Each climber is 7 steps behind the one before, so that they don't all jump in
                // the same step.
                int beat = (step + int(i) * 7) % 40;
                all[i]->moveDirectionInput = {(step / 120 + int(i)) % 2 ? 1.0 : -1.0, 0};
                // The |= leaves a press that is still pending in place.
                all[i]->justPressedUp |= beat == 0 || beat == 20;
                all[i]->pressingUp = beat % 20 < 12;
            }
            program.frame(STEP);
        }
    };
    // An unmeasured second first; step runs on from there.
    second();
    return milliseconds(second, 30) / 60;
}
} // namespace

BENCH(climbers) { atMost("eight climbers, a step", stepWith(8) - stepWith(0), "ms", 0.1); }

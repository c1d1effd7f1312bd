// The cost of 48 spheres in flight: a step of eight players with the second Tarrow, with and without six
// spheres each.
#include "benches/Bench.h"
#include "content/map/Map.h"
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "game/Services.h"
#include "systems/data/Data.h"
#include <vector>

namespace {
// Returns the milliseconds of one step, averaged over a second of 60 steps.
double stepWith(int spheres) {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    program.enter();
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    auto trial = make<TarrowTrial>();
    trial->tarrowId = "tarrow2";
    // 17 equal rows of 80 characters: sixty dots between ten '4' on either side.
    trial->mine =
        std::vector<std::string>(17, std::string(10, '4') + std::string(60, '.') + std::string(10, '4'));
    program.root()->add(trial);
    for (int i = 1; i <= 8; ++i) {
        std::string player = "player" + std::to_string(i);
        // Spreads the players out: player1 starts at cell (-17, 1) and player8 at (18, 15).
        auto tarrow = as<Tarrow2>(trial->join(player, 1, trial->map->getTilePos({i * 5 - 22, i * 2 - 1})));
        // Set before the shots, so that the spheres last through all the measured seconds.
        Data->apply(player + ".tarrow2.spherebaselifetime", 1000);
        for (int sphere = 0; sphere < spheres; ++sphere)
            tarrow->networkShootPinball(tarrow->globalPosition(), 1, 0, Vec2::fromAngle(i + sphere) * 150, 1,
                                        program.random.whole());
    }
    auto second = [&] {
        for (int step = 0; step < 60; ++step) program.frame(STEP);
    };
    // One second passes unmeasured, so that the start does not count.
    second();
    return milliseconds(second, 30) / 60;
}
} // namespace

// Eight players with six spheres make 48; the subtraction removes what the players and the mine
// cost.
BENCH(spheres) { atMost("48 spheres in flight, a step", stepWith(6) - stepWith(0), "ms", 0.3); }

// The cost of eight players who run and jump with the third Tarrow, a jumper, compared with the same cave
// without players. Then the same again with eight pieces of ore in tow, a rope and two blades in flight for
// each.
#include "benches/Bench.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "game/Level.h"
#include "game/Services.h"
#include <vector>

namespace {
double stepWith(int jumpers, bool usesTools = false) {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    program.enter();
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    auto trial = make<TarrowTrial>();
    trial->tarrowId = "tarrow3";
    trial->mine = std::vector<std::string>(8, std::string(40, '.'));
    for (size_t x = 4; x < 40; x += 6) trial->mine[7][x] = trial->mine[6][x] = '1';
    program.root()->add(trial);
    std::vector<Tarrow3*> all;
    for (int i = 1; i <= jumpers; ++i)
        all.push_back(as<Tarrow3>(
            trial->join("player" + std::to_string(i), 1, trial->map->getTilePos({i * 4 - 18, 5}))));
    for (Tarrow3* jumper : all) {
        if (!usesTools) break;
        jumper->showcaseMode = true; // aims where the jumper steers
        jumper->pressingThrow = true;
        Data->apply(jumper->playerId, ".tarrow3.carrylimit", 8);
        // a blade flies for about 0.8 seconds, so each jumper has two in the air
        Data->apply(jumper->playerId, ".tarrow3.kunaicooldown", 0.4);
        Data->apply(jumper->playerId, ".tarrow3.kunaidamage", 0);
        for (int i = 0; i < 8; ++i)
            jumper->attachCarry(Level->drops->networkSpawn({.type = "iron", .position = jumper->position()}));
    }
    int step = 0;
    auto second = [&] {
        for (int end = step + 60; step < end; ++step) {
            for (size_t i = 0; i < all.size(); ++i) {
                int beat = (step + int(i) * 7) % 40;
                all[i]->moveDirectionInput = {(step / 120 + int(i)) % 2 ? 1.0 : -1.0, 0};
                all[i]->justPressedUp |= beat == 0 || beat == 20;
                all[i]->pressingUp = beat % 20 < 12;
                if (!usesTools) continue;
                all[i]->moveDirectionInput = Vec2(all[i]->moveDirectionInput.x, -0.6).normalized();
                all[i]->autoShoot = true;
                if (step % 90 == 0) all[i]->releaseHookInput();
                if (step % 90 == 20) all[i]->throwHook();
            }
            program.frame(STEP);
        }
    };
    second();
    return milliseconds(second, 30) / 60;
}
} // namespace

BENCH(jumpers) {
    double running = stepWith(8);
    atMost("eight jumpers, a step", running - stepWith(0), "ms", 0.1);
    atMost("their loads, ropes and blades", stepWith(8, true) - running, "ms", 0.4);
}

// Whoever was wholly stunned when the run was lost leaves like all others.
#include "content/monster/MonsterKind.h"
#include "tests/monsters/Battle.h"
#include <set>

// Stuns four kinds of monster, tells them that the run is lost, and then watches their animations:
// the beast has to walk, and the others have to reach the end of theirs.
TEST_CASE("a stun ends with the run: who vanishes is gone, and who walks home moves its legs") {
    Bare battle;
    auto worm = battle.spawn("worm"), shifter = battle.spawn("shifter"), phaser = battle.spawn("phaser"),
         beast = battle.spawn("beast");
    waitFor(battle, [&] { return worm->canBeHit() && phaser->canBeHit(); });
    for (Monster* monster : battle.living()) monster->sustainStun(1000, 3);
    battle.steps(3);
    for (Monster* monster : battle.living()) monster->onGameLost();
    std::set<int> legs;
    // Steps singly to collect the different frames shown; a frozen sprite would leave one number
    // in the set.
    for (int step = 0; step < 120; ++step) battle.steps(1), legs.insert(beast->sprite->shownFrame());
    CHECK(legs.size() > 4);
    battle.seconds(4);
    CHECK(!worm->canBeHit());
    for (Monster* monster : {worm, shifter, phaser}) {
        CAPTURE(monster->techId);
        // Frames count from 0, so a finished animation rests on frameCount() - 1.
        CHECK(monster->sprite->shownFrame() == monster->sprite->frameCount() - 1);
    }
}

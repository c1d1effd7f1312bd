// A worm that is just coming up when the run is lost goes down again.
#include "tests/monsters/Battle.h"

TEST_CASE("a worm that comes up when the run is lost goes down again") {
    Bare battle;
    auto worm = battle.spawn("worm");
    waitFor(battle, [&] { return shows(worm, "emerge") && worm->sprite->shownFrame() == 2; });
    worm->onGameLost();
    battle.seconds(5);
    CHECK(!worm->canBeHit());
    CHECK(shows(worm, "burrow"));
}

// A pause in the middle of a stab, whose whine is loud and high.
#include "systems/audio/Sound.h"
#include "tests/sword/Duel.h"

TEST_CASE("a pause silences a sword that is out") {
    Duel duel;
    duel.hold({}, 1);
    duel.seconds(0.4);
    REQUIRE(duel.sword->extending);
    GameWorld->pause(true);
    duel.seconds(1);
    CHECK(!duel.sword->child<Sound>("MoveSound")->isPlaying());
    GameWorld->unpause();
    duel.seconds(0.1);
    CHECK(duel.sword->child<Sound>("MoveSound")->isPlaying());
}

// Who joins while a big tick is below doesn't see it stand on the ground.
#include "content/monster/MonsterSynchronizer.h"
#include "tests/monsters/Battle.h"

TEST_CASE("a late copy of a big tick that is below is not seen") {
    Bare battle;
    auto synchronizer = battle.monsters->monsterSynchronizer;
    battle.monsters->networkSpawnMonster("bigtick", "left");
    waitFor(battle, [&] { return !battle.living().empty() && !battle.living()[0]->canBeHit(); });
    PackedByteStream wave;
    synchronizer->get_initial_data(2, wave);
    for (Monster* monster : battle.living()) monster->freeNow();
    battle.steps(1);
    auto in = PackedByteStream::from_bytes(wave.data);
    synchronizer->set_initial_data(in);
    Monster* copy = battle.living()[0];
    REQUIRE(!copy->canBeHit());
    CHECK(copy->sprite->animation() == "burrow");
}

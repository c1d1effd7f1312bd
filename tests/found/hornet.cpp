// A late copy is made from what the host tells. A hornet can't dash to no place.
#include "content/monster/hornet/Hornet.h"
#include "content/monster/MonsterSynchronizer.h"
#include "tests/monsters/Battle.h"

TEST_CASE("a hornet that is told to dash nowhere is refused") {
    Bare battle;
    auto synchronizer = battle.monsters->monsterSynchronizer;
    for (auto phase : {Hornet::CHANGE_POSITION, Hornet::START_CHANGE_POSITION}) {
        CAPTURE(int(phase));
        auto hornet = as<Hornet>(battle.spawn("hornet"));
        waitFor(battle, [&] { return hornet->phase == phase; });
        hornet->visit.dashes.clear();
        PackedByteStream wave;
        synchronizer->get_initial_data(2, wave);
        hornet->freeNow();
        battle.steps(1);
        auto in = PackedByteStream::from_bytes(wave.data);
        synchronizer->set_initial_data(in);
        CHECK(battle.takeErrors().size() == 1);
        CHECK(battle.living().empty());
        battle.seconds(3); // it crashed here
    }
}

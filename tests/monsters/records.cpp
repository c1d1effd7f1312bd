// A player who joins during a wave gets copies of the monsters, made from the host's data.
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/hornet/Hornet.h"
#include "tests/monsters/Battle.h"

namespace {
// Turns the data of a running wave back into monsters within the same game, and checks that the
// copies fit their originals or that a bad record does no lasting damage. The stream has to be
// written before the originals are freed, and a step passes before it is read, so that copies and
// originals don't meet. The cases bring a monster into a certain state, replace it and then look
// at what is there.
struct Newcomer : Bare { // replaces the monsters by copies, as a new client has them
    void copyAll() {
        auto synchronizer = monsters->monsterSynchronizer;
        PackedByteStream wave;
        synchronizer->getInitialData(2, wave);
        for (Monster* monster : living()) monster->freeNow();
        steps(1);
        auto in = PackedByteStream::fromBytes(wave.data);
        synchronizer->setInitialData(in);
    }
};
} // namespace

TEST_CASE("a late guest doesn't see a big tick that is below the ground") {
    Newcomer battle;
    battle.monsters->networkSpawnMonster("bigtick", "left");
    waitFor(battle, [&] { return !battle.living().empty() && !battle.living()[0]->canBeHit(); });
    battle.copyAll();
    Monster* copy = battle.living()[0];
    REQUIRE(!copy->canBeHit());
    CHECK(shows(copy, "burrow"));
}

TEST_CASE("the record of a hornet without a next dash is refused") {
    Newcomer battle;
    for (auto phase : {Hornet::CHANGE_POSITION, Hornet::START_CHANGE_POSITION}) {
        CAPTURE(int(phase));
        auto hornet = as<Hornet>(battle.spawn("hornet"));
        waitFor(battle, [&] { return hornet->phase == phase; });
        // Changed on the original, so the record is well formed but describes a dash that has
        // nowhere to go.
        hornet->visit.dashes.clear();
        battle.copyAll();
        CHECK(battle.takeErrors().size() == 1);
        CHECK(battle.living().empty());
        battle.seconds(3); // the refused hornet must not crash the game later
    }
}

TEST_CASE("the game goes on after a damaged record of any monster") {
    Random dice(1);
    for (auto& kind : MonsterKind::all()) {
        if (kind.isPart) continue;
        CAPTURE(kind.breed);
        Newcomer battle;
        battle.monsters->networkSpawnMonster(std::string(kind.breed), "left");
        // The waits add up, and each attempt adds another 0.7 seconds, so the later records show
        // monsters well into their fight.
        for (double moment : {0.5, 6.0, 7.0}) {
            battle.seconds(moment);
            auto synchronizer = battle.monsters->monsterSynchronizer;
            PackedByteStream wave;
            synchronizer->getInitialData(2, wave);
            // Each attempt damages a fresh copy of the same record, and the first leaves it whole.
            // An empty record is skipped, as it has no byte to pick.
            for (int attempt = 0; attempt < 15 && !wave.data.empty(); ++attempt) {
                for (Monster* monster : battle.living()) monster->freeNow();
                battle.steps(1);
                Bytes damaged = wave.data;
                if (attempt > 0)
                    for (int i = 0; i < 3; ++i)
                        damaged[size_t(dice.whole(0, int(damaged.size()) - 1))] = uint8_t(dice.whole(0, 255));
                auto in = PackedByteStream::fromBytes(damaged);
                synchronizer->setInitialData(in);
                battle.seconds(0.7);
            }
            // How many records are refused depends on the dice, so the errors are only cleared.
            // The case passes if the game keeps running.
            battle.takeErrors();
        }
    }
}

// Monsters that walk, leap or burrow: when they hurt the Kolv, and what a stun and a lost run do to them.
#include "content/effects/SlimeBurst.h"
#include "content/effects/SlimeExplosionDebris.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/bigtick/BigTick.h"
#include "content/monster/burrower/Burrower.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "stages/level/LevelStage.h"
#include "systems/options/Options.h"
#include "tests/monsters/Battle.h"
#include <map>

namespace {
// Plays short simulated battles and checks walkers, leapers and burrowers through what they leave
// behind: positions, harm done, head counts and logged errors. Monsters arrive either through
// networkSpawnMonster, as in a real wave, or from a spawn packet built by hand when a case needs a
// fixed place and speed. The cases then advance time with battle.steps and battle.seconds and look
// again. The final case works on the bytes themselves and feeds changed packets to the
// synchronizer. The breeds listed here serve the cases that want one of each.
constexpr const char* KINDS[] = {"tick", "bigtick", "worm", "beast", "stag", "driller"};
}

TEST_CASE("each leaping or burrowing monster first hurts the Kolv after its usual time, in every land") {
    // Seconds from the spawn to the first harm. All six breeds can share one battle because harm
    // is counted for each breed.
    const std::map<std::string, double> USUAL{{"worm", 8},  {"tick", 12},    {"beast", 13},
                                              {"stag", 18}, {"bigtick", 22}, {"driller", 37}};
    for (int number = 1; number <= 7; ++number) {
        CAPTURE(number);
        // Worlds 1, 3, 5 and 7 use the left side and 2, 4 and 6 the right, so both sides are
        // covered without fighting each battle twice.
        auto side = number % 2 ? "left" : "right";
        Bare battle("world" + std::to_string(number));
        for (auto& [breed, time] : USUAL) battle.monsters->networkSpawnMonster(breed, side);
        std::map<std::string, double> first;
        // Harm is read before each quarter second passes, so a first hit after 8.1 seconds is
        // noted as 8.25.
        for (double time = 0; time < 50; time += 0.25) {
            for (auto& [breed, usual] : USUAL)
                if (!first.contains(breed) && battle.harm(breed) > 0) first[breed] = time;
            battle.seconds(0.25);
        }
        for (auto& [breed, usual] : USUAL) {
            CAPTURE(breed);
            // The tolerance grows with the time: a worm may be as early as about 5.3 seconds, a
            // driller as early as about 25.6. A breed that did no harm has no entry, so the lookup
            // yields 0 and the check fails.
            CHECK(first[breed] == doctest::Approx(usual).epsilon(0.3));
        }
    }
}

TEST_CASE("a full stun holds leaping and burrowing monsters, and the survivors fight on afterwards") {
    Bare battle;
    // Twelve moments from 1 to 39.5 seconds, so that the stun meets the monsters at different
    // points of their walks, leaps and digs.
    for (double moment = 1; moment < 40; moment += 3.5) {
        CAPTURE(moment);
        std::vector<Monster*> all;
        for (auto breed : {"worm", "beast", "stag", "driller", "bigtick"}) {
            battle.monsters->networkSpawnMonster(breed, "left");
            battle.steps(1);
            all.push_back(battle.living().back());
        }
        battle.seconds(moment);
        auto here = battle.living();
        std::map<Monster*, Vec2> places;
        for (Monster* monster : here) monster->stunIntensity = monster->goalStunIntensity = 1000;
        // The places are noted two steps after the stun is set, so movement within those steps is
        // not held against a monster.
        battle.steps(2);
        for (Monster* monster : here) places[monster] = monster->position();
        battle.seconds(0.4);
        for (auto& [monster, place] : places) {
            CAPTURE(monster->techId);
            // The place must be exactly the same, not just close. Thrown rocks are exempt, and so
            // is a monster that died meanwhile.
            if (monster->alive() && monster->techId != "rock") CHECK(monster->position() == place);
        }
        battle.seconds(3);
        std::map<std::string, double> before;
        for (auto breed : {"worm", "beast", "stag", "driller"}) before[breed] = battle.harm(breed);
        // Forty seconds is more than the 37 a driller usually takes to its first harm, so even the
        // slowest breed asked about here has time for another attack.
        battle.seconds(40);
        for (auto& [breed, harm] : before) {
            CAPTURE(breed);
            CHECK(battle.harm(breed) > harm);
        }
        // The next round uses the same battle. Without this, old monsters would pile up and could
        // do the harm that is expected of the new ones.
        for (Monster* monster : battle.living()) monster->currentHealth = 0, monster->receiveDamage = 1;
        battle.seconds(4);
    }
}

TEST_CASE("leaping and burrowing monsters go home when the run is lost, and none stays at the hull") {
    for (double moment : {1.0, 6.5, 11.2, 12.2, 15.5, 17.0, 22.3, 24.0, 35.0, 40.0}) {
        CAPTURE(moment);
        Bare battle("world1", 100);
        for (auto breed : {"tick", "bigtick", "worm", "beast", "stag", "driller"})
            for (auto side : {"left", "right"}) battle.monsters->networkSpawnMonster(breed, side);
        battle.seconds(moment);
        Battle::set(".kolv.health", 0);
        // The limit makes a run that is never lost fail at the REQUIRE below instead of looping
        // forever.
        for (int patience = 300; patience > 0 && !GameWorld->lost; --patience) battle.steps(1);
        REQUIRE(GameWorld->lost);
        battle.seconds(10);
        auto harm = GameWorld->trackedDamageReceivedByTeamId["team1"];
        // Goes through the whole group rather than living(), so that a dead monster still in the
        // tree is found too.
        tree().each<Monster>("team1-monster", [&](Monster& monster) {
            CAPTURE(monster.techId);
            CHECK(!monster.dead);
            // Up is negative, so a monster caught in the middle of a leap, say at y = -60, would
            // fail here.
            CHECK(monster.position().y > -10);
            CHECK(std::abs(monster.position().x - 2400) > 100);
            CHECK(monster.sprite->animation() != "attack");
        });
        battle.seconds(2);
        // Ten seconds after the loss the harm must have stopped for good: two more seconds may not
        // add anything.
        CHECK(harm == GameWorld->trackedDamageReceivedByTeamId["team1"]);
    }
}

TEST_CASE("slime flies up from the ground, comes down at foot height, and is spared with reduced particles") {
    Battle battle;
    // The drops are collected anew at each call, because they leave the tree on their own and kept
    // pointers would go stale.
    auto drops = [] {
        std::vector<SlimeExplosionDebris*> all;
        for (auto& node : tree().root()->children())
            if (auto drop = as<SlimeExplosionDebris>(node.get())) all.push_back(drop);
        return all;
    };
    Options->reducedParticles = false;
    SlimeBurst{.drops = 9, .light = 3}.at(tree().root(), {-300, 0});
    // The highest point is the smallest y. Drops at -4, -12 and -7 give -12, which passes the
    // check for less than -10.
    double highest = 0;
    for (int step = 0; step < 15; ++step) {
        battle.steps(1);
        for (auto drop : drops()) highest = std::min(highest, double(drop->position().y));
    }
    CHECK(drops().size() == 9);
    CHECK(highest < -10);
    battle.seconds(3);
    CHECK(drops().empty());
    Options->reducedParticles = true;
    // The same nine drops as before, so their absence after one step can only come from the
    // option.
    SlimeBurst{.drops = 9}.at(tree().root(), {-300, 0});
    battle.steps(1);
    CHECK(drops().empty());
}

TEST_CASE("a group of ticks counts as one monster, and a thrown tick as none") {
    Battle battle;
    battle.monsters->networkSpawnMonster("tick", "left");
    battle.seconds(8);
    double heads = 0;
    // The members share one head between them: four equal ticks would count 0.25 each.
    for (Monster* tick : battle.living()) heads += tick->headCount;
    CHECK(battle.living().size() >= 4);
    CHECK(heads == doctest::Approx(1));
    auto kind = MonsterKind::named("tick");
    // Starts the tick 100 above the ground with an upward speed and no sideways one.
    auto packet = Tick::getSpawnData("left", "team1", 0, kind->type, {-300, -100}, {0, -9});
    battle.monsters->monsterSynchronizer->networkSpawn(kind->type, packet, "team1");
    Monster* thrown = battle.living().back();
    CHECK(thrown->headCount == 0);
    // No step has passed since the spawn, so the tick must still be close to its starting height.
    CHECK(thrown->position().y < -90);
    battle.seconds(1.5);
    CHECK(thrown->position().y > -12);
    CHECK(std::abs(thrown->position().x + 300) < 70);
}

TEST_CASE("a big tick can't be hit below the ground, and comes up where it went down") {
    Battle battle;
    battle.monsters->networkSpawnMonster("bigtick", "left");
    battle.steps(2);
    auto tick = as<BigTick>(battle.living()[0]);
    for (int patience = 2000; patience > 0 && tick->canBeHit(); --patience) battle.steps(1);
    CHECK(tick->below == BigTick::Below::BURROW);
    Vec2 hole = tick->position();
    // This would be deadly above the ground. Whether it was ignored shows only after the tick has
    // come up again, when alive() is checked.
    tick->hit("laser", 1000, 100);
    for (int patience = 300; patience > 0 && !tick->canBeHit(); --patience) battle.steps(1);
    CHECK(tick->alive());
    CHECK(tick->position() == hole);
    battle.seconds(2);
    // It came from the left, so walking on towards the Kolv makes x grow.
    CHECK(tick->position().x > hole.x + 5);
}

TEST_CASE("a worm's rock lands after two seconds, even while the laser hits it, unless it breaks") {
    Bare battle;
    battle.spawn("worm");
    // One worm throws both rocks: the first is hit weakly until it lands, the second is broken at
    // once.
    for (bool breaks : {false, true}) {
        CAPTURE(breaks);
        Monster* rock = nullptr;
        for (int patience = 3000; patience > 0 && !rock; --patience) {
            battle.steps(1);
            for (Monster* monster : battle.living())
                if (monster->techId == "rock") rock = monster;
        }
        REQUIRE(rock);
        double before = battle.harm("worm"), time = 0;
        if (breaks) rock->hit("laser", 100, 0);
        // Adds up the length of the steps until the rock is gone, which gives its flight time in
        // game seconds.
        for (; rock->alive() && !rock->dead; time += STEP) {
            if (!breaks) rock->hit("laser", 0.01, 10);
            battle.steps(1);
        }
        if (!breaks) CHECK(time == doctest::Approx(2).epsilon(0.03));
        // One comparison serves both rounds: the harm must grow if the rock was left whole, and
        // must not if it broke.
        CHECK((battle.harm("worm") > before) == !breaks);
        battle.seconds(2);
        // Only the worm may remain, or the next round could take the old rock for a new one.
        CHECK(battle.living().size() == 1);
    }
}

TEST_CASE("a larva falls smoothly, lands where it was thrown, and hatches a walker where it dug in") {
    Battle battle;
    // Drops a larva from 150 above the ground without any speed of its own. A walker is named as
    // the monster to hatch, and the new larva is the last of the living.
    auto throwOne = [&](const char* side, double x) {
        auto kind = MonsterKind::named("burrower");
        auto packet = Burrower::getSpawnData(side, "team1", MonsterKind::named("walker")->type, kind->type,
                                             {x, -150}, {0, 0}, -1);
        battle.monsters->monsterSynchronizer->networkSpawn(kind->type, packet, "team1");
        return as<Burrower>(battle.living().back());
    };
    for (auto side : {"left", "right"}) {
        CAPTURE(side);
        double x = side[0] == 'l' ? -300 : 300;
        Burrower* larva = throwOne(side, x);
        CHECK(larva->drawOrder() == -1);
        Vec2 before = larva->position();
        double longest = 0;
        for (; larva->phase == Burrower::Phase::DROP; before = larva->position()) {
            battle.steps(1);
            // Keeps the longest way covered in a single step. A larva that jumped straight to its
            // landing place would show up here with about 150, far over the limit of 8.
            longest = std::max(longest, larva->position().distanceTo(before));
        }
        CHECK(longest < 8);
        CHECK(std::abs(larva->position().x - x) < 75);
        while (larva->phase != Burrower::Phase::PUPATE) battle.steps(1);
        Vec2 place = larva->position();
        while (larva->phase != Burrower::Phase::DIE) {
            // Between larva and walker there must be no step without a living monster.
            CHECK(!battle.living().empty());
            battle.steps(1);
        }
        REQUIRE(battle.living().size() == 1);
        Monster* walker = battle.living()[0];
        CHECK(walker->techId == "walker");
        CHECK(std::abs(walker->position().x - place.x) < 2);
        // Clears the field, since the next side requires that exactly one monster is alive.
        walker->hit("laser", 1000, 0);
        battle.seconds(3);
    }
    // A larva shot in the air must not hatch anything, even after eight seconds.
    throwOne("left", -300)->hit("laser", 1000, 0);
    battle.seconds(8);
    CHECK(battle.living().empty());
}

TEST_CASE("leaping and burrowing monsters stand still in a pause, whatever they do") {
    Battle battle;
    // With a million health the Kolv outlasts all fourteen rounds, so the run isn't lost halfway.
    Battle::set(".kolv.maxhealth", 1e6), Battle::set(".kolv.health", 1e6);
    for (auto breed : KINDS) battle.monsters->networkSpawnMonster(breed, "left");
    auto stage = as<LevelStage>(StageManager->currentStage);
    // Frame and progress are added up, so frame 3 at progress 0.25 gives 3.25, and an animation
    // that creeps on within one frame is noticed as well.
    auto look = [&] {
        std::vector<std::pair<Vec2, double>> all;
        for (Monster* monster : battle.living())
            all.emplace_back(monster->position(),
                             monster->sprite->shownFrame() + monster->sprite->progress());
        return all;
    };
    for (int moment = 0; moment < 14; ++moment) {
        battle.seconds(3.1);
        stage->pause(true);
        battle.steps(2);
        auto before = look();
        battle.seconds(1);
        CHECK(look() == before);
        stage->unpause(true);
    }
}

TEST_CASE("a damaged packet about a monster spawns nothing and is logged once") {
    Battle battle;
    auto synchronizer = battle.monsters->monsterSynchronizer;
    // Writes a correct header in front of the data, so that a refusal must come from the bytes
    // that belong to the breed.
    auto send = [&](const std::string& breed, const Bytes& data) {
        PackedByteStream out;
        out.encodeU8(MonsterKind::named(breed)->type), out.encodeU32(7), out.encodeVar("team1");
        out.encodeFloat(0), out.appendArray(data);
        synchronizer->spawnFromBytes(out.data);
    };
    for (std::string breed : {"tick", "bigtick", "worm", "beast", "stag", "driller", "diver", "phaser",
                              "shifter", "scarab", "tormentor"}) {
        CAPTURE(breed);
        Bytes good = MonsterKind::named(breed)->getSpawnData("left", "team1", 4);
        std::vector<Bytes> all{Bytes(good.begin(), good.end() - 1)};
        // Makes one number invalid: the monster's path or place, or for a tick the size of its group.
        for (size_t at : {1, 5}) {
            // A diver is tried only with the shortened packet, a tick with both places changed,
            // and the others with the first.
            if (breed == "diver" || (at == 5 && breed != "tick")) continue;
            all.push_back(good);
            // Four bytes of 0xff, read as a 32-bit float, are not a number.
            std::fill_n(all.back().begin() + long(at), 4, uint8_t(0xff));
        }
        for (auto& bad : all) {
            send(breed, bad);
            CHECK(battle.takeErrors().size() == 1);
            CHECK(synchronizer->count() == 0);
        }
        // The untouched packet must work through the same path, which proves that the refusals
        // above were due to the damage.
        send(breed, good);
        CHECK(synchronizer->count() == 1);
        battle.monsters->instantlyKillWave();
        battle.steps(2);
    }
    // The data about a whole wave that a new client gets, each time with some bytes changed.
    for (auto breed : KINDS) battle.monsters->networkSpawnMonster(breed, "left");
    battle.seconds(12);
    PackedByteStream wave;
    synchronizer->getInitialData(2, wave);
    for (int attempt = 0; attempt < 150; ++attempt) {
        battle.monsters->instantlyKillWave();
        battle.steps(1);
        Bytes bytes = wave.data;
        // Seeded with the attempt, so a failing round can be repeated exactly. Attempt 0 changes
        // nothing and must be accepted without an error.
        Random dice{uint64_t(attempt)};
        for (int change = 0; attempt > 0 && change < 6; ++change)
            bytes[size_t(dice.whole(0, int(bytes.size()) - 1))] = uint8_t(dice.whole(0, 255));
        auto in = PackedByteStream::fromBytes(bytes);
        synchronizer->setInitialData(in);
        // Lets the monsters that were accepted in spite of changed bytes run for a few steps, as
        // trouble may appear only then.
        battle.steps(4);
        size_t refused = battle.takeErrors().size();
        CHECK(refused <= 7);
        if (attempt == 0) CHECK(refused == 0);
    }
}

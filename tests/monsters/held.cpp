// A full stun stops each monster, and after a lost run all leave, whatever they were doing.
#include "content/monster/beast/Beast.h"
#include "tests/monsters/Battle.h"
#include <set>

namespace {
// a single monster, also of kinds that usually come in groups
Monster* firstOf(Battle& battle, const std::string& breed) {
    // Both values go into the data before the spawn below, so a breed that normally arrives in a
    // group sends one monster, and living()[0] is the one meant.
    Data->apply(breed, ".groupsize", 1), Data->apply(breed, ".grouprandom", 0);
    battle.monsters->networkSpawnMonster(breed, "left");
    battle.steps(2);
    REQUIRE(!battle.living().empty());
    return battle.living()[0];
}
} // namespace

TEST_CASE("a fully stunned monster does no harm and shows only its stun") {
    for (auto [breed, picture] : {std::pair{"hornet", "sting"},
                                  {"hornet", "sting_quick"},
                                  {"bigtick", "explode"},
                                  {"beast", "threaten"},
                                  {"stag", "walk"},
                                  {"diver", "dive_out"},
                                  {"mucker", "attack"}}) {
        CAPTURE(breed);
        CAPTURE(picture);
        Bare battle;
        Monster* monster = firstOf(battle, breed);
        waitFor(battle, [&] { return shows(monster, picture); }, 120);
        monster->sustainStun(1000, 3);
        battle.steps(2);
        // The name is read after two steps instead of being fixed here, because the stun may bring
        // up a different picture for each breed.
        std::string held = monster->sprite->animation();
        double harm = battle.harm(breed);
        // 150 steps are 2.5 s, which fits inside the 3 s stun. The loop ends at the first change
        // of picture, and the check after it then reports that change.
        for (int step = 0; step < 150 && shows(monster, held); ++step) battle.steps(1);
        CHECK(shows(monster, held));
        CHECK(battle.harm(breed) == harm);
    }
}

TEST_CASE("monsters that are stunned or in mid-action when the run is lost leave like all others") {
    Bare battle;
    auto worm = battle.spawn("worm"), shifter = battle.spawn("shifter"), phaser = battle.spawn("phaser"),
         beast = battle.spawn("beast");
    waitFor(battle, [&] { return worm->canBeHit() && phaser->canBeHit(); });
    // Only the first four monsters are stunned. The worm and the breeder spawned below stay free,
    // so the loss catches them in the middle of an action.
    for (Monster* monster : battle.living()) monster->sustainStun(1000, 3);
    battle.steps(3);
    auto rising = battle.spawn("worm"), falling = battle.spawn("breeder");
    waitFor(battle, [&] { return shows(rising, "emerge") && rising->sprite->shownFrame() == 2; });
    // The wait for the worm takes an unknown time, so this breeder may already have landed. A new
    // one takes its place, to be surely in its fall half a second later.
    falling->freeNow();
    falling = battle.spawn("breeder");
    battle.seconds(0.5);
    REQUIRE(shows(falling, "falling"));
    for (Monster* monster : battle.living()) monster->onGameLost();
    battle.steps(10);
    CHECK(shows(falling, "falling"));
    // More than four different frames within 120 steps show that the beast's legs move again and
    // its picture isn't frozen by the stun.
    std::set<int> legs;
    for (int step = 0; step < 120; ++step) battle.steps(1), legs.insert(beast->sprite->shownFrame());
    CHECK(legs.size() > 4);
    battle.seconds(4);
    for (Monster* monster : {worm, rising}) {
        CHECK(!monster->canBeHit());
        CHECK(shows(monster, "burrow"));
    }
    for (Monster* monster : {worm, rising, shifter, phaser}) {
        CAPTURE(monster->techId);
        CHECK(monster->sprite->shownFrame() == monster->sprite->frameCount() - 1);
    }
}

TEST_CASE("a full stun kills a tick") {
    Bare battle;
    // The handle is weak because the tick may be freed during the steps below. The check therefore
    // asks for the handle before it reads `dead`.
    Weak<Monster> tick = firstOf(battle, "tick");
    battle.seconds(1);
    tick->sustainStun(1000, 0.1);
    battle.seconds(0.5);
    CHECK((!tick || tick->dead));
}

TEST_CASE("a tick that has burst as the run is lost doesn't walk again") {
    Bare battle;
    Monster* tick = firstOf(battle, "tick");
    waitFor(battle, [&] { return tick->dead; });
    tick->onGameLost();
    battle.steps(1);
    CHECK(shows(tick, "explode"));
}

TEST_CASE("a modifier of monsters' damage holds exactly, however small each blow is") {
    for (auto breed : {"walker", "butterfly"}) {
        CAPTURE(breed);
        Bare battle;
        Battle::set(".monstermodifiers.damage", 0.9);
        // With the factor each blow does 0.9 * 2 = 1.8. A growth of 1.8 in one step counts as
        // round(0.9) = 1 blow, and one of 3.6 as round(1.8) = 2. After 30 blows the sum must be
        // near 54; blows rounded to whole numbers would give 60 and fail.
        double usual = 2, sum = 0;
        Data->apply(std::string(breed) + ".damage", usual);
        battle.spawn(breed);
        std::set<double> blows;
        int count = 0;
        for (int step = 0; step < 100 * 60 && count < 30; ++step) {
            battle.steps(1);
            double now = battle.harm(breed);
            if (now == sum) continue;
            count += int(std::round((now - sum) / usual));
            sum = now;
        }
        CHECK(sum == doctest::Approx(0.9 * usual * count).epsilon(0.02));
    }
}

// The repellent: how long it holds a wave back, and what its two mists do to monsters.
#include "content/gadgets/repellent/Repellent.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Road.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"
#include "tests/monsters/Battle.h"

namespace {
// Looks the gadget up at each call, so the result belongs to the machine selected at that moment.
// Don't keep it across a change of machine.
Repellent* repellent() { return Level->getKolv("team1")->descendant<Repellent>("Repellent*"); }
// A key that doesn't exist reads as 0, so a check for 0 can't tell a missing value from a cleared
// one.
double of(std::string_view key) { return Data->ofOr("team1", key, 0).real(); }
void set(std::string_view key, const Value& value) { Data->apply("team1", key, value); }
void takeRepellentAlong(LevelStartData& data) {
    data.loadout->kolvs[0]->primaryGadgetId = "repellent";
    data.tileData = smallMine();
}

// A night on one machine with the repellent in place. `spoil` has to be set before start(), as it
// changes the data that the level starts from. The huge health keeps the Kolv alive through the
// long waits with monsters around.
struct Still : Night {
    Still() {
        spoil = takeRepellentAlong;
        start();
        seconds(4);
        REQUIRE(repellent());
        set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6);
    }
    // Sets the flag again before every step, because the game itself would end a wave that has no
    // monsters. A time of STEP gives exactly one step.
    void night(double time) {
        for (int step = 0; step < time / STEP; ++step) {
            set(".monsters.wavepresent", true);
            steps(1);
        }
    }
    void day() { set(".monsters.wavepresent", false), steps(2); }
    static Monster* spawn() {
        auto monsters = Monsters::of("team1");
        monsters->networkSpawnMonster("walker", "left");
        // Relies on the spawn adding the new monster to the end of the list at once. The list
        // keeps ownership.
        return monsters->monstersInWave.back().get();
    }
};
} // namespace

TEST_CASE("the repellent is ready after 64 seconds, and holds the next wave back for 26.4 seconds") {
    Still still;
    Tarrow* tarrow = Tarrows->getTarrow("player1");
    CHECK_FALSE(repellent()->useHit(tarrow));
    // The repellent doesn't brew before the run has started, so the 64 seconds count from here.
    GameWorld->runStarted = true;
    CHECK(
        waitFor(still, [] { return repellent()->repellentReady; }, 70) == doctest::Approx(64).epsilon(0.01));
    CHECK(repellent()->useHit(tarrow));
    CHECK(of(".monsters.wavedelay") == doctest::Approx(26.4));
    still.steps(2);
    CHECK(repellent()->emitting);
    // The wave's countdown must stand still while the repellent works: 25 of the 26.4 seconds pass
    // without changing it. No new brew grows in that time either.
    double cooldown = of(".monsters.wavecooldown");
    still.seconds(25);
    CHECK(of(".monsters.wavecooldown") == cooldown);
    CHECK(of(".repellent.currentgrowth") == 0);
    // Now 28 seconds have passed, more than 26.4, so the effect is over and the next brew has
    // begun.
    still.seconds(3);
    CHECK_FALSE(repellent()->emitting);
    CHECK(of(".repellent.currentgrowth") > 0);
}

TEST_CASE("a mist lasts its usual time, longer if water was spent on it, and ends with the wave") {
    for (bool isSour : {false, true}) {
        CAPTURE(isSour);
        Still still;
        // The one property that is set decides which mist comes out: the sour one makes monsters
        // take more damage, the other slows them down.
        isSour ? set(".repellent.battlemonstervulnerability", 0.5) : set(".repellent.battleslowdown", 0.5);
        set(".repellent.battledamageovertime", 4), set(".repellent.overchargebattleabilityduration", 0.6);
        set(".repellent.battleuses", 3), set(".inventory.water", 1);
        set(".repellent.battleabilityduration", 6);
        auto vulnerable = [] { return of(".monstermodifiers.damagetaken"); };
        // Runs the night until the mist has gone and returns the seconds that took. The limit of
        // 20 keeps a mist that never ends from hanging the test.
        auto lasts = [&] {
            double time = 0;
            for (; time < 20 && of(".repellent.remainingabilityduration") > 0; time += STEP)
                still.night(STEP);
            return time;
        };
        CHECK_FALSE(repellent()->executeBattle1()); // abilities don't work by day
        still.night(0.1);
        set(".repellent.remainingbattleuses", 0);
        CHECK_FALSE(repellent()->executeBattle1()); // no use is left
        set(".repellent.remainingbattleuses", 3);
        Monster *first = Still::spawn(), *late = nullptr;
        float health = first->currentHealth;
        CHECK(repellent()->executeBattle1());
        CHECK_FALSE(repellent()->executeBattle1()); // the mist of the first use hasn't gone yet
        // Refused attempts cost nothing, so 3 uses have become 2. A vulnerability of 0.5 is added
        // to the normal factor of 1, which gives 1.5.
        CHECK(of(".repellent.remainingbattleuses") == 2);
        CHECK(vulnerable() == (isSour ? 1.5 : 1));
        still.night(1);
        // Comes into a mist that is already there, and must be affected like the first monster.
        late = Still::spawn();
        still.night(0.6);
        for (Monster* monster : {first, late})
            CHECK((isSour ? monster->currentHealth < health : monster->stunLevel() < 0.7));
        // 1.6 of the 6 seconds have been spent above, which leaves 4.4.
        CHECK(lasts() == doctest::Approx(4.4).epsilon(0.03));
        CHECK(vulnerable() == 1);

        CHECK(repellent()->useHold(Tarrows->getTarrow("player1")));
        CHECK(of(".inventory.water") == 0);
        CHECK(repellent()->executeBattle1());
        still.night(STEP);
        // The water added 60 percent: 6 * 1.6 = 9.6 seconds.
        CHECK(lasts() == doctest::Approx(9.6).epsilon(0.02));

        CHECK(repellent()->executeBattle1());
        still.night(1);
        // Ends the wave after one of the mist's 6 seconds, so what is cleared here was cleared by
        // the day and not by time running out.
        still.day();
        CHECK(vulnerable() == 1);
        CHECK(of(".repellent.remainingabilityduration") == 0);
        CHECK_FALSE(repellent()->isOvercharged());
    }
}

TEST_CASE("one press gives one mist on all machines, also on one that joins, and a save keeps the brew") {
    Hunt hunt(1, withMeeting(), takeRepellentAlong);
    hunt.road->weather = {.delay = 0.1, .loss = 0.05};
    hunt[0];
    set(".repellent.battleslowdown", 0.5), set(".repellent.battleuses", 2);
    set(".repellent.battleabilityduration", 30);
    GameWorld->runStarted = true;
    set(".repellent.currentgrowth", 0.999);
    hunt.seconds(2);
    hunt[1];
    REQUIRE(repellent()->repellentReady);
    // Both presses happen before any step, so the second one is made before an answer from machine
    // 0 can arrive. The delay of 0.4 below is that of a single press.
    for (int press = 0; press < 2; ++press) repellent()->useHit(Tarrows->getTarrow("player2"));
    hunt.seconds(1);
    hunt[0];
    CHECK(of(".repellent.delayedcycles") == doctest::Approx(0.4));
    GameWorld->runStarted = false; // else the game would end this wave, which has no monsters
    set(".monsters.wavepresent", true);
    CHECK(repellent()->executeBattle1());
    // Has the new state sent on, so that the other machine shows the mist as well.
    repellent()->child<StateSynchronizer>()->changed();
    hunt.seconds(0.5);
    size_t late = hunt.come();
    for (size_t machine : {size_t(0), size_t(1), late}) {
        CAPTURE(machine);
        hunt[machine];
        CHECK(repellent()->emitting);
        CHECK(repellent()->mode == Repellent::Mode::SLOWDOWN);
        CHECK_FALSE(repellent()->executeBattle1()); // the mist is there on this machine, too
        CHECK(of(".repellent.remainingbattleuses") == 1);
    }
    hunt[0];
    set(".monsters.wavepresent", false);
    hunt.seconds(1);
    for (size_t machine : {size_t(0), size_t(1), late}) {
        hunt[machine];
        CHECK(of(".repellent.remainingabilityduration") == 0);
    }

    hunt[0];
    // The flag is cleared by hand between saving and loading, so it can only be true again because
    // the save holds it.
    Dict saved = repellent()->serialize();
    repellent()->emitting = false;
    repellent()->deserialize(saved);
    CHECK(repellent()->emitting);
}

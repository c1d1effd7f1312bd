// Gadgets that fight or guard the hull by themselves, on each Kolv, with six walkers on either side.
#include "content/gadgets/autocannon/AutoCannon.h"
#include "content/gadgets/kolvarmor/KolvArmor.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "game/Tarrows.h"
#include "systems/data/Content.h"
#include "tests/monsters/Battle.h"

namespace {
// Brings twelve walkers to the hull of the chosen Kolv before the test body begins. The tests then
// let time pass with night or nightUntil, which keep the wave present.
struct Siege : Night {
    Siege(const std::string& kolvId, std::initializer_list<const char*> gadgets) {
        for (auto& [id, scene] : content::TUTORIAL_SCENES)
            GameWorld->tutorialStages[std::string(id)] = Const::TUTORIAL_CONFIRMED;
        // Must be set before start, which builds the level from this data. The lambda refers to
        // the constructor's parameter kolvId, so it must not be called once the constructor has
        // returned.
        spoil = [&](LevelStartData& data) { data.loadout->kolvs[0]->kolvId = kolvId; };
        start();
        seconds(4);
        Battle::set(".shield.stage", 0);
        Battle::set(".kolv.maxhealth", 1e6), Battle::set(".kolv.health", 1e6);
        for (auto id : gadgets) GameWorld->addUpgrade(id, "team1");
        monsters = Monsters::of("team1");
        for (int i = 0; i < 6; ++i)
            for (auto side : {"left", "right"}) monsters->networkSpawnMonster("walker", side);
        night(20); // until the walkers stand at the hull
    }
    // The tutorials were confirmed in GameWorld, which outlives this level, so they are put back
    // for the next one.
    ~Siege() { GameWorld->resetTutorials(); }
    void night(double time) { // keeps the night going, though no wave was announced
        for (; time > 0; time -= STEP) {
            Battle::set(".monsters.wavepresent", true);
            steps(1);
        }
    }
    // Tests the condition before each step, so one that already holds costs no time. It returns
    // false when the time has run out, even if the last step fulfilled the condition.
    bool nightUntil(auto happens, double most) {
        for (; most > 0 && !happens(); most -= STEP) night(STEP);
        return most > 0;
    }
    template <class T> static T* gadget() {
        return Level->getKolv("team1")->descendant<T>(std::string(T::info().name) + "*");
    }
    // Seats the first player at the first station, then taps the battle key. The pauses let each
    // of the two take effect before the next action.
    void takeTheWeapon() {
        Level->getKolv("team1")->stations[0]->useHit(Tarrows->first());
        seconds(0.5);
        tap("kolv_battle");
        seconds(0.5);
    }
    // Entries of the wave can be empty, so they are skipped before isMeant gets a reference.
    size_t count(auto isMeant) const {
        return size_t(std::ranges::count_if(monsters->monstersInWave,
                                            [&](auto& each) { return each && isMeant(*each); }));
    }
    Monsters* monsters;
};
constexpr const char* KOLVS[] = {"kolv1", "kolv2", "kolv3", "kolv4"};
auto anyone = [](const Monster& monster) { return monster.alive(); };
} // namespace

TEST_CASE("the armour holds all attackers for four seconds, and the cannon turns once for each monster") {
    for (std::string kolvId : KOLVS) {
        CAPTURE(kolvId);
        Siege siege(kolvId, {"kolvarmor", "autocannon"});
        auto armor = Siege::gadget<KolvArmor>();
        // A free monster has a stun level of 1 and a stunned one a lower level, so below 0.5 means
        // held.
        auto held = [](const Monster& monster) { return monster.stunLevel() < 0.5; };
        REQUIRE(siege.nightUntil([&] { return armor->isPulsing(); }, 20));
        siege.night(3.9);
        CHECK(siege.count(held) == 12);
        // 3.9 + 2 = 5.9 seconds after the pulse was seen, all twelve must be free again.
        siege.night(2);
        CHECK(siege.count(held) == 0);

        siege.takeTheWeapon();
        auto cannon = Siege::gadget<AutoCannon>();
        double place = cannon->position().x, way = 0;
        int turns = 0;
        CHECK(siege.nightUntil(
            [&] {
                // exchange stores the new place and returns the old one, which leaves the distance
                // moved since the last call. nightUntil calls this once before each step.
                double moved = cannon->position().x - std::exchange(place, cannon->position().x);
                if (moved * way < 0) ++turns;
                // Standing still keeps the last direction, so a turn with a stop in it still
                // counts: after moves of 2, 0 and -1, way is still 2 and the product -2 adds one
                // turn.
                if (moved != 0) way = moved;
                return siege.count(anyone) == 0;
            },
            120));
        CHECK(turns <= 12); // at most one turn for each monster
    }
}

TEST_CASE("the smallest chainsaw kills all monsters that stand at either end of its rail") {
    for (std::string kolvId : KOLVS) {
        CAPTURE(kolvId);
        Siege siege(kolvId, {"chainsaw"});
        siege.takeTheWeapon();
        // The walkers were spawned on both sides, so the saw has to reach either end of its rail
        // within the 60 seconds.
        CHECK(siege.nightUntil([&] { return siege.count(anyone) == 0; }, 60));
    }
}

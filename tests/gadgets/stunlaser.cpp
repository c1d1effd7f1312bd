// The stun laser among real monsters: which one it holds, for how long, and that all machines see the same.
#include "content/gadgets/stunlaser/StunLaser.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Tarrows.h"
#include "systems/Const.h"
#include "tests/hunt/Hunt.h"
#include "tests/monsters/Battle.h"

namespace {
// Looks in the level of the current machine, so after hunt[1] it gives that client's own laser.
// Don't keep the result across a change of machine.
StunLaser* laser() { return Level->getKolv("team1")->descendant<StunLaser>("StunLaser*"); }

struct Lamp : Bare {
    Lamp() {
        GameWorld->addUpgrade("stunlaser", "team1");
        REQUIRE(laser());
    }
    // Adds a monster that stays at its place, which is measured from the Kolv.
    static Monster* foe(const std::string& breed, Vec2 place) {
        auto monster = make<Monster>();
        monster->techId = breed, monster->teamId = "team1";
        monster->sprite = monster->add(make<AnimatedSprite>());
        monster->sprite->setFrames(Sheet::load("content/monster/walker/walker"));
        monster->sprite->setMaterial(Material::load("content/monster/body"));
        monster->add(make<Shape>())->setCircle(12);
        monster->setLayers(layerBit(Const::LAYER_WEAPONS));
        monster->join("monster");
        monster->setPosition(Level->getKolv("team1")->globalPosition() + place);
        return tree().root()->add(monster);
    }
    // The flag is set once more after the last step, so the wave is still present when the caller
    // goes on with something other than fight.
    void fight(double time) {
        for (int step = 0; step < time / STEP; ++step) {
            set(".monsters.wavepresent", true);
            steps(1);
        }
        set(".monsters.wavepresent", true);
    }
};
} // namespace

TEST_CASE("the stun laser works only while a player is seated, and holds a flyer before any walker") {
    Lamp night;
    Monster* walker = night.foe("walker", {150, 0});
    // The flyer is about 320 units from the Kolv and the walker 150, so choosing the flyer can't
    // come from its being nearer.
    Monster* flyer = night.foe("flyer", {-250, -200});
    night.fight(3);
    CHECK_FALSE(laser()->active);
    Level->getKolv("team1")->stations[0]->useHit(Tarrows->first());
    night.seconds(0.5);
    night.tap("kolv_battle"); // ends the pause that began when the player sat down
    night.fight(3);
    CHECK(laser()->target.get() == flyer);
    CHECK(laser()->firing);
    // A stun level of 1 means free and a level near 0 means held, so the walker is untouched while
    // the flyer is almost still.
    CHECK(flyer->stunLevel() < 0.3);
    CHECK(walker->stunLevel() == 1);

    night.fight(6); // until the laser must cool
    CHECK(laser()->remainingCooldown > 0);
    CHECK_FALSE(laser()->firing);
    night.fight(7.5);
    CHECK(laser()->firing);
    // the flyer is out of reach, so the laser turns to the walker
    flyer->setPosition(flyer->position() - Vec2(300, 0));
    night.fight(3);
    CHECK(laser()->target.get() == walker);
}

TEST_CASE("a longer beam that is bought by day already counts for the stun laser's first beam at night") {
    Lamp night;
    // Bought before the first fight step, so the very first beam must already have the longer
    // time.
    GameWorld->addUpgrade("stunlaserstrength1", "team1");
    Lamp::set(".stunlaser.autonomy", true);
    night.foe("walker", {200, 0});
    double burnt = 0;
    // Adds a step when the laser fires after it, so the time spent turning to the walker doesn't
    // count. The cooldown ends the loop, or 12 seconds of fire.
    for (; laser()->remainingCooldown <= 0 && burnt < 12; burnt += laser()->firing ? STEP : 0)
        night.fight(STEP);
    // doctest scales the tolerance by 1 plus the larger value, so 0.02 allows about 0.18 seconds
    // around 8.
    CHECK(burnt == doctest::Approx(8).epsilon(0.02));
}

TEST_CASE("the stun laser at either end of its rail turns to the walker on that side") {
    for (double end : {0.0, 1e4}) {
        Lamp night;
        Monster* left = night.foe("walker", {-200, 0});
        Monster* right = night.foe("walker", {200, 0});
        // Puts the laser at one end before it may work by itself. Both walkers are 200 units from
        // the Kolv, so the laser's own place decides which one it takes.
        laser()->deserialize(Dict({{"probeOffset", end}}));
        Lamp::set(".stunlaser.autonomy", true);
        night.fight(3);
        CHECK(laser()->target.get() == (end == 0 ? left : right));
        CHECK(laser()->firing);
    }
}

TEST_CASE("the stun laser's bubble stuns and hurts monsters that stand together, but never a single one") {
    Lamp night;
    // The fire time of 60 seconds outlasts the six that the test takes, so no cooldown interrupts
    // the bubble.
    for (auto [key, value] : {std::pair{".stunlaser.autonomy", 1.0},
                              {".stunlaser.stunarea", 32.0},
                              {".stunlaser.damagepermonster", 6.0},
                              {".stunlaser.firetime", 60.0}})
        Lamp::set(key, value);
    Monster* first = night.foe("walker", {200, 0});
    night.fight(4);
    CHECK(first->currentHealth == first->maxHealth);
    // The second walker stands 15 units from the first, well within the area of 32. Until now the
    // first was alone and had to keep its full health.
    Monster* second = night.foe("walker", {215, 0});
    night.fight(2);
    CHECK(second->stunIntensity > 0);
    for (Monster* each : {first, second}) CHECK(each->currentHealth < each->maxHealth);
}

TEST_CASE("all machines see the stun laser hold the same monster, also one that joins meanwhile") {
    Hunt hunt;
    hunt.road->weather = {.delay = 0.1};
    hunt[0];
    Data->apply("team1.kolv.maxhealth", 1e6), Data->apply("team1.kolv.health", 1e6);
    GameWorld->serverAddUpgrade("stunlaser", "team1");
    Data->apply("team1.stunlaser.autonomy", true);
    Data->apply("team1.monsters.wavepresent", true);
    auto waves = Monsters::of("team1");
    for (auto side : {"left", "right"}) waves->networkSpawnMonster("walker", side);
    // Plays 1200 steps and, whenever the host's laser fires, asks each client whether its own
    // laser fires at the same monster. held counts these questions, so with two clients one step
    // adds 2.
    auto compare = [&] {
        int same = 0, held = 0;
        for (int step = 0; step < 20 * 60; ++step) {
            hunt.steps(1);
            hunt[0];
            bool fires = laser()->firing;
            // Each machine has its own monster objects, so they are compared by id and not by
            // pointer.
            int64_t target = laser()->target ? laser()->target->monsterId() : 0;
            for (size_t client = 1; fires && client < hunt.size(); ++client) {
                hunt[client];
                REQUIRE(laser());
                ++held;
                same += laser()->firing && laser()->target && laser()->target->monsterId() == target;
            }
        }
        INFO(same << " of " << held);
        // Makes sure that the laser fired often enough for the share below to mean something.
        CHECK(held > 300);
        // Messages take 0.1 seconds, so clients may lag at a change of target: of 400 questions
        // more than 360 must agree.
        CHECK(same > held * 0.9);
    };
    compare();
    hunt.come();
    // Runs the same comparison again, now with the newcomer, because hunt.size() is read anew in
    // each step.
    compare();
}

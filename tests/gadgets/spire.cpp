// The spire against real shots: how many it hits, and the traps that it leaves in their place.
#include "content/gadgets/spire/Spire.h"
#include "content/gadgets/spire/Energytrap.h"
#include "content/kolv/Kolv.h"
#include "content/monster/DirectProjectile.h"
#include "content/view/Viewports.h"
#include "content/view/WorldViewport.h"
#include "engine/scene/Scene.h"
#include "tests/hunt/Hunt.h"
#include "tests/monsters/Battle.h"

namespace {
Spire* spire() { return Level->getKolv("team1")->descendant<Spire>("Spire*"); }
// Sums up the shots of the machine that is current, as tree() belongs to it. A shot that is still
// in the tree but no longer flies adds nothing.
int flying() {
    int count = 0;
    tree().each<MonsterProjectile>("team1-projectile", [&](auto& shot) { count += shot.flying; });
    return count;
}

// Adds a shot above the Kolv. Without a speed it hangs in the air.
DirectProjectile* shoot(Vec2 place, double speed = 0, int damage = 6) {
    auto shot = makeScene<DirectProjectile>("content/monster/flyer/FlyerProjectile");
    shot->teamId = "team1", shot->damageSource = "flyer";
    shot->damage = damage, shot->speed = speed;
    shot->setPosition(Level->getKolv("team1")->globalPosition() + place);
    shot->origin = shot->position(), shot->target = shot->position() + Vec2(300, 0);
    Level->viewports->addElement(shot);
    return shot;
}

struct Mast : Bare {
    Mast() {
        GameWorld->addUpgrade("spire", "team1");
        REQUIRE(spire());
        set(".spire.autonomy", true);
    }
    // Sets the wave flag again before each step. fight(STEP) runs exactly one step, which lets a
    // caller look for a result after every step.
    void fight(double time) {
        for (int step = 0; step < time / STEP; ++step) {
            set(".monsters.wavepresent", true);
            steps(1);
        }
    }
    // Tells splinters from the shots of shoot by their damage source, which is "spire" instead of
    // "flyer".
    static std::vector<DirectProjectile*> splinters() {
        std::vector<DirectProjectile*> all;
        for (auto& each : Level->viewports->originalViewport->children())
            if (auto shot = as<DirectProjectile>(each.get()); shot && shot->damageSource == "spire")
                all.push_back(shot);
        return all;
    }
};
} // namespace

TEST_CASE("the spire strikes the nearest shots first, and recharges for five seconds when it is empty") {
    Mast night;
    // From the Kolv, near is about 224 units away, middle 283 and far 397. The pointers are weak
    // because a struck shot may be deleted while the test still asks for it.
    Weak<DirectProjectile> far = shoot({-300, -260}), near = shoot({-100, -200}), middle = shoot({200, -200});
    night.fight(4.5);
    CHECK(flying() == 3);
    // The checks fall at 4.5, 6.9, 8.9, 12.9 and 15.9 seconds. Two shots go by 8.9, the third
    // still flies at 12.9 because the spire is recharging, and it is gone by 15.9.
    night.fight(2.4);
    CHECK(flying() == 2);
    CHECK((!near || !near->flying));
    night.fight(2);
    CHECK(flying() == 1);
    CHECK((far && far->flying));
    night.fight(4);
    CHECK(flying() == 1);
    night.fight(3);
    CHECK(flying() == 0);
}

TEST_CASE("a shot that the spire strikes bursts into splinters that hurt monsters") {
    Mast night;
    // Both upgrades are on at once, and the checks below expect splinters and no trap, so
    // splitting takes the place of the trap.
    Mast::set(".spire.splitshot", true), Mast::set(".spire.stuntrap", true);
    Mast::set(".spire.splitshotspeed", 200), Mast::set(".spire.splitshotdamage", 8);
    Mast::set(".spire.rechargetime", 0.1);
    shoot({-100, -200}, 0, 16);
    for (int patience = 900; patience > 0 && Mast::splinters().empty(); --patience) night.fight(STEP);
    CHECK(Mast::splinters().size() == 4);
    CHECK_FALSE(Level->viewports->originalViewport->child<Energytrap>());
    // The struck shot carried 16 damage, but each splinter must have the 8 set above.
    for (auto splinter : Mast::splinters()) CHECK(splinter->damage == 8);
    night.fight(0.5);
    CHECK(flying() == 0);
}

TEST_CASE("an energy trap of the spire swallows two shots, and halts a walker with its upgrade") {
    Mast night;
    // Naming std::pair in the first entry lets the others be plain braces. All values must then be
    // doubles, also the 1.0 that serves as a flag.
    for (auto [key, value] : {std::pair{".spire.stuntrapradius", 60.0},
                              {".spire.stuntrapabsorption", 4.0},
                              {".spire.stuntrapduration", 8.0},
                              {".spire.stunmonsters", 1.0}})
        Mast::set(key, value);
    Vec2 place = Level->getKolv("team1")->globalPosition() + Vec2(0, -300);
    // The trap is started after it has been added to the world. The weak pointer that is returned
    // turns false when the trap is gone, which is what the tests ask.
    auto leave = [&](Vec2 at) {
        auto trap = makeScene<Energytrap>("content/gadgets/spire/Energytrap");
        trap->teamId = "team1";
        trap->setPosition(at);
        Level->viewports->addElement(trap);
        trap->start(6);
        return Weak<Energytrap>(trap);
    };
    auto trap = leave(place);
    night.fight(0.5);
    // A shot starts 60 units left of the trap at speed 200, so it gets there in about 0.3 of the
    // 0.8 seconds. The first two are swallowed; the third finds no trap and flies on.
    for (int left : {0, 0, 1}) {
        shoot({-60, -300}, 200);
        night.fight(0.8);
        CHECK(flying() == left);
    }
    CHECK_FALSE(trap);

    Monster* walker = night.spawn("walker", "left");
    night.seconds(1);
    // The trap is placed where the walker stands after its first second, so the walker is in it
    // from the start.
    trap = leave(walker->getCenter());
    night.fight(1);
    CHECK(walker->stunned);
    night.fight(2); // a monster uses the trap up
    CHECK_FALSE(trap);
}

TEST_CASE("all machines see the spire strike the same shots, also one that joins meanwhile") {
    Hunt hunt;
    hunt.road->weather = {.delay = 0.1};
    // Choosing a machine makes globals such as Level, Data and GameWorld mean that machine's own,
    // here the host's.
    hunt[0];
    Data->apply("team1.kolv.maxhealth", 1e6), Data->apply("team1.kolv.health", 1e6);
    GameWorld->serverAddUpgrade("spire", "team1");
    Data->apply("team1.spire.autonomy", true), Data->apply("team1.spire.capacity", 4);
    Data->apply("team1.monsters.wavepresent", true);
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    hunt.seconds(9);
    for (size_t machines : {2, 3}) {
        if (machines == 3) hunt.come();
        // shoot adds a shot to the current machine alone, so each machine gets its own copy, all
        // at the same place.
        for (size_t machine = 0; machine < machines; ++machine) {
            hunt[machine];
            shoot({-100, -200});
        }
        hunt.seconds(2.5);
        for (size_t machine = 0; machine < machines; ++machine) {
            hunt[machine];
            CAPTURE(machine);
            CHECK(flying() == 0);
            // Each round costs one of the four charges: 5 - 2 = 3 are left with two machines, and
            // 5 - 3 = 2 with three. The newcomer must know of the charge that was spent before it
            // joined.
            CHECK(spire()->remainingCapacity == int(5 - machines));
        }
    }
}

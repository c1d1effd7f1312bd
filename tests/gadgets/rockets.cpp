// The rocket launcher behind the hull, against monsters of a real wave.
#include "content/gadgets/rocketlauncher/Rocket.h"
#include "content/gadgets/rocketlauncher/RocketLauncher.h"
#include "content/kolv/Kolv.h"
#include "tests/monsters/Battle.h"

namespace {
struct Battery : Bare {
    Battery() {
        // The upgrade comes before the lookup, because it is what gives the Kolv its launcher.
        // Without one the REQUIRE ends the test here, before a null pointer is used.
        GameWorld->addUpgrade("missile", "team1");
        set(".rocketlauncher.rockets", 3);
        set(".monsters.wavepresent", true);
        launcher = Level->getKolv("team1")->descendant<RocketLauncher>("RocketLauncher*");
        REQUIRE(launcher);
        seconds(1);
    }
    RocketLauncher* launcher;
};
} // namespace

TEST_CASE("rockets fly at the strongest monster first, then at one that has no rocket yet") {
    Battery battery;
    Monster *walker = battery.spawn("walker"), *mucker = battery.spawn("mucker", "right");
    REQUIRE(mucker->maxHealth > walker->maxHealth);
    // No time passes between the three launches, so each choice must take account of the rockets
    // already launched: the stronger mucker first, then the walker, then the mucker again, as both
    // have one by now.
    for (int i = 0; i < 3; ++i) battery.launcher->executeBattle2();
    auto flying = battery.launcher->flying();
    REQUIRE(flying.size() == 3);
    CHECK(flying[0]->target.get() == mucker);
    CHECK(flying[1]->target.get() == walker);
    CHECK(flying[2]->target.get() == mucker);
    CHECK_FALSE(battery.launcher->canShoot());
}

TEST_CASE("a rocket hits within three seconds, wherever its target walks or hovers") {
    for (std::string breed : {"walker", "flyer", "mucker"})
        for (std::string side : {"left", "right"}) {
            CAPTURE(breed);
            CAPTURE(side);
            Battery battery;
            Monster* monster = battery.spawn(breed, side);
            // Both values are raised, so one hit leaves the monster alive and shows as a loss from
            // exactly 1000.
            monster->maxHealth = monster->currentHealth = 1000;
            battery.seconds(4);
            // Waits at most 600 steps for a monster that can be hit. If none comes about, the
            // rocket starts anyway and the CHECK below decides.
            for (int patience = 600; patience > 0 && !monster->canBeHit(); --patience) battery.steps(1);
            battery.launcher->executeBattle2();
            battery.seconds(3);
            CHECK(monster->currentHealth < 1000);
        }
}

TEST_CASE("the rocket launcher replaces a rocket after about 14 seconds") {
    Battery battery;
    battery.set(".rocketlauncher.rockets", 1);
    battery.spawn("walker")->invulnerable = true;
    battery.launcher->executeBattle2();
    battery.seconds(13.9);
    CHECK_FALSE(battery.launcher->canShoot());
    // 13.9 + 0.4 = 14.3, so the new rocket must arrive between 13.9 and 14.3 seconds after the
    // launch.
    battery.seconds(0.4);
    CHECK(battery.launcher->canShoot());
}

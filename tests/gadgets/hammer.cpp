// The two hammers on the hull: their key, the ring that each strike sends out, and the time until the next
// strike.
#include "content/gadgets/rocketlauncher/Rocket.h"
#include "content/gadgets/rocketlauncher/RocketLauncher.h"
#include "content/gadgets/shockwave/Shockwave.h"
#include "content/gadgets/shockwave/ShockwaveHammer.h"
#include "tests/gadgets/Found.h"
#include "tests/kolv/Prey.h"

namespace {
// Takes a running cooldown as the sign that a machine's hammers have struck, and finds rings among
// the direct children of the root. rings() leaves the given machine current.
struct Forge : Found {
    explicit Forge(int clients = 0) : Found("shockwave", clients) {}
    void fightAs(size_t player) { sitDown(player), tap(player, "kolv_battle"); }
    bool strikes(size_t machine) { return at<ShockwaveHammer>(machine)->isInCooldown(); }
    int rings(size_t machine) {
        on(machine);
        return int(std::ranges::count_if(tree().root()->children(),
                                         [](auto& node) { return as<Shockwave>(node.get()) != nullptr; }));
    }
};
} // namespace

TEST_CASE("one key press is one strike of the hammers on all machines, also over a slow line") {
    for (size_t presser : {0, 1, 2}) {
        CAPTURE(presser);
        Forge forge(2);
        forge.fightAs(presser);
        // The line becomes slow only now, so that sitting down has already arrived everywhere.
        forge.road->weather.delay = 0.1;
        forge.tap(presser, "kolv_ability2");
        CHECK(forge.strikes(presser)); // on the presser's own machine the strike begins at once
        std::vector<int> most(forge.size()), begun(forge.size()), before(forge.size());
        for (int i = 0; i < 90; ++i) {
            forge.steps(1);
            for (size_t machine = 0; machine < forge.size(); ++machine) {
                int now = forge.rings(machine);
                // Only a rise in the number of rings counts. For 0, 1, 1, 0 this adds 1, 0 and 0,
                // so a ring that lasts for many steps is one ring, and its end takes nothing away.
                begun[machine] += std::max(0, now - std::exchange(before[machine], now));
            }
        }
        CHECK(begun == std::vector{1, 1, 1});
    }
}

TEST_CASE("the hammers can strike again after 15 seconds") {
    Forge forge;
    auto press = [&] { return forge.at<ShockwaveHammer>(0)->executeBattle2(); };
    CHECK(press());
    forge.seconds(14.9);
    // This refused press must not start the time anew, or the one at 15.1 seconds would fail.
    CHECK_FALSE(press());
    forge.seconds(0.2);
    CHECK(press());
}

TEST_CASE("the hammers' ring hurts each monster once, and more with stronger heads") {
    Forge forge;
    Base::set(".shockwave.damage", 40), Base::set(".shockwave.damagemod", 0.5);
    std::vector<Prey*> crowd;
    // The monsters stand at different distances, so the ring passes them one after the other.
    for (Vec2 place : {Vec2{-300, -20}, {220, -60}, {60, -260}}) crowd.push_back(put(place));
    forge.at<ShockwaveHammer>(0)->executeBattle2();
    forge.seconds(0.9);
    // The ring needs time to grow, so the monster 300 away is not hit yet after 0.9 seconds.
    CHECK(crowd[0]->hits == 0);
    forge.seconds(3);
    for (auto monster : crowd) {
        CHECK(monster->hits == 1);
        // 40 * (1 + 0.5) = 60, all from a single hit.
        CHECK(monster->hurt == 60);
    }
}

TEST_CASE("hammers that are restored in the middle of a strike still have to cool down") {
    Forge forge;
    forge.at<ShockwaveHammer>(0)->executeBattle2();
    forge.seconds(5);
    Dict state = forge.at<ShockwaveHammer>(0)->serialize();
    // This hammer has never struck itself, so its cooldown can only come from the loaded state. 5
    // of the 15 seconds have passed by then.
    auto late = tree().root()->add(makeScene<ShockwaveHammer>("content/gadgets/shockwave/ShockwaveHammer"));
    late->deserialize(state);
    CHECK(late->isInCooldown());
}

TEST_CASE("a key press that starts the hammers also sends a rocket, the same one on all machines") {
    Forge forge(2);
    for (size_t machine = 0; machine < forge.size(); ++machine) {
        forge.on(machine);
        GameWorld->addUpgrade("missile", "team1");
        // On the clients the value is written as if it came from the server.
        machine == 0 ? Base::set(".monsters.wavepresent", true)
                     : void(Data->serverApply("team1.monsters.wavepresent", true));
        // The target is far away, so that the rocket is still in the air when it is looked for.
        put({4000, -2000}, 10, "team1-monster");
    }
    forge.fightAs(1);
    forge.seconds(1);
    forge.tap(1, "kolv_ability2");
    forge.seconds(0.2);
    std::vector<int64_t> rockets;
    for (size_t machine = 0; machine < forge.size(); ++machine) {
        CAPTURE(machine);
        auto flying = forge.at<RocketLauncher>(machine)->flying();
        REQUIRE(flying.size() == 1);
        rockets.push_back(flying[0]->UID);
        CHECK(forge.strikes(machine));
        CHECK_FALSE(forge.at<RocketLauncher>(machine)->canShoot());
    }
    // All three numbers must equal the first, so each machine shows the same rocket and not one of
    // its own.
    CHECK(std::ranges::count(rockets, rockets[0]) == 3);
}

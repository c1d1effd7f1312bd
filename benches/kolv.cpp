// The cost of a night at the artillery, with both guns at their fastest and the arc of its grenades drawn in
// every step. Also checks that the number of nodes doesn't grow while the artillery, the sword, the tesla or
// the turrets fight for a minute.
#include "content/kolv/Kolv.h"
#include "benches/Bench.h"
#include "content/kolv/Battle.h"
#include "content/map/Map.h"
#include "content/weapons/SecondaryWeapon.h"
#include "content/weapons/artillery/Artillery.h"
#include "content/weapons/artillery/Bullet.h"
#include "content/weapons/artillery/BulletSmoke.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"
#include "tests/kolv/Prey.h"

REGISTER(Prey, c) {}

namespace {
// Counts the node itself too, so a leaf gives 1 and a parent of two leaves gives 3.
size_t nodesBelow(const Node* node) {
    size_t count = 1;
    for (auto& child : node->children()) count += nodesBelow(child.get());
    return count;
}

// Sets up a map, the ground and a kolv by hand, without a stage, and returns the kolv's first
// weapon. The tree owns that weapon, so the program has to outlive its use. The kind "kolv3" leads
// to the scene content/kolv/kolv3/Kolv3.
PrimaryWeapon* putUp(Program& program, const std::string& kind) {
    makeServices(program);
    Level->loadout = Loadout::default_();
    GameWorld->prepareCleanData();
    Level->map = program.root()->add(makeScene<Map>("content/map/Map"));
    program.root()->add(makeScene("content/worlds/Ground"));
    auto kolv = makeScene<Kolv>("content/kolv/" + kind + "/K" + kind.substr(1));
    kolv->teamId = "team1";
    Level->kolvsByTeamId["team1"] = kolv;
    program.root()->add(kolv);
    kolv->init();
    Data->apply("team1.kolv.mainweapons", 1);
    return kolv->getWeapons().at(0);
}

// Uses a weapon for a minute, always with monsters in its reach.
void minuteOf(const std::string& weaponId, const std::string& kind,
              std::initializer_list<std::pair<std::string, Value>> upgrades) {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    PrimaryWeapon* weapon = putUp(program, kind);
    for (auto& [key, value] : upgrades) Data->apply("team1", "." + weaponId + "." + key, value);
    for (double x : {-200.0, 0.0, 200.0}) {
        auto prey = put({x, x == 0 ? -180.0 : -16.0}, 12);
        prey->join("team1-monster");
        Level->monstersByTeamId["team1"] = prey;
    }
    Data->apply("team1.monsters.wavecooldown", 0);
    Data->apply("team1.monsters.wavepresent", true);
    weapon->start();
    // No stage begins the night here, so the listeners are started by hand, after the weapon and
    // with the wave already present.
    tree().each<BattleListener>("team1-battle-start-stop-listener", [](auto& each) { each.start(); });
    // Returns the peak and not the last count, because shots and effects come and go from step to
    // step.
    auto most = [&](int seconds) {
        size_t nodes = 0;
        for (int step = 0; step < seconds * 60; ++step) {
            // Turns round every 100 steps and lets go for 10 steps out of 120, so the weapon also
            // goes through releases and new presses. The count of steps begins anew with each
            // call.
            weapon->inputs({step % 200 < 100 ? 1.0 : -1.0, 0}, step % 120 < 110, 0, {});
            program.frame(STEP);
            nodes = std::max(nodes, tree().size());
        }
        return double(nodes);
    };
    // The first five seconds don't count. Then the peak of seconds 5 to 20 is compared with that
    // of seconds 50 to 65, two spans of equal length, so a steady leak shows as a ratio above 1.
    most(5);
    double early = most(15);
    most(30);
    atMost("nodes after a minute with " + weaponId, most(15) / early, "times those after 10 s", 1.1);
}
} // namespace

BENCH(kolv) {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    auto turret = as<Artillery>(putUp(program, "kolv3"));
    Data->apply("team1.artillery.machinegunbarrels", 2);
    Data->apply("team1.artillery.machinegunreloadspeed", 0.05);
    auto play = [&](double seconds, double special) {
        for (int step = 0; step < int(seconds * 60); ++step) {
            turret->inputs({}, 0, special, {});
            program.frame(STEP);
        }
    };
    play(1, 0);
    // A step without fire, taken off from both the waiting gadgets and the fire below.
    double rest = milliseconds([&] { play(1, 0); }) / 60;
    std::vector<SecondaryWeapon*> gadgets;
    for (int i = 0; i < 40; ++i) {
        gadgets.push_back(make<SecondaryWeapon>());
        Level->getKolv("team1")->addGadget(gadgets.back(), "team1", "kolvsurface");
    }
    play(1, 0);
    atMost("40 gadgets that wait for the night", milliseconds([&] { play(1, 0); }) / 60 - rest, "ms a step",
           0.03);
    // They have to go before the guns start, or their cost would count as part of the fire.
    for (auto gadget : gadgets) gadget->remove();
    turret->start();
    // After ten seconds bullets and smoke have built up, so the counts taken next stand for steady
    // fire and not for its beginning.
    play(10, 1);
    size_t nodes = nodesBelow(program.root()), trails = BulletSmokeManager::get().children().size();
    double fire = milliseconds([&] { play(1, 1); }) / 60;

    size_t bullets = 0;
    // Looks at the map's direct children alone. The cast gives null for other nodes, which adds 0.
    // The check after it makes sure that the timed second really had a battle's worth of bullets.
    for (auto& each : Level->map->children()) bullets += as<Bullet>(each.get()) != nullptr;
    atLeast("bullets in the air", double(bullets), "", 50);
    atMost("a step of fire", fire - rest, "ms", 0.3);
    play(45, 1);
    atMost("nodes after a minute of fire", double(nodesBelow(program.root())) / double(nodes),
           "times those after 10 s", 1.05);
    atMost("smoke trails after it", double(BulletSmokeManager::get().children().size()) / double(trails),
           "times", 1.05);

    // Each call puts up a program and services of its own, so the turret above isn't used any more
    // from here on.
    minuteOf("sword", "kolv2", {{"stabcooldown", 0.5}, {"stabexplosive", 2}, {"electricdamage", 1}});
    minuteOf("sword", "kolv2", {{"javelin", true}, {"stabarrowhead", 3}});
    minuteOf("tesla", "kolv4", {{"persistance", 8}, {"quickshotstrength", 0.5}});
    minuteOf("turrets", "kolv5", {{"weapon2", "machinegun"}, {"machineguntimebetweenshots", 0.1}});
}

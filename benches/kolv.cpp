// What a night at the artillery costs: both guns at their fastest, and the arc drawn in every step.
#include "content/kolv/Kolv.h"
#include "benches/Bench.h"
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

namespace {
size_t nodesBelow(const Node* node) {
    size_t count = 1;
    for (auto& child : node->children()) count += nodesBelow(child.get());
    return count;
}

Artillery* putUpTurret(Program& program) {
    makeServices(program);
    Level->loadout = Loadout::default_();
    GameWorld->prepareCleanData();
    Level->map = program.root()->add(makeScene<Map>("content/map/Map"));
    program.root()->add(makeScene("content/worlds/Ground"));
    auto kolv = makeScene<Kolv>("content/kolv/kolv3/Kolv3");
    kolv->teamId = "team1";
    Level->kolvsByTeamId["team1"] = kolv;
    program.root()->add(kolv);
    kolv->init();
    Data->apply("team1.kolv.mainweapons", 1);
    Data->apply("team1.artillery.machinegunbarrels", 2);
    Data->apply("team1.artillery.machinegunreloadspeed", 0.05);
    return as<Artillery>(kolv->getWeapons().at(0));
}
} // namespace

BENCH(kolv) {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    Artillery* turret = putUpTurret(program);
    auto play = [&](double seconds, double special) {
        for (int step = 0; step < int(seconds * 60); ++step) {
            turret->inputs({}, 0, special, {});
            program.frame(STEP);
        }
    };
    play(1, 0);
    double rest = milliseconds([&] { play(1, 0); }) / 60;
    std::vector<SecondaryWeapon*> gadgets;
    for (int i = 0; i < 40; ++i) {
        gadgets.push_back(make<SecondaryWeapon>());
        Level->getKolv("team1")->addGadget(gadgets.back(), "team1", "kolvsurface");
    }
    play(1, 0);
    atMost("40 gadgets that wait for the night", milliseconds([&] { play(1, 0); }) / 60 - rest, "ms a step",
           0.03);
    for (auto gadget : gadgets) gadget->remove();
    turret->start();
    play(10, 1);
    size_t nodes = nodesBelow(program.root()), trails = BulletSmokePool::get().children().size();
    double fire = milliseconds([&] { play(1, 1); }) / 60;

    size_t bullets = 0;
    for (auto& each : Level->map->children()) bullets += as<Bullet>(each.get()) != nullptr;
    atLeast("bullets in the air", double(bullets), "", 50);
    atMost("a step of fire", fire - rest, "ms", 0.3);
    play(45, 1);
    atMost("nodes after a minute of fire", double(nodesBelow(program.root())) / double(nodes),
           "times those after 10 s", 1.05);
    atMost("smoke trails after it", double(BulletSmokePool::get().children().size()) / double(trails),
           "times", 1.05);
}

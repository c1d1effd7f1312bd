/*
 * Runs the transport drones through the dispatcher and, at night, the team's battle drones or
 * parasites. Followed team values feed the setters, and changeWave fills or empties two counters:
 * grid drones still to come and parasite launches still allowed. The host's frame spends the first
 * counter and calls releaseGridDrone on every peer, where the seed waits in inTheNest until the
 * nest's animation reaches its leaving frame and leaveNest launches the drone. Parasites start
 * with executeBattle1 and fly out at once, after which chooseTarget gives them monsters one at a
 * time.
 */
#include "content/gadgets/droneyard/DroneYard.h"
#include "content/gadgets/droneyard/BattleDrone.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/gadgets/droneyard/ParasiteDrone.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/net/Limits.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Path.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(DroneYard, c) {
    constexpr double MOST_PARASITES = 100;
    c.remote("releaseGridDrone", &DroneYard::releaseGridDrone, FromHost)
        .remote("releaseParasites", &DroneYard::releaseParasites, FromHost)
        .accepts(between(0, MOST_PARASITES));
}

namespace {
// About halfway through the 14 frames, when the hatch in the art stands fully open.
constexpr int LEAVING_FRAME = 7; // frame of the animation "spawn"
// If drones come at shorter intervals than this, the nest's animation runs at double speed.
constexpr double QUICK_NEST_SECONDS = 2;
// The longest distance between neighbouring drones, as a share of their path.
constexpr double MOST_DISTANCE_SHARE = 0.2;
constexpr int MOST_DRONES_SHOWN = 3, KOLVS = 4;
} // namespace

void DroneYard::onBuilt() {
    dispatcher = child<DroneDispatcher>();
    rack = child<Sprite>("Rack");
    nest = child<AnimatedSprite>("Nest");
    glow = child<AnimatedSprite>("Overcharge");
    nest->frameShown.connect(this, [this](int frame) {
        if (frame == LEAVING_FRAME) leaveNest();
    });
    nest->finished.connect(this, [this] { nest->play("idle"); });
}

void DroneYard::onReady() {
    hang();
    if (auto kolv = ancestor<Kolv>()) // the paths are relative to the Kolv's foot
        for (auto path : {"BattleDronePath", "ParasitePath"})
            child<Path>(path)->setGlobalPosition(kolv->globalPosition());
    Super::onReady();
    dispatcher->init(teamId);
    Data->follow(this, teamId + ".droneyard.dronespeed", &DroneYard::setDroneSpeed);
    Data->follow(this, teamId + ".droneyard.transportdronecount", &DroneYard::showCount);
    Data->follow(this, teamId + ".droneyard.overcharged", &DroneYard::showOvercharge);
    Data->follow(this, teamId + ".droneyard.battleability", &DroneYard::setAbility);
    Data->follow(this, teamId + ".droneyard.battleabilityuses", &DroneYard::setUses);
    Data->follow(this, teamId + ".monsters.wavepresent", &DroneYard::changeWave);
    // Until this is set, setAbility, setUses and changeWave leave the remaining counters alone, so
    // values that reach them during the setup can't refill a wave that is under way.
    isSetUp = true;
    Level->addTutorial(this, "overcharge", teamId);
    Style->init(this);
}
void DroneYard::remove() { free(); } // the dispatcher frees its drones as it leaves

// Seeds still in the nest and seeds of grid drones in flight go out as one list. When reading, the
// two locals are overwritten, while areOut still tells what this peer had before.
void DroneYard::keep(SaveRecord& save) {
    save.as("station", 200);
    dispatcher->keep(save);
    std::vector<int64_t> grid = inTheNest;
    int parasites = 0;
    bool areOut = !grid.empty();
    tree().each<WaveDrone>(teamId + "-battle_drones", [&](WaveDrone& drone) {
        // Drones on their way home count here too, though they are left out of the list and the
        // number.
        areOut = true;
        if (auto watch = as<BattleDrone>(&drone); watch && !drone.returning) grid.push_back(watch->seed);
        parasites += as<ParasiteDrone>(&drone) && !drone.returning;
    });
    save.forPeers(grid).forPeers(parasites);
    // A peer that joins in the middle of a wave has no battle drones yet: they fly out on its machine now.
    if (!save.isReading() || !save.isForPeers() || !isSetUp || areOut || !isNight()) return;
    inTheNest = grid;
    leaveNest();
    sendParasites(parasites);
}

// ---- by day ----

void DroneYard::setDroneSpeed(double speed) { dispatcher->setBaseSpeed(speed); }

// The picture has columns for one, two and more drones, and a row for each of four Kolvs. The fifth Kolv uses
// the last row.
void DroneYard::showCount(int drones) {
    // A kolvId ending in 3 gives row 2, and an empty one row 0. With no drones the rack still
    // shows the column for one, but the dispatcher gets the true 0.
    int look = kolvId.empty() ? 0 : clamp(kolvId.back() - '1', 0, KOLVS - 1);
    rack->setCell({clamp(drones, 1, MOST_DRONES_SHOWN) - 1, look});
    dispatcher->setAmount(drones);
}

// ---- overcharging ----

bool DroneYard::canOvercharge() const {
    return !isOvercharged() && value(".droneyard.overchargebattledronecount") > 0;
}
int DroneYard::moreDrones() const {
    return int(
        std::ceil(value(".droneyard.battledronecount") * value(".droneyard.overchargebattledronecount")));
}
int DroneYard::droneCount() const {
    return int(value(".droneyard.battledronecount")) + (isOvercharged() ? moreDrones() : 0);
}
// Only a running grid needs its counter raised. An overcharge before the wave is counted by
// changeWave, and a launch of parasites asks droneCount afresh.
void DroneYard::overcharge() {
    Super::overcharge();
    // If all drones have already left, no more are added.
    if (double left = value(".droneyard.remainingbattledronecount"); left > 0)
        write(".droneyard.remainingbattledronecount", left + moreDrones());
}
void DroneYard::showOvercharge(bool on) { glow->play(on ? "active" : "inactive"); }

// ---- waves ----

void DroneYard::setAbility(int learned, int before) {
    ability = Ability(clamp(learned, 0, int(Ability::PARASITES)));
    nest->play(ability == Ability::NOTHING ? "none" : "idle");
    if (ability == Ability::PARASITES) join(teamId + "-kolv_ability1");
    if (ability == Ability::BATTLEGRID && before == 0 && isSetUp && isNight())
        write(".droneyard.remainingbattledronecount", droneCount());
}
// Adds only the gain, so uses already spent stay spent: going from 1 to 2 with none left gives 0 +
// 2 - 1 = 1.
void DroneYard::setUses(int uses, int before) {
    if (uses > before && isSetUp && isNight())
        write(".droneyard.remainingbattleabilityuses",
              value(".droneyard.remainingbattleabilityuses") + uses - before);
}

void DroneYard::changeWave(bool isPresent, bool wasPresent) {
    if (isPresent == wasPresent || !isSetUp) return;
    cooldown = 0;
    bool hasGrid = ability == Ability::BATTLEGRID;
    // A grid fills the first counter, anything else the second, and the end of the wave sets both
    // to zero.
    write(".droneyard.remainingbattledronecount", isPresent && hasGrid ? droneCount() : 0);
    write(".droneyard.remainingbattleabilityuses",
          isPresent && !hasGrid ? value(".droneyard.battleabilityuses") : 0);
    if (isPresent) return;
    // Seeds that haven't left the nest by now must not fly out after the wave.
    inTheNest.clear();
    tree().each<WaveDrone>(teamId + "-battle_drones", [](WaveDrone& drone) {
        drone.after(Program::current->random.real(0, 1), [&drone] { drone.returnToOrigin(); });
    });
}

void DroneYard::frame(double dt) {
    if (!isNight() || (cooldown -= dt) > 0) return;
    double left = value(".droneyard.remainingbattledronecount");
    if (ability == Ability::PARASITES)
        chooseTarget();
    else if (left > 0 && Network->isServer()) {
        cooldown = value(".droneyard.battledronespawntime");
        write(".droneyard.remainingbattledronecount", left - 1);
        // The host draws the seed, so every peer builds its drone from the same number.
        child<StateSynchronizer>()->networkRpc(
            remote(this, &DroneYard::releaseGridDrone, int64_t(Program::current->random.whole())), HERE_TOO);
    }
}

// ---- the battle grid: drones in a row over the Kolv ----

void DroneYard::releaseGridDrone(int64_t seed) {
    // If another seed comes before the leaving frame, the animation starts over and both drones
    // leave together.
    inTheNest.push_back(seed);
    nest->setSpeed(value(".droneyard.battledronespawntime") < QUICK_NEST_SECONDS ? 2 : 1);
    nest->restart("spawn");
}
void DroneYard::leaveNest() {
    // The same animation plays for parasites, which put no seed in the queue.
    if (inTheNest.empty()) return;
    for (int64_t seed : std::exchange(inTheNest, {})) {
        auto drone = makeScene<BattleDrone>("content/gadgets/droneyard/BattleDrone");
        drone->seed = seed;
        launch(*drone);
    }
    child<Sound>("GridSound")->startSound();
    spreadGrid();
}
void DroneYard::launch(WaveDrone& drone) {
    drone.teamId = teamId;
    drone.buff = isOvercharged() ? value(".droneyard.overchargebattledronestrength") : 0;
    drone.setPosition(nest->globalPosition());
    ancestor<Kolv>()->parent()->add(&drone);
}

// Places the drones from the middle outward, alternately to the right and the left.
void DroneYard::spreadGrid() {
    // The whole row is placed again after each launch. With 4 drones the step is 0.2 of the path,
    // and they get 0.5, 0.7, 0.3 and 0.9 of its length. With 10 the step shrinks to 0.1 and the
    // last one lands exactly on the end.
    auto path = child<Path>("BattleDronePath");
    auto drones = tree().group(teamId + "-battle_drones");
    double all = path->curve->length(),
           step = all * std::min(MOST_DISTANCE_SHARE, 1.0 / double(drones.size()));
    for (size_t i = 0; i < drones.size(); ++i) {
        double aside = double((i + 1) / 2) * (i % 2 ? step : -step);
        if (auto drone = as<BattleDrone>(drones[i]))
            drone->setGoalPosition(path->toGlobal(path->curve->at(all / 2 + aside)));
    }
}

// ---- parasites ----

bool DroneYard::executeBattle1() {
    if (!spendUse(".droneyard.remainingbattleabilityuses", "PARASITES")) return false;
    // The host reads the count once for all, so every peer launches the same number.
    if (Network->isServer())
        child<StateSynchronizer>()->networkRpc(remote(this, &DroneYard::releaseParasites, droneCount()),
                                               HERE_TOO);
    return true;
}
void DroneYard::releaseParasites(int count) {
    child<Sound>("ParasitesSound")->startSound();
    nest->restart("spawn");
    sendParasites(count);
}
void DroneYard::sendParasites(int count) {
    for (; count > 0; --count) {
        auto drone = makeScene<ParasiteDrone>("content/gadgets/droneyard/ParasiteDrone");
        drone->path = child<Path>("ParasitePath");
        launch(*drone);
    }
}

// Sends an idle parasite to the strongest monster that no other parasite has as its target.
void DroneYard::chooseTarget() {
    // Set before the early return, so a pass that finds nothing also waits before the next one.
    cooldown = Program::current->random.real(0.4, 0.8);
    ParasiteDrone* idle = nullptr;
    std::vector<Monster*> hunted;
    tree().each<ParasiteDrone>(teamId + "-battle_drones", [&](ParasiteDrone& drone) {
        if (!idle && drone.canTakeTarget()) idle = &drone;
        if (drone.target) hunted.push_back(drone.target.get());
    });
    if (!idle) return;
    Monster* best = nullptr;
    // Current health weighs five times as much as the maximum: 70 of 70 is worth 420 and beats 60
    // of 100 with 400.
    auto worth = [](const Monster& monster) { return 5 * monster.currentHealth + monster.maxHealth; };
    tree().each<Monster>(teamId + "-monster", [&](Monster& monster) {
        if (monster.alive() && monster.canBeHit() && std::ranges::find(hunted, &monster) == hunted.end() &&
            (!best || worth(monster) > worth(*best)))
            best = &monster;
    });
    if (best) idle->assignTarget(best);
}

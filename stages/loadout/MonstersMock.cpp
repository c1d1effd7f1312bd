/*
 * Counts how long a player has been inside a station and, on the server, spawns a random walker or
 * flyer once this exceeds four seconds. Monsters enter `present` through the synchronizer's signal
 * and not from spawnOne(). As `present` holds weak references, frame() drops the empty ones before
 * it counts against the limit of three.
 */
#include "stages/loadout/MonstersMock.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterProjectile.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/view/Viewports.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"

REGISTER(MonstersMock, c) {}

namespace {
const std::string TEAM = "team1"; // the only team with a Kolv in the hall
constexpr double BETWEEN_MONSTERS_SECONDS = 4;
constexpr size_t MOST_MONSTERS = 3;
} // namespace

void MonstersMock::onBuilt() {
    monsterSynchronizer = child<MonsterSynchronizer>("MonsterSynchronizer");
    monsterSynchronizer->spawned.connect(this, [this](Monster* monster) {
        present.emplace_back(monster);
        Level->viewports->addMonster(monster);
    });
}
Hittable* MonstersMock::getMonster(int64_t uid) const { return monsterSynchronizer->getMonster(uid); }

void MonstersMock::frame(double dt) {
    std::erase_if(present, [](auto& monster) { return !monster; });
    if (Options->visibleMonsters)
        for (auto& monster : present) monster->aim(true);
    if (GameWorld->paused || !Network->isServer()) return;
    // Resets the Kolv's counters for repairs, which otherwise happens at the end of a wave.
    if (Kolv* kolv = Level->getKolv(TEAM); kolv && kolv->autohealOnWave > 0)
        kolv->damageOnWave = kolv->autohealOnWave = 0;
    // Leaving the station sets the count back to zero, so short visits don't add up.
    timeInStation = Tarrows->oneInsideStation() ? timeInStation + dt : 0;
    // With three monsters present the time keeps growing. Once one is gone, the next therefore
    // comes without a new wait.
    if (timeInStation <= BETWEEN_MONSTERS_SECONDS || present.size() >= MOST_MONSTERS) return;
    timeInStation = 0;
    spawnOne();
}

void MonstersMock::spawnOne() const {
    constexpr double SHARE_OF_WALKERS = 0.7, SHARE_FROM_LEFT = 0.5;
    auto& dice = Program::current->random;
    auto kind = MonsterKind::named(dice.chance(SHARE_OF_WALKERS) ? "walker" : "flyer");
    std::string side = dice.chance(SHARE_FROM_LEFT) ? "left" : "right";
    // An unknown kind spawns nothing, and the next attempt comes after another full wait.
    if (kind) monsterSynchronizer->networkSpawn(kind->type, kind->getSpawnData(side, TEAM, 1), TEAM);
}

void MonstersMock::clear() {
    for (auto& monster : present)
        if (monster) monster->die(), monster->removeFreeBlocker(), monster->removeFreeBlocker();
    tree().each<MonsterProjectile>("projectile", [](MonsterProjectile& shot) { shot.deactivate(); });
}

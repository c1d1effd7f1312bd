// The part of a goblin's life in the cellar, and on its invisible way between cellar and mine.
#include "content/drop/Drop.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/scene/Path.h"
#include "game/Level.h"
#include "systems/Const.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

namespace {
constexpr double STROLL_SPEED = Goblins::SURFACE_MOVE_SPEED / 2;
// Goblins can't throw a load into the shaft from the ends of the cellar, so with a load they avoid this share
// of its length at each end.
constexpr double LEAST_THROWING_SHARE = 0.2;

double chance(double from, double to) { return Program::current->random.real(from, to); }
} // namespace

// ---- walking in the cellar ----

void Goblin::walkInCellar(double speed, double dt) {
    wanderProgress = moveToward(wanderProgress, wanderTargetProgress, speed * dt);
    Vec2 next = home->cellarPoint(wanderProgress);
    face(next - globalPosition());
    setGlobalPosition(next);
}

void Goblin::wander(double dt) {
    if (stateTimer > 0) return; // the goblin stands still for a while
    walkInCellar(STROLL_SPEED, dt);
    if (!Network->isServer() || wanderProgress != wanderTargetProgress) return;
    wanderTargetProgress = chance(0, home->cellarLength());
    become(CELLAR_WANDER, chance(0.5, 2.5));
}

void Goblin::nap(double dt) {
    if (napWanderTimer > 0) {
        napWanderTimer -= dt;
        walkInCellar(STROLL_SPEED, dt);
    }
    if (stateTimer <= 0 && Network->isServer()) become(CELLAR_WANDER);
}
void Goblin::napOrWander() {
    double length = Data->ofOr(playerId, ".tarrow4.goblinnapduration", 0).real() * chance(0.8, 1.3);
    if (length <= 0) return become(CELLAR_WANDER);
    napWanderTimer = length * chance(0.05, 0.1);
    wanderTargetProgress = chance(0, home->cellarLength());
    become(NAPPING, length);
}

// ---- leaving and coming back ----

void Goblin::assignTask(GoblinBurrow* exit) {
    hole = exit;
    isFetchingAtHome = false;
    face({home->entrance().x - globalPosition().x, 0});
    become(JUMPING_TO_ENTRANCE_HOLE, chance(0, 0.8));
}

void Goblin::setAsTeleporting() { become(TELEPORTING, chance(1.2, 1.8)); }
void Goblin::travel() { isInCellar ? emerge() : comeHome(); }

void Goblin::emerge() {
    isInCellar = false;
    auto& surfaces = home->navigator.surfaces();
    std::vector<int> exits;
    if (hole) exits = surfaces.getHoleAdjacentSurfaces(hole->cell());
    if (exits.empty()) return isSquadGoblin ? leave() : comeHome();
    auto isFree = [&](int exit) { return !home->tasks.isOccupied(surfaces[exit].cell, this); };
    auto chosen = std::ranges::find_if(exits, isFree);
    ground = surfaces[chosen == exits.end() ? exits[0] : *chosen];
    setGlobalPosition(hole->globalPosition());
    goal = GoblinNavigator::standing(*ground);
    face({goal.x - globalPosition().x, 0});
    become(HOPPING_FROM_HOLE);
}

void Goblin::comeHome() {
    forgetTargets();
    isInCellar = true;
    hole = nullptr;
    ground.reset();
    path.clear();
    surface = FLOOR_TOP;
    setGlobalPosition(home->entrance());
    double margin = isCarrying() ? LEAST_THROWING_SHARE : 0;
    wanderProgress = wanderTargetProgress = home->cellarLength() * chance(margin, 1 - margin);
    become(JUMPING_FROM_ENTRANCE_HOLE);
}

// ---- delivery: the cellar's walls are solid for drops, so they fly up the shaft without collisions ----

Vec2 Goblin::shaftTop() const { return home->toGlobal({0, 12}); }

void Goblin::throwCargo() {
    Carryable* cargo = Level->drops->getDrop(carriedResourceUid);
    if (cargo) {
        Level->drops->networkGoblinRelease(cargo, this);
        Kolv* kolv = Level->getKolv(home->teamId());
        DropTarget* shredder = kolv ? kolv->getDropTarget(cargo->type) : nullptr;
        if (auto drop = as<Drop>(cargo); drop && shredder) {
            drop->noCollisions(); // several drops would jam in the shaft
            drop->floatToDropTarget(shredder);
        }
    }
    carriedResourceUid = NO_DROP;
    if (std::exchange(isFetchingAtHome, false))
        become(CELLAR_WANDER);
    else
        napOrWander();
}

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
// Goblins can't throw into the shaft from the ends of the cellar. This share of its length is left out there.
constexpr double LEAST_THROWING_SHARE = 0.2;

double chance(double from, double to) { return Program::current->random.real(from, to); }
} // namespace

// ---- walking in the cellar ----

void Goblin::walkInCellar(double speed, double dt) {
    wander_progress = moveToward(wander_progress, wander_target_progress, speed * dt);
    Vec2 next = home->cellarPoint(wander_progress);
    face(next - globalPosition());
    setGlobalPosition(next);
}

void Goblin::wander(double dt) {
    if (state_timer > 0) return; // it stands still for a while
    walkInCellar(STROLL_SPEED, dt);
    if (!Network->is_server() || wander_progress != wander_target_progress) return;
    wander_target_progress = chance(0, home->cellarLength());
    become(CELLAR_WANDER, chance(0.5, 2.5));
}

void Goblin::nap(double dt) {
    if (nap_wander_timer > 0) {
        nap_wander_timer -= dt;
        walkInCellar(STROLL_SPEED, dt);
    }
    if (state_timer <= 0 && Network->is_server()) become(CELLAR_WANDER);
}
void Goblin::napOrWander() {
    double length = Data->ofOr(playerId, ".tarrow4.goblinnapduration", 0).real() * chance(0.8, 1.3);
    if (length <= 0) return become(CELLAR_WANDER);
    nap_wander_timer = length * chance(0.05, 0.1);
    wander_target_progress = chance(0, home->cellarLength());
    become(NAPPING, length);
}

// ---- leaving and coming back ----

void Goblin::assign_task(GoblinBurrow* exit) {
    hole = exit;
    isFetchingAtHome = false;
    face({home->entrance().x - globalPosition().x, 0});
    become(JUMPING_TO_ENTRANCE_HOLE, chance(0, 0.8));
}

void Goblin::set_as_teleporting() { become(TELEPORTING, chance(1.2, 1.8)); }
void Goblin::travel() { is_in_cellar ? emerge() : comeHome(); }

void Goblin::emerge() {
    is_in_cellar = false;
    auto& surfaces = home->navigator.surfaces();
    std::vector<int> exits;
    if (hole) exits = surfaces.get_hole_adjacent_surfaces(hole->cell());
    if (exits.empty()) return is_squad_goblin ? leave() : comeHome();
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
    is_in_cellar = true;
    hole = nullptr;
    ground.reset();
    path.clear();
    surface = FLOOR_TOP;
    setGlobalPosition(home->entrance());
    double margin = isCarrying() ? LEAST_THROWING_SHARE : 0;
    wander_progress = wander_target_progress = home->cellarLength() * chance(margin, 1 - margin);
    become(JUMPING_FROM_ENTRANCE_HOLE);
}

// ---- delivery: the cellar's walls are solid for drops, so they fly up the shaft without collisions ----

Vec2 Goblin::shaftTop() const { return home->toGlobal({0, 12}); }

void Goblin::throwCargo() {
    Carryable* cargo = Level->drops->get_drop(carried_resource_uid);
    if (cargo) {
        Level->drops->network_goblin_release(cargo, this);
        Kolv* kolv = Level->getKolv(home->teamId());
        DropTarget* shredder = kolv ? kolv->getDropTarget(cargo->type) : nullptr;
        if (auto drop = as<Drop>(cargo); drop && shredder) {
            drop->noCollisions(); // several drops would jam in the shaft
            drop->floatToDropTarget(shredder);
        }
    }
    carried_resource_uid = NO_DROP;
    if (std::exchange(isFetchingAtHome, false))
        become(CELLAR_WANDER);
    else
        napOrWander();
}

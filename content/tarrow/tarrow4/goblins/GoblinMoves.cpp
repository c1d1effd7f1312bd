// The part of a goblin that moves over floors, walls and vines, jumps and falls.
#include "content/map/Map.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/math/Bezier.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/network/Network.h"
#include <algorithm>

namespace {
constexpr double JUMP_HEIGHT = 16, JUMP_TWEEN_DURATION = 0.4;
constexpr double HOLE_EXIT_MOVE_SPEED = 90, FALL_SPEED = 150; // pixels a second
constexpr double LOST_DEPTH = 5000;                           // pixels; no mine is that deep
constexpr double STALE_CHECK_INTERVAL = 0.25;
constexpr double HOLE_DEPTH = 3;

double chance(double from, double to) { return Program::current->random.real(from, to); }
} // namespace

void Goblin::face(Vec2 way) {
    constexpr double LEAST_MOTION = 0.01;
    if (std::abs(way.x) > LEAST_MOTION) facesLeft = way.x < 0;
    if (std::abs(way.y) > LEAST_MOTION) climbsUp = way.y < 0;
}
bool Goblin::approach(Vec2 aim, double speed, double dt) {
    Vec2 from = globalPosition();
    face(aim - from);
    setGlobalPosition(from.moveToward(aim, speed * dt));
    return from.distanceTo(aim) <= speed * dt;
}

// ---- through the air ----

void Goblin::hopTo(Vec2 to, double height, double duration) {
    hop = Hop{globalPosition(), to, height, duration};
    face({to.x - globalPosition().x, 0});
    voice("jump");
}
void Goblin::fly(double dt) {
    hop->time += dt;
    double share = std::min(hop->time / hop->duration, 1.0);
    Vec2 top = hop->from.lerp(hop->to, 0.5) - Vec2(0, hop->height * GoblinNavigator::down());
    setGlobalPosition(bezier(hop->from, top, hop->to, share));
    if (share < 1) return;
    hop.reset();
    landed();
}
void Goblin::landed() {
    bool isHost = Network->isServer();
    if (state == JUMPING_TO_ENTRANCE_HOLE) {
        hide(); // also on clients, which get the host's next state a little later
        if (isHost) setAsTeleporting();
    } else if (state == JUMPING_FROM_ENTRANCE_HOLE) {
        if (isHost) isCarrying() ? become(THROW_DELAY, chance(0.4, 0.6)) : napOrWander();
    } else if (!path.empty())
        reachNode();
}

// ---- along a path ----

void Goblin::setPath(SurfacePath way) {
    path = std::move(way);
    untilCheck = 0;
}

bool Goblin::walk(double dt) {
    double left = Goblins::SURFACE_MOVE_SPEED * dt;
    while (left > 0 && !path.empty()) {
        const PathNode& next = path.front();
        Vec2 off = GoblinNavigator::standing(next) - next.position;
        if (path.size() > 1 && !path[1].isJump && path[1].type != next.type) { // around a corner
            Vec2 then = GoblinNavigator::standing(path[1]) - path[1].position;
            off = {off.x != 0 ? off.x : then.x, off.y != 0 ? off.y : then.y};
        }
        Vec2 aim = next.position + off;
        if (next.isJump) return hopTo(aim, JUMP_HEIGHT, JUMP_TWEEN_DURATION), false;
        stepDust->setEmitting(surface == FLOOR_TOP);
        double distance = globalPosition().distanceTo(aim);
        if (!approach(aim, left / dt, dt)) return false;
        left -= distance;
        reachNode();
    }
    return path.empty();
}
void Goblin::reachNode() {
    ground = path.front();
    path.erase(path.begin());
    surface = path.empty() || path[0].isJump ? ground->type : path[0].type;
}

// True if a part of the goblin's path has lost the rock or the vine that supports it.
bool Goblin::isPathBroken(double dt) {
    untilCheck -= dt;
    if (untilCheck > 0) return false;
    untilCheck = STALE_CHECK_INTERVAL;
    return std::ranges::any_of(path, [&](auto& node) { return !home->navigator.bears(node); });
}

void Goblin::wanderAlong(SurfacePath way) {
    setPath(std::move(way));
    home->networkUpdateGoblin(*this);
}

// ---- holes ----

void Goblin::acceptReturnTask(GoblinBurrow* to, SurfacePath way) {
    hole = to;
    setPath(std::move(way));
    become(MOVING_TO_HOLE);
}

void Goblin::climbOut(double dt) {
    if (phase == 0) {
        if (!sprite->isPlaying()) phase = 1;
        return;
    }
    if (!approach(goal, HOLE_EXIT_MOVE_SPEED, dt) || !Network->isServer()) return;
    surface = ground->type;
    path.clear();
    become(CAVE_WANDER, chance(0.1, 0.5));
}

void Goblin::slipIn(double dt) {
    if (phase == 0) {
        if (!approach(goal + Vec2(0, HOLE_DEPTH * GoblinNavigator::down()), HOLE_EXIT_MOVE_SPEED, dt)) return;
        phase = 1;
        return sprite->restart("hole_enter");
    }
    if (sprite->isPlaying()) return;
    if (isSquadGoblin && isVisible()) voice("into_hole"); // for workers `begin` plays this sound
    hide();
    if (!Network->isServer()) return;
    if (isSquadGoblin) return leave();
    hole = nullptr;
    setAsTeleporting();
}

// Lets a goblin without a way home disappear in a hole that opens and closes below it.
void Goblin::digOut() {
    constexpr int LAST_PHASE = 3;
    if (phase == LAST_PHASE || (phase == 1 ? sprite : pit)->isPlaying()) return;
    ++phase;
    if (phase == 1) return sprite->restart("hole_enter");
    if (phase == 2) return sprite->hide(), pit->restart("close");
    pit->hide();
    if (!Network->isServer()) return;
    if (isSquadGoblin) return leave();
    forgetTargets();
    setAsTeleporting();
}

// ---- falling ----

void Goblin::beginFall() {
    forgetTargets();
    path.clear();
    if (ground) surface = ground->type;
    ground.reset();
    become(FALLING);
}

// Falls onto the next floor. A goblin that hung on a wall also catches hold of a wall on the same side
// farther down.
void Goblin::fall(double dt) {
    if (phase > 0) return; // the goblin has landed, and waits for the host's next state
    int down = GoblinNavigator::down();
    Vec2 before = globalPosition(), after = before + Vec2(0, FALL_SPEED * dt * down);
    setGlobalPosition(after);
    Vec2i cell = Level->map->getTileCoord(after);
    if (GoblinNavigator::isSolid(cell)) cell -= Vec2i(0, down);
    for (auto type : {surface, FLOOR_TOP}) {
        PathNode there{Level->map->getTilePos(cell), cell, type};
        if (type == VINE_CENTER || !GoblinNavigator::isSolid(there.support(down))) continue;
        there.position += Vec2(there.support(down) - cell) * (TILE_SIZE / 2.0);
        Vec2 stand = GoblinNavigator::standing(there);
        if ((stand.y - after.y) * down > 0) continue;
        setGlobalPosition({type == FLOOR_TOP ? after.x : stand.x, stand.y});
        surface = type;
        ground = there;
        phase = 1;
        if (Network->isServer())
            isSquadGoblin && !hole ? become(DISAPPEARING) : waitForTask(chance(0.1, 0.4));
        return;
    }
    if (std::abs(after.y) < LOST_DEPTH || !Network->isServer()) return;
    isSquadGoblin ? leave() : setAsTeleporting();
}

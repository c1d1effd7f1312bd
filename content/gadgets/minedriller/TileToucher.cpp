/*
 * Drives a drill head by looking at the cell just ahead of it in each step. An open cell lets the
 * head advance, a drillable tile makes it spin up and hit at intervals, and other rock blocks it.
 * When a tile that it has hit is gone, the head pauses and emits tileDestroyed once. The motion
 * lives in `state` apart from the position, so motion() and setMotion() have to be used to copy it
 * whole.
 */
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Chips.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/OnScreen.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(TileToucher, c) {
    c.field("direction", &TileToucher::direction).field("large", &TileToucher::large);
}

namespace {
constexpr double SECONDS_BETWEEN_HITS = 0.5, LEAST_PAUSE_SECONDS = 0.2;
constexpr double DEFAULT_SPEED = 10; // until the team has bought another speed
// How deep a head sinks into a tile before the tile breaks, in pixels.
constexpr double LARGE_HEAD_DEPTH = 14, SMALL_HEAD_DEPTH = 6;
constexpr double BITING_SPEED_SHARE = 0.8; // share of its full speed above which a head hits the tile
} // namespace

void TileToucher::Motion::keep(SaveRecord& save) {
    save("position", position)("cooldown", cooldown)("moveSpeed", moveSpeed)("drillSpeed", drillSpeed);
    save("drillOffset", drillOffset)("didDrill", didDrill)("passThrough", passThroughIndestructibleRock);
}
TileToucher::Motion TileToucher::motion() const {
    Motion now = state;
    now.position = position();
    return now;
}
void TileToucher::setMotion(const Motion& motion) {
    state = motion;
    setPosition(motion.position);
}

void TileToucher::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    // The particles fly back, away from the tile.
    child<Node2D>("DrillParticles")->setRotation(Vec2(-direction).angle());
}

double TileToucher::value(std::string_view key, double otherwise) const {
    return Data->ofOr(teamId, key, otherwise).real();
}

bool TileToucher::canDrill(const Tile& tile) const {
    // A large head takes on tiles that count as indestructible, but not those outside the map's
    // bounds, so it can't leave the map.
    return Data->isDestructable(&tile) || (large && Level->map->isWithinBounds(tile.coord));
}

void TileToucher::physicsStep(double dt) {
    if (!Level->map) return;
    Map& mine = *Level->map;
    // Looks one pixel ahead, so the next cell counts as soon as the head reaches its edge.
    Vec2i cell = mine.getTileCoord(globalPosition() + Vec2(direction));
    Tile* tile = mine.getTile(cell);
    bool drills = tile && canDrill(*tile), isOpen = mine.isTileEmpty(cell);
    blocked = !drills && !isOpen;
    // Reveals a tile that the head has reached but that players haven't uncovered yet.
    if (blocked && !tile && mine.getTileData().getHardnessv(cell) >= 0) mine.networkRevealTile(cell);
    double& speed = state.drillSpeed;
    // The speed nears 1 by a share of what is missing: from 0 it takes about 1.6 seconds to reach
    // 0.8. When it falls, the cap of 1 keeps it from going below 0.
    speed += drills ? (1 - speed) * dt : -speed * std::min(1.0, dt * value(".drill.drillrampup", 0.5));
    showWork(drills);
    if (state.cooldown > 0) {
        // Against a tile the pause runs at the drill's speed, so a slow drill also hits less
        // often.
        state.cooldown -= dt * (drills ? speed : 1);
        return;
    }
    if (isOpen) {
        // The flag is cleared as it is read, so one destroyed tile gives one signal and one pause.
        if (std::exchange(state.didDrill, false)) {
            state.drillOffset = 0;
            state.cooldown = direction.y != 0
                                 ? value(".drill.maindrillcooldown", 0)
                                 : std::max(LEAST_PAUSE_SECONDS, value(".drill.sidedrillcooldown", 0));
            return tileDestroyed();
        }
        state.passThroughIndestructibleRock = false;
        move(value(".drill.extensionspeed", DEFAULT_SPEED), dt);
    } else if (blocked) {
        if (state.passThroughIndestructibleRock) move(DEFAULT_SPEED, dt);
    } else {
        state.passThroughIndestructibleRock = false;
        state.moveSpeed = 0;
        // A tile without health left isn't hit again while it waits to be removed.
        if (speed >= BITING_SPEED_SHARE && tile->health > 0) drill(*tile);
    }
}

void TileToucher::move(double speed, double dt) {
    // Pushes before speeding up, so a head whose speed was reset to 0 stands still for its first
    // step.
    push(dt * speed * state.moveSpeed);
    state.moveSpeed += (1 - state.moveSpeed) * 0.3 * dt;
}

void TileToucher::drill(Tile& tile) {
    state.didDrill = true;
    state.cooldown = SECONDS_BETWEEN_HITS;
    // With 6 seconds per tile, a hit takes 1/12 of the health at hardness 0, so 12 hits break the
    // tile. Hardness 4 halves the damage and doubles the hits.
    double damage = tile.maxHealth * (SECONDS_BETWEEN_HITS / timePerTile) / (1 + tile.hardness / 4.0);
    if (Network->isServer()) tile.hit(globalPosition() - tile.globalPosition(), damage, teamId);
    double offset = (1 - tile.relativeHealth()) * (large ? LARGE_HEAD_DEPTH : SMALL_HEAD_DEPTH);
    // Pushes only by what has been added: a large head at a tile with half its health belongs 7
    // pixels deep, so from 5 it moves 2. A tile that regains health doesn't push it back.
    push(std::max(0.0, offset - state.drillOffset));
    state.drillOffset = std::max(state.drillOffset, offset);
    if (!child<OnScreen>()->isOnScreen()) return;
    Chips{globalPosition(), Vec2(-direction).angle(), 0.7, 40, 60, 1}.dirt(
        Program::current->random.whole(1, 3), tile.coord, tile.type);
}

// The sounds reach into the Kolv, so that players hear whether the drill works.
void TileToucher::showWork(bool touches) {
    sprite->setSpeed(state.drillSpeed);
    if (auto smoke = child<Particles>("Smoke")) smoke->setEmitting(touches && state.drillSpeed > 0.5);
    auto sparks = child<Particles>("DrillParticles");
    sparks->setEmitting(touches);
    sparks->share = state.drillSpeed;
    auto moving = child<Sound>("MoveSound");
    state.moveSpeed > 0.1 && !touches ? moving->startIfNotPlaying() : moving->stopIfPlaying();
    // The sounds below play only when the contact begins or ends.
    if (std::exchange(bites, touches) == touches) return;
    child<Sound>(touches ? "PowerOnSound" : "PowerOffSound")->startSound();
    touches ? child<Sound>("DrillSound")->startSound() : child<Sound>("DrillSound")->stop();
}

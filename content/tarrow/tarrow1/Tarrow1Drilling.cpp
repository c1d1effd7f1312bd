// How the flying driller digs: it flies against a tile, hits it, is thrown back, and flies against it again.
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Chips.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/TileHitSounds.h"
#include "content/tarrow/tarrow1/Tarrow1.h"
#include "engine/net/Call.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"

namespace {
constexpr double SHORTEST_HIT_SECONDS = 0.017; // between two hits, even with buffs
constexpr int HARD_TILE_HARDNESS = 3;          // from this hardness on the upgrade for hard tiles counts
constexpr int BEST_BIT = 4;

// The animation of the bit for a drilling strength. Twice the strength shows the next better bit.
std::string bitFor(double strength) {
    // The inner max keeps the logarithm's argument positive, and the clamp limits the result to 0
    // through BEST_BIT. A strength of 2 gives log2(1) = 0 and plain "drill", 12 gives log2(6) =
    // 2.58 and "drill2", and from 32 on it stays "drill4".
    int better = int(clamp(std::log2(std::max(strength, 1.0) / 2), 0, BEST_BIT));
    return better > 0 ? "drill" + std::to_string(better) : "drill";
}
} // namespace

// Returns null while there is no map or when the map has no tile there, so callers must check the
// result.
Tile* Tarrow1::tileAt(Vec2i coord) const {
    Map* map = Level->map;
    return map ? map->getTile(coord) : nullptr;
}

// A tile without the mark can't be drilled at all. If the mark is there but false, the player
// needs the upgrade, and the tile must lie within the map's bounds.
bool Tarrow1::canDrill(const Tile& tile) const {
    if (!tile.hasMark("destructable")) return false;
    if (tile.mark("destructable")) return true;
    Map* map = Level->map;
    return Data->flag(playerId, ".tarrow1.destroyindestructibletiles") && map &&
           map->isWithinBounds(tile.coord);
}

void Tarrow1::drillCheck() {
    drillHitTestRay->setRotation(moveDirectionInput.angle());
    Hit hit = drillHitTestRay->castNow();
    auto tile = as<Tile>(hit.object);
    if (!tile || !canDrill(*tile)) return;

    double strength = setting(".tarrow1.drillstrength"), back = moveDirectionInput.angle() + PI;
    // The effects are sent before the hit. They carry the tile's coordinate, as each handler looks
    // the tile up again and does nothing if it finds none.
    synchronizer->networkRpc(remote(this, &Tarrow1::playDrillAnim, back, tile->coord), true);
    synchronizer->networkRpc(
        remote(this, &Tarrow1::emitSparks, hit.point, tile->coord, tile->maxHealth / strength, back), true);

    // Changes only the damage: the sparks were already sent with the strength before this
    // modifier.
    if (tile->hardness >= HARD_TILE_HARDNESS)
        strength *= Data->ofOr(playerId, ".tarrow1.hardtilesmodifier", 1.0).real();
    // Points from the tile to the driller, so the same vector serves as the direction of the hit
    // and of the recoil.
    Vec2 way = tile->globalPosition().directionTo(globalPosition());
    tile->hit(way, strength, teamId, techId);
    mined(0.1);
    if (Options->shakeDrill) InputSystem->shakeTarget(this, 20, 0.2, 8);
    bounceOff(way, bonus(".tarrow.drillbuff"));
    tileHit();
}

void Tarrow1::bounceOff(Vec2 way, double buff) {
    double knockback = setting(".tarrow1.acceleration") * setting(".tarrow1.tileknockback");
    hitCooldown = setting(".tarrow1.tilehitcooldown");
    // Must come before move is overwritten below, so that the slowdown follows the speed at
    // impact: a speed of 50 gives 0.75.
    moveSlowdown = 0.25 + 0.01 * currentSpeed();
    if (buff > 0) {
        // A buff of 0.5 turns a cooldown of 0.1 into 0.05. A buff of 0.9 would give 0.01, which is
        // raised to 0.017.
        hitCooldown = std::max(hitCooldown * (1 - buff), SHORTEST_HIT_SECONDS);
        knockback *= 1 - buff;
    }
    // The recoil replaces the movement along the stronger axis and leaves a tenth of it on the
    // other. With way (0.8, -0.6), knockback 100 and move (30, -50), the result is (100, -5). A
    // tie counts as vertical.
    if (std::abs(way.x) > std::abs(way.y))
        move = {sign(way.x) * knockback, move.y * 0.1};
    else
        move = {move.x * 0.1, sign(way.y) * knockback};
}

// ---- effects, on every peer ----

void Tarrow1::playDrillAnim(double rotation, Vec2i tileCoord) {
    Tile* tile = tileAt(tileCoord);
    if (!tile) return;
    double buff = bonus(".tarrow.drillbuff");
    spriteLockDuration = setting(".tarrow1.tilehitcooldown") * (buff > 0 ? 1 - buff : 1);
    tileHitSounds->hit(tile->type, tile->hardness, tile->relativeHealth(), buff > 0, true);

    bool big = Data->flag(playerId, ".tarrow1.destroyindestructibletiles");
    drillSprite->show();
    drillSprite->restart((big ? "drill_big" : bitFor(setting(".tarrow1.drillstrength"))) + animationSuffix);
    drillSprite->setRotation(rotation);

    Vec2 way = moveDirectionInput;
    // The y axis points down, so a positive y shows "down".
    auto look = std::abs(way.x) > std::abs(way.y) ? (way.x > 0 ? "drill_right" : "drill_left")
                                                  : (way.y > 0 ? "down" : "up");
    tarrowSprite->restart(look + animationSuffix);
}

void Tarrow1::emitSparks(Vec2 hitPosition, Vec2i tileCoord, double hitsNeeded, double rotation) {
    Tile* tile = tileAt(tileCoord);
    if (!tile) return;
    // Puts the effect half as far again from the driller's origin as the hit: a local (10, 0)
    // becomes (15, 0).
    drillHit->setPosition(toLocal(hitPosition) * 1.5);
    drillHit->setRotation(rotation);
    drillHit->restart("hit");
    throwSplinters(*this, *drillHitParticles, hitPosition, rotation, hitsNeeded, tileCoord, tile->type);
}

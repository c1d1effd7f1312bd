// The part of a goblin that fetches drops and digs.
#include "content/drop/Drop.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Chips.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/math/Bezier.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

namespace {
constexpr double GRAB_DISTANCE = 8, MAX_PULL_START_DISTANCE = 48, RESOURCE_MOVED_THRESHOLD = 24; // pixels
constexpr double RESOURCE_PULL_SPEED = 80, LONGEST_PULL_SECONDS = 1;
constexpr double GRAB_TWEEN = 0.15, DIGGING_INTERVAL = 4.4, MINING_INTERVAL = 0.4; // seconds
constexpr double SQUAD_MINE_DAMAGE_PERCENT = 0.15;
constexpr double BACK_HEIGHT = 8;

// A random number between the two bounds, not a probability.
double chance(double from, double to) { return Program::current->random.real(from, to); }
} // namespace

void Goblin::forgetTargets() {
    targetResourceUid = NO_DROP;
    targetTile.reset();
}

// ---- fetching ----

void Goblin::acceptCellarResourceTask(const Carryable& drop) {
    targetResourceUid = drop.UID;
    isFetchingAtHome = true;
    // The goblin walks along the cellar's path, so its target is the point of that path closest to
    // the drop, which may still leave the drop out of reach.
    wanderTargetProgress = home->cellarProgress(drop.globalPosition());
    become(MOVING_TO_CELLAR_RESOURCE);
}
void Goblin::acceptResourceTask(const Carryable& drop, SurfacePath way) {
    targetResourceUid = drop.UID;
    dropPosition = drop.globalPosition();
    setPath(std::move(way));
    become(MOVING_TO_RESOURCE);
}

// Outside the cellar this has two phases: in phase 0 the goblin walks to the drop, in phase 1 it
// pulls the drop in. In the cellar there is no pull; the goblin grabs as soon as it is within 48
// pixels.
void Goblin::fetch(bool hasArrived, double dt) {
    Carryable* drop = Level->drops->getDrop(targetResourceUid);
    if (!drop || !GoblinTaskManager::isFree(*drop)) return isInCellar ? become(CELLAR_WANDER) : requestTask();
    Vec2 way = globalPosition() - drop->globalPosition();
    bool isNear = way.length() <= MAX_PULL_START_DISTANCE;
    // An unhindered pull from 48 pixels down to the 8 of a grab takes (48 - 8) / 80 = 0.5 seconds.
    // The limit of one second is for drops that get stuck: when it runs out, the goblin grabs from
    // where it is, as grab() checks no distance.
    if (way.length() < GRAB_DISTANCE || (phase > 0 && stateTimer <= 0) || (isInCellar && isNear))
        return become(GRABBING, chance(0.2, 0.4));
    if (phase > 0) { // the goblin pulls the drop near
        drop->wake();
        return drop->setVelocity(way.normalized() * RESOURCE_PULL_SPEED);
    }
    if (isInCellar) {
        if (wanderProgress == wanderTargetProgress) become(CELLAR_WANDER); // the drop is out of reach
    } else if (isPathBroken(dt) || drop->globalPosition().distanceTo(dropPosition) > RESOURCE_MOVED_THRESHOLD)
        requestTask();
    else if (hasArrived && isNear) {
        phase = 1;
        stateTimer = LONGEST_PULL_SECONDS;
    } else if (hasArrived) {
        // The path has ended more than 48 pixels from the drop, so walking it again would not
        // help. The goblin rules the drop out before it waits for another task.
        blacklistTarget(targetResourceUid);
        waitForTask(0);
    }
}

// Takes the drop, and then rests for a moment.
void Goblin::grab() {
    if (isCarrying()) return isInCellar ? become(THROW_DELAY, chance(0.4, 0.6)) : requestTask();
    // The target is cleared whether or not the grab works, so a failed grab leaves no claim on the
    // drop behind.
    Carryable* drop = Level->drops->getDrop(std::exchange(targetResourceUid, NO_DROP));
    if (!drop || !GoblinTaskManager::isFree(*drop)) return isInCellar ? become(CELLAR_WANDER) : requestTask();
    // `isFree` has checked that the drop's carriers allow this.
    if (drop->isCarried()) Level->drops->networkDropFromAll(drop);
    Level->drops->networkGoblinCarry(drop, this);
    stateTimer = chance(0.6, 1);
}

void Goblin::setCarriedResourceUid(int uid) {
    Carryable* drop = Level->drops->getDrop(uid);
    if (!drop) return;
    carriedResourceUid = uid;
    cargoFrom = drop->globalPosition();
    sinceGrab = 0;
    voice("get_resource");
}
void Goblin::dropCarryInternal(Carryable* drop) {
    if (drop->UID == carriedResourceUid) carriedResourceUid = NO_DROP;
    drop->forceHide = false;
    drop->show();
    drop->freeCarry(this);
}

// Moves the carried drop with the goblin, on every peer: first onto its back, and later up the shaft. A peer
// that has joined meanwhile attaches it here.
void Goblin::hold(double dt) {
    Carryable* drop = isCarrying() && Level->drops ? Level->drops->getDrop(carriedResourceUid) : nullptr;
    if (!drop || drop->isDying()) return;
    if (!drop->isCarriedBy(this)) putOnBack(*drop, *this);
    sinceGrab += dt;
    // While the goblin enters a hole, the drop sinks with each frame of the animation, and then disappears.
    constexpr int SINKING_PER_FRAME = 2, FIRST_HIDDEN_FRAME = 5;
    int frame = state == HOPPING_TO_HOLE && phase > 0 ? sprite->shownFrame() : 0;
    // Frame 0 holds the drop 8 pixels over the goblin, frame 3 only 2 pixels, and frame 4 level
    // with it; from frame 5 on it is hidden. The factor down() moves it to the other side for
    // goblins that stand on their heads.
    Vec2 back =
        globalPosition() - Vec2(0, (BACK_HEIGHT - SINKING_PER_FRAME * frame) * GoblinNavigator::down());
    Vec2 place = cargoFrom.lerp(back, std::min(1.0, sinceGrab / GRAB_TWEEN));
    if (state == THROWING) {
        Vec2 top = shaftTop(), bend(top.x, back.y);
        place = bezier(back, bend, top, std::min(1.0, sinceThrow / Goblins::THROW_DURATION));
    }
    drop->teleport(place);
    drop->setDrawOrder(std::max(drop->drawOrder(), drawOrder()));
    bool isSeen = isVisible() && frame < FIRST_HIDDEN_FRAME;
    drop->forceHide = !isSeen;
    drop->setVisible(isSeen);
}

// ---- digging ----

void Goblin::acceptMiningTask(Vec2i tile, SurfacePath way) {
    targetTile = tile;
    setPath(std::move(way));
    become(MOVING_TO_MINE_SURFACE);
}

void Goblin::goToTile(bool hasArrived, double dt) {
    // Another goblin may have dug the tile away meanwhile. The optional is read without a check,
    // so this state needs acceptMiningTask() to have set it.
    if (!GoblinNavigator::isSolid(*targetTile) || isPathBroken(dt)) return requestTask();
    if (!hasArrived) return;
    constexpr double MOST_SIDE_OFFSET = 5; // goblins stand apart, as several may dig one tile
    int down = GoblinNavigator::down();
    PathNode floor{Level->map->getTilePos(ground->cell) + Vec2(0, TILE_SIZE / 2.0 * down), ground->cell};
    double level = GoblinNavigator::standing(floor).y;
    Vec2 place = globalPosition();
    // On a floor the goblins spread by up to 5 pixels along it. Elsewhere they stand level if
    // their cell has solid ground below, and otherwise hang up to 5 pixels higher or lower.
    if (surface == FLOOR_TOP)
        place.x += float(chance(-MOST_SIDE_OFFSET, MOST_SIDE_OFFSET));
    else
        place.y = float(GoblinNavigator::isSolid(floor.support(down))
                            ? level
                            : place.y + chance(-MOST_SIDE_OFFSET, MOST_SIDE_OFFSET));
    setGlobalPosition(place);
    face({Level->map->getTilePos(*targetTile).x - globalPosition().x, 0});
    become(MINING);
}

// Digs. Every peer shows the hits; only the host's do damage.
void Goblin::mine(double dt) {
    bool isHost = Network->isServer();
    Tile* tile = targetTile ? Level->map->getTile(*targetTile) : nullptr;
    // On a client the tile may be null or spent and the code still goes on, showing hits until the
    // host's word comes. So strike() uses the tile on the host alone, and extract() is called only
    // there.
    bool isSpent = !tile || tile->health <= 0 || (!isSquadGoblin && !GoblinTaskManager::isOre(*tile));
    if (isHost && isSpent) {
        lastMined = targetTile;
        home->navigator.rebuildSoon();
        return requestTask();
    }
    mineTimer += dt;
    if (isSquadGoblin) {
        if (mineTimer < MINING_INTERVAL) return;
        mineTimer = 0;
        return strike(tile);
    }
    double speed = getMiningSpeed();
    if (speed <= 0) return isHost ? requestTask() : void();
    // Speed divides the interval: at speed 2 the goblin digs every 4.4 / 2 = 2.2 seconds. A speed
    // of 0 has to leave before this division.
    if (mineTimer < DIGGING_INTERVAL / speed) return;
    mineTimer = 0;
    voice("extract");
    if (isHost) extract(*tile);
}

void Goblin::strike(Tile* tile) {
    Vec2 back = surface == WALL_LEFT    ? Vec2::RIGHT
                : surface == WALL_RIGHT ? Vec2::LEFT
                                        : Vec2::UP * GoblinNavigator::down();
    Chips{globalPosition(), back.angle(), 0.7, 40, 80, 0.8}.dirt(
        3, Level->map->getTileCoord(globalPosition()), "dirt");
    voice("extract");
    if (!Network->isServer()) return;
    // This is 15% of full health at a hardness of 1, and 15% / 2 = 7.5% at a hardness of 4.
    double damage = tile->maxHealth * SQUAD_MINE_DAMAGE_PERCENT / std::sqrt(tile->hardnessMultiplier);
    tile->hit(globalPosition() - tile->globalPosition(), damage);
}

void Goblin::extract(Tile& tile) {
    // A dig costs one unit of richness, and the extra ore costs none. spawnOre() reads the tile's
    // type, so it must run before the tile turns to dirt below.
    tile.richness -= 1;
    spawnOre(tile);
    std::string extra = playerId + ".tarrow4.goblinextraresourcechance";
    double share = Data->ofOr(extra, 0).real();
    if (share > 0 && Data->stabilizedRandomFloat(0, 1, extra, 2) < share) spawnOre(tile);
    if (tile.richness > 0) return;
    if (Data->ofOr(playerId, ".tarrow4.goblindestroytileondig", false))
        tile.hit(globalPosition() - tile.globalPosition(), tile.maxHealth, home->teamId());
    else
        Level->map->changeTileType(&tile, TILE_DIRT_START);
    home->navigator.rebuildSoon();
    requestTask();
}

void Goblin::spawnOre(const Tile& tile) {
    // Points from the tile to the goblin, so the ore starts 10 pixels beyond the goblin and flies
    // away from the rock, at most 0.4 radians off that line.
    Vec2 way = tile.globalPosition().directionTo(globalPosition());
    double turn = chance(-0.4, 0.4), force = chance(30, 60);
    Level->drops->networkSpawn({.type = tile.type,
                                .position = globalPosition() + way * 10,
                                .team = home->teamId(),
                                .impulse = way.rotated(turn) * force});
    GameWorld->incrementRunStat("resources_mined", home->teamId());
}

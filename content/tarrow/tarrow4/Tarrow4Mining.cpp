// The part of the fourth Tarrow that digs. The Tarrow hangs in front of a tile, and two fists hit the tile in
// turn. When the tile breaks, the next one in that direction follows. Each hit makes the following hits
// faster; while the Tarrow rests, this speed is lost again.
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Chips.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/TileHitSounds.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/Tentacles.h"
#include "engine/net/Net.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/StoreTools.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"

namespace {
using Settings = Tarrow4GameplaySettings;
constexpr double QUIETEST_DECIBELS = -20; // volume of the sounds of digging at the slowest pace

// Gives the object as a tile only if it still has health and can be destroyed, and null otherwise.
Tile* diggable(Collider* object) {
    auto tile = as<Tile>(object);
    return tile && tile->health > 0 && StoreTools::isDestructable(tile) ? tile : nullptr;
}
// The ray is turned and cast at once, so the answer belongs to this direction and not to an
// earlier one. The rotation stays afterwards, so each use of a ray has to set it anew.
Collider* feel(RayNode& ray, Vec2 way) {
    ray.setRotation(way.angle());
    return ray.castNow().object;
}
} // namespace

// ---- start and end, decided by the player's peer ----

Node* Tarrow4::getTileInDirectionForStart(Vec2 way) const { return diggable(feel(*startRay, way)); }
Tile* Tarrow4::tileInWork() const { return Level->map ? Level->map->getTile(task.cell) : nullptr; }

void Tarrow4::networkStartMining(Vec2 way) {
    Tile* tile = diggable(feel(*drillHitTestRay, way));
    if (!tile || !canAct() || isSpawningHole) return;
    // A zero lastDigWay means that nothing has been dug yet, so the first tile never counts as a
    // turn.
    bool isTurn = lastDigWay != Vec2() && way != lastDigWay;
    if (isTurn && Data->flag(playerId, ".tarrow4.losespeedupondirectionchange")) task.tilePunchCount = 0;
    approach(*tile, way);
}
void Tarrow4::networkStopMining() {
    if (isMiningMode) rest();
}
// Only the work ends. Cell, direction and punch count are kept, so digging that is resumed soon
// goes on at the speed it had reached.
void Tarrow4::rest() { setTask({Work::None, task.cell, task.way, task.tilePunchCount}); }

void Tarrow4::approach(const Tile& tile, Vec2 way) {
    lastDigWay = way;
    // The Tarrow hangs on the near side of the tile: if the tile's middle is at x = 100 and the
    // digging goes to the right, this is x = 76.
    miningPosition = tile.globalPosition() - way * Settings::MINING_POSITION_OFFSET;
    setTask({Work::Approach, tile.coord, way, task.tilePunchCount});
}

// Derives both mode flags from the new task and begins or ends what belongs to them. Digging
// begins or ends only when its flag flips, so going on to the next tile doesn't restart the sound.
// The same job again, as in repeated packets, doesn't restart a punch. Old work is closed before
// new work begins, because endPunching() clears the state that beginPunching() fills.
void Tarrow4::setTask(const Task& next) {
    bool hasDug = isMiningMode, hasPunched = isSpawningHole, isSameJob = task.isSameJob(next);
    task = next;
    currentMiningDirection = next.way;
    isSpawningHole = next.work >= Work::Punch;
    isMiningMode = next.work != Work::None && !isSpawningHole;
    if (hasDug != isMiningMode) isMiningMode ? beginDigging() : endDigging();
    if (isSameJob) return;
    if (hasPunched) endPunching();
    if (isSpawningHole) beginPunching();
}

void Tarrow4::beginDigging() {
    child<Sound>("mining_anchored")->startSound();
    digging = digSound();
    if (digging.loop) digging.loop->startSound();
}
void Tarrow4::endDigging() {
    child<Sound>("mining_deanchored")->startSound();
    tentacles->clearMiningTentacles();
    // Without one of the upgrades in digSound() there is no loop, and then no closing sound
    // either.
    if (!digging.loop) return;
    digging.loop->stop();
    digging.end->baseVolume = lerp(QUIETEST_DECIBELS, digging.loudest, speedup(0.35));
    digging.end->startSound();
}

// ---- the body ----

void Tarrow4::moveToWork(double dt) {
    constexpr double ARRIVAL_DISTANCE = 0.5, BRAKING_DISTANCE = 5, SLOWEST_SHARE = 0.75;
    Vec2 way = miningPosition - globalPosition();
    double distance = way.length();
    // If the Tarrow has fallen too far from its tile, it stops digging.
    if (distance > Settings::MINING_SEARCH_MAX_DISTANCE) return networkStopMining();
    if (distance < ARRIVAL_DISTANCE) {
        move = {};
        recoil = 0;
        // Written straight into the task: approaching and striking both count as digging, so
        // setTask() would have nothing to begin or end.
        task.work = Work::Strike;
        return tentacles->forceAttachAll(tileInWork(), task.way);
    }
    climb(way.normalized(), climbingSpeed(), dt, false);
    // At most the remaining distance is covered in one step, so the Tarrow doesn't fly past its
    // place. Within 5 pixels it also brakes: at 2 pixels, 0.75 + 0.25 * 0.4 = 0.85 of the speed is
    // left.
    move = move.limitLength(distance / dt);
    if (distance < BRAKING_DISTANCE) move *= lerp(SLOWEST_SHARE, 1, distance / BRAKING_DISTANCE);
}

void Tarrow4::holdPosition(double dt) {
    move = {};
    if (tentacles->isAllDetached()) return networkStopMining();
    // The factor is an exponential of dt, so the recoil fades equally at any step length: 2 pixels
    // shrink to about 0.6 in 0.1 seconds.
    recoil *= std::exp(-Settings::MINING_OSCILLATION_SPEED * dt);
    // The recoil shifts the goal back, against the digging direction. Only half of the gap is used
    // at a time, which softens the jolt.
    moveAndStop((miningPosition - task.way * recoil - globalPosition()) / 2);
}

// ---- each step, on all peers ----

void Tarrow4::dig() {
    // Only the player's peer looks for the next tile. The others wait until a new task arrives.
    if (task.work == Work::Search && isPlayedHere()) return search();
    if (task.work != Work::Strike) return;
    Tile* tile = tileInWork();
    if (tile && tile->health > 0) return strikeInTurn(*tile);
    // The empty target takes the broken tile away from the fists, while the digging mode itself
    // goes on.
    tentacles->updateMiningTarget({});
    if (isPlayedHere()) task.work = Work::Search;
}

// Decides what follows a broken tile. The next diggable tile is approached, and an object that
// can't be destroyed ends the digging. With nothing in the way the search goes on until more than
// 50 pixels are covered.
void Tarrow4::search() {
    constexpr double SAME_DIRECTION_DOT = 0.5;
    // A released stick gives a dot of 0 and so counts as turning away too.
    bool turnsAway = moveDirectionInput.dot(task.way) < SAME_DIRECTION_DOT;
    // The count has to be cleared before networkStopMining(), since rest() copies it into the next
    // task.
    if (turnsAway && Data->flag(playerId, ".tarrow4.losespeedupondirectionchange")) task.tilePunchCount = 0;
    // Only movement along the digging direction counts; drifting sideways uses up none of the
    // distance.
    double covered = (globalPosition() - miningPosition).dot(task.way);
    if (turnsAway || covered > Settings::MINING_SEARCH_MAX_DISTANCE) return networkStopMining();
    Collider* ahead = feel(*drillHitTestRay, task.way);
    if (Tile* tile = diggable(ahead)) return approach(*tile, task.way);
    if (ahead && !StoreTools::isDestructable(ahead)) networkStopMining();
}

// Lets the next fist hit the tile. Arms that carry something are left out.
void Tarrow4::strikeInTurn(Tile& tile) {
    Tentacle::Target target{tile.globalPosition()};
    // Fists that are already chosen just get the target. If no arm is planted, the arms are
    // attached first and no blow starts in this step. Otherwise the fists are chosen now.
    if (tentacles->hasMiningTentacles())
        tentacles->updateMiningTarget(target);
    else if (tentacles->getPlantedCount() == 0)
        return tentacles->forceAttachAll(&tile, task.way);
    else
        tentacles->assignInitialMiningTentacles(target);

    auto& fists = tentacles->getMiningTentacles();
    // The acknowledgement stands first in the condition so that it happens on every peer, while
    // the player's peer alone deals the damage.
    for (auto fist : fists)
        if (fist->acknowledgeMiningAttack() && isPlayedHere()) hitTile(tile);
    // A hit just above may have broken the tile. Blows don't overlap either: the next one waits
    // until no fist is striking.
    if (tile.health <= 0 || std::ranges::any_of(fists, &Tentacle::isStriking)) return;
    for (size_t i = 0; i < fists.size(); ++i) {
        // With two fists and turn = 1, fist 1 is tried first. If it can't hit, fist 0 does and
        // turn becomes 3, so that fist 1 comes first again the next time.
        Tentacle* fist = fists[(turn + i) % fists.size()];
        if (fist->isCarrying() || !fist->canStartMiningAttack()) continue;
        fist->startMiningAttack(blowDuration());
        turn += i + 1;
        return;
    }
}

void Tarrow4::hitTile(Tile& tile) {
    double damage = setting(".tarrow4.punchstrength"), punches = 1, buff = bonus(".tarrow.drillbuff");
    if (buff > 0) { // the buff first speeds up the digging, then makes the hits stronger
        // With a buff of 0.5, a hit without any speedup counts as 2.5 punches at plain damage. At
        // full speedup it counts as one punch with 1.5 times the damage.
        punches += 3 * buff * (1 - speedup(0.35));
        damage *= 1 + buff * speedup(0.35);
    }
    task.tilePunchCount = std::min(task.tilePunchCount + punches, setting(".tarrow4.maxspeedupatpunches"));
    timeSinceLastPunch = 0;
    recoil = Settings::MINING_OSCILLATION_AMPLITUDE;

    // The point of impact is taken before the hit, while the tile is still there for the ray to
    // find.
    drillHitTestRay->setRotation(task.way.angle());
    Vec2 point = drillHitTestRay->castNow().point;
    tile.hit(tile.globalPosition().directionTo(globalPosition()), damage, teamId, techId);
    // The health is read after the hit, so the effects match what is left of the tile.
    synchronizer->networkRpc(remote(this, &Tarrow4::playSoundsAndSparks, point, tile.coord, tile.health,
                                    double(tile.maxHealth), tile.type, tile.hardness),
                             true);
    mined(0.02);
    if (Options->shakeDrill) InputSystem->shakeTarget(this, 20, 0.2, 8);
}

// Plays the effects of a hit. The tile may already be gone.
void Tarrow4::playSoundsAndSparks(Vec2 point, Vec2i cell, double health, double maxHealth,
                                  const std::string& type, int hardness) {
    // A maximum below 1 is taken as 1, which rules out a division by zero, and the clamp turns
    // health below zero into 0.
    tileHitSounds->hit(type, hardness, clamp(health / std::max(maxHealth, 1.0), 0, 1), false, true);
    constexpr int RAGE_LEVEL = 4;
    if (digging.level == RAGE_LEVEL) {
        auto rage = child<Sound>("RageHit");
        rage->baseVolume = lerp(QUIETEST_DECIBELS, -6, speedup(0.35));
        rage->startSound();
    }
    constexpr double FLASH_GROWTH_PER_LEVEL = 0.2;
    // At level 4 the flash has 1 + 0.2 * 4 = 1.8 times its size.
    Vec2 size = Vec2::ONE * (1 + FLASH_GROWTH_PER_LEVEL * digging.level);
    double back = task.way.angle() + PI;
    drillHit->setGlobalPosition(point);
    drillHit->setRotation(back);
    drillHit->setScale(size);
    drillHit->restart("hit");
    if (auto flash = makeScene<Node2D>("content/tarrow/tarrow4/ClawMiningImpact")) {
        flash->setPosition(point);
        flash->setRotation(back);
        flash->setScale(size);
        Level->map->addDrop(flash);
    }
    throwSplinters(*this, *drillHitParticles, point, back, maxHealth / setting(".tarrow4.punchstrength"),
                   cell, type);
    tileHit();
}

// ---- growing speed ----

double Tarrow4::speedup(double power) const {
    // A power below 1 makes the first punches count most: at a quarter of the maximum, 0.35 gives
    // about 0.62 and 0.3 about 0.66.
    return std::pow(clamp(task.tilePunchCount / setting(".tarrow4.maxspeedupatpunches"), 0, 1), power);
}
double Tarrow4::blowDuration() const {
    // A blow takes the longest delay at a count of zero and the shortest one when the count is at
    // its maximum.
    return lerp(setting(".tarrow4.maxpunchdelay"), setting(".tarrow4.minpunchdelay"), speedup(0.3));
}

void Tarrow4::loseSpeedup(double dt) {
    constexpr double LONGEST_GRACE_SECONDS = 5;
    double retention = setting(".tarrow4.speedupretention");
    timeSinceLastPunch += dt;
    if (timeSinceLastPunch <= LONGEST_GRACE_SECONDS * retention) return;
    // With a retention of 0.6 and a maximum of 100, nothing is lost for 3 seconds; after that 0.5
    // * 120 * 0.4 = 24 punches go per second. A retention of 1 loses nothing at all.
    double loss = 0.5 * (20 + setting(".tarrow4.maxspeedupatpunches")) * (1 - retention);
    task.tilePunchCount = std::max(0.0, task.tilePunchCount - loss * dt);
}

// ---- sounds ----

// The sound of digging that belongs to the upgrades which the player has bought.
Tarrow4::DigSound Tarrow4::digSound() const {
    constexpr std::pair<std::string_view, std::string_view> SOUND_FAMILIES[] = {
        {".tarrow4punch", "Frenzy"}, {".tarrow4flexible", "Agility"}, {".tarrow4ramping", "Momentum"}};
    constexpr double DECIBELS_BY_LEVEL[] = {-12, -8, -5, 0};
    // The first family with a bought level wins, even if a later family has a higher one. Within a
    // family the highest level is tried first.
    for (auto& [upgrade, family] : SOUND_FAMILIES)
        for (int level = 4; level > 0; --level) {
            std::string id = playerId + std::string(upgrade) + std::to_string(level);
            if (std::ranges::find(GameWorld->boughtUpgrades, id) == GameWorld->boughtUpgrades.end()) continue;
            std::string name(family);
            return {descendant<Sound>(name + "_loop"), descendant<Sound>(name + "_end"),
                    DECIBELS_BY_LEVEL[level - 1], level};
        }
    return {};
}

void Tarrow4::soundWork() {
    double swing = speedup(0.3);
    // Turns a share of loudness into decibels: a swing of 0.5 gives 0.125, which is about -18. The
    // floor of 0.0001, or -80 decibels, keeps the logarithm finite at zero.
    rageLoop->baseVolume = 20 * std::log10(std::max(swing * swing * swing, 0.0001));
    swing > 0 ? rageLoop->startIfNotPlaying() : rageLoop->stopIfPlaying();
    tentacles->setSpeedBuildup(swing);
    if (!isMiningMode || !digging.loop) return;
    digging.loop->baseVolume = lerp(QUIETEST_DECIBELS, digging.loudest, speedup(0.35));
    digging.loop->startIfNotPlaying();
}

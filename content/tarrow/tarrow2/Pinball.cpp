/*
 * Flies a sphere that bounces through the mine, damages tiles and loses its force with time. Its
 * Tarrow's authority simulates it: live() and onTouched() run only there, while other peers freeze
 * the body and follow positionBuffer. Whatever all peers must see goes through tell() as a remote
 * call. destroy(), reflect(), explode() and split() only send such calls, and the matching
 * onPinball methods change the state. isDestroyed is set once, and later calls then do nothing.
 */
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/TileHitSounds.h"
#include "content/tarrow/tarrow2/BallExplodeArea.h"
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/BallSplitArea.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/net/Call.h"
#include "engine/net/Limits.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/StoreTools.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

// The senders keep to these ranges: onTouched() sends a steepness from 0.2 to 1, and strike() a
// scale from 0.25 to 1. A change to either formula has to respect them.
REGISTER(Pinball, c) {
    c.remote("onPinballDestroyed", &Pinball::onPinballDestroyed, FromOwner)
        .remote("onPinballReflected", &Pinball::onPinballReflected, FromOwner)
        .remote("onPinballExploded", &Pinball::onPinballExploded, FromOwner)
        .remote("onPinballCaught", &Pinball::onPinballCaught, FromOwner)
        .remote("playBounceSound", &Pinball::playBounceSound, FromOwner)
        .accepts(between(0, 1))
        .remote("showHitEffect", &Pinball::showHitEffect, FromOwner)
        .accepts(usualLimit, between(0, 1));
}

namespace {
// Pixels a second. A sphere vanishes if it hits something at VANISHING_SPEED or less. Once its lifetime has
// run out, it vanishes even without a hit, as soon as it has slowed down to LAST_VANISHING_SPEED.
constexpr double VANISHING_SPEED = 20, LAST_VANISHING_SPEED = 60;
// A hit straight at the wall has a steepness of 1, one along the wall 0. Flatter hits than this don't count.
constexpr double LEAST_STEEPNESS = 0.2;
constexpr double SECONDS_AFTER_HIT = 0.5; // a sphere lives at least this long after it has hit breakable rock
constexpr double LAST_DAMPING = 3, VANISHING_DAMPING = 8, CAUGHT_DAMPING = 12;
// The sixth hit in a row on something unbreakable ends the sphere.
constexpr int MOST_VAIN_BOUNCES = 5;
constexpr double PLAIN_DAMAGE = 1.8; // without upgrades

// Null if the player has no Tarrow or one of another kind, so callers have to check the result.
Tarrow2* shooter(const std::string& playerId) { return as<Tarrow2>(Tarrows->getTarrow(playerId)); }
} // namespace

// ---- creation ----

void Pinball::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    trail = child<Particles>("Trail");
    tileHitSounds = child<TileHitSounds>("TileHitSounds");
    touched.connect(this, &Pinball::onTouched);
}

void Pinball::onEnter() {
    if (tarrow) begin(); // a sphere from a save first has to find its Tarrow
}

// Needs `tarrow`. A new sphere gets here from onEnter(). A restored one gets here from keep() if
// it is in the tree by then, or else from onEnter() later.
void Pinball::begin() {
    setName("Pinball-" + std::to_string(UID));
    tarrow->pinballs.emplace_back(this);
    setAuthority(tarrow->authority());
    playerId = tarrow->playerId;
    // A restored sphere has its own values from the save. Reading the settings again would give it
    // back its full lifetime and first-hit bonus.
    if (!isRestored) {
        baseDamage = tarrow->setting(".tarrow2.spherebasedamage");
        maxSpeed = tarrow->setting(".tarrow2.spherespeed");
        // The size counts twice for spheres made by splitting: at size 0.8 a first sphere lives
        // for 0.8 of the base time, a later one for 0.64.
        lifeTime = tarrow->setting(".tarrow2.spherebaselifetime") * size * (generation > 1 ? size : 1);
        damageModNextHit = tarrow->setting(".tarrow2.sphereadditionalfirsthitdamage");
    }
    if (generation > 1) sprite->setTint({1, 1, 0.6});
    trail->lifetime *= 1 + heft(); // trails of strong spheres are longer
    trail->amount = int(trail->amount * (1 + heft()));
    // The peer's own physics must not move this copy, as physicsStep() places it from the received
    // positions. onTouched() ignores frozen spheres too.
    if (!isSimulatedHere()) {
        setFrozenKind(Frozen::Moved);
        setFrozen(true);
    }
    for (auto achievement : {"TARROW2_REFLECTIONS", "TARROW2_SPHEREDURATION"})
        Achievements->addIfOpen(this, achievement, playerId);
}

void Pinball::onReady() {
    Style->init(this);
    child<Sound>("Amb")->startSound();
}

bool Pinball::isSimulatedHere() const { return authority() == Network->peerId(); }

// ---- each step ----

void Pinball::physicsStep(double dt) {
    // Without its Tarrow the sphere goes at once, with no effect or sound. This comes before the
    // check of isDestroyed, so it also ends a sphere that is just vanishing.
    if (!tarrow || tarrow->killed) return free();
    if (isDestroyed) return;
    lifeTime -= dt;
    timeAlive += dt;
    trail->setEmitting(lifeTime > 0);
    showSpeed();
    if (isSimulatedHere()) return live(dt);
    positionBuffer.updateCorrection(dt);
    auto sample = positionBuffer.sample(globalPosition());
    setGlobalPosition(sample.position);
    // Until the first packet arrives, the sphere keeps its initial speed.
    if (!positionBuffer.buffer().empty()) setVelocity(sample.velocity);
}

void Pinball::live(double dt) {
    double speed = velocity().length(), least = maxSpeed / 4;
    // While its lifetime lasts, a sphere isn't slowed by damping. Afterwards it brakes until it is
    // slow enough to be destroyed.
    linearDamping = lifeTime > 0 ? 0 : LAST_DAMPING;
    if (lifeTime <= 0 && speed <= LAST_VANISHING_SPEED) return destroy();
    breakAside(dt);
    // Keeps a living sphere at a quarter of its top speed or more: with a maxSpeed of 200, a speed
    // of 20 is multiplied by 2.5 to give 50. The lower limit leaves out a sphere at rest, which
    // has no direction and would cause a division by zero.
    if (lifeTime > 0 && speed > 0.01 && speed < least) setVelocity(velocity() * (least / speed));
}

// How strong the sphere looks: 0 without upgrades, and 0.3 more each time that its damage doubles.
double Pinball::heft() const { return 0.3 * std::log2(std::max(baseDamage / PLAIN_DAMAGE, 1.0)); }

// A fast sphere looks larger and brighter than a slow one.
void Pinball::showSpeed() {
    // 0 at 40 pixels a second and 1 at 190. The size stops growing at 100, where the share is 0.4,
    // but the brightness goes on.
    double share = (velocity().length() - 40) / 150;
    double shown = std::min(1.0, 0.6 + share) * std::min(size, 1.4) * (1 + heft() / 2);
    sprite->setScale({shown, shown});
    trail->setScale({shown, shown});
    // Blue is left as it is because it marks the sphere's state: 0.6 after a split, 0 after a
    // reflection and 1 after a bounce.
    sprite->setTint({0.5 + 0.5 * share, 0.25 + 0.75 * share, sprite->tint().b});
}

// ---- touches, on the peer that simulates the sphere ----

void Pinball::onTouched(Body* body) {
    if (isDestroyed || isFrozen()) return;
    // The bounce has already changed velocity(), so the strength and angle of the hit come from
    // the speed before it.
    Vec2 before = velocityBefore();
    double speed = before.length();
    if (speed <= VANISHING_SPEED) return destroy();
    // If the bodies are farther apart sideways than in height, the sphere has hit a side, and that
    // wall runs up and down. A sphere flying along (0.8, 0.6) then has a steepness of 1 - 0.6 =
    // 0.4.
    Vec2 aside = (globalPosition() - body->globalPosition()).abs(),
         wall = aside.x > aside.y ? Vec2::DOWN : Vec2::RIGHT;
    // 1 for a hit straight at the wall, 0 for one along it
    double steepness = 1 - std::abs(before.normalized().dot(wall));
    // A sphere that slides along a wall does no damage, makes no sound and doesn't use up its vain
    // bounces.
    if (steepness < LEAST_STEEPNESS) return;

    tell(remote(this, &Pinball::playBounceSound, steepness));
    auto tile = as<Tile>(body);
    if (tile && StoreTools::isDestructable(tile)) {
        consecutiveIndestructibleHits = 0;
        strike(*tile, speed, steepness);
    } else if (++consecutiveIndestructibleHits > MOST_VAIN_BOUNCES)
        return destroy();

    constexpr double BOUNCE_PUSH = 30;
    double fastest = maxSpeed * (1 + 0.5 * tarrow->bonus(".tarrow.drillbuff"));
    // Pushes along the new direction to make up for speed lost in the bounce, but only below the
    // limit. A drill bonus of 1 raises that limit to 1.5 times maxSpeed.
    if (velocity().length() < fastest) impulse(velocity().normalized() * BOUNCE_PUSH * steepness);
    --reflectCounter;
}

void Pinball::strike(Tile& tile, double speed, double steepness) {
    constexpr double FAST_SPEED = 100, LEAST_SHOWN_BONUS = 0.2;
    // Speed counts only above 100. With a baseDamage of 2, a speed of 150 gives 2 * 1.5 = 3. A
    // fraction of 0.1 of a tile with 20 health adds 2, which makes 5. Steepness, size and the
    // bonus for the next hit then scale the whole sum.
    double damage = baseDamage * (1 + std::max(0.0, speed - FAST_SPEED) / FAST_SPEED) +
                    tarrow->setting(".tarrow2.spherefractiondamage") * tile.maxHealth;
    damage *= steepness * size * (1 + damageModNextHit);
    // The bonus fades over several hits: 1, then 0.5, then 0.25. The effect below sees the halved
    // value, so it shows a buffed hit only if the bonus was above 0.4 for this one.
    damageModNextHit /= 2;
    lifeTime = std::max(lifeTime, SECONDS_AFTER_HIT);
    Vec2i cell = tile.coord;
    tile.hit(globalPosition() - tile.globalPosition(), damage, tarrow->teamId, tarrow->techId);
    tell(remote(this, &Pinball::showHitEffect, cell, clamp(speed / 150, 0.25, 1),
                damageModNextHit > LEAST_SHOWN_BONUS, globalPosition()));
    // Only spheres that don't come from a split hit the neighbours.
    if (generation == 1 && tarrow->has(".tarrow2.pinballdestroyadjacenttiles")) strikeAside(tile, damage);
}

// Prepares hits on the two tiles beside the struck one, with half the damage. If the struck tile has broken,
// these hits follow a moment later, and each breaks plain rock at once.
void Pinball::strikeAside(const Tile& tile, double damage) {
    // `way` points from the sphere's cell to the struck one, and the sides are at right angles to
    // it. A sphere in (4, 7) that strikes (5, 7) has the way (1, 0) and prepares hits on (5, 8)
    // and (5, 6).
    Vec2i cell = tile.coord, way = cell - Level->map->getTileCoord(globalPosition());
    for (Vec2i side : {Vec2i(-way.y, way.x), Vec2i(way.y, -way.x)}) {
        // A delay of 0 still waits for the next breakAside(), which handles the hit in the
        // following step.
        double delay = tile.health > 0 ? 0 : Program::current->random.real(0.05, 0.2);
        destroyTileCooldown.push_back({cell + side, cell, delay, damage / 2});
    }
}
void Pinball::breakAside(double dt) {
    std::vector<SideHit> due;
    // Takes the due hits out of the list before any of them is carried out, so the hits can't
    // change the list while it is walked through.
    std::erase_if(destroyTileCooldown, [&](auto& hit) {
        if ((hit.delay -= dt) > 0) return false;
        due.push_back(hit);
        return true;
    });
    for (auto& hit : due) {
        // The tile may have gone during the delay, so it is looked up again by its cell.
        Tile* tile = Level->map->getTile(hit.cell);
        if (!tile || !StoreTools::isDestructable(tile)) continue;
        Tile* struck = Level->map->getTile(hit.from);
        // Plain rock gets its full health as damage, but only if the struck tile is gone or broken
        // by now. Otherwise the neighbour takes the halved damage.
        bool crumbles = tile->type == "dirt" && (!struck || struck->health <= 0);
        Vec2 edge = (Level->map->getTilePos(hit.cell) + Level->map->getTilePos(hit.from)) / 2;
        tile->hit(Vec2(hit.from - hit.cell), crumbles ? double(tile->maxHealth) : hit.damage, tarrow->teamId,
                  tarrow->techId);
        if (crumbles) tell(remote(this, &Pinball::showHitEffect, hit.cell, 1.0, false, edge));
    }
}

// ---- splitting, reflection and end ----

void Pinball::tell(const Call& call) const { tarrow->synchronizer->networkRpc(call, true); }
// Leaves the state alone: isDestroyed is set only when the call arrives and vanish() runs.
void Pinball::destroy() {
    if (!isDestroyed) tell(remote(this, &Pinball::onPinballDestroyed));
}
void Pinball::reflect(const Tarrow2& by) {
    if (!isDestroyed) tell(remote(this, &Pinball::onPinballReflected, by.playerId));
}
void Pinball::explode(const Tarrow2& by) {
    if (!isDestroyed) tell(remote(this, &Pinball::onPinballExploded, by.playerId, position()));
}

// Replaces the sphere by two smaller ones, which fly off to both sides.
void Pinball::split(Tarrow2& by) {
    if (isDestroyed) return;
    constexpr double SPLIT_SPEED = 100, SCATTER_TILES = 0.2;
    Random& dice = Program::current->random;
    // The halves start near the middle of the tile where the splitting Tarrow is, not where the
    // sphere was cut.
    Vec2 tile = Level->map->getTilePos(Level->map->getTileCoord(by.globalPosition())),
         way = velocity().normalized();
    tell(remote(this, &Pinball::onPinballCaught, by.playerId));
    // The two directions at right angles to the flight: (1, 0) gives (0, 1) and (0, -1).
    for (Vec2 aside : {Vec2(-way.y, way.x), Vec2(way.y, -way.x)}) {
        double off = TILE_SIZE * dice.real(-SCATTER_TILES, SCATTER_TILES);
        // The id is chosen here and sent along, so it is the same on all peers and can be put into
        // handledSpheres before the new sphere exists.
        int64_t next = dice.whole();
        by.ballSplitArea->handledSpheres.push_back(next);
        tell(remote(tarrow.get(), &Tarrow2::networkShootPinball, tile + Vec2(off, off),
                    size * by.setting(".tarrow2.splitlifetime"), 0.0, aside * SPLIT_SPEED, generation + 1,
                    next));
    }
}

void Pinball::onPinballDestroyed() { vanish("VanishSound", VANISHING_DAMPING); }

void Pinball::onPinballReflected(const std::string& by) {
    constexpr double EXTRA_SECONDS = 0.5;
    Tarrow2* who = shooter(by);
    if (isDestroyed || !who || !tarrow) return;
    // A reflection prolongs the sphere's life only if it has bounced since the last one.
    if (reflectCounter < 2) lifeTime += EXTRA_SECONDS;
    // reflectCounter is set to 2 by a reflection and falls by 1 with each bounce that counts.
    // After one bounce the row goes on. After two or more the counter is 0 or less and the row
    // starts again at 0. Without a bounce the row grows too, but the lifetime doesn't.
    consecutiveReflections = reflectCounter > 0 ? consecutiveReflections + 1 : 0;
    reflectCounter = 2;
    damageModNextHit = who->setting(".tarrow2.reflectnexthitdamage");
    // Sends the sphere straight back at full speed. Other peers get the new velocity through
    // positionBuffer.
    if (isSimulatedHere())
        setVelocity(-velocity().normalized() * maxSpeed * (1 + who->setting(".tarrow2.reflectspeed")));
    // Without blue the sphere looks yellow, until playBounceSound() sets blue to 1 at the next
    // bounce.
    sprite->setTint({sprite->tint().r, sprite->tint().g, 0});
    child<Sound>("ReflectionBaseSound")->startSound();
    if (who->ballReflectArea) who->ballReflectArea->playReflectionAnimation();
}

// `place` is where the sphere was on its player's peer. The other peers show the sphere a little late.
void Pinball::onPinballExploded(const std::string& by, Vec2 place) {
    Tarrow2* who = shooter(by);
    if (isDestroyed || !who) return;
    who->ballExplodeArea->countSphere();
    who->putImplosion(UID, place, 0);
    // The implosion takes the sphere's place, so it is removed without the animation and sound of
    // vanish(). The flag stops calls that still reach it before it is gone.
    isDestroyed = true;
    free();
}

void Pinball::onPinballCaught(const std::string& by) {
    Tarrow2* who = shooter(by);
    if (isDestroyed || !who) return;
    who->ballSplitArea->countSphere(generation);
    if (auto slice = makeScene<AnimatedSprite>("content/tarrow/tarrow2/SplitSlice")) {
        slice->setPosition(position());
        slice->setRotation(velocity().angle());
        // Added to the parent, so that the slice doesn't move or vanish with the sphere.
        parent()->add(slice);
    }
    vanish("SphereCatchSound", CAUGHT_DAMPING);
}

void Pinball::vanish(std::string_view sound, double braking) {
    // A second run would connect the two endings below again and upset the count in
    // removeBlockers.
    if (isDestroyed) return;
    isDestroyed = true;
    // From here on the sphere is only a picture and a sound, so it leaves the groups before they
    // have ended.
    quit("saveable");
    quit("tarrow_projectiles");
    linearDamping = braking;
    trail->setEmitting(false);
    child<Sound>("Amb")->stop();
    sprite->restart("vanish");
    sprite->finished.connect(this, &Pinball::endOnceUnseenAndUnheard).once();
    auto last = child<Sound>(sound);
    last->soundDurationElapsed.connect(this, &Pinball::endOnceUnseenAndUnheard).once();
    last->startSound();
}
// Called once when the animation ends and once when the sound ends, in either order. The call that
// brings the counter to 0 frees the sphere.
void Pinball::endOnceUnseenAndUnheard() {
    if (--removeBlockers == 0) free();
}

// ---- pictures and sounds of touches ----

void Pinball::playBounceSound(double steepness) {
    constexpr double SOFTEST_DECIBELS = -6, PITCH_RANGE = 0.5;
    sprite->setTint({sprite->tint().r, sprite->tint().g, 1});
    Sound* free = child<Sound>("BounceSound1");
    // Goes from the last sound to the first, so the idle one with the lowest number is taken. If
    // all three are busy, the first is started again.
    for (auto name : {"BounceSound3", "BounceSound2", "BounceSound1"})
        if (auto sound = child<Sound>(name); !sound->shouldPlay) free = sound;
    // A steepness of 1 plays at 0 decibels with a pitch of +0.25, one of 0.2 at -4.8 decibels with
    // -0.15.
    free->baseVolume = SOFTEST_DECIBELS * (1 - steepness);
    free->setAdditionalPitch(PITCH_RANGE * (steepness - 0.5));
    free->startSound();
}

void Pinball::showHitEffect(Vec2i cell, double scale, bool buffed, Vec2 place) {
    Tile* tile = Level->map->getTile(cell);
    if (!tile) return;
    // strike() prolongs the lifetime only on the simulating peer, and this does the same for the
    // other copies.
    lifeTime = std::max(lifeTime, SECONDS_AFTER_HIT);
    tileHitSounds->hit(tile->type, tile->hardness, tile->relativeHealth(), buffed, false);
    auto effect = makeScene<Node2D>("content/tarrow/tarrow2/PinballHit");
    if (!effect) return;
    effect->setScale(Vec2(scale, scale) * (1 + heft() / 2));
    effect->setPosition(place);
    parent()->add(effect);
}

// ---- saves ----

void Pinball::keep(SaveRecord& save) {
    // Works for writing and reading: when reading, the record replaces `speed`, which is then set
    // as the velocity below.
    Vec2 speed = velocity();
    save.as("generic", 100)("UID", UID)("playerId", playerId)("linear_velocity", speed)("size", size);
    save("generation", generation)("lifeTime", lifeTime)("timeAlive", timeAlive)("baseDamage", baseDamage);
    save("damageModNextHit", damageModNextHit)("maxSpeed", maxSpeed)("reflectCounter", reflectCounter);
    save("consecutiveReflections", consecutiveReflections);
    save("consecutiveIndestructibleHits", consecutiveIndestructibleHits);
    save("destroyTileCooldown", destroyTileCooldown);
    if (!save.isReading()) return;
    // Has to be set before begin(), which would otherwise replace the restored values with the
    // settings.
    isRestored = true;
    tarrow = shooter(playerId);
    if (!tarrow) return free(); // the player isn't in this run
    setVelocity(speed);
    // Outside the tree nothing more is needed here, as onEnter() calls begin() now that `tarrow`
    // is set.
    if (isInTree()) begin();
}

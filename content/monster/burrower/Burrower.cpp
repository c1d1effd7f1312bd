/*
 * Runs a burrower from the monster that throws it to the walker that hatches from it. It drops in
 * an arc, crawls along the trail, burrows, and pupates in an egg that grows until it is ripe.
 * subProcess drives the phases that move or grow, and the end of the "burrow" animation leads to
 * the egg. Only the host creates the walker; the other copies play the hatching when they hear of
 * the death.
 */
#include "content/monster/burrower/Burrower.h"
#include "content/effects/SlimeBurst.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/monster/bloater/BloaterEgg.h"
#include "content/monster/walker/Walker.h"
#include "content/monster/waves/Monsters.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"

REGISTER(Burrower, c) { MonsterKind::addPart(21, "burrower", {"move", 25, 8}); }

namespace {
constexpr double FALL_SECONDS = 2, RIPE_GROWTH = 0.7, NEARLY_RIPE_GROWTH = 0.5;
}

void Burrower::onBuilt() {
    egg = child<BloaterEgg>("Egg");
    child<Sound>("ExplodeSound")->soundDurationElapsed.connect(this, &Burrower::removeFreeBlocker);
}

// ---- arrival ----

Bytes Burrower::getSpawnData(const std::string& variant, const std::string& teamId, int monsterWithin,
                             int thrower, Vec2 spawnFromMonsterPosition, Vec2 spawnPosition, int zIndex) {
    auto out = beginSpawnData("burrower", variant, teamId);
    if (out.isEmpty()) return {};
    // One byte each, so both numbers must stay within 0 to 255. setSpawnData reads everything in
    // this order.
    out.encodeU8(monsterWithin), out.encodeU8(thrower);
    out.encodeVector(spawnFromMonsterPosition), out.encodeVector(spawnPosition), out.encodeS32(zIndex);
    return out.data;
}
bool Burrower::setSpawnData(PackedByteStream& in) {
    if (!readStart(in)) return false;
    Record r(in, true);
    int order = 0;
    Vec2 from, aside;
    r.byte(monsterWithin), r.byte(thrower), r.vector(from), r.vector(aside), r.whole(order);
    if (auto kind = MonsterKind::of(thrower)) damageSource = kind->breed;
    // Lands up to 70 along the trail from the point nearest to its thrower, so that several spread
    // out. The clamp keeps it on the trail: 30 - 70 becomes 0.
    progress = clamp(trail.nearest(from) + dice.real(-70, 70), 0, trail.length());
    // Only the start of the leap is known here. init adds the rest once the landing place is set.
    leap.from = from + aside;
    setDrawOrder(order);
    return r.ok();
}

void Burrower::init() {
    if (createdDueToFullSync) return;
    moveBeforeBurrowDuration = dice.real(3, 5);
    minDistanceToKolv = dice.real(180, 300);
    eggGrowthSpeed = dice.real(0.35, 0.55);
    speedModifier *= dice.real(0.8, 1.2);
    untilDrip = dice.real(0, 20);
    offset = {0, dice.real(-5, 5)};
    Super::init();
    // Height of the arc above its start. The way up takes 0.005 seconds for each unit, so a rise
    // of 100 takes half a second before the fall of two.
    double rise = dice.real(4, 100);
    leap = {.from = leap.from,
            .to = position(),
            .peak = leap.from.y - rise,
            .rise = rise * 0.005,
            .fall = FALL_SECONDS};
    setPosition(leap.from);
    animation("move");
}
void Burrower::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::DIE), leap.record(r), r.byte(monsterWithin), r.byte(thrower);
    r.real(moveBeforeBurrowDuration), r.real(minDistanceToKolv), r.real(eggGrowth), r.real(eggGrowthSpeed);
    // The egg's visibility isn't in the packet but follows from the phase.
    if (r.reads) egg->setVisible(phase == Phase::PUPATE);
}

// ---- phases ----

void Burrower::subProcess(double dt) {
    // Separate checks in the order of the phases, so the step in which it lands already crawls.
    if (phase == Phase::DROP) fall(dt);
    if (phase == Phase::MOVE) crawl(dt);
    if (phase == Phase::PUPATE) grow(dt);
}

void Burrower::fall(double dt) {
    Vec2 before = position();
    leap.step(dt * sprite->speed());
    setPosition(leap.place());
    Vec2 way = position() - before;
    // The flipped picture looks to the left, which is an angle of PI. Flying left thus gives PI +
    // PI, a full turn, and it stays upright.
    sprite->setRotation(way.angle() + (sprite->flipX ? PI : 0));
    // Counts distance, not time, so drops are spaced 20 to 80 apart however fast it falls.
    if ((untilDrip -= way.length()) <= 0) {
        untilDrip = dice.real(20, 80);
        SlimeBurst{.from = -0.3, .to = 0.3, .slowest = 30, .fastest = 70}.at(parent(), position());
    }
    if (leap.isOver()) land();
}
void Burrower::land() {
    phase = Phase::MOVE;
    sprite->setRotation(0);
    // A random frame keeps burrowers that land together from crawling in step.
    sprite->setFrame(dice.whole(0, std::max(0, sprite->frameCount() - 1)));
    playSound("LandSound");
    SlimeBurst{.drops = 6, .from = -0.8, .to = 0.8, .slowest = 60}.at(parent(), position());
}
void Burrower::crawl(double dt) {
    walk(dt);
    moveBeforeBurrowDuration -= dt;
    // Burrows when it is close enough to the Kolv or its time is up, whichever comes first.
    if (distanceToKolv() > minDistanceToKolv && moveBeforeBurrowDuration > 0) return;
    phase = Phase::BURROW;
    animation("burrow");
    playSound("BurrowSound");
}
void Burrower::animationEnded() {
    if (phase != Phase::BURROW) return;
    phase = Phase::PUPATE;
    animation("pupate");
    egg->show();
}
void Burrower::grow(double dt) {
    egg->size = eggGrowth += dt * eggGrowthSpeed;
    // From zero, 0.7 takes about 1.3 to 2 seconds at the speeds that init picks.
    if (eggGrowth < RIPE_GROWTH) return;
    spawnMonster(); // before `die`, as the wave could end if no monster were alive
    die();
    hatch();
}

// ---- death ----

void Burrower::hatch() {
    // Tilts the burst towards the direction in which it was heading.
    double lean = 0.25 * ahead();
    SlimeBurst{.drops = 11, .light = 4, .from = lean - 0.65, .to = lean + 0.65, .spread = 4}.at(parent(),
                                                                                                position());
    vanish("ExplodeSound");
}
void Burrower::vanish(std::string_view sound) {
    // Ends the phases, so subProcess can't make the egg grow and hatch again.
    phase = Phase::DIE;
    egg->hide(), sprite->hide(), sprite->stop();
    playSound(sound);
    removeFreeBlocker();
}

// Creates the monster from the egg, on the host. Nothing hatches while waves are switched off.
void Burrower::spawnMonster() {
    auto director = Network->isServer() ? Monsters::of(teamId) : nullptr;
    auto within = MonsterKind::of(monsterWithin);
    if (!director || director->disabled) return;
    // Walker is the only breed that can be inside; with another one, nothing hatches and a warning
    // is logged.
    if (!within || within->breed != "walker")
        return Logger->warn("Burrower with an unexpected monster within tried to spawn.");
    // Passes on path and progress, so the walker starts where the egg lay.
    director->letOut("walker", Walker::getSpawnData(variant, teamId, int(pathIndex), progress, thrower));
}

// Called when the host reports its death. If this copy's egg is nearly ripe, the host's has hatched, so this
// one hatches, too.
void Burrower::animateDeath() {
    // The margin from 0.5 to 0.7 allows this copy to lag by about 0.4 to 0.6 seconds. A copy at
    // 0.6 hatches; one at 0.4 dies with the ordinary burst and sound.
    if (phase == Phase::PUPATE && eggGrowth > NEARLY_RIPE_GROWTH && alive() && !leaving) return hatch();
    SlimeBurst{.drops = 8, .spread = 6}.at(parent(), position());
    vanish("DieSound");
}
// Only a crawling burrower can turn back; in the air, in the ground or in its egg it perishes
// instead.
void Burrower::startLeaving() { phase == Phase::MOVE ? turnHome("move") : perish(); }

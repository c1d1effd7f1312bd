/*
 * Every physics step first matches the spire to whether its gadget may fight, then counts down the
 * recharge, then aims, and at last shows the result. The host alone decides when a stroke falls.
 * It sends the strokes left and a random seed, and shootArc() plays the stroke on each peer. The
 * last stroke, or switching off, leads to discharge(), which starts a full recharge. Depending on
 * the team's values, the struck shot bursts into splinters or leaves an Energytrap.
 */
#include "content/gadgets/spire/Spire.h"
#include "content/gadgets/spire/Energytrap.h"
#include "content/kolv/Kolv.h"
#include "content/monster/DirectProjectile.h"
#include "content/shared/StateSynchronizer.h"
#include "content/view/Viewports.h"
#include "content/weapons/tesla/TeslaShockArc.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Spire, c) { c.remote("shootArc", &Spire::shootArc, FromHost); }

namespace {
constexpr double ARC_SECONDS = 0.4;
constexpr double HELD_CHARGE = 0.6;   // charging stops here until there is a shot to hit
constexpr double LETHAL_DAMAGE = 100; // more than the health of any shot
constexpr double GAUGE_HEIGHT = 34, EMPTYINGS_PER_SECOND = 5;
constexpr int MOST_LIGHTS = 4;
constexpr int LEAST_SPLINTERS = 2, MOST_SPLINTERS = 20;
// UPWARD_SHARE: how far from straight up splinters may fly, as a share of a half turn.
constexpr double SPLINTER_RANGE = 1200, UPWARD_SHARE = 0.7;
} // namespace

void Spire::onBuilt() {
    head = child<AnimatedSprite>("SpireHead");
    gauge = child<Sprite>("LoadingOverlay");
}
void Spire::onReady() {
    rechargeTime = value(".spire.rechargetime");
    Data->follow(this, teamId + ".spire.capacity", &Spire::showCoils);
    Style->init(this);
    // A step of no length puts gauge, bulb and head in order before the first physics step.
    showState(0);
}
// Moves the spire to where the Kolv's weapon doesn't hide its gauge.
void Spire::mountedOn(Kolv& kolv) {
    setPosition(position() + Vec2(traitOf(kolv.techId, "spire").dict().get("x").real(), 0));
}

void Spire::keep(SaveRecord& save) {
    // The other two fields needn't be sent. A joining peer works out active in its first step, and
    // switching on leaves these three values alone. It also looks for the target by itself.
    save.forPeers(remainingCapacity).forPeers(rechargeTime).forPeers(charge);
}

void Spire::physicsStep(double dt) {
    if (active != Kolv::gadgetFights(teamId, "spire")) switchOver();
    // isLoaded() also does the countdown, so the recharge stands still while the spire is off.
    if (active && isLoaded(dt)) aim(dt);
    showState(dt);
}

// Flips the state, so it may only be called when the state is wrong. Switching off drops unused
// strokes, and the next fight therefore begins with a whole recharge.
void Spire::switchOver() {
    active = !active;
    head->restart(active ? "turn_on" : "turn_off");
    if (active) return;
    remainingCapacity = 0;
    discharge();
}

bool Spire::isLoaded(double dt) {
    if (rechargeTime <= 0) return true;
    rechargeTime -= dt;
    if (rechargeTime > 0) return false;
    // Reached once per recharge, in the step that crosses zero, as later calls return at the top.
    // A capacity bought in between counts from the next recharge on.
    remainingCapacity = int(value(".spire.capacity"));
    child<Sound>("ChargedUpSound")->startSound();
    return true;
}

// ---- striking a shot ----

void Spire::aim(double dt) {
    if (targettedProjectile && !targettedProjectile->flying) targettedProjectile = nullptr;
    // With 2 seconds between shots and nothing in sight, charging rests after about 1.2 seconds.
    // Once a target is there, the stroke follows about 0.8 seconds later.
    if (targettedProjectile || charge <= HELD_CHARGE)
        charge = std::min(1.0, charge + dt / std::max(0.1, value(".spire.timebetweenshots")));
    // The target is chosen anew in each step until the charge is full, so it may change while
    // charging. A client with a full charge and a target just waits for the host's call.
    if (!targettedProjectile || charge < 1)
        targettedProjectile = getClosestProjectile();
    else if (Network->isServer())
        child<StateSynchronizer>()->networkRpc(
            remote(this, &Spire::shootArc, remainingCapacity - 1, int64_t(Program::current->random.whole())),
            HERE_TOO);
}

MonsterProjectile* Spire::getClosestProjectile() const {
    Kolv* kolv = Level->getKolv(teamId);
    MonsterProjectile* closest = nullptr;
    double least = 9999;
    tree().each<MonsterProjectile>(teamId + "-projectile", [&](MonsterProjectile& shot) {
        // Without a Kolv the way equals the limit, no shot is nearer, and the result is null.
        double way = kolv ? shot.globalPosition().distanceTo(kolv->globalPosition()) : least;
        if (shot.flying && way < least) closest = &shot, least = way;
    });
    return closest;
}

// Each peer moves shots by itself, so a client strikes the one that it sees nearest to the Kolv.
void Spire::shootArc(int remaining, int64_t splitSeed) {
    // The count comes from the host instead of being lowered here, so peers can't drift apart. The
    // stroke is spent even where a peer finds no shot to strike.
    remainingCapacity = remaining;
    charge = 0;
    if (!Network->isServer()) targettedProjectile = getClosestProjectile();
    if (targettedProjectile) strike(*targettedProjectile, splitSeed);
    targettedProjectile = nullptr;
    if (remainingCapacity <= 0) discharge();
}

void Spire::strike(MonsterProjectile& shot, int64_t splitSeed) {
    // Place and damage are used before the final hit, so the effects don't depend on what that hit
    // does to the shot. If both upgrades are bought, splitting wins over the trap.
    Vec2 place = shot.globalPosition();
    TeslaShockArc::between(child<Node2D>("EmissionPoint")->globalPosition(), place, ARC_SECONDS);
    child<Sound>("ShotSound")->startSound();
    if (value(".spire.splitshot") != 0)
        split(place, shot.damage, splitSeed);
    else if (value(".spire.stuntrap") != 0)
        leaveTrap(place, shot.damage);
    shot.kolvReflectsDamage(LETHAL_DAMAGE);
}

void Spire::split(Vec2 place, int damage, int64_t splitSeed) const {
    // The same seed gives each peer the same directions.
    Random dice{uint64_t(splitSeed)};
    // A shot of damage 25 with a bonus of 0.2 gives 5 * 1.2 = 6 splinters. Damage 0 still gives
    // the least number, 2.
    double count = std::round(std::sqrt(damage) * (1 + value(".spire.splitadditionalprojectiles")));
    // A share of 1 allows all directions. With 0.7 they reach 126 degrees to either side of
    // straight up, which leaves a gap of 108 degrees towards the ground.
    double aside = PI * (value(".spire.splitshotground") != 0 ? 1 : UPWARD_SHARE);
    for (int i = clamp(int(count), LEAST_SPLINTERS, MOST_SPLINTERS); i > 0; --i) {
        auto splinter = makeScene<DirectProjectile>("content/gadgets/spire/SpireSplitShot");
        splinter->teamId = teamId, splinter->damageSource = "spire";
        splinter->damage = int(value(".spire.splitshotdamage"));
        splinter->speed = value(".spire.splitshotspeed");
        splinter->setPosition(place);
        splinter->origin = place;
        splinter->target = place + Vec2(0, -SPLINTER_RANGE).rotated(dice.real(-aside, aside));
        splinter->setToDamageMonsters();
        Level->viewports->addElement(splinter);
    }
}

void Spire::leaveTrap(Vec2 place, int damage) const {
    auto trap = makeScene<Energytrap>("content/gadgets/spire/Energytrap");
    trap->teamId = teamId;
    trap->setPosition(place);
    Level->viewports->addElement(trap);
    trap->start(damage);
}

void Spire::discharge() {
    charge = 0;
    rechargeTime = value(".spire.rechargetime");
    child<AnimatedSprite>("Burst")->restart("burst");
}

// ---- pictures ----

// The more strokes the team has bought, the more coils the spire has.
void Spire::showCoils(int capacity) { child<Sprite>("Coils")->setFrame(clamp(capacity - 2, 0, 2)); }

void Spire::showState(double dt) {
    bool isReady = active && rechargeTime <= 0;
    double loaded = 1 - clamp(rechargeTime / std::max(0.1, value(".spire.rechargetime")), 0, 1);
    // The gauge rises at once with the recharge but falls gradually: a full one empties in 0.2
    // seconds.
    filling = loaded > filling ? loaded : moveToward(filling, loaded, EMPTYINGS_PER_SECOND * dt);
    double high = std::round(GAUGE_HEIGHT * filling);
    gauge->setVisible(high > 0);
    gauge->regionSize.y = high;
    // Shifting by the missing height makes the gauge grow from its foot. At 20 pixels high it
    // starts 14 pixels lower.
    gauge->scroll.y = gauge->offset.y = GAUGE_HEIGHT - high;
    child<Node2D>("LoadedBulb")->setVisible(isReady);
    glow += dt;
    child<Node2D>("Shine")->setOpacity(charge * (0.45 + 0.15 * std::sin(glow * 3.3)));
    // Switching on or off plays to its end before the beads show again.
    if (head->isPlaying() && head->animation().starts_with("turn_")) return;
    // With 6 strokes left all four beads stay lit, and the first goes dark when 3 are left.
    head->ensure(active ? std::to_string(clamp(remainingCapacity, 0, MOST_LIGHTS)) : "off");
}

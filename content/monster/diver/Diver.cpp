/*
 * Runs the diver's attack as a cycle of phases that starts with a warning at the dive position.
 * subProcess counts down the warning and moves on whenever a flight ends; while the beak sticks in
 * the hull, the ends of animations lead on instead. Every peer works out the places from the side
 * and the UID, so packets don't carry them. At the end of a cycle a client waits until the host
 * sends its dice with the next warning, which brings all copies together again.
 */
#include "content/monster/diver/Diver.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/monster/diver/DiveWarner.h"
#include "content/monster/waves/Monsters.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Path.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Diver, c) { MonsterKind::add<Diver>(13, "diver", {"fly", 37, 40}); }

// ---- arrival ----

Bytes Diver::getSpawnData(const std::string& variant, const std::string&) {
    PackedByteStream out;
    out.encodeBool(Utils::getSideBoolFromString(variant));
    return out.data;
}
bool Diver::setSpawnData(PackedByteStream& in) {
    fromRight = in.decodeBool();
    // Fails for a packet that is too short, and also when the Kolv or the monsters' director of
    // this team can't be found.
    return in.ok() && findPlaces();
}
// Chooses the places between which it moves. They depend only on its side and its UID, so that all peers
// choose the same ones.
bool Diver::findPlaces() {
    Kolv* kolv = Level->getKolv(teamId);
    auto director = Monsters::of(teamId);
    if (!kolv || !director) return false;
    std::string side = fromRight ? "Right" : "Left";
    Vec2 middle(Utils::getKolvPosition(teamId).x, 0);
    auto& above = *director->child<Path>("DiverPaths/Start" + side)->curve;
    // A generator of its own, seeded with the UID, leaves `dice` untouched and gives the same
    // point however often this runs.
    divePosition = middle + above.at(Random(uint64_t(UID)).real() * above.length());
    retreatPosition = middle + director->child<Node2D>("DiverPaths/Retreat" + side)->position();
    kolvTarget = kolv->child<Node2D>("PiercePoints/" + side)->globalPosition();
    return true;
}
void Diver::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::DIE_DIVE), r.flag(fromRight), r.real(cooldown);
    // The places aren't recorded. A reader finds them again, which must come after `fromRight` has
    // been read, and refuses the record if it can't.
    if (r.reads && r.ok() && !findPlaces()) r.refuse();
}
void Diver::init() {
    // After a full sync the record has already set phase and cooldown, so announcing again would
    // restart the warning. Only the spray, which isn't recorded, has to be made anew.
    if (createdDueToFullSync) return phase == Phase::ANNOUNCE ? warn() : void();
    supportsFullSync = true;
    jumpTo(divePosition);
    announce();
}

// ---- phases ----

void Diver::flyTo(Vec2 goal, std::string_view speed) {
    flight = Flight(Curve({{position()}, {goal}}), Data->real(techId, speed), Easing::Linear);
}

void Diver::announce() {
    phase = Phase::ANNOUNCE;
    setHittable(false);
    animation("fly");
    cooldown = Data->real(techId, ".announcedelay");
    playSound("AnnounceSound");
    warn();
}
void Diver::warn() {
    auto spray = makeScene<DiveWarner>("content/monster/diver/DiveWarner");
    spray->setPosition(position());
    spray->settings.own().direction = kolvTarget - position();
    // The spray belongs to the parent, so it neither moves nor turns with the diver.
    parent()->add(spray);
}
void Diver::remoteSetPhase(int next, PackedByteStream& in) {
    Record r(in, true);
    Random sent;
    r.dice(sent);
    // Everything is read and checked before anything changes, so a bad packet leaves the diver as
    // it was.
    if (!r.ok() || next != int(Phase::ANNOUNCE))
        return Logger->error("the step of a diver makes no sense", "Diver.remote_set_phase", next);
    // With the host's dice this copy draws the same height for its next retreat. The lines below
    // drop whatever phase it was still in.
    dice = sent;
    setRotation(0);
    jumpTo(divePosition);
    announce();
}

void Diver::subProcess(double dt) {
    face(Utils::getKolvPosition(teamId).x);
    if (phase == Phase::ANNOUNCE) {
        if ((cooldown -= dt) <= 0) dive();
        return;
    }
    // In STICK this also plays the slide out of the hull, but the end of that flight changes
    // nothing: animationEnded starts the retreat.
    if (!flyOn(dt)) return;
    if (phase == Phase::DIVE)
        strike();
    else if (phase == Phase::RETREAT) {
        phase = Phase::RISE;
        setHittable(false);
        // It first rises straight up to the height of the dive position, and then flies to it from
        // there.
        flyTo({position().x, divePosition.y}, ".risespeed");
    } else if (phase == Phase::RISE) {
        phase = Phase::GO_TO_DIVE_POSITION;
        flyTo(divePosition, ".retreatspeed");
    } else if (phase == Phase::GO_TO_DIVE_POSITION && Network->isServer()) {
        PackedByteStream out;
        Record(out, false).dice(dice);
        // The dice are written first, and announce() must run before the packet is sent, because
        // it sets `phase` to ANNOUNCE, the only phase that remoteSetPhase accepts.
        announce();
        networkPhaseChanged(int(phase), out.data);
    }
}

void Diver::dive() {
    constexpr double PAINTED_RADIANS = 0.26 * PI; // in its picture the diver dives to the lower right
    phase = Phase::DIVE;
    flyTo(kolvTarget, ".divespeed");
    // The picture already points 46.8 degrees down to the right, so a target in that direction
    // needs no rotation. For a target on the left the picture is mirrored and points to 133.2
    // degrees: a target at 120 degrees then needs -13.2.
    setRotation((kolvTarget - position()).angle() -
                (kolvTarget.x < position().x ? PI - PAINTED_RADIANS : PAINTED_RADIANS));
    animation("dive");
    playSound("DiveSound");
    setHittable(true);
}
// The Kolv answers before `requestMeleeDamage` returns: it calls kolvAcceptsDamage or kolvReflectsDamage.
void Diver::strike() {
    // The phase must be set before the Kolv is asked. A reflected hit calls retreat() within that
    // request, and setting STICK afterwards would undo it.
    phase = Phase::STICK;
    animation("dive_in");
    InputSystem->shake(100, 0.2, 8, position());
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->requestMeleeDamage(harm(), position(), this);
}
void Diver::kolvAcceptsDamage() { playSound("ImpactSound"); }
void Diver::kolvReflectsDamage(double returnedDamage, double returnedSpeed, double modifier,
                               double duration) {
    Super::kolvReflectsDamage(returnedDamage, returnedSpeed, modifier, duration);
    retreat();
}
void Diver::pullOut() {
    // At first the beak is stuck, and then it slides out of the hull.
    constexpr double STUCK_SECONDS = 1.2, SLIDE_SECONDS = 1.2;
    animation("dive_out");
    // Half the way from the Kolv's centre to the pierced point, so it leads outward through that
    // point.
    Vec2 out = (kolvTarget - Level->getKolv(teamId)->globalPosition()) * 0.5;
    flight = Flight(Curve({{position()}, {position() + out}}), out.length() / SLIDE_SECONDS, Easing::Linear);
    // A negative time holds the flight back until the beak comes loose. Waiting and sliding take
    // 2.4 s, and the 26 frames of "dive_out" at 10 per second last 2.6 s, so the slide is over
    // before retreat() replaces the flight.
    flight.time = -STUCK_SECONDS;
}
void Diver::retreat() {
    phase = Phase::RETREAT;
    setRotation(0);
    animation("fly");
    flyTo(retreatPosition + Vec2(0, dice.real(-50, 50)), ".retreatspeed");
}

void Diver::frameShown(int frame) {
    if (sprite->animation() == "dive_out" && frame == 9) playSound("RetreatSound");
    if (sprite->animation() == "fly" && frame == 0) playSound("FlapSound");
}
void Diver::animationEnded() {
    if (leaving || phase != Phase::STICK) return;
    // "dive_in" leads to pulling out, and any other animation that ends in this phase to the
    // retreat.
    sprite->animation() == "dive_in" ? pullOut() : retreat();
}

// ---- hits, stun and death ----

// A hit on this machine kills a diver during its dive. Lost health that the host reports doesn't count, as it
// may have been lost before the dive.
void Diver::handleDamage() {
    constexpr double LETHAL_DAMAGE = 999;
    if (phase == Phase::DIVE && timeSinceLastShotAt == 0) receiveDamage = LETHAL_DAMAGE;
}
void Diver::resumeAfterStagger() {
    // The stagger has replaced the animation whose end would have led on, so the diver skips the
    // rest and retreats at once.
    if (phase == Phase::STICK) return retreat();
    animation(phase == Phase::DIVE ? "dive" : "fly");
}

void Diver::onBuilt() {
    for (auto corpse : {"DeathFly", "DeathDive"})
        child<AnimatedSprite>(corpse)->finished.connect(this, &Diver::removeFreeBlocker);
}
void Diver::animateDeath() {
    // Must be read before the phase changes. Only a diver hit in its dive keeps its rotation, so
    // that the corpse still points along its path.
    bool falls = phase == Phase::DIVE;
    if (falls) phase = Phase::DIE_DIVE;
    if (!falls) setRotation(0);
    sprite->hide(), sprite->stop();
    auto corpse = child<AnimatedSprite>(falls ? "DeathDive" : "DeathFly");
    corpse->show();
    corpse->play("default");
    playSound(falls ? "DieSoundDive" : "DieSoundFly");
}
// A diver that dies in its dive slides on toward the hull.
void Diver::physicsStep(double dt) {
    constexpr double SLIDING_SPEED_SHARE = 0.3; // of the dive's speed
    Super::physicsStep(dt);
    if (phase != Phase::DIE_DIVE) return;
    // `flight` is still that of the dive, as nothing has replaced it. A step of 0.02 s advances it
    // by only 0.006 s.
    setPosition(flight.place());
    flight.step(dt * SLIDING_SPEED_SHARE);
}

void Diver::startLeaving() {
    Super::startLeaving();
    // It may be called away in the middle of a dive, while it is still rotated.
    setRotation(0);
}
void Diver::leave(double dt) {
    constexpr double AWAY_SPEED = 100, UP_SPEED = 25;
    // It leaves toward the side it came from: in half a second 50 pixels aside and 12.5 up.
    setPosition(position() + Vec2(fromRight ? AWAY_SPEED : -AWAY_SPEED, -UP_SPEED) * dt);
}

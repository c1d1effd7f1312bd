/*
 * Runs a bolter from its spawn packet to its death. The packet fixes start, place and bend of the
 * flight; subProcess flies it until it arrives and then starts the first charge. From there the
 * animations drive the attack: frameShown fires sounds, shake and damage at certain frames, and
 * animationEnded alternates between "shoot2" and "idle". Stun, death and leaving all go through
 * breakOff, which removes the lightning.
 */
#include "content/monster/bolter/Bolter.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/worlds/ProjectileTargets.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(Bolter, c) { MonsterKind::add<Bolter>(4, "bolter", {"fly", 73, 53}); }

namespace {
constexpr Vec2 BOLT_END{116, 124.5}; // where its lightning ends, relative to a bolter that looks to the right
}

// ---- arrival ----

Bytes Bolter::getSpawnData(const std::string& variant, const std::string& teamId) {
    Node2D* start = startMark("bolter", variant, teamId);
    auto targets = ProjectileTargets::of(teamId);
    // Empty data means that no bolter can be placed.
    if (!start || !targets) return {};
    auto& random = Program::current->random;
    Vec2 aim = targets->getRandom(start->globalPosition());
    aim = ProjectileTargets::scattered(aim, random, 4);
    PackedByteStream out;
    out.encodeVector(start->globalPosition());
    // Chooses the place from which the lightning ends at the aim. For an aim of (300, 200), "left"
    // hovers at (184, 75.5) and other variants at (416, 75.5).
    out.encodeVector(aim - Vec2(variant == "left" ? BOLT_END.x : -BOLT_END.x, BOLT_END.y));
    out.encodeFloat(random.real());
    return out.data;
}
bool Bolter::setSpawnData(PackedByteStream& in) {
    constexpr double BEND_LENGTH = 150;
    Record r(in, true);
    Vec2 start, place;
    double rotRandom = 0;
    r.vector(start), r.vector(place), r.real(rotRandom);
    setPosition(start);
    // Turned 101.25 to 168.75 degrees away from the direction of flight, so it points backwards
    // and to one side, which bends the path.
    Vec2 arrival = start.directionTo(place).rotated((0.9375 - 0.375 * rotRandom) * PI) * BEND_LENGTH;
    flight = Flight(Curve({{start}, {place, arrival}}), Data->real("bolter.speed"), Easing::Quad, Way::Out);
    return r.ok();
}
void Bolter::init() {
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    face(Utils::getKolvPosition(teamId).x);
}
void Bolter::record(Record& r) {
    // The same method reads and writes, so the order of these fields is the format of the packet.
    Super::record(r);
    r.choice(phase, DIE);
    r.reads ? Utils::decodeAnimatedSprite2dState(r.bytes, *bolt)
            : Utils::encodeAnimatedSprite2dState(r.bytes, *bolt);
}

// ---- attack ----

void Bolter::subProcess(double dt) {
    // The lightning is a separate sprite and must keep the pace of the body, or its flash would
    // miss the frame that does the damage.
    bolt->setSpeed(pace());
    if (phase != ENTER || !flyOn(dt)) return;
    phase = SHOOT;
    charge();
}
void Bolter::charge() {
    animation("shoot2");
    playSound("ChargingShotSound");
}
void Bolter::frameShown(int frame) {
    if (leaving || sprite->animation() != "shoot2") return;
    if (frame == 0) {
        std::string kind = "bolt" + std::to_string(dice.whole(1, 3));
        bolt->play(kind);
    }
    if (frame == 5) playSound("ShootSound");
    if (frame == 8) InputSystem->shake(80, 0.2, 8, globalPosition());
    if (frame == 9) strike();
}
void Bolter::animationEnded() {
    // Both animations play once, so each end starts the other and the attack repeats until the
    // phase changes.
    if (leaving || phase != SHOOT) return;
    if (sprite->animation() == "shoot2") {
        bolt->play("default");
        animation("idle");
    } else if (sprite->animation() == "idle")
        charge();
}

Vec2 Bolter::boltEnd() const {
    return globalPosition() + Vec2(sprite->flipX ? -BOLT_END.x : BOLT_END.x, BOLT_END.y);
}
void Bolter::strike() {
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->requestBeamDamage(harm(), boltEnd(), this);
}
void Bolter::breakOff() {
    // "default" is an empty picture, so this hides the lightning at once.
    bolt->play("default");
    child<Sound>("ChargingShotSound")->stop();
}

// ---- stun, death and a lost run ----

void Bolter::handleFullStun() {
    breakOff();
    // Leaving "shoot2" also cancels the damage, as frameShown acts only in that animation.
    // Afterwards "idle" plays and a new charge starts from frame 0.
    animation("hit");
}
void Bolter::animateDeath() {
    phase = DIE;
    breakOff();
    animation("die");
    playSound("DieSound");
}
void Bolter::startLeaving() {
    Super::startLeaving();
    breakOff();
}

/*
 * Runs the phaser through a cycle: an invisible wait, an appearance, a short stay or a blow, and a
 * disappearance. When the wait is over, the host chooses side, path, teleports left and length of
 * stay in moveToKolv(), and applies its own packet with remoteSetPhase(), as the other peers do.
 * From there the animations lead on: frameShown() acts at certain frames, and animationEnded()
 * starts what comes next. The packet has no coordinates, because place() computes them from the
 * trail, teleportsLeft and UID; these must be set before appear() runs.
 */
#include "content/monster/phaser/Phaser.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Phaser, c) { MonsterKind::add<Phaser>(19, "phaser", {"idle", 25, 40}); }

namespace {
constexpr int TELEPORTS_TO_ATTACK = 7;
}

Bytes Phaser::getSpawnData(const std::string& variant, const std::string& teamId) {
    return beginSpawnData("phaser", variant, teamId).data;
}
void Phaser::init() {
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    cooldown = 0.1;
    offset = {0, dice.real(-30, 0)};
    setHittable(false);
    jumpTo(place());
}
void Phaser::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::DIE), r.real(cooldown), r.byte(teleportsLeft), r.flag(didStrike);
}

// ---- phases ----

void Phaser::subProcess(double dt) {
    // The cooldown stands still during a blow and while "appear" or "hit" plays, so the stay
    // counts only from "idle" on.
    bool isPlaying = phase == Phase::ATTACK || (phase == Phase::IDLE && sprite->animation() != "idle");
    if (isPlaying || (cooldown -= dt) > 0) return;
    if (phase == Phase::IDLE) {
        vanish("disappear");
        cooldown = Data->stabilizedRandomFloat(0.2, 0.4, "phasercooldown", 2);
    } else if (phase == Phase::MOVE_IN && Network->isServer())
        moveToKolv();
}

// Chooses where the phaser appears next, on the host. After each blow it comes from the other side.
void Phaser::moveToKolv() {
    auto out = didStrike ? beginSpawnData(techId, Utils::getOtherSide(variant), teamId)
                         : beginSpawnData(techId, variant, teamId, int(pathIndex));
    // The count starts at 7, so the packets carry 6 down to 0, and 0 means a blow. Afterwards it
    // stays 0: each later appearance strikes at once.
    out.encodeU8(std::max(0, teleportsLeft - 1));
    out.encodeFloat(Data->stabilizedRandomFloat(0.4, 1, "phaserteleport", 2));
    auto in = PackedByteStream::fromBytes(out.data);
    remoteSetPhase(int(Phase::MOVE_IN), in);
    networkPhaseChanged(int(Phase::MOVE_IN), out.data);
}
void Phaser::remoteSetPhase(int next, PackedByteStream& in) {
    if (next != int(Phase::MOVE_IN))
        return Logger->error("Phaser only supports setting MOVE_IN phase remotely");
    // Everything is read into locals and checked first, so a packet that is refused leaves the
    // phaser as it was.
    Record r(in, true);
    bool right = false;
    int64_t way = 0;
    int left = 0;
    double stay = 0;
    r.flag(right), r.id(way), r.byte(left), r.real(stay);
    std::string side = Utils::getSideStringFromBool(right), ways = Data->text(techId, ".movetype");
    Trail there = Trail::find(teamId, ways, side, way);
    if (!r.ok() || !there || left >= TELEPORTS_TO_ATTACK)
        return Logger->error("the way of a phaser makes no sense", "Phaser.remote_set_phase");
    // The old path must be freed before trail is replaced below.
    world->freePathOccupation(ways, trail.path, this);
    world->assignPathOccupation(ways, there.path, this);
    variant = side, pathIndex = way, trail = there;
    teleportsLeft = left;
    cooldown = stay;
    appear();
}

void Phaser::appear() {
    phase = teleportsLeft > 0 ? Phase::IDLE : Phase::ATTACK;
    didStrike = false;
    setHittable(false);
    setFlip(ahead() < 0);
    jumpTo(place());
    animation("appear");
    playSound("AppearSound");
}
void Phaser::vanish(std::string_view picture) {
    for (auto streaks : {"DisappearParticlesR", "DisappearParticlesL"}) child<Particles>(streaks)->restart();
    animation(picture);
    // The pictures of a blow keep the phase ATTACK, which holds the cooldown; animationEnded()
    // sets MOVE_IN after "attack_disappear".
    if (picture == "disappear") phase = Phase::MOVE_IN;
}

// ---- the places where it appears: the same on all peers ----

// The distance along its path at which its hand meets the hull.
double Phaser::hull() const {
    auto& line = *Level->getKolv(teamId)->getMeleeTarget(variant)->curve;
    double distance = trail.seen;
    // True while the hull's line is still in front of the hand, for either walking direction. The
    // loop below goes on in steps of 1, at most to the end of the trail.
    auto isAhead = [&](Vec2 hand) { return (line.nearestPoint(hand).x - hand.x) * ahead() > 0; };
    while (distance < trail.length() && isAhead(trail.at(distance) + offset)) ++distance;
    return distance;
}
Vec2 Phaser::place() const {
    constexpr double MOST_DISTANCE_FROM_KOLV = 470;
    Vec2 hand = child<Node2D>("HitPosition")->position();
    hand.x = std::abs(hand.x) * ahead();
    // Subtracting the hand puts the blade, not the body, at the hull.
    if (teleportsLeft == 0) return trail.at(hull()) + offset - hand;
    // 6 teleports left give a share of 0.24 of the way, 1 gives 0.96.
    double share = 1.1 - double(teleportsLeft) / TELEPORTS_TO_ATTACK;
    Vec2 point = trail.at(lerp(trail.seen, hull(), share)) + offset - hand;
    // The seed makes each call, on each peer, draw the same place for the same teleport. The order
    // of the draws, y before x, is part of that.
    Random draws(uint64_t(UID) + uint64_t(teleportsLeft));
    point.y -= teleportsLeft % 2 == 0 ? draws.real(110, 160) : draws.real(30, 90);
    point.x += draws.real(-30, 30);
    double middle = Utils::getKolvPosition(teamId).x;
    return {clamp(point.x, middle - MOST_DISTANCE_FROM_KOLV, middle + MOST_DISTANCE_FROM_KOLV), point.y};
}

// ---- actions at certain frames ----

void Phaser::frameShown(int frame) {
    auto& name = sprite->animation();
    if (name == "appear" && frame == 1) setHittable(true);
    if (name == "attack_windup" && frame == 1) playSound("WindupSound");
    // In this frame the art first shows the blade in the hull.
    if (name == "attack" && frame == 1) hitKolv();
    if (name == "disappear" && frame == 0) playSound("DisappearSound");
    if ((name == "disappear" && frame == 2) || (name == "attack_disappear" && frame == 11))
        setHittable(false);
}
void Phaser::animationEnded() {
    auto name = sprite->animation();
    // Once it leaves, no further animation may start, or it would become visible again.
    if (leaving) return;
    if (name == "appear")
        animation(phase == Phase::ATTACK ? "attack_windup" : "idle");
    else if (name == "attack_windup")
        vanish("attack");
    else if (name == "attack")
        vanish("attack_disappear");
    else if (name == "attack_disappear") {
        phase = Phase::MOVE_IN;
        cooldown = Data->stabilizedRandomFloat(0.2, 0.8, "phaserattack", 2);
    }
}

void Phaser::hitKolv() {
    didStrike = true;
    Vec2 blade = child<Node2D>("HitPosition")->globalPosition();
    InputSystem->shake(140, 0.3, 8, blade);
    playSound("KolvHitSound");
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->requestMeleeDamage(harm(), blade, this);
}

// ---- stun, death and a lost run ----

void Phaser::handleFullStun() {
    // In MOVE_IN it is invisible, and "hit" would show it.
    if (phase != Phase::MOVE_IN) animation("hit");
}
void Phaser::resumeAfterStagger() {
    forgetSteps(); // phases announced before the stun are outdated; the host sends a new one later
    if (phase != Phase::MOVE_IN) vanish("disappear");
    // If the stun came before the blow, didStrike is still false, and the phaser returns on the
    // same side and path.
    cooldown = 1;
}
void Phaser::animateDeath() {
    // subProcess() starts nothing in this phase.
    phase = Phase::DIE;
    Super::animateDeath();
}
void Phaser::startLeaving() {
    if (phase != Phase::MOVE_IN) vanish(phase == Phase::ATTACK ? "attack_disappear" : "disappear");
}

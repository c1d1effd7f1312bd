/*
 * Runs the worm through the phases BURROW, EMERGE and SHOOT and back again, timed by one cooldown.
 * The host decides in subProcess when it emerges and shoots, and sends the plan with each of these
 * steps; the other machines follow through remoteSetPhase. Going down needs no message, since each
 * machine calls burrow itself once the spitting is over. Animation frames decide when the worm can
 * be hit and when the rock is let out.
 */
#include "content/monster/worm/Worm.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "content/monster/rock/WormRock.h"
#include "content/monster/waves/Monsters.h"
#include "content/worlds/ProjectileTargets.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Worm, c) { MonsterKind::add<Worm>(11, "worm", {"idle", 65, 50}); }

// ---- arrival ----

Bytes Worm::getSpawnData(const std::string& variant, const std::string& teamId) {
    auto out = beginSpawnData("worm", variant, teamId);
    if (out.isEmpty()) return {};
    // These two numbers must stay in the order in which setSpawnData reads them: first the share
    // of the trail, then the cooldown.
    out.encodeFloat(Program::current->random.real(0.2, 0.4));
    out.encodeFloat(Data->stabilizedRandomFloat(2, 4, "wormappear", 4));
    return out.data;
}
bool Worm::setSpawnData(PackedByteStream& in) {
    if (!readStart(in)) return false;
    Record r(in, true);
    double share = 0;
    r.real(share), r.real(cooldown);
    progress = trail.share(share);
    return r.ok();
}
void Worm::init() {
    Super::init();
    if (createdDueToFullSync) return;
    setHittable(false);
    animation("appear");
}
// Serves reading and writing alike, depending on the Record, so the order of the fields can't
// differ between sender and receiver.
void Worm::recordPlan(Record& r, Plan& plan) {
    r.real(plan.emerge), r.real(plan.shoot), r.real(plan.burrow), r.vector(plan.aim);
}
void Worm::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::DIE), r.real(cooldown), r.flag(didShoot), recordPlan(r, plan);
}

// ---- decisions of the host ----

void Worm::subProcess(double dt) {
    if (cooldown > 0) cooldown -= dt;
    if (cooldown > 0 || phase == Phase::DIE) return;
    if (phase == Phase::SHOOT) {
        // Waiting for "idle" lets the shoot animation finish, even if the cooldown ends earlier.
        if (didShoot && sprite->animation() == "idle") burrow();
    } else if (Network->isServer())
        decide(phase == Phase::BURROW ? Phase::EMERGE : Phase::SHOOT);
}
void Worm::decide(Phase next) {
    // The plan is drawn once for each appearance. The step to SHOOT sends the same plan again, so
    // the aim stays as it was when the worm came up. Without targets the previous aim remains.
    if (next == Phase::EMERGE) {
        plan.emerge = Data->stabilizedRandomFloat(2, 4, "wormemerge", 4);
        plan.shoot = Data->stabilizedRandomFloat(2, 4, "wormshoot", 4);
        plan.burrow = Data->stabilizedRandomFloat(3, 6, "wormburrow", 6);
        if (auto targets = ProjectileTargets::of(teamId)) plan.aim = targets->getRandom(position());
    }
    PackedByteStream out;
    Record r(out, false);
    recordPlan(r, plan);
    enter(next);
    networkPhaseChanged(int(next), out.data);
}
void Worm::remoteSetPhase(int next, PackedByteStream& in) {
    Record r(in, true);
    // Read into a copy first, so that a broken packet leaves the current plan as it was.
    Plan sent;
    recordPlan(r, sent);
    if (!r.ok() || (next != int(Phase::EMERGE) && next != int(Phase::SHOOT)))
        return Logger->error("the step of a worm makes no sense", "Worm.remote_set_phase", next);
    plan = sent;
    enter(Phase(next));
}

// ---- phases ----

void Worm::enter(Phase next) {
    phase = next;
    didShoot = false;
    bool comes = next == Phase::EMERGE;
    cooldown = comes ? plan.emerge : plan.shoot;
    animation(comes ? "emerge" : "shoot");
    playSound(comes ? "EmergeSound" : "GulpSound");
    // Frame 4 of "emerge" normally does this already; here it also holds for a worm whose
    // animation didn't get that far.
    if (!comes) setHittable(true);
}
void Worm::burrow() {
    phase = Phase::BURROW;
    cooldown = plan.burrow;
    animation("burrow");
    playSound("BurrowSound");
}

void Worm::frameShown(int frame) {
    auto& name = sprite->animation();
    if (name == "emerge" && frame == 4) setHittable(true);
    if (name == "burrow" && frame == 9) setHittable(false);
    // didShoot limits a phase to one rock, even if frame 7 is reported more than once.
    if (name != "shoot" || frame != 7 || didShoot) return;
    didShoot = true;
    playSound("SpitSound");
    auto director = Network->isServer() ? Monsters::of(teamId) : nullptr;
    if (!director) return;
    Vec2 from = position() + child<Node2D>("RockSpawnPosition")->position();
    director->letOut("rock", WormRock::getSpawnData(sprite->flipX, from, plan.aim, damageSource));
}
void Worm::animationEnded() {
    if (sprite->animation() == "emerge" || sprite->animation() == "shoot") animation("idle");
}

// ---- stun, death and retreat ----

void Worm::handleFullStun() {
    if (canBeHit()) animation("hit");
}
// If the stun has interrupted the spitting, the worm tries again. Otherwise it goes down.
void Worm::resumeAfterStagger() {
    if (!canBeHit()) return;
    if (phase == Phase::SHOOT && !didShoot) {
        // Back in EMERGE with no cooldown, the host decides on SHOOT again in its next subProcess,
        // with the same aim. Other machines wait for its message.
        phase = Phase::EMERGE;
        cooldown = 0;
        animation("idle");
    } else
        burrow();
}
void Worm::animateDeath() {
    phase = Phase::DIE;
    Super::animateDeath();
}
void Worm::startLeaving() {
    // A worm that is already below the ground doesn't play the animation a second time.
    if (phase != Phase::BURROW || canBeHit()) animation("burrow");
    phase = Phase::DIE;
}
void Worm::leave(double) {}

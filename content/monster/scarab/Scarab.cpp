/*
 * Takes a flying monster through its phases: it flies in, fires fans, closes for a while, opens
 * again, and throws off its arms. subProcess decides when to leave a phase, while the animations
 * set the pace within it: frameShown fires and moves the shell at certain frames, and
 * animationEnded starts what comes next. The server alone chooses to close, open or throw. It
 * applies the choice with enter and sends it, and remoteSetPhase runs the same enter on the
 * receiving side.
 */
#include "content/monster/scarab/Scarab.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/PathProjectile.h"
#include "content/monster/Record.h"
#include "content/monster/scarabarm/ScarabArm.h"
#include "content/monster/waves/Monsters.h"
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/ProjectileTargets.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Scarab, c) { MonsterKind::add<Scarab>(16, "scarab", {"idle", 88, 66}); }

namespace {
// Shares of the health below which the scarab closes its shell and throws off its arms.
constexpr double SHUTTING_HEALTH_SHARE = 0.6, THROWING_HEALTH_SHARE = 0.33;
constexpr double SECONDS_BETWEEN_FANS = 1.2;
constexpr double REOPENING_SECONDS = 0.2; // the countdown to reopening waits for this time after each hit
} // namespace

// ---- arrival ----

Bytes Scarab::getSpawnData(const std::string& variant, const std::string& teamId) {
    bool right = Utils::getSideBoolFromString(variant);
    Node2D* start = startMark("scarab", Utils::getSideStringFromBool(right), teamId);
    if (!start) return {};
    auto points = Worldd::of(teamId)->getFlyerPathProvider();
    Node2D* point = points->getRandomPoint("center");
    if (!point)
        return Logger->error("scarab finds no point above the Kolv", "Scarab.get_spawn_data"), Bytes();
    PackedByteStream out;
    // The point travels as its index in one byte. setSpawnData looks it up again, both for its
    // position and to mark it as occupied.
    out.encodeVector(start->globalPosition()), out.encodeU8(points->getPointIndex(point, "center"));
    return out.data;
}
bool Scarab::setSpawnData(PackedByteStream& in) {
    Record r(in, true);
    Vec2 start;
    int index = 0;
    r.vector(start), r.byte(index);
    auto points = world->getFlyerPathProvider();
    Node2D* point = points ? points->getPoint(index, "center") : nullptr;
    // Comes before the point is occupied, so a bad packet leaves no point taken.
    if (!r.ok() || !point) return false;
    setPosition(start);
    points->assignPointOccupation(point, this);
    flight = Flight(Curve({{start}, {point->globalPosition()}}), Data->real("scarab.speed"), Easing::Quad,
                    Way::Out);
    return true;
}
void Scarab::init() {
    // shut starts the hum only when the shell changes. A copy that is already closed when it is
    // created needs it here, before the return for a full sync.
    if (invulnerable) playSound("InvulnerableHoldSound");
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    protectedDuration = dice.real(5, 7);
    face(Utils::getKolvPosition(teamId).x);
    playSound("EnterSound");
}
void Scarab::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::DIE), r.real(cooldown), r.real(protectedDuration), r.flag(wasProtected);
}

// ---- phases ----

void Scarab::subProcess(double dt) {
    clang();
    bool decides = Network->isServer();
    // Each peer ends the arrival by itself, without a message.
    if (phase == Phase::ENTER && flyOn(dt)) return shoot();
    if (phase == Phase::SHOOT) {
        // This check comes first, so a scarab that drops from 70% to 30% of its health throws its
        // arms at once and never closes. Both checks run only in SHOOT: damage taken while the
        // shell closes or opens takes effect when shooting starts again.
        if (decides && currentHealth <= THROWING_HEALTH_SHARE * maxHealth) return tell(Phase::ARMOFF);
        if (decides && !wasProtected && currentHealth <= SHUTTING_HEALTH_SHARE * maxHealth)
            return tell(Phase::SHRINK);
        if (sprite->animation() == "idle" && (cooldown -= dt) <= 0) shoot();
    } else if (phase == Phase::PROTECTED && decides && timeSinceLastShotAt > REOPENING_SECONDS &&
               (cooldown -= dt) <= 0)
        tell(Phase::GROW);
}

// With each new phase the host sends the state of the scarab's random numbers, so that the next shots have
// the same targets on all peers. It also sends the health, as a client may have damaged its copy before it
// heard that the shell is closed.
void Scarab::recordStep(Record& r, float& health, Random& draws) { r.real(health), r.dice(draws); }
void Scarab::tell(Phase next) {
    PackedByteStream out;
    Record r(out, false);
    // Packs the health and the dice before enter, as the receiver also sets them before it enters
    // the phase.
    recordStep(r, currentHealth, dice);
    enter(next);
    networkPhaseChanged(int(next), out.data);
}
void Scarab::remoteSetPhase(int next, PackedByteStream& in) {
    Record r(in, true);
    float health = 0;
    Random sent;
    // Reads into local variables, so that a rejected packet changes neither the health nor the
    // dice.
    recordStep(r, health, sent);
    // Only the three phases that tell sends are allowed, which also keeps the cast to Phase below
    // within the enum.
    bool isKnown = next == int(Phase::SHRINK) || next == int(Phase::GROW) || next == int(Phase::ARMOFF);
    if (!r.ok() || !isKnown || health <= 0)
        return Logger->error("the step of a scarab makes no sense", "Scarab.remote_set_phase", next);
    currentHealth = health, dice = sent;
    enter(Phase(next));
}

void Scarab::enter(Phase next) {
    // The message can reach a copy that is still flying in. It jumps to the end of its course, as
    // flyOn isn't called in the other phases.
    if (phase == Phase::ENTER) setPosition(flight.course.at(flight.course.length()));
    phase = next;
    if (next == Phase::SHRINK) {
        wasProtected = true;
        animation("shrink");
        playSound("InvulnerableStartSound");
    } else if (next == Phase::GROW) {
        animation("grow");
        playSound("InvulnerableStopSound");
    } else {
        // Does nothing if the shell is open already, but a copy that is still closed must open
        // before it throws its arms.
        shut(false);
        animation("armoff");
        playSound("SplitSound");
        if (Network->isServer()) throwArms();
    }
}
void Scarab::shoot() {
    phase = Phase::SHOOT;
    animation("shoot");
}

void Scarab::frameShown(int frame) {
    auto& name = sprite->animation();
    if (leaving) return;
    if (name == "shoot" && frame == 2) playSound("PreMassShootSound");
    if (name == "shoot" && frame == 12) fan();
    // The shell protects only from this frame on, not from the start of the phase. In the same
    // way, "grow" ends the protection in frame 8 and not at its end.
    if (name == "shrink" && frame == 5) shut(true);
    if (name == "grow" && frame == 8) shut(false);
    // 0 is a multiple of 3 too, hence the check for frame > 0. That leaves the frames 3, 6 and 9,
    // or six shots per round.
    if (name == "quickshot" && frame > 0 && frame % 3 == 0 && frame <= 9) spit(-1), spit(1);
}
void Scarab::animationEnded() {
    auto name = sprite->animation();
    if (leaving) return;
    if (name == "shoot") {
        animation("idle");
        cooldown = SECONDS_BETWEEN_FANS;
    } else if (name == "shrink") {
        phase = Phase::PROTECTED;
        animation("protected");
        // cooldown also times the pause between fans. In this phase only the server counts it
        // down, and a client stays closed until it is told to open.
        cooldown = protectedDuration;
    } else if (name == "grow")
        shoot();
    else if (name == "armoff")
        animation("quickshot");
}

// ---- its shell ----

void Scarab::shut(bool closed) {
    // Without this return, a repeated call would start the hum again.
    if (closed == invulnerable) return;
    invulnerable = closed;
    if (closed) stunIntensity = 0;
    // Must follow the change of invulnerable, on which hitArea depends.
    updateHitboxState();
    auto hum = child<Sound>("InvulnerableHoldSound");
    closed ? hum->startSound() : hum->stop();
}
std::string_view Scarab::hitArea() const { return invulnerable ? "protected" : Super::hitArea(); }

void Scarab::clang() {
    // A time of exactly 0 means that the shot has hit just now. Any later frame switches the
    // sparks off again.
    bool isHit = invulnerable && timeSinceLastShotAt == 0;
    child<Particles>("Sparks")->setEmitting(isHit);
    if (isHit) child<Sound>("ClangSound")->startIfNotPlaying();
}

// ---- its arms ----

void Scarab::throwArms() {
    auto director = Monsters::of(teamId);
    if (!director) return;
    for (std::string side : {"left", "right"}) {
        // On a mirrored scarab, the node "LeftArm" is on the right.
        bool isLeft = (side == "left") != sprite->flipX;
        Vec2 from = child<Node2D>(isLeft ? "LeftArm" : "RightArm")->globalPosition();
        director->letOut("scarabarm", ScarabArm::getSpawnData(side, teamId, from));
    }
}

// ---- shots: they fly up, hover for a moment, and then fly at the Kolv ----

void Scarab::fan() {
    playSound("MassShootSound");
    // Half of this distance shifts the fan, which centers it between the scarab and the Kolv. If
    // the scarab is 200 to the right, a shot with a reach of -300 aims 200 to the left of the
    // Kolv.
    double middle = position().x - Utils::getKolvPosition(teamId).x;
    for (double aside : {-300, -250, -200, -150, 150, 200, 250, 300}) {
        // All peers must draw from the dice in the same order. The initializers of one declaration
        // run from left to right, which C++ doesn't promise for the arguments of a call.
        double speed = dice.real(0.9, 1.1), reach = aside * dice.real(0.9, 1.1);
        lob({reach + middle * 0.5, -std::abs(reach)}, speed);
    }
}
void Scarab::spit(int side) {
    double x = dice.real(100, 300) * side, y = dice.real(-300, -100);
    lob({x, y}, dice.real(0.9, 1.1));
    playSound("QuickShotSound");
}
void Scarab::lob(Vec2 direction, double speed) {
    auto targets = ProjectileTargets::of(teamId);
    if (!targets) return;
    auto shot = makeScene<PathProjectile>("content/monster/scarab/ScarabProjectile");
    shot->teamId = teamId, shot->damageSource = damageSource;
    shot->damage = harm();
    shot->speed = Data->real(techId, ".shotspeed") * speed;
    Vec2 aim = targets->getStableRandom(direction + Vec2(Utils::getKolvPosition(teamId).x, 0), dice);
    Vec2 from = position() + child<Node2D>("PositionBigProjectile")->position();
    // The shot joins the scarab's parent and not the scarab, so it doesn't move along with it.
    parent()->add(shot);
    // The same direction shapes both ends of the curve: with {250, -250} the shot leaves to the
    // upper right and comes down on its target from there. OutIn is slow in the middle, which
    // makes the shot hover.
    shot->start(Curve({{from, {}, direction}, {aim, direction, {}}}), Easing::Cubic, Way::OutIn);
}

// ---- death ----

void Scarab::silence() {
    for (auto name : {"QuickShotSound", "MassShootSound", "InvulnerableHoldSound"})
        child<Sound>(name)->stop();
    child<Particles>("Sparks")->setEmitting(false);
}
void Scarab::animateDeath() {
    // No branch of subProcess handles this phase, so the scarab neither shoots nor changes its
    // phase any more.
    phase = Phase::DIE;
    silence();
    animation("die");
    playSound("DieSound");
}
void Scarab::startLeaving() {
    silence();
    // The picture "idle" shows both arms, so a scarab that has thrown them off stops its current
    // animation instead.
    phase == Phase::ARMOFF ? sprite->stop() : animation("idle");
}

#include "content/monster/butterfly/Butterfly.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/MonsterKind.h"
#include "content/worlds/ProjectileTargets.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Butterfly, c) { MonsterKind::add<Butterfly>(9, "butterfly", {"fly", 55, 30}); }

namespace {
const std::string FLIGHT_HEIGHT = "_high";
constexpr int FIRST_BURSTS = 3, BURSTS_PER_TURN = 6, SHOTS_PER_BURST = 3;
constexpr double SECONDS_BETWEEN_SHOTS = 0.15;
} // namespace

// ---- arrival, and phases from the host ----

Bytes Butterfly::getSpawnData(const std::string& variant, const std::string& teamId) {
    // A variant may also contain a height, as in "left_low". The butterfly ignores it.
    std::string side = variant.substr(0, variant.find('_'));
    Goal goal{.side = Utils::getOtherSide(side)};
    return beginSpawnData("butterfly", side, teamId, goal, FLIGHT_HEIGHT).data;
}
bool Butterfly::setSpawnData(PackedByteStream& in) { return readStart(in, goal, FLIGHT_HEIGHT); }

void Butterfly::recordStep(Record& r, Goal& next, int& turned) { next.record(r), r.whole(turned); }
void Butterfly::remoteSetPhase(int next, PackedByteStream& in) {
    if (next != MOVE) return Logger->error("Butterfly only supports setting move phase remotely");
    Record r(in, true);
    Goal sent;
    int turned = 0;
    recordStep(r, sent, turned);
    if (!r.ok()) return Logger->error("the way of a butterfly makes no sense", "Butterfly.remote_set_phase");
    goal = sent, turns = turned;
    fly();
}
void Butterfly::record(Record& r) {
    Super::record(r);
    recordStep(r, goal, turns), r.choice(phase, WAIT), r.whole(bursts), r.whole(drops);
    r.real(untilAttack), r.real(untilNextDrop);
}

// ---- flight from side to side ----

void Butterfly::init() {
    if (createdDueToFullSync) return;
    supportsFullSync = true;
    fly();
}
void Butterfly::fly() {
    constexpr double BEND_RADIANS = PI / 4, BEND_LENGTH = 80;
    phase = MOVE;
    animation("fly");
    sprite->restart(); // a client that has waited for the host already plays this animation
    setFlip(goal.side == "left");
    Vec2 out = position().directionTo(goal.point).rotated(BEND_RADIANS) * BEND_LENGTH;
    flight =
        Flight(Curve({{position(), {}, out}, {goal.point}}), Data->real(techId, ".speed"), Easing::Linear);
}
void Butterfly::subProcess(double dt) {
    rain(dt * pace());
    if (phase != MOVE || !flyOn(dt)) return;
    phase = TURNING;
    ++turns;
    animation("turn");
    playSound("TurnSound");
    moveFinished();
}
void Butterfly::turnBack() {
    bursts = BURSTS_PER_TURN;
    if (Network->isClient()) {
        phase = WAIT;
        setFlip(goal.side == "right");
        return animation("fly");
    }
    changeSides(goal, FLIGHT_HEIGHT);
    PackedByteStream out;
    Record r(out, false);
    recordStep(r, goal, turns);
    fly();
    networkPhaseChanged(MOVE, out.data);
}

// ---- shots ----

void Butterfly::frameShown(int frame) {
    if (leaving || sprite->animation() != "shoot" || (frame != 4 && frame != 18 && frame != 25)) return;
    --bursts;
    drops = SHOTS_PER_BURST, untilNextDrop = 0;
    // Each burst has a seed of its own: this copy may have missed a burst while it was stunned.
    dice.setSeed(uint64_t(UID + turns * BURSTS_PER_TURN + bursts));
    playSound("ShootSound");
}
void Butterfly::animationEnded() {
    auto name = sprite->animation();
    if (leaving) return;
    if (name == "turn")
        turnBack();
    else if (name == "fly" || name == "shoot")
        animation(bursts > 0 && phase == MOVE ? "shoot" : "fly");
}
// The butterfly chooses targets as if it were at this point. Its real position differs a little between
// peers, which would then choose different targets.
Vec2 Butterfly::nearSide() const {
    constexpr double ASIDE = 200, ABOVE = 400;
    bool isPastMiddle = turns > 0 && bursts < BURSTS_PER_TURN / 2;
    bool isRight = (goal.side == "right") == isPastMiddle;
    return Utils::getKolvPosition(teamId) + Vec2(isRight ? ASIDE : -ASIDE, -ABOVE);
}
void Butterfly::rain(double dt) {
    if (untilAttack > 0 && (untilAttack -= dt) <= 0) bursts = FIRST_BURSTS;
    if (drops == 0 || (untilNextDrop -= dt) > 0) return;
    untilNextDrop += SECONDS_BETWEEN_SHOTS;
    --drops;
    auto targets = ProjectileTargets::of(teamId);
    if (!targets) return;
    Vec2 aim = targets->getStableRandom(nearSide(), dice);
    shootAt(ProjectileTargets::scattered(aim, dice), "content/monster/butterfly/ButterflyProjectile");
}

void Butterfly::animateDeath() {
    phase = DIE;
    animation("die");
    playSound("DieSound");
}

#include "content/monster/beast/Beast.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/data/Data.h"

REGISTER(Beast, c) { MonsterKind::add<Beast>(10, "beast", {"run", 40, 35}); }

namespace {
// From the start of the animation "jump" to that of "attack". The beast is in the air for half of this time.
constexpr double JUMP_SECONDS = 1.4;
} // namespace

Bytes Beast::getSpawnData(const std::string& variant, const std::string& teamId) {
    return beginSpawnData("beast", variant, teamId).data;
}

void Beast::init() {
    Super::init();
    if (createdDueToFullSync) return;
    targetProgress = trail.seen + 80 + dice.real(0, 100);
    animation("run");
}
void Beast::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::DIE), r.real(targetProgress), leap.record(r);
}

// ---- phases ----

void Beast::subProcess(double dt) {
    if (phase == Phase::WALK1 || phase == Phase::WALK2) {
        walk(dt);
        if (progress < targetProgress) return;
        if (phase == Phase::WALK2) return jump();
        phase = Phase::THREATEN;
        animation("threaten");
        playSound("ThreatenSound");
    } else if (phase == Phase::JUMP) {
        setPosition(leap.place());
        leap.step(dt * sprite->speed());
        if (leap.time < JUMP_SECONDS) return;
        phase = Phase::BASH;
        animation("attack");
    }
}
void Beast::animationEnded() {
    if (phase == Phase::THREATEN && !leaving) runOn();
}
void Beast::runOn() {
    phase = Phase::WALK2;
    targetProgress = trail.share(dice.real(0.75, 0.85));
    animation("run");
}

// Jumps onto the roof, on the side from which it has come.
void Beast::jump() {
    phase = Phase::JUMP;
    double share = dice.real(0.15, 0.33); // nearer to the edge, it would stand beside the roof of some Kolvs
    auto& hull = *meleeTarget->curve;
    Vec2 goal = hull.at((ahead() > 0 ? share : 1 - share) * hull.length()) - hitPosition->position();
    double peak = goal.y - 10 - dice.real(0, 10);
    leap = {.from = position(), .to = goal, .peak = peak, .delay = 0.4, .rise = 0.4, .fall = 0.3};
    setDrawOrder(IN_FRONT);
    animation("jump");
    playSound("JumpSound");
}

void Beast::frameShown(int frame) {
    if (sprite->animation() == "attack" && (frame == 3 || frame == 8)) punch();
    if (sprite->animation() == "run" && frame % (sprite->frameCount() / 2) == 0) step();
}

// ---- stun, death and retreat ----

void Beast::handleFullStun() { animation(phase < Phase::JUMP ? "hit_run" : "hit_attack"); }
void Beast::resumeAfterStagger() {
    if (phase == Phase::THREATEN) return runOn();
    animation(phase == Phase::BASH ? "attack" : phase == Phase::JUMP ? "jump" : "run");
    if (phase == Phase::JUMP) sprite->setFrame(int(sprite->frameCount() * leap.time / JUMP_SECONDS));
}
void Beast::animateDeath() {
    animation(phase == Phase::BASH ? "die_attack" : "die_run");
    phase = Phase::DIE;
    playSound("DieSound");
}

// From the roof or in mid-air it can't walk home, so it falls to the ground and dies.
void Beast::startLeaving() {
    if (phase < Phase::JUMP) return Super::startLeaving();
    leap = {.from = position(),
            .to = {position().x, trail.at(trail.length()).y},
            .peak = position().y - 2,
            .rise = 0.1,
            .fall = 0.5};
    animation("hit_attack");
}
void Beast::leave(double dt) {
    if (phase < Phase::JUMP) return Super::leave(dt);
    setPosition(leap.place());
    leap.step(dt);
    if (leap.isOver()) perish();
}

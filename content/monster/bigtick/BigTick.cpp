/*
 * Takes a tick through walking, digging in, waiting below and coming up. `below` steers this: the
 * base class gets its step only while it is NO, so its walking rests during the other states.
 * subProcess starts the digging and, after the countdown, the return, while animationEnded
 * finishes both and hands the tick back to its base class.
 */
#include "content/monster/bigtick/BigTick.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/data/Data.h"

REGISTER(BigTick, c) { MonsterKind::addSwarm<BigTick>(15, "bigtick", {"walk", 15, 14}); }

void BigTick::init() {
    Super::init();
    // A copy made by a full sync gets this value through `record`, and a roll of its own would
    // differ from the host's.
    if (!createdDueToFullSync) burrowProgress = trail.share(dice.real(0.1, 0.5));
}
void BigTick::record(Record& r) {
    Super::record(r);
    r.choice(below, Below::EMERGE), r.real(burrowProgress), r.real(burrowedCooldown);
}

void BigTick::subProcess(double dt) {
    if (below == Below::BURROW) {
        if ((burrowedCooldown -= dt) <= 0) emerge();
    } else if (below == Below::NO) {
        if (phase == Phase::WALK && progress > burrowProgress) return burrow();
        Super::subProcess(dt);
    }
}

// Starts to dig itself in, and chooses the next place for that. On the last fifth of its visible path it
// stays above the ground.
void BigTick::burrow() {
    below = Below::BURROW;
    burrowProgress += dice.real(0.1, 0.5) * (trail.length() - trail.seen);
    // progress must exceed burrowProgress before it digs again, so the full length of the path
    // stands for "no more".
    if (burrowProgress > trail.share(0.8)) burrowProgress = trail.length();
    burrowedCooldown = Data->real(techId, ".burrowtime") + dice.real();
    animation("burrow");
    playSound("BurrowSound");
}
void BigTick::emerge() {
    below = Below::EMERGE;
    // It can be hit from the first frame in which it comes up, but walks on only after the last.
    setHittable(true);
    animation("emerge");
    playSound("BurrowSound");
}
void BigTick::animationEnded() {
    // While it is still digging itself in, it can be hit.
    if (sprite->animation() == "burrow") setHittable(false);
    if (sprite->animation() != "emerge") return;
    below = Below::NO;
    animation("walk");
}

// A hit animation must not replace "emerge": animationEnded would then miss its end, and `below`
// would never return to NO.
void BigTick::handleFullStun() {
    if (below == Below::NO) animation("hit");
}
void BigTick::resumeAfterStagger() {
    if (below != Below::NO) return;
    if (phase == Phase::JUMP) receiveDamage = deadlyDamage(); // it was hit in the air
    animation(phase == Phase::EXPLODE ? "explode" : "walk");
}

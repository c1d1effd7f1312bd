/*
 * Takes a walker through its states: it walks until arrive, stands up, and attacks as soon as the
 * animation "standup" has ended. During the attack, subProcess raises the speed of the sprite with
 * the time spent attacking, up to a limit.
 */
#include "content/monster/rockman/Rockman.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/data/Data.h"

REGISTER(Rockman, c) { MonsterKind::add<Rockman>(7, "rockman", {"walk", 25, 26}); }

Bytes Rockman::getSpawnData(const std::string& variant, const std::string& teamId) {
    return beginSpawnData("rockman", variant, teamId).data;
}

void Rockman::init() {
    Super::init();
    initialPunchSpeed = Data->real(techId, ".initialPunchSpeed");
    additionalPunchSpeed = Data->real(techId, ".additionalPunchSpeed");
    speedupTime = Data->real(techId, ".speedupTime");
}

void Rockman::subProcess(double dt) {
    Super::subProcess(dt);
    if (state != State::ATTACK) return;
    currentAttackTime += dt;
    // A speedupTime of 0 means full speed at once and avoids a division by zero. With an initial
    // speed of 1, an additional one of 0.5 and a speedupTime of 10, the factor after 5 seconds is
    // 1.25.
    double share = speedupTime > 0 ? std::min(1.0, currentAttackTime / speedupTime) : 1;
    sprite->setSpeed(sprite->speed() * (initialPunchSpeed + additionalPunchSpeed * share));
}

void Rockman::arrive() {
    state = State::STANDUP;
    animation("standup");
    playSound("StandupSound");
}
void Rockman::animationEnded() {
    if (sprite->animation() != "standup") return;
    state = State::ATTACK;
    animation("attack");
}
void Rockman::animateDeath() {
    state = State::DIE;
    Super::animateDeath();
}

void Rockman::record(Record& r) {
    Super::record(r);
    r.choice(state, State::DIE), r.real(currentAttackTime);
}

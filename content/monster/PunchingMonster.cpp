/*
 * Walks a monster up to the hull and lets its animation time the steps and blows. subProcess()
 * compares the fist with meleeTarget, which init() looks up, and hands over to the derived class
 * through arrive(). During "attack", frameShown() then triggers punch(). The flag walking links
 * these parts: it is recorded for other peers and decides which animation follows a stagger.
 */
#include "content/monster/PunchingMonster.h"
#include "content/effects/StepDust.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Record.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(PunchingMonster, c) {
    c.field("punchFrame", &PunchingMonster::punchFrame).field("dustSize", &PunchingMonster::dustSize);
}

void PunchingMonster::onBuilt() { hitPosition = child<Node2D>("HitPosition"); }

// ---- arrival ----

PackedByteStream PunchingMonster::beginSpawnData(std::string_view techId, const std::string& variant,
                                                 const std::string& teamId, int pathIndex) {
    auto out = Super::beginSpawnData(techId, variant, teamId, pathIndex);
    // An empty stream from the base class stays empty. Otherwise the random number goes last,
    // where readStart() expects it.
    if (!out.isEmpty()) out.encodeU32(Program::current->random.whole());
    return out;
}
bool PunchingMonster::readStart(PackedByteStream& in) {
    if (!Super::readStart(in)) return false;
    // Peers that read the same number begin at the same frame: 21 with 8 frames gives 5. The max
    // avoids a remainder by zero.
    sprite->setFrame(int(in.decodeU32() % std::max(sprite->frameCount("walk"), 1)));
    return in.ok();
}
void PunchingMonster::readProgress(PackedByteStream& in) {
    double sent = in.decodeFloat();
    if (sent > 0) progress = sent; // ignores -1 and invalid numbers
}

void PunchingMonster::init() {
    Super::init();
    meleeTarget = Level->getKolv(teamId)->getMeleeTarget(Data->ofOr(techId, ".meleetarget", variant).text());
    if (!createdDueToFullSync) animation("walk");
}
void PunchingMonster::record(Record& r) { Super::record(r), r.flag(walking); }

// ---- actions ----

void PunchingMonster::subProcess(double dt) {
    if (!walking || !meleeTarget) return;
    Vec2 fist = hitPosition->globalPosition();
    // The factor ahead() makes the remaining distance positive from either side: with the hull at
    // 700, the fist at 720 and ahead() at -1, it is 20, so the monster walks on.
    if ((meleeTarget->curve->nearestPoint(fist).x - fist.x) * ahead() > 0) return walk(dt);
    // Cleared first, so that the next call returns early and arrive() isn't repeated.
    walking = false;
    arrive();
}

void PunchingMonster::frameShown(int frame) {
    if (frame == punchFrame && sprite->animation() == "attack") punch();
    // With 8 frames, the steps fall on frames 0 and 4.
    if (dustSize > 0 && sprite->animation() == "walk" && frame % (sprite->frameCount() / 2) == 0) step();
}
void PunchingMonster::step() {
    playSound("StepSound");
    auto dust = makeScene<StepDust>("content/effects/StepDust");
    dust->setSize(dustSize);
    dust->setPosition(position());
    // The dust belongs to the parent, so it stays behind while the monster walks on.
    parent()->add(dust);
}
// Runs on every peer, but only the host's Kolv loses health.
void PunchingMonster::punch() {
    Vec2 fist = hitPosition->globalPosition();
    for (auto layer : {"PunchSound1", "PunchSound2", "PunchSound3"}) playSound(layer);
    InputSystem->shake(40, 0.3, 8, fist);
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->requestMeleeDamage(harm(), fist, this);
}
// Shows the effect of a blow that has reached the hull.
void PunchingMonster::kolvAcceptsDamage() {
    auto blow = makeScene<Node2D>("content/monster/Blow");
    blow->setPosition(hitPosition->globalPosition());
    parent()->add(blow);
}
void PunchingMonster::resumeAfterStagger() { animation(walking ? "walk" : "attack"); }

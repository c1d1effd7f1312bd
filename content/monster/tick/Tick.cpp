/*
 * Takes a tick from its packet to its burst, with `phase` deciding what a step does. It walks
 * until it is near enough to the target, leaps, and plays "explode", whose blast frame kills it
 * and deals the damage. A thrown tick first flies to its path and rests there. setSpawnData() has
 * to run before init(), which needs the phase and the start of the throw from it.
 */
#include "content/monster/tick/Tick.h"
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/Record.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(Tick, c) {
    MonsterKind::addSwarm<Tick>(14, "tick", {"walk", 10, 10});
    c.field("blastFrame", &Tick::blastFrame)
        .field("jumpsFrom", &Tick::jumpsFrom)
        .field("jumpsOver", &Tick::jumpsOver)
        .field("wanders", &Tick::wanders);
}

namespace {
// A thrower of -1, the default, becomes this when written as one byte, so no monster kind that
// throws ticks may have this number.
constexpr int NO_THROWER = 255;
}

// ---- arrival ----

Bytes Tick::getSpawnData(const std::string& variant, const std::string& teamId, int groupSize, int thrower,
                         Vec2 thrownFromPosition, Vec2 tickSpawnPosition) {
    auto out = beginSpawnData("tick", variant, teamId);
    if (out.isEmpty()) return {};
    // In a group of 4 each tick counts 0.25. A size of 0 gives 0 instead of a division by zero.
    out.encodeFloat(groupSize > 0 ? 1.0 / groupSize : 0);
    out.encodeVector(Level->getKolv(teamId)->getFrontAttackPosition(variant));
    out.encodeU8(thrower);
    // Both vectors are written only if there is a thrower. setSpawnData() must read in the same
    // order and under the same condition.
    if (thrower >= 0) out.encodeVector(thrownFromPosition), out.encodeVector(tickSpawnPosition);
    return out.data;
}
bool Tick::setSpawnData(PackedByteStream& in) {
    if (!readStart(in)) return false;
    Record r(in, true);
    int thrower = NO_THROWER;
    r.share(headCount), r.vector(target), r.byte(thrower);
    if (thrower == NO_THROWER) return r.ok();
    Vec2 from, aside;
    r.vector(from), r.vector(aside);
    if (auto kind = MonsterKind::of(thrower)) damageSource = kind->breed;
    // The tick joins the path up to 50 pixels before or after the point nearest to its thrower.
    progress = trail.nearest(from) + dice.real(-50, 50);
    double x = dice.real(-6, 6);
    leap.from = from + aside + Vec2(x, dice.real(-6, 6));
    phase = Phase::THROWN;
    return r.ok();
}

void Tick::init() {
    // Going on would restart the walk and roll new values over the phase, jump distance and leap.
    if (createdDueToFullSync) return;
    // Must be read before startWalking(), which sets the phase to WALK; it is put back to THROWN
    // afterwards.
    bool isThrown = phase == Phase::THROWN;
    offset = {0, dice.real(-wanders, wanders)};
    speedModifier *= dice.real(0.9, 1.1);
    targetProgress = jumpsFrom + dice.real(0, 30);
    Super::init();
    startWalking();
    if (!isThrown) return;
    phase = Phase::THROWN;
    rest = dice.real(0.05, 0.2);
    // position() is still the place on the path here, so it is read as the landing point before
    // setPosition() moves the tick back to its thrower.
    leap = {.from = leap.from, .to = position(), .delay = dice.real(0, 0.1), .rise = 0.5, .fall = 0.5};
    leap.peak = (leap.from.y + leap.to.y) / 2 - dice.real(30, 50);
    setPosition(leap.from);
}
void Tick::record(Record& r) {
    Super::record(r);
    r.choice(phase, Phase::EXPLODE), r.vector(target), r.real(targetProgress), r.real(rest), leap.record(r);
}

// ---- actions ----

void Tick::startWalking() {
    phase = Phase::WALK;
    animation("walk");
    // A random first frame keeps a group from marching in step. The max() keeps the range valid
    // for a sprite without frames.
    sprite->setFrame(dice.whole(0, std::max(0, sprite->frameCount() - 1)));
}

void Tick::subProcess(double dt) {
    if (phase == Phase::WALK) {
        walk(dt);
        // Only the horizontal distance counts. A small tick jumps 70 to 100 pixels before the
        // target.
        if (std::abs(target.x - position().x) < targetProgress) jump();
    } else if (phase != Phase::EXPLODE) {
        setPosition(leap.place());
        // The leap runs at the sprite's speed, so it stays in time with the animation.
        leap.step(dt * sprite->speed());
        if (!leap.isOver()) return;
        if (phase == Phase::JUMP) {
            phase = Phase::EXPLODE;
            animation("explode");
        } else if ((rest -= dt) <= 0)
            startWalking();
    }
}

void Tick::jump() {
    phase = Phase::JUMP;
    animation("jump");
    playAmongOthers("JumpSound");
    setDrawOrder(IN_FRONT);
    // y grows downward, so subtracting raises the peak. From y = 140 to a target at 100, a small
    // tick peaks between 90 and 70.
    double peak = (target.y + position().y) / 2 - jumpsOver - dice.real(0, 20);
    // Delay, rise and fall add up to the 1.4 s of "jump" in TickArt.cpp; change them together.
    leap = {.from = position(), .to = target, .peak = peak, .delay = 0.4, .rise = 0.5, .fall = 0.5};
}

void Tick::frameShown(int frame) {
    if (phase != Phase::EXPLODE || frame != blastFrame) return;
    die();
    blast();
}
void Tick::blast() {
    InputSystem->shake(40, 0.3, 8, position());
    playAmongOthers("DieSoundExplode");
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->requestMeleeDamage(harm(), position(), this);
}
// Plays a jump or a burst. It is quieter the more ticks are heard doing the same, or a swarm would drown out
// the alarm.
void Tick::playAmongOthers(std::string_view name) {
    constexpr double DECIBELS_PER_OTHER_TICK = -6;
    auto soundOf = [name](Tick& tick) { return tick.child<Sound>(name); };
    // Other children of the parent may not be ticks, so the cast is checked before the sound is
    // looked up.
    auto isHeard = [&](auto& other) {
        auto tick = as<Tick>(other.get());
        return tick && tick != this && soundOf(*tick)->shouldPlay;
    };
    Sound* sound = soundOf(*this);
    // Each other tick halves the amplitude: with three of them the sound starts at -18 decibels.
    sound->setAdditionalVolume(DECIBELS_PER_OTHER_TICK *
                               double(std::ranges::count_if(parent()->children(), isHeard)));
    sound->startSound();
}

// ---- death ----

// Called when the tick has died on the host. If it is about to burst here, it has burst on the host: so it
// bursts here, too.
void Tick::animateDeath() {
    constexpr double NEARLY_LANDED_SECONDS = 1; // since the beginning of its jump
    // A leap takes 1.4 s, so this covers its last 0.4 s.
    bool bursts = phase == Phase::EXPLODE || (phase == Phase::JUMP && leap.time > NEARLY_LANDED_SECONDS);
    if (!bursts || !alive() || leaving) return Super::animateDeath();
    if (phase == Phase::JUMP) setPosition(target);
    animation("explode");
    // Skips the swelling before the blast frame, but doesn't turn back an explosion that is
    // already further on.
    sprite->setFrame(std::max(sprite->shownFrame(), blastFrame));
    blast();
}

// A tick that is in the air or about to burst can't walk home, so it dies.
void Tick::startLeaving() { canGoHome() ? Super::startLeaving() : perish(); }

/*
 * Runs a strike on a single clock, `time`: a press sets it to 0, frame advances it, and passing
 * certain moments causes the clash, the ready sound and the return to -1. pose works out the
 * hammers' places from this clock alone, so it may be called at any time, such as after a change
 * of size. Each peer that strikes makes its own waves, but only the server turns their hits into
 * damage. The rail from init must be there before a clash, which reads its middle.
 */
#include "content/gadgets/shockwave/ShockwaveHammer.h"
#include "content/gadgets/shockwave/Shockwave.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/Kolv.h"
#include "content/weapons/Battlefield.h"
#include "engine/core/CurveForms.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include <numbers>

REGISTER(ShockwaveHammer, c) {
    c.field("crashCurve", &ShockwaveHammer::crashCurve)
        .remote("remoteExecuteBattle2", &ShockwaveHammer::remoteExecuteBattle2, FromHost);
}

namespace {
constexpr double STRIKE_SECONDS = 1, FLASH_SECONDS = 0.5;
// Share of the rail where a hammer rests, and where the two meet.
constexpr double REST_SHARE = 0.25, MIDDLE_SHARE = 0.5;
constexpr double LEAN_RADIANS = std::numbers::pi / 4;
constexpr double RING_HEIGHT = 24, RING_SPEED = 400;
constexpr int ECHOES = 2;
constexpr double ECHO_SLOWDOWN = 0.12; // each echo is slower than the last by this share of RING_SPEED
// Offsets of a head from the rail, with one entry in PLACES for each size.
struct Place {
    Vec2 ready, reloading;
};
constexpr Place PLACES[] = {{{10, -5}, {5, 0}}, {{10, -5}, {5, 0}}, {{15, -5}, {10, 0}}, {{15, -5}, {10, 0}}};

double share(double time, double from, double length) { return clamp((time - from) / length, 0.0, 1.0); }
} // namespace

void ShockwaveHammer::onBuilt() {
    right = child<Sprite>("Sprite1");
    left = child<Sprite>("Sprite2");
}
void ShockwaveHammer::onReady() {
    Style->init(this);
    flash(0);
    join(teamId + "-kolv_ability2");
}
void ShockwaveHammer::init(CupolaPath* path) {
    rail = path;
    Data->follow(this, teamId + ".shockwave.hammersize", &ShockwaveHammer::setSize);
}

double ShockwaveHammer::readyAt() const { return STRIKE_SECONDS + cooldown; }

void ShockwaveHammer::setSize(int number) {
    // The size is an index into PLACES and chooses the frame, so it must stay within the table.
    size = clamp(number, 0, int(std::size(PLACES)) - 1);
    pose();
}

// ---- a key press ----

bool ShockwaveHammer::executeBattle2() {
    // This includes the strike itself, so a second press can't restart it.
    if (isInCooldown()) {
        if (net().sender() == net().ownId()) child<Sound>("CannotFireSound")->startSound();
        return false;
    }
    executeAttack();
    if (Network->isServer())
        Network->rpcIfState(remote(this, &ShockwaveHammer::remoteExecuteBattle2), LEVEL_STAGE_SYNC);
    return true;
}
// Most peers have already started the strike when the key was pressed. A peer whose hammers weren't ready
// then starts it now.
void ShockwaveHammer::remoteExecuteBattle2() {
    // A peer in the middle of its strike goes on undisturbed. One that still reloads, by its own
    // clock, starts over.
    if (time < 0 || time >= STRIKE_SECONDS) executeAttack();
}
void ShockwaveHammer::executeAttack() {
    time = 0;
    // Read once per strike, so that a later change of the value doesn't shift the moments of a
    // running one.
    cooldown = value(".shockwave.cooldown");
    flash(0);
    play("Activate");
}

// ---- the strike and the way back ----

void ShockwaveHammer::frame(double dt) {
    if (time < 0) return;
    double before = std::exchange(time, time + dt);
    // True in just the one frame that passes the moment, however long it is: from 0.98 to 1.01
    // passes 1 and causes the clash.
    auto reaches = [=, this](double moment) { return before < moment && time >= moment; };
    if (reaches(STRIKE_SECONDS)) clash();
    if (reaches(readyAt())) {
        child<Sound>("ReadySound")->startSound();
        flash(0.7);
    }
    // During the flash the hammers are ready already, and a press may set the clock back to 0
    // before this point.
    if (time >= readyAt() + FLASH_SECONDS) {
        time = -1;
        flash(0);
    }
    pose();
}

void ShockwaveHammer::clash() {
    Vec2 centre = rail->curve->at(rail->curve->length() / 2) - Vec2(0, RING_HEIGHT);
    play("Fire");
    auto sparks = child<AnimatedSprite>("ImpactFx");
    sparks->setPosition(centre + Vec2(0, 8));
    sparks->restart("clash");

    double resonance = value(".shockwave.damagemod");
    Kolv* kolv = Level->getKolv(teamId);
    auto ring = [&](double speed, bool strikes) {
        auto wave = makeScene<Shockwave>("content/gadgets/shockwave/Shockwave");
        wave->teamId = teamId;
        wave->setPosition(centre + Vec2(kolv ? kolv->globalPosition().x : 0, 0));
        wave->hitMonster.connect(this, &ShockwaveHammer::hitMonster);
        // The resonance raises the damage by its share: 10 with a resonance of 0.5 becomes 15.
        wave->setup(size, speed, strikes, value(".shockwave.damage") * (1 + resonance),
                    value(".shockwave.stunstrength"), value(".shockwave.stunduration"));
        Battlefield::add(wave);
    };
    ring(RING_SPEED, true);
    // The echoes run at 352 and 304, behind the first ring at 400.
    for (int echo = 1; resonance > 0 && echo <= ECHOES; ++echo) // echoes are only shown, and hit nothing
        ring(RING_SPEED * (1 - ECHO_SLOWDOWN * echo), false);
}
void ShockwaveHammer::hitMonster(Hittable* monster, std::string source, double damage, double stun,
                                 bool immediateStun) {
    // The waves of all peers report here, so without this check the clients would deal damage as
    // well.
    if (Network->isServer()) monster->hit(source, damage, stun, immediateStun);
}

// Places the hammers. After the strike they wait where they met, sink, slide back and rise again.
void ShockwaveHammer::pose() {
    if (!rail) return;
    double at = REST_SHARE, sunk = 0;
    if (time >= 0 && time < STRIKE_SECONDS)
        at = lerp(REST_SHARE, MIDDLE_SHARE,
                  crashCurve ? crashCurve->at(time / STRIKE_SECONDS) : time / STRIKE_SECONDS);
    else if (isInCooldown()) {
        // The cooldown can't be 0 here: past the strike, isInCooldown holds only while time is
        // below 1 + cooldown.
        double reloaded = (time - STRIKE_SECONDS) / cooldown;
        at = lerp(MIDDLE_SHARE, REST_SHARE, share(reloaded, 0.5, 0.3));
        // With a cooldown of 10 s, counted from the clash, the hammers sink from 3 to 4 s, slide
        // back from 5 to 8 s and rise from 9 to 10 s.
        sunk = share(reloaded, 0.3, 0.1) - share(reloaded, 0.9, 0.1);
    }
    Vec2 offset = PLACES[size].ready.lerp(PLACES[size].reloading, sunk);
    auto& hull = *rail->curve;
    for (auto [head, side] : {std::pair{right, 1}, {left, -1}}) {
        // The two mirror each other: at 0.25 the left one is at a quarter of the rail and the
        // right one at three quarters. At 0.5 they meet.
        double distance = hull.length() * (side > 0 ? 1 - at : at), slope = hull.direction(distance).angle();
        // Where the rail is nearly horizontal or vertical, the second row of pictures is used.
        bool isLevel = std::fabs(std::remainder(slope, PI / 2)) < PI / 8;
        double lean = side * LEAN_RADIANS;
        head->setPosition(hull.at(distance));
        // The pictures for slopes are already turned by 45 degrees, so that much is taken off: the
        // right head on a slope of 45 degrees isn't rotated at all.
        head->setRotation(slope - (isLevel ? 0 : lean));
        head->offset = Vec2(side * offset.x, offset.y).rotated(isLevel ? -lean : 0);
        head->setFrame(size + (isLevel ? int(std::size(PLACES)) : 0));
    }
}

void ShockwaveHammer::flash(double magnitude) {
    for (auto head : {right, left}) head->ownMaterial().set("flash_magnitude", magnitude);
}
void ShockwaveHammer::play(const std::string& sound) const {
    // Size 0 plays "ActivateSound", size 1 "Activate1Sound", and sizes 2 and 3 share
    // "Activate2Sound".
    child<Sound>(sound + (size > 0 ? std::to_string(std::min(size, 2)) : "") + "Sound")->startSound();
}

void ShockwaveHammer::keep(SaveRecord& save) { save.as("station", 200)("time", time)("cooldown", cooldown); }

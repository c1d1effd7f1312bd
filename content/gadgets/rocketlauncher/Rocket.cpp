/*
 * Flies one rocket from its launch to its explosion. In each step it ages, lets go of a dead
 * target and asks for another through requestNewTarget, then steers, moves and looks for a monster
 * that it touches. A touch, old age and a lost game all end in `explode`. From then on `done`
 * keeps it from flying or exploding again, while the hidden node stays until its sound has ended.
 */
#include "content/gadgets/rocketlauncher/Rocket.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/artillery/BulletSmoke.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Rocket, c) {}

namespace {
struct Size {
    Vec2 body;
    double blast, trail;
};
// One entry per stage, so stage 1 reads SIZES[0]. onReady clamps the stage to this table; a
// missing setting, which reads as 0, gives stage 1.
constexpr Size SIZES[] = {{{2, 10}, 8, 4}, {{4, 12}, 10, 7}, {{6, 16}, 12, 10}};
constexpr double HARMLESS_SECONDS = 0.24, UNFOLDING_SECONDS = 1;
constexpr double TURNS_PER_SECOND = 10, SHARP_TURN_DISTANCE = 100;
constexpr double LAUNCH_THRUST = 3000;
constexpr double SECONDS_AFTER_WAVE = 3; // then the rocket explodes in the air
constexpr double STUN = 10;
constexpr double SMOKE_SPACING = 5;
constexpr size_t SMOKE_LENGTH = 100;
} // namespace

double Rocket::value(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }

void Rocket::onReady() {
    join(teamId + "-rocket"), join("lostL");
    Style->init(this);
    stage = clamp(int(value(".rocketlauncher.rocketstage")), 1, int(std::size(SIZES)));
    auto& size = SIZES[stage - 1];
    child<Sprite>()->setFrame(stage - 1);
    child<Shape>()->setSize(size.body);
    child<Area>("AreaDetector")->child<Shape>()->setCircle(size.blast);
    Data->follow(this, teamId + ".monsters.wavepresent", &Rocket::waveChanged);

    smoke = makeScene<BulletSmoke>("content/weapons/artillery/BulletSmoke");
    smoke->width = size.trail;
    Style->init(smoke);
    smoke->begin(globalPosition());
    smoke->linger(1.5, 2.5);
    Battlefield::addEffect(smoke);
}
void Rocket::onLeave() {
    // The trail was handed to the battlefield and doesn't go with the rocket by itself.
    if (smoke) smoke->free();
}
void Rocket::waveChanged(bool isPresent) {
    // Moves the age up to 17 of 20 seconds. A rocket that is older already keeps its shorter rest.
    if (!isPresent) flyTime = std::max(flyTime, MAX_LIFETIME - SECONDS_AFTER_WAVE);
}

// ---- its flight ----

void Rocket::physicsStep(double dt) {
    if (done) return;
    if ((flyTime += dt) > MAX_LIFETIME) return explode(nullptr);
    if (target && !target->alive()) target = nullptr;
    if (!target) requestNewTarget();
    // The target is tested again, as the signal's receiver may have set one in the meantime.
    double awake = target ? steer(dt) : 1;
    // The thrust fades as the rocket unfolds. At a speed of 400 it leaves with (400 + 600) * 0.5 =
    // 500, slows to 240 when `awake` is 0.2 and reaches 400 when it is 1.
    double pace = (speed + std::max(0.0, 0.2 - awake) * LAUNCH_THRUST) * (0.5 * awake + 0.5);
    setPosition(position() + Vec2(0, -pace * dt).rotated(rotation()));
    if (smoke) smoke->follow(child<Node2D>("trail_start")->globalPosition(), SMOKE_SPACING, SMOKE_LENGTH);
    // Just after the launch it flies through monsters without exploding.
    if (flyTime > HARMLESS_SECONDS) touch();
}

double Rocket::steer(double dt) {
    double awake = std::pow(std::min(flyTime / UNFOLDING_SECONDS, 1.0), 1.6);
    Vec2 way = target->getCenter() - globalPosition();
    // From 100 pixels inward the turn gets sharper: at 25 pixels by a factor of 4. The inner max
    // avoids a division by zero right on the target.
    double sharper = std::max(1.0, SHARP_TURN_DISTANCE / std::max(way.length(), 1.0));
    double goal = angleDifference(rotation() - PI / 2, way.angle());
    // Turns by a share of the angle that is left, at most the whole of it, so it can't swing past
    // the target. Unfolded and far away, a step of 1/60 second covers a sixth. At rotation 0 the
    // rocket points up, hence the quarter turn in `goal`.
    setRotation(rotation() + std::min(awake * TURNS_PER_SECOND * sharper * dt, 1.0) * goal);
    return awake;
}

// ---- end ----

void Rocket::touch() {
    for (Area* area : areas())
        if (foeOf(teamId, area)) return explode(area);
}

void Rocket::onGameLost() {
    if (!done) explode(nullptr);
}
void Rocket::explode(Area* touched) {
    done = true;
    if (smoke) smoke->dissolve(0.6, Way::In);
    child<Sprite>()->hide();
    auto burst = makeScene<Node2D>("content/gadgets/rocketlauncher/rocket_impact_effects");
    burst->setPosition(globalPosition());
    burst->setRotation(rotation());
    burst->setScale(Vec2::ONE * (0.5 + 0.5 * stage));
    Battlefield::addEffect(burst);
    auto sound = child<Sound>("ExplosionSound");
    sound->soundDurationElapsed.connect(this, &Rocket::free);
    sound->setAdditionalPitch(-0.1 * (stage - 1));
    sound->startSound();
    if (touched && Network->isServer()) hurt(touched);
}

void Rocket::hurt(Area* touched) {
    auto caught = child<Area>("AreaDetector")->areas();
    // The monster that was touched may be missing from the blast area's list. It is added then, so
    // that it is hit, and hit once.
    if (!std::ranges::count(caught, touched)) caught.push_back(touched);
    for (Area* area : caught)
        if (auto monster = foeOf(teamId, area))
            monster->hit("rocketlauncher", value(".rocketlauncher.damageperrocket"), STUN);
}

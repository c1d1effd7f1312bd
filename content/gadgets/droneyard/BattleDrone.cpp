/*
 * Flies a drone to its place, lets it fire until its shots are used up, and then sends it home.
 * physicsStep() moves it and, once it is near its place and has cooled down, starts the animation
 * "shoot" if a monster is in range. The bolt leaves later, when the sprite shows the firing frame
 * and thereby calls shoot(). Swaying and recoil move only the sprite, not the drone itself, so
 * they don't affect its flight or its aim.
 */
#include "content/gadgets/droneyard/BattleDrone.h"
#include "content/gadgets/droneyard/BattleDroneLaser.h"
#include "content/monster/Monster.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"

REGISTER(BattleDrone, c) {}

namespace {
constexpr double SPEED = 150, ACCELERATION = 3, SECONDS_BETWEEN_SHOTS = 0.7;
constexpr double SHOT_SPEED = 350, RANGE = 180;
constexpr double SECONDS_BETWEEN_SEARCHES = 0.1;
constexpr double IN_PLACE_DISTANCE = 3, SHOOTING_DISTANCE = 20;
constexpr int FIRING_FRAME = 5; // of the animation "shoot"
} // namespace

void BattleDrone::onBuilt() {
    Super::onBuilt();
    sprite->frameShown.connect(this, [this](int frame) {
        if (sprite->animation() == "shoot" && frame == FIRING_FRAME) shoot();
    });
    // Also ends "shoot". Without this the drone would fire only once, as physicsStep() waits for
    // another animation before the next shot.
    sprite->finished.connect(this, [this] { sprite->play("idle"); });
}
void BattleDrone::onReady() {
    Super::onReady();
    double pace = Random(uint64_t(seed)).real(0.9, 1.1);
    // With a buff of 0.5 and a pace of 1.1 this is 247.5. The same buff cuts the time between
    // shots from 0.7 to about 0.47 seconds.
    speed = SPEED * (1 + buff) * pace;
    timeBetweenShots = SECONDS_BETWEEN_SHOTS / (1 + buff);
    shotsRemaining = int(Data->ofOr(teamId, ".droneyard.battledroneshots", 1).whole());
    sprite->setSpeed(pace);
}
void BattleDrone::setGoalPosition(Vec2 place) {
    // A drone on its way home keeps its goal, or the grid would call it back.
    if (!returning) goalPos = place;
}

void BattleDrone::physicsStep(double dt) {
    fly(speed, ACCELERATION, dt);
    showFlight(dt);
    if (isHome()) return free();
    // The cooldown stands last, so it runs only while the drone is near its place and not
    // returning.
    if (returning || way().length() > SHOOTING_DISTANCE || (cooldown -= dt) > 0) return;
    if (shotsRemaining <= 0)
        returnToOrigin();
    else if (sprite->animation() != "shoot") {
        // Limits the search through all monsters to about ten a second. A shot replaces this with
        // the longer timeBetweenShots.
        cooldown = SECONDS_BETWEEN_SEARCHES;
        if (!nearest()) return;
        sprite->restart("shoot");
        recoil = &tween().to(sprite, "position", Vec2(), 0.3); // stops the drone's swaying while it aims
    }
}

void BattleDrone::showFlight(double dt) {
    bool isInPlace = way().length() <= IN_PLACE_DISTANCE;
    hovering = isInPlace ? hovering + dt : 0;
    if (sprite->animation() != "shoot")
        sprite->ensure(isInPlace                                ? "idle"
                       : std::abs(way().x) <= std::abs(way().y) ? "move"
                       : way().x < 0                            ? "move_left"
                                                                : "move_right");
    // While the recoil or the aiming tween moves the sprite, swaying would pull against it.
    if (recoil && !recoil->isOver()) return;
    // The sway grows to its full width during the first second in place. The seed shifts its
    // phase, so that drones don't all bob in step.
    double far = std::min(hovering, 1.0), turn = hovering + double(seed % 100);
    Vec2 sway(2 * std::sin(turn * 1.3), 4 * std::sin(turn * 2.1));
    sprite->setPosition(sprite->position().lerp(sway * far, 3 * dt));
}

Monster* BattleDrone::nearest() const {
    Monster* found = nullptr;
    double least = RANGE;
    tree().each<Monster>(teamId + "-monster", [&](Monster& monster) {
        double far = monster.getCenter().distanceTo(position());
        // `least` begins at RANGE and shrinks with each find, so a monster at exactly 180 is out
        // of range.
        if (far < least && monster.alive() && !monster.invulnerable && monster.canBeHit())
            found = &monster, least = far;
    });
    return found;
}

void BattleDrone::shoot() {
    // Searches again, as the monster seen at the start of the animation may be dead or out of
    // range by now. If none is left, no shot is used up.
    Monster* target = nearest();
    if (!target) return;
    auto shot = makeScene<BattleDroneLaser>("content/gadgets/droneyard/BattleDroneLaser");
    shot->setPosition(position());
    shot->target = target;
    shot->speed = SHOT_SPEED * (1 + buff);
    // Rounded down: a damage of 5 with a buff of 0.5 gives 7.
    shot->damage = int(Data->ofOr(teamId, ".droneyard.battledroneshotdamage", 0).real() * (1 + buff));
    parent()->add(shot);
    child<Sound>("FireSound")->startSound();
    recoil = &tween()
                  .to(sprite, "position", Vec2(2, -10), 0.05)
                  .ease(Easing::Cubic, Way::Out)
                  .to(sprite, "position", Vec2(), 0.7)
                  .ease(Easing::Cubic);
    cooldown = timeBetweenShots;
    --shotsRemaining;
}

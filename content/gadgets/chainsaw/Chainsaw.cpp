/*
 * Moves a saw along its rail and lets it cut what it meets. In each step fight chooses: cut if the
 * teeth touch a monster, wait with the blade raised if the feeler finds one, or else lower the
 * blade and patrol. The teeth hang on the sprite, so raising the picture also raises what cuts.
 * Every peer runs these steps, but the host alone deals damage, turns the saw round and decides
 * `isHeld`; it reports changes through the StateSynchronizer, and keep carries them over.
 */
#include "content/gadgets/chainsaw/Chainsaw.h"
#include "content/effects/SlimeBurst.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Chainsaw, c) {}

namespace {
constexpr double LOWERED_Y = -2, RAISED_Y = -30; // of the blade, relative to the rail
constexpr double TURN_SECONDS = 0.3;             // long enough for all peers to know of the turn
constexpr double SHAKES_PER_SECOND = 10;
constexpr Vec2 PICTURE_OFFSET{0, -6};
constexpr double FIRST_SAW_END = 0.47, SECOND_SAW_START = 0.53; // as shares of the rail
struct Blade {
    double radius, chunks; // radius of the teeth; chance of a splash of slime in each step
    int chips;             // number of particles
};
// One row for each stage. The length of this table also limits the stage in setStage, and
// ChainsawArt.cpp paints pictures for the same four.
constexpr Blade BLADES[] = {{10, 0.03, 30}, {13, 0.06, 50}, {15, 0.1, 80}, {17, 0.1, 120}};
constexpr double CHIP_LEAN_RADIANS = 0.7; // the lean of the flying chips, away from the hull's middle
} // namespace

void Chainsaw::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    teeth = sprite->child<Area>("Teeth");
    feeler = child<Area>("Feeler");
    chips = sprite->child<Particles>("Chips");
    sprite->finished.connect(this, &Chainsaw::onAnimationEnd);
}
void Chainsaw::onReady() {
    Data->follow(this, teamId + ".chainsaw.stage", &Chainsaw::setStage);
    Style->init(this);
}
void Chainsaw::init(CupolaPath* path) {
    SecondaryWeapon::init(rail = path);
    if (Network->isServer()) goesRight = Program::current->random.chance(0.5);
    // Followed here and not in onReady, because setDouble puts the second saw on `rail`, which is
    // set just above.
    Data->follow(this, teamId + ".chainsaw.doublechainsaw", &Chainsaw::setDouble);
}

void Chainsaw::setStage(int number) {
    // A team without the upgrade still gets the first blade.
    stage = clamp(number, 1, int(std::size(BLADES)));
    auto& blade = BLADES[stage - 1];
    teeth->child<Shape>()->setCircle(blade.radius);
    chips->amount = blade.chips;
    chips->setPosition({0, 2 - 2 * blade.radius}); // chips fly off at the upper edge
    for (auto loop : {"MoveSound", "FireSound"}) child<Sound>(loop)->setAdditionalPitch(-0.08 * (stage - 1));
    sprite->play((active ? "run_slow_" : "idle_") + std::to_string(stage));
}

// A second saw takes the other half of the rail.
void Chainsaw::setDouble(bool on) {
    // This also keeps the halves from splitting again, since the second saw follows the same
    // upgrade. The whole part is 0.9 of the rail, and each half is 0.42.
    if (!on || maxProgress - minProgress < 0.7) return;
    auto second = makeScene<Chainsaw>("content/gadgets/chainsaw/Chainsaw");
    second->setName("Chainsaw-2");
    second->teamId = teamId;
    // The limits must be set before the second saw's init, or it would still count as whole and
    // add a third.
    maxProgress = FIRST_SAW_END, second->minProgress = SECOND_SAW_START;
    rail->add(second);
    second->init(rail);
    // Each saw begins in the middle of its part, at 0.26 and 0.74.
    for (auto each : {this, second}) each->pathProbe->setShare((each->minProgress + each->maxProgress) / 2);
}

// ---- running and at rest ----

void Chainsaw::start() {
    cooldown = TURN_SECONDS;
    sprite->play("run_slow_" + std::to_string(stage));
    child<Sound>("ActivateSound")->startSound();
}
void Chainsaw::stop() {
    for (auto loop : {"MoveSound", "FireSound"}) child<Sound>(loop)->stopIfPlaying();
    child<Sound>("StopSound")->startSound();
    sprite->setSpeed(1);
    // The slow run serves for both spinning up and running down. When it ends, onAnimationEnd
    // looks at `active` to choose between the fast loop and rest.
    sprite->restart("run_slow_" + std::to_string(stage));
    chips->setEmitting(false);
}
void Chainsaw::onAnimationEnd() {
    if (sprite->animation().starts_with("run_slow"))
        sprite->play((active ? "run_" : "idle_") + std::to_string(stage));
}

void Chainsaw::physicsStep(double dt) {
    SecondaryWeapon::physicsStep(dt);
    if (!active) raise(LOWERED_Y, 3 * dt);
}
void Chainsaw::raise(double height, double share) {
    // Covers a share of the remaining way, so the blade slows down as it arrives. The limit of 1
    // keeps a long step from overshooting.
    sprite->setPosition({0, lerp(sprite->position().y, height, std::min(share, 1.0))});
}

// ---- battle ----

std::vector<Hittable*> Chainsaw::inside(const Area& area) const {
    std::vector<Hittable*> found;
    for (auto each : area.areas())
        if (auto monster = foeOf(teamId, each)) found.push_back(monster);
    return found;
}

void Chainsaw::fight(double dt) {
    if ((cooldown -= dt) > 0) return;
    auto caught = inside(*teeth);
    bool isNear = !caught.empty() || !inside(*feeler).empty();
    // The exchange stores the new value and compares it with the old one, so the peers hear of
    // changes and not of every step.
    if (Network->isServer() && std::exchange(isHeld, isNear) != isNear) child<StateSynchronizer>()->changed();
    if (!caught.empty()) return saw(caught, dt);
    sprite->setSpeed(1);
    sprite->offset = PICTURE_OFFSET;
    chips->setEmitting(false);
    // `isHeld` keeps a peer's copy waiting even if its own feeler finds nothing.
    if (isNear || isHeld) return raise(RAISED_Y, 2 * dt); // the blade waits for monsters that are near
    child<Sound>("FireSound")->stopIfPlaying();
    // The blade has to be nearly down before the saw moves on. The margin is needed because raise
    // comes ever closer to the height without quite reaching it.
    if (sprite->position().y < LOWERED_Y - 0.2) return raise(LOWERED_Y, 2 * dt);
    patrol(dt);
}

void Chainsaw::patrol(double dt) {
    double speed = Data->ofOr(teamId, ".chainsaw.speed", 0).real();
    double end = goesRight ? maxProgress : minProgress, way = end - pathProbe->share();
    pathProbe->moveBy(clamp(way, -speed * dt, speed * dt));
    child<Sound>("MoveSound")->startIfNotPlaying();
    // Within one step of the end, the move above has arrived there. Other peers then wait at the
    // end, as their way is 0, until the host's new direction comes.
    if (std::abs(way) > speed * dt || !Network->isServer()) return;
    changeDirection();
    child<StateSynchronizer>()->changed();
}
void Chainsaw::changeDirection() {
    goesRight = !goesRight;
    cooldown = TURN_SECONDS;
    child<Sound>("TurnSound")->startSound();
}

void Chainsaw::saw(const std::vector<Hittable*>& caught, double dt) {
    // True at the first step of a cut. fight stops this sound once no monster is near, so a short
    // gap between two monsters does not start it again.
    if (auto cutting = child<Sound>("FireSound"); !cutting->shouldPlay) {
        cutting->startSound();
        child<Sound>("ActivateSound")->startSound(); // the saw begins to cut
    }
    sprite->setSpeed(2);
    chips->setEmitting(true);
    chips->setRotation(pathProbe->share() <= 0.5 ? -CHIP_LEAN_RADIANS : CHIP_LEAN_RADIANS);
    auto& dice = Program::current->random;
    Vec2 blade = sprite->globalPosition(), middle;
    if (dice.chance(BLADES[stage - 1].chunks)) {
        // The slime belongs to the world around the kolv and not to the saw, so it does not move
        // along with it.
        auto world = ancestor<Kolv>()->parent();
        SlimeBurst{.slowest = 80, .fastest = 240}.at(world,
                                                     world->as2D() ? world->as2D()->toLocal(blade) : blade);
    }
    // About ten shakes a second, whatever the length of a step.
    if (dice.chance(SHAKES_PER_SECOND * dt))
        sprite->offset = PICTURE_OFFSET + Vec2(dice.whole(-1, 1), dice.whole(-1, 1));
    double damage = Data->ofOr(teamId, ".chainsaw.damage", 0).real();
    for (auto monster : caught) {
        // Adds up to the average of the centres. fight calls this with at least one monster, so
        // the division is sound.
        middle += monster->getCenter() / double(caught.size());
        if (Network->isServer()) monster->hit(techId, damage * dt, 0.3 * std::sqrt(damage));
    }
    // The saw creeps toward the point of the rail that faces the monsters, but does not leave its
    // own part, where a second saw may be at work.
    double goal = clamp(pathProbe->shareFacing(middle), minProgress, maxProgress);
    pathProbe->moveTo(lerp(pathProbe->share(), goal, dt));
}

void Chainsaw::keep(SaveRecord& save) {
    SecondaryWeapon::keep(save);
    bool before = goesRight;
    save("goesRight", goesRight).forPeers(cooldown).forPeers(isHeld);
    // Peers learn of a turn here and not through changeDirection, so they play its sound now.
    if (save.isReading() && save.isForPeers() && goesRight != before && active)
        child<Sound>("TurnSound")->startSound();
}

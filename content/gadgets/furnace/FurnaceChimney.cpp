/*
 * Follows the two burning properties of the team and turns them into flames, sparks, sounds and
 * smoke. `setBurning` switches one fuel, then `updateEmission` counts the visible flames, so the
 * flames' visibility is the state that both rely on. `frame` only adds flicker and wind.
 */
#include "content/gadgets/furnace/FurnaceChimney.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(FurnaceChimney, c) {}

namespace {
// These, like the names passed in `onReady`, are the beginnings of child names, as in IronFlame,
// IronSparks and IronLoop.
constexpr const char* FLAMES[] = {"Iron", "Water"};
constexpr double FLICKER_CHANCE = 0.2; // in each frame, for each flame and direction
} // namespace

void FurnaceChimney::onReady() {
    Style->init(this);
    smoke = child<Particles>("Smoke");
    smoke->share = DEFAULT_EMISSION;
    child<Sound>("SmokeSound")->startSound();
    Data->follow(this, teamId + ".furnace.isburningiron", &FurnaceChimney::setBurning, "Iron");
    Data->follow(this, teamId + ".furnace.isburningwater", &FurnaceChimney::setBurning, "Water");
}

void FurnaceChimney::setBurning(std::string fuel, bool burns) {
    auto flame = child<AnimatedSprite>(fuel + "Flame");
    // A repeated value must not restart the flame's growth.
    if (flame->isVisible() == burns) return;
    flame->setVisible(burns);
    child<Particles>(fuel + "Sparks")->setEmitting(burns);
    auto loop = child<Sound>(fuel + "Loop");
    burns ? loop->startIfNotPlaying() : loop->stopIfPlaying();
    if (burns) {
        flame->setScale({});
        tween().wait(0.3).to(flame, "scale", Vec2::ONE, 0.2).ease(Easing::Quad);
    }
    updateEmission();
}

void FurnaceChimney::updateEmission() {
    double emission = DEFAULT_EMISSION;
    // The smoke's share is 0.2 when cold, 0.6 with one fuel and 1 with both.
    for (auto fuel : FLAMES)
        if (child<Node2D>(std::string(fuel) + "Flame")->isVisible()) emission += 0.4;
    smoke->share = emission;
    bool wasIdle = prevEmission == DEFAULT_EMISSION, isIdle = emission == DEFAULT_EMISSION;
    prevEmission = emission;
    auto pipe = child<AnimatedSprite>("Back");
    pipe->setSpeed(emission < 1 ? 1 : 1.5);
    // A second fuel changes smoke and speed only. The sounds and the pipe's animation switch when
    // the first flame appears and when the last one goes.
    if (wasIdle == isIdle) return;
    child<Sound>(isIdle ? "ExtinguishSound" : "IgniteSound")->startSound();
    isIdle ? pipe->pause() : pipe->play();
}

void FurnaceChimney::frame(double dt) {
    time += dt;
    Random& dice = Program::current->random;
    for (auto fuel : FLAMES) {
        auto flame = child<AnimatedSprite>(std::string(fuel) + "Flame");
        if (dice.chance(FLICKER_CHANCE)) flame->offset.x = float(dice.whole(0, 1));
        if (dice.chance(FLICKER_CHANCE)) flame->offset.y = float(dice.whole(0, 1));
    }
    smoke->settings.own().gravity.x = float(50 * windDir.at(time) + 25 * windDir2.at(time * 2));
}

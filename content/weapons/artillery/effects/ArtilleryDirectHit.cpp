/*
 * Runs the effect as a coroutine: two slashes at once, a third after 0.05 s, flames with smoke and
 * sparks after 0.1 s, and after 3 s in total the node frees itself.
 */
#include "content/weapons/artillery/effects/ArtilleryDirectHit.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "systems/style/Style.h"

REGISTER(ArtilleryDirectHit, c) {}

Task ArtilleryDirectHit::strike() {
    Style->init(this);
    auto play = [this](std::string_view name) {
        auto sprite = child<AnimatedSprite>(name);
        sprite->show();
        sprite->restart();
        sprite->finished.connect(sprite, [sprite] { sprite->hide(); });
    };
    play("Slash1"), play("Slash2");
    co_await seconds(0.05);
    play("Slash3");
    co_await seconds(0.05);
    play("Flames");
    child<Particles>("Smoke")->restart();
    child<Particles>("Sparks")->restart();
    co_await seconds(2.9);
    free();
}

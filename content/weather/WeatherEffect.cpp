/*
 * Shows one kind of weather in one background and ends it again. startWeather moves the child
 * "Far" to a slot of its own, so from then on two separate nodes have to be seeded, faded and
 * freed together. setSeed fixes the random speeds of the sheets and the gusts; frame thins out the
 * particles between gusts. stop lets both parts fade and then free themselves.
 */
#include "content/weather/WeatherEffect.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/math/Random.h"
#include "engine/render/Particles.h"
#include "engine/scene/Tween.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"
#include <cmath>

REGISTER(WeatherEffect, c) {
    using W = WeatherEffect;
    c.field("farSlot", &W::farSlot)
        .field("fadeIn", &W::fadeIn)
        .field("fadeOut", &W::fadeOut)
        .field("gusts", &W::gusts);
}
REGISTER(WeatherSheet, c) { c.field("speeds", &WeatherSheet::speeds).field("turns", &WeatherSheet::turns); }
REGISTER(Tornado, c) {}

namespace {
constexpr double REDUCED_SHARE = 0.5; // of all particles, if the player has chosen fewer

// Starts at the present opacity, so a fade-out during the fade-in doesn't jump.
void fade(Node2D& node, double to, double seconds) {
    node.tween().feed(node.opacity(), to, seconds, [&node](double opacity) { node.setOpacity(opacity); });
}
template <class T> void eachBelow(Node* node, auto visit) {
    if (auto found = as<T>(node)) visit(*found);
    for (auto& child : node->children()) eachBelow<T>(child.get(), visit);
}
} // namespace

void WeatherEffect::setSeed(uint32_t seed) {
    wind = {.seed = seed, .frequency = 0.25};
    // Before startWeather, "Far" is still a child and is reached through this node, while far is
    // empty. Afterwards it needs its own pass.
    for (Node* part : {as<Node>(this), as<Node>(far.get())}) {
        Random dice(seed);
        if (part) eachBelow<WeatherSheet>(part, [&](auto& sheet) { sheet.choose(dice); });
    }
}

void WeatherEffect::startWeather(ParallaxBG& background, const std::string& slots) {
    Style->init(this);
    if (Options->reducedParticles)
        eachBelow<Particles>(this, [](auto& particles) { particles.share = REDUCED_SHARE; });
    std::vector<Node2D*> parts{this};
    if (far = child<Node2D>("Far"); far) {
        // A detached part no longer ends with this node, so it has to be either placed in the
        // background or freed here.
        far->detach();
        if (background.hasWeatherSlot(slots + farSlot)) {
            background.addWeatherEffectUnderSlot(far, slots + farSlot);
            parts.push_back(far);
        } else
            far->free();
    }
    for (Node2D* part : parts) {
        part->setOpacity(0);
        fade(*part, 1, fadeIn);
    }
}

void WeatherEffect::stop() {
    for (Node2D* part : {as<Node2D>(this), far.get()})
        if (part) {
            // No new particles appear during the fade, while those already there can finish.
            eachBelow<Particles>(part, [](auto& particles) { particles.setEmitting(false); });
            fade(*part, 0, fadeOut);
            part->after(fadeOut, [part] { part->free(); });
        }
}

void WeatherEffect::frame(double dt) {
    if (gusts == 0) return;
    time += dt;
    // This share replaces the one set in startWeather, so the player's choice has to be applied
    // again.
    double most = Options->reducedParticles ? REDUCED_SHARE : 1;
    // With gusts at 0.6, a wind value of -1 gives the full share and 1 leaves 0.4 of it.
    if (auto drops = child<Particles>()) drops->share = most * (1 - gusts * (0.5 + 0.5 * wind.at(time)));
}

// ---- moving pictures ----

void WeatherSheet::choose(Random& dice) {
    speed = dice.real(speeds.x, speeds.y);
    // The second number is drawn only for sheets that may turn, so changing turns also changes the
    // speeds of the sheets after it.
    if (turns && dice.chance(0.5)) speed = -speed;
}
void WeatherSheet::frame(double dt) {
    // The picture repeats, so wrapping at its width can't be seen and keeps the number small.
    scroll.x = std::fmod(scroll.x - speed * dt, double(texture()->size().x));
}

void Tornado::frame(double dt) {
    time += dt;
    // A slow swing of 160 pixels to either side takes about 57 seconds; the two quick small waves
    // make it tremble. x is set anew each time, so only the height comes from the scene.
    setPosition(
        {160 * std::sin(time / 9) + 3 * std::sin(time * 3.4) + 2 * std::sin(time * 7.7), position().y});
}

/*
 * Once the data reports a win, a visible rocket plays start, then launch with its sound, then fly,
 * while a tween lifts it out of view. The end or loop of an animation calls goOn, which picks the
 * next step by the current name.
 */
#include "content/kolv/kolv1/RocketKolv1.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"

REGISTER(RocketKolv1, c) {}

namespace {
constexpr double RISE_HEIGHT = 500, RISE_SECONDS = 3;
}

void RocketKolv1::onBuilt() {
    finished.connect(this, &RocketKolv1::goOn);
    looped.connect(this, &RocketKolv1::goOn);
}
void RocketKolv1::onReady() { Data->listen(this, "game.over"); }
void RocketKolv1::propertyChanged(const std::string&, const Value&, const Value& now) {
    if (now == "won" && isVisibleInTree()) start(); // not if the Kolv is in ruins
}

void RocketKolv1::goOn() {
    if (animation() == "start") {
        child<Sound>("Launch")->startSound();
        return play("launch");
    }
    // Loops of fly end here, so the climb begins just once.
    if (animation() != "launch") return;
    play("fly");
    tween().to(this, "position:y", position().y - RISE_HEIGHT, RISE_SECONDS).ease(Easing::Quad, Way::In);
}

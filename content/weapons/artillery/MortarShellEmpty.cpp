/*
 * Gives an empty shell a random spin and its initial impulse, then lets it fade out in one of two
 * ways: the removal timer runs out, or the shell has touched things too often. Both lead through
 * startFading, whose flag starts the fade timer just once. That timer's end runs the tween that
 * frees the node.
 */
#include "content/weapons/artillery/MortarShellEmpty.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Timer.h"
#include "engine/scene/Tween.h"

REGISTER(MortarShellEmpty, c) {
    c.field("styleColor", &MortarShellEmpty::styleColor).field("maxBounces", &MortarShellEmpty::maxBounces);
}

void MortarShellEmpty::onBuilt() {
    join("customStyle");
    sprite = child<AnimatedSprite>("Sprite");
    fadeTimer = child<Timer>("FadeTimer");
    touched.connect(this, &MortarShellEmpty::bounced);
    child<Timer>("RemovalTimer")->timeout.connect(this, &MortarShellEmpty::startFading);
    fadeTimer->timeout.connect(this, &MortarShellEmpty::fade);
}

void MortarShellEmpty::onReady() {
    Random& dice = Program::current->random;
    double spin = dice.real(70, 180);
    torqueImpulse(dice.chance(0.5) ? spin : -spin);
    Style->init(this);
    sprite->play("rotate");
    impulse(initialImpulse);
}
void MortarShellEmpty::updateStyleColor() { sprite->setSelfTint(Style->mapColor(styleColor).lightened(0.4)); }

void MortarShellEmpty::bounced() {
    sprite->setSpeed(std::max(0.0, sprite->speed() - 0.15));
    // With maxBounces 10, the eleventh contact is the first that gets past this line and freezes
    // the shell.
    if (++bounces <= maxBounces) return;
    later([this] { setFrozen(true); });
    startFading();
}
void MortarShellEmpty::startFading() {
    if (!std::exchange(fadeoutStarted, true)) fadeTimer->start();
}
void MortarShellEmpty::fade() {
    tween().to(this, "opacity", 0, 1).ease(Easing::Sine, Way::In).call([this] { free(); });
}

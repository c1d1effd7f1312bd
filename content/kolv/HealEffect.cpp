/*
 * Moves the flash's `t` from 0 to 1, waits and hides the light; a new start replaces a running
 * one.
 */
#include "content/kolv/HealEffect.h"
#include "engine/scene/Tween.h"

REGISTER(HealEffect, c) {}

void HealEffect::start() {
    if (running) running->kill();
    show();
    running = &tween()
                   .fromTo(child("Flash"), "t", 0, 1, 2.5)
                   .ease(Easing::Circular, Way::Out)
                   .wait(2.5)
                   .call([this] { hide(); });
}

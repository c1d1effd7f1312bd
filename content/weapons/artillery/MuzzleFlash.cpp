/*
 * Plays a flash as one tween that grows the node from nothing and shrinks it again. With
 * autoStartAndDelete it plays on entering the scene and then frees itself; otherwise it stays
 * hidden until reset plays it.
 */
#include "content/weapons/artillery/MuzzleFlash.h"
#include "systems/style/Style.h"

REGISTER(MuzzleFlash, c) { c.field("auto_start_and_delete", &MuzzleFlash::autoStartAndDelete); }

namespace {
// The flash disappears before it has fully shrunk.
constexpr double GROWTH_SECONDS = 0.03, SHRINKING_SECONDS = 0.35, VISIBLE_SECONDS = 0.08;
} // namespace

void MuzzleFlash::onEnter() {
    ownRotation = rotation();
    // The tween overwrites the scale, so flashes start from this stored one and their random
    // factors don't add up.
    ownScale = scale();
    Style->init(this);
    autoStartAndDelete ? flash() : hide();
}

void MuzzleFlash::reset(Vec2 position) {
    setPosition(position);
    setRotation(ownRotation);
    flash();
}

void MuzzleFlash::flash() {
    Random& dice = Program::current->random;
    double wide = dice.real(1.1, 1.4), high = dice.real(1.1, 1.4);
    // A tween left running would hide the node in the middle of the new flash.
    if (running) running->kill();
    show();
    running = &tween()
                   .fromTo(this, "scale", Vec2(), ownScale * Vec2(wide, high), GROWTH_SECONDS)
                   .ease(Easing::Expo, Way::Out)
                   .to(this, "scale", Vec2(), SHRINKING_SECONDS)
                   .ease(Easing::Quint, Way::Out)
                   .withIt()
                   .call([this] { autoStartAndDelete ? free() : hide(); })
                   .delay(VISIBLE_SECONDS - GROWTH_SECONDS);
}

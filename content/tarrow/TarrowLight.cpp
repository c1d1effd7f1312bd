#include "content/tarrow/TarrowLight.h"
#include "content/shared/LightLineOfSight.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Tween.h"

REGISTER(TarrowLight, c) { c.field("big_light", &TarrowLight::bigLight); }

static constexpr double LARGEST_SIZE = 1.05; // the lamp's size flickers between 1 and this factor

void TarrowLight::onBuilt() {
    tarrow = ancestor<Tarrow>();
    shine(false);
}

void TarrowLight::shine(bool on) {
    // Does nothing without a change, as other code may have switched `bigLight` in the meantime.
    if (isVisible() == on) return;
    setVisible(on);
    if (bigLight) bigLight->setLightActive(on);
}

void TarrowLight::kill() {
    shine(false);
    setStepping(false);
}

double TarrowLight::flickerValue() const { return clamp(remap(scale().x, 1, LARGEST_SIZE, -1, 1), -1, 1); }

void TarrowLight::physicsStep(double) {
    shine(!tarrow->killed && tarrow->globalPosition().y > 0);
    if (flicker || tarrow->disabled) return; // a teleporter that holds the Tarrow sets the lamp's size
    double size = Program::current->random.real(1, LARGEST_SIZE);
    flicker = &tween().to(this, "scale", Vec2(size, size), 0.08).ease(Easing::Cubic);
}

/*
 * Lets one particle emitter race along the hull so that its trail looks like sparks everywhere.
 * Two values of the team steer it independently: the purchase shows the node, and the wave
 * switches the emission. Sparks are therefore seen only when both hold, whichever changes first.
 * Each frame moves the emitter, even while it is hidden.
 */
#include "content/supplements/electrified_surface/ElectrifiedSurfaceSupplement.h"
#include "content/kolv/Kolv.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"

REGISTER(ElectrifiedSurfaceSupplement, c) {}

namespace {
constexpr double FIRST_SHARE = 0.05, LAST_SHARE = 0.97; // the part of the hull over which sparks run
constexpr double SWEEP_MILLISECONDS = 100;              // so fast that sparks seem to be everywhere
constexpr Vec2 ABOVE_SHELL{0, -10};
} // namespace

void ElectrifiedSurfaceSupplement::onBuilt() {
    sparks = child<Particles>("ElectrifiedSurfaceParticles");
    sparks->setEmitting(false);
}

void ElectrifiedSurfaceSupplement::onReady() {
    kolv = ancestor<Kolv>();
    // Without a team there are no values to follow, so the emitter stays off, as `onBuilt` left
    // it.
    if (!kolv || kolv->teamId.empty()) return;
    teamId = kolv->teamId;
    hide();
    setFraming(false);
    Data->follow(this, teamId + ".kolv.electrifiedsurface", &ElectrifiedSurfaceSupplement::showIf);
    Data->follow(this, teamId + ".monsters.wavepresent", &ElectrifiedSurfaceSupplement::setActive);
}

void ElectrifiedSurfaceSupplement::showIf(bool isBought) {
    if (!isBought) return; // once bought, it stays for the rest of the run
    show();
    setFraming(true);
}
void ElectrifiedSurfaceSupplement::setActive(bool isWavePresent) {
    sparks->setEmitting(active = isWavePresent);
}

void ElectrifiedSurfaceSupplement::frame(double) {
    if (!kolv) return;
    double time = double(Program::current->milliseconds()) / SWEEP_MILLISECONDS;
    // One sweep takes 92 milliseconds and then jumps back to the start. At 250 milliseconds,
    // `time` is 2.5, the remainder 0.66, and the place 0.71 of the outline.
    auto [place, angle] = kolv->getCupolaPosition(FIRST_SHARE + std::fmod(time, LAST_SHARE - FIRST_SHARE));
    // Turning the offset with the hull keeps the sparks 10 pixels off its surface on slopes too.
    sparks->setGlobalPosition(place + ABOVE_SHELL.rotated(angle));
    sparks->setRotation(angle);
}

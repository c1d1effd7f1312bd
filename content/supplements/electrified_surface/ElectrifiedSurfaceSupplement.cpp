#include "content/supplements/electrified_surface/ElectrifiedSurfaceSupplement.h"
#include "content/kolv/Kolv.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"

REGISTER(ElectrifiedSurfaceSupplement, c) {}

namespace {
constexpr double FIRST = 0.05, LAST = 0.97; // of the way over the shell
constexpr double SWEEP = 100;               // milliseconds for the whole way: one sees sparks everywhere
constexpr Vec2 ABOVE{0, -10};
} // namespace

void ElectrifiedSurfaceSupplement::onBuilt() {
    sparks = child<Particles>("ElectrifiedSurfaceParticles");
    sparks->setEmitting(false);
}

void ElectrifiedSurfaceSupplement::onReady() {
    kolv = ancestor<Kolv>();
    if (!kolv || kolv->teamId.empty()) return;
    teamId = kolv->teamId;
    hide();
    setFraming(false);
    Data->follow(this, teamId + ".kolv.electrifiedsurface", &ElectrifiedSurfaceSupplement::showIf);
    Data->follow(this, teamId + ".monsters.wavepresent", &ElectrifiedSurfaceSupplement::setActive);
}

void ElectrifiedSurfaceSupplement::showIf(bool isBought) {
    if (!isBought) return; // for good
    show();
    setFraming(true);
}
void ElectrifiedSurfaceSupplement::setActive(bool isWavePresent) {
    sparks->setEmitting(active = isWavePresent);
}

void ElectrifiedSurfaceSupplement::frame(double) {
    if (!kolv) return;
    double time = double(Program::current->milliseconds()) / SWEEP;
    auto [place, angle] = kolv->getCupolaPosition(FIRST + std::fmod(time, LAST - FIRST));
    sparks->setGlobalPosition(place + ABOVE.rotated(angle));
    sparks->setRotation(angle);
}

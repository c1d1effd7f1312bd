#include "content/supplements/electrified_surface/ElectrifiedSurfaceSupplement.h"
#include "content/kolv/Kolv.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"

REGISTER(ElectrifiedSurfaceSupplement, c) {}

namespace {
constexpr std::string_view BOUGHT = ".kolv.electrifiedsurface", WAVE = ".monsters.wavepresent";
constexpr double FIRST = 0.05, LAST = 0.97; // of the way over the shell
constexpr double SWEEP = 100;               // milliseconds for the whole way: one sees sparks everywhere
constexpr Vec2 ABOVE{0, -10};
} // namespace

void ElectrifiedSurfaceSupplement::onBuilt() {
    sparks = child<Particles>("ElectrifiedSurfaceParticles");
    sparks->setEmitting(false);
}

void ElectrifiedSurfaceSupplement::init(const std::string& team) {
    teamId = team;
    hide();
    setFraming(false);
    for (auto key : {BOUGHT, WAVE}) Data->listen(this, teamId + std::string(key), true);
}

void ElectrifiedSurfaceSupplement::propertyChanged(const std::string& key, const Value&,
                                                   const Value& newValue) {
    bool on = newValue.as<bool>();
    if (key.ends_with(WAVE))
        sparks->setEmitting(active = on);
    else if (on) { // bought for good
        show();
        setFraming(true);
    }
}

void ElectrifiedSurfaceSupplement::frame(double) {
    auto kolv = as<Kolv>(parent());
    if (!kolv) return;
    double time = double(Program::current->milliseconds()) / SWEEP;
    auto [place, angle] = kolv->getCupolaPosition(FIRST + std::fmod(time, LAST - FIRST));
    sparks->setGlobalPosition(place + ABOVE.rotated(angle));
    sparks->setRotation(angle);
}

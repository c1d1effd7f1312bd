/*
 * Emits the cases of several guns from one particle system, with one spot for each gun. When the
 * number of guns changes, share goes to 1 for a short burst, and frame() then lowers it to a
 * steady value.
 */
#include "content/weapons/artillery/flakgunparticles/FlakGunParticles.h"

REGISTER(FlakGunParticles, c) { c.field("styleColor", &FlakGunParticles::styleColor); }

namespace {
constexpr double FIRST_BURST_SECONDS = 0.03;
}

void FlakGunParticles::onReady() {
    setEmitting(false);
    join("customStyle");
    settings.own().shape = ParticleSettings::Shape::Spots;
    settings.own().spots = {{{}, {1, 0}, Colour::WHITE}};
    Style->init(this);
}
void FlakGunParticles::updateStyleColor() {
    settings.own().colour = Style->mapColor(styleColor).lightened(0.4);
}

void FlakGunParticles::updateWeaponParticles(double reloadSpeed, const std::vector<Gun>& guns) {
    size_t before = std::exchange(count, guns.size());
    if (guns.empty()) return setEmitting(false);
    if (count != before) {
        share = 1;
        untilSteady = FIRST_BURST_SECONDS;
        if (!isEmitting()) setEmitting(true);
    }
    lastReload = reloadSpeed;
    auto& spots = settings.own().spots;
    spots.resize(count);
    for (size_t i = 0; i < count; ++i) {
        Vec2 way = -guns[i].normal.normalized();
        // A zero normal has no direction, so the cases then fly to the right.
        spots[i] = {toLocal(guns[i].position), way == Vec2() ? Vec2::RIGHT : way, Colour::WHITE};
    }
}

void FlakGunParticles::frame(double dt) {
    if (untilSteady <= 0 || (untilSteady -= dt) > 0) return;
    // Two guns with a reload time of 0.05 give 0.25 * 2 = 0.5; at 0.17 they give 0.25.
    share = clamp(remap(lastReload, 0.05, 0.17, 0.25, 0.125) * double(count), 0, 1);
}

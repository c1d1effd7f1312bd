/*
 * Sets a volume and a low-pass filter on the World bus of both teams in each frame, from where the
 * local Tarrows are. frame calls updateBus for a team, which finds its deepest Tarrow, has the
 * curve turn that depth into a share, and hands the results to muffle. A team without a local
 * Tarrow gets the clear sound.
 */
#include "systems/audio/EffectHandler.h"
#include "engine/audio/Mixer.h"
#include "game/Tarrows.h"

REGISTER(EffectHandler, c) { c.field("minimumWorldVolume", &EffectHandler::minimumWorldVolume); }
REGISTER(CurveAttenuation, c) { c.field("length", &CurveAttenuation::length); }

namespace {
constexpr double SURFACE_CUTOFF_HERTZ = 4000, DEEPEST_CUTOFF_HERTZ = 200; // higher sounds are filtered out

void muffle(std::string_view team, bool on, double volume, double cutoff) {
    int bus = mixer().busNumber(team == "team2" ? "World-team2" : "World");
    mixer().effect(bus, 0).volume = volume;
    Effect& lowPass = mixer().effect(bus, 1);
    lowPass.on = on, lowPass.cutoff = cutoff;
}
} // namespace

void EffectHandler::onBuilt() { mineAttenuation = child<CurveAttenuation>("MineAttenuation"); }

// Switches the filter off, as the next stage uses the same buses.
void EffectHandler::onLeave() {
    for (auto team : {"team1", "team2"}) muffle(team, false, 0, SURFACE_CUTOFF_HERTZ);
}
void EffectHandler::frame(double) {
    for (auto team : {"team1", "team2"}) updateBus(team);
}

void EffectHandler::updateBus(std::string_view updateForTeam) {
    bool allBelow = false;
    double depth = 0;
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        if (tarrow->teamId != updateForTeam) continue;
        if (tarrow->isInsideKolv) return muffle(updateForTeam, false, worldVolume, SURFACE_CUTOFF_HERTZ);
        allBelow = true;
        depth = std::max(depth, double(tarrow->globalPosition().y));
    }
    double share = allBelow ? mineAttenuation->attenuate(depth) : 0;
    // A share of 0.5 with the default volumes gives -15 decibels and 4000 - 0.5 * 3800 = 2100
    // hertz.
    muffle(updateForTeam, allBelow, worldVolume + share * minimumWorldVolume,
           SURFACE_CUTOFF_HERTZ + share * (DEEPEST_CUTOFF_HERTZ - SURFACE_CUTOFF_HERTZ));
}

double CurveAttenuation::attenuate(double val) const {
    auto& points = curve->points();
    if (points.empty()) return 0;
    Vec2 first = points.front().position, last = points.back().position;
    // Scales the depth to the curve's own x: with a length of 400, a depth of 200 is looked up at
    // half of last.x.
    return (curve->at(val * last.x / length).y - first.y) / last.y;
}

/*
 * Keeps a list of ore that is carried, pulled or bundled, each piece with the seconds its halo has
 * left, and draws the halos from it. physicsStep() first lets every entry run down and then renews
 * those whose CarryInfluence still exists. Ore that has lost its influence therefore fades out
 * instead of losing its halo at once.
 */
#include "content/tarrow/tarrow2/BundleResourceTracker.h"
#include "content/map/Map.h"
#include "content/shared/CarryInfluence.h"
#include "content/shared/Carryable.h"
#include "engine/math/Easing.h"
#include "engine/render/Canvas.h"
#include "game/Level.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(BundleResourceTracker, c) {}

namespace {
constexpr double HALO_FADE_SECONDS = 4;
constexpr double HALO_RADIUS = 10, RIM_WIDTH = 1.5;
constexpr Vec2i RIM_COLOUR{13, 0}, INSIDE_COLOUR{10, 0};
} // namespace

void BundleResourceTracker::ensure() {
    Map* map = Level->map;
    if (!map || !map->dropSystem || map->child<BundleResourceTracker>()) return;
    map->insert(map->dropSystem->index(), make<BundleResourceTracker>())->setName("BundleResourceTracker");
}

void BundleResourceTracker::physicsStep(double dt) {
    for (auto& each : tracked) each.strength -= dt; // set again below while the ore is pulled or bundled
    tree().each<CarryInfluence>("carry_influence", [this](CarryInfluence& influence) {
        Carryable* carryable = influence.getCarryable();
        auto known = std::ranges::find(tracked, carryable, [](auto& each) { return each.carryable.get(); });
        if (known == tracked.end()) known = tracked.insert(known, {.carryable = carryable});
        // Brings three cases to the same scale. Carried ore gets 1 of 4 seconds, so a small halo.
        // For pulled ore a strength of 0.5 gives 2 seconds. A bundled piece counts its remaining
        // seconds directly, so its halo shrinks only in the last 4.
        known->strength = carryable->isCarried() ? 1
                          : influence.beingPulled && !influence.isBundled()
                              ? HALO_FADE_SECONDS * influence.strength
                              : influence.strength;
    });
    std::erase_if(tracked, [](auto& each) { return !each.carryable || each.strength <= 0; });
}

// Draws a halo around each piece of ore: first all rims, then all insides, so that halos that overlap have
// one common rim.
void BundleResourceTracker::draw(Canvas& canvas) const {
    for (bool isRim : {true, false}) {
        Colour colour = Style->getColor(isRim ? RIM_COLOUR : INSIDE_COLOUR);
        for (auto& each : tracked) {
            if (!each.carryable || !each.carryable->isVisible()) continue;
            double share = clamp(each.strength / HALO_FADE_SECONDS, 0, 1);
            // The flicker depends on the share and not on the clock, so a halo whose strength
            // stays the same keeps its size.
            double flicker = std::sin(ease(share, 0.8) * TAU * 6) * ease(1 - share, 0.2);
            double radius =
                HALO_RADIUS * (ease(share, 0.25) + 0.1 * flicker) * each.carryable->carryInfluenceSize;
            // For a smaller halo the radius of the inside would be zero or negative.
            if (radius > RIM_WIDTH)
                canvas.circle(toLocal(each.carryable->globalPosition()), isRim ? radius : radius - RIM_WIDTH,
                              colour);
        }
    }
}

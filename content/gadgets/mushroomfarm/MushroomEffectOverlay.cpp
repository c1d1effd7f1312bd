/*
 * Each frame moves the intensity of the sway in a straight line towards the high buff of the
 * view's own player, and hides the overlay at 0.
 */
#include "content/gadgets/mushroomfarm/MushroomEffectOverlay.h"
#include "engine/render/View.h"
#include "systems/data/Data.h"

REGISTER(MushroomEffectOverlay, c) {}

void MushroomEffectOverlay::frame(double dt) {
    std::string playerId = View::of(this).mark("playerId").text();
    setIntensity(Data->ofOr(playerId, ".tarrow.highbuff", 0).real(), dt);
}
void MushroomEffectOverlay::setIntensity(double goal, double dt) {
    if (goal == currentIntensity) return;
    double way = goal - currentIntensity;
    // The last step lands exactly on the goal, so the early return can take effect. From 0 to 2
    // takes two seconds.
    currentIntensity = std::abs(way) <= dt ? goal : currentIntensity + sign(way) * dt;
    ownMaterial().set("intensity", currentIntensity);
    setVisible(currentIntensity > 0);
}

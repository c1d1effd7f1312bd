#include "content/gadgets/mushroomfarm/MushroomEffectOverlay.h"
#include "engine/render/View.h"
#include "systems/data/Data.h"

REGISTER(MushroomEffectOverlay, c) {}

void MushroomEffectOverlay::frame(double dt) {
    std::string playerId = View::of(this).mark("playerId").text();
    set_intensity(Data->ofOr(playerId, ".tarrow.highbuff", 0).real(), dt);
}
void MushroomEffectOverlay::set_intensity(double goal, double dt) {
    if (goal == current_intensity) return;
    double way = goal - current_intensity;
    current_intensity = std::abs(way) <= dt ? goal : current_intensity + sign(way) * dt;
    ownMaterial().set("intensity", current_intensity);
    setVisible(current_intensity > 0);
}

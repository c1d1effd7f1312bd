/*
 * Turns each spot taken from a picture into one particle, starts the dust when the node is ready,
 * and frees the node when the dust has finished.
 */
#include "content/map/decorations/Dissolve.h"
#include "engine/render/Particles.h"
#include "engine/render/Pixels.h"
#include "systems/style/Style.h"

REGISTER(Dissolve, c) {}

void Dissolve::setTexture(const Shared<Texture>& texture, bool flipped, int hframes, int frame) {
    if (!texture) return;
    auto dust = child<Particles>();
    ParticleSettings& settings = dust->settings.own();
    // One frame of the sheet: 96 pixels with 4 frames give 24, so frame 2 starts at 48.
    int width = int(texture->size().x) / std::max(hframes, 1);
    settings.setSpots(pixelsOf(*texture), {frame * width, 0, width, int(texture->size().y)}, flipped);
    for (auto& spot : settings.spots) spot.colour = Style->mapColor(spot.colour);
    dust->amount = int(settings.spots.size());
}

void Dissolve::onReady() {
    auto dust = child<Particles>();
    dust->finished.connect(this, [this] { free(); });
    dust->setEmitting(true);
}

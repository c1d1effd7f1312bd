/*
 * Grows a rope sprite toward a target height, a bit with each frame, and switches its own frame
 * updates off once the height is reached; setting a new target switches them on again.
 */
#include "content/tarrow/tarrow4/goblins/GoblinVine.h"
#include "content/tarrow/tarrow4/goblins/GoblinNavigator.h"
#include "engine/render/Sprite.h"
#include "game/mine/TileCodes.h"
#include "systems/audio/Sound.h"

REGISTER(GoblinVine, c) {}

namespace {
constexpr double GROWTH_SPEED = 120, ROPE_WIDTH = 7, LENGTH_IN_HOLE = 10; // pixels, and pixels a second
constexpr int LONGEST_PICTURE_CELLS = 5;
} // namespace

void GoblinVine::onBuilt() {
    rope = child<Sprite>("Rope");
    setFraming(false);
}

void GoblinVine::extendTo(int cells) {
    double height = cells > 0 ? cells * TILE_SIZE + LENGTH_IN_HOLE : 0;
    // Only growth passes here: after a call with 3 cells, one with 2 changes nothing. Pulling the
    // rope in goes through growTo(), which also takes a smaller height.
    if (height <= targetHeight) return;
    rope->setTexture(Texture::load("content/tarrow/tarrow4/goblins/vine_" +
                                   std::to_string(std::min(cells, LONGEST_PICTURE_CELLS))));
    growTo(height);
    child<Sound>("VineGrowSound")->startSound();
}
void GoblinVine::growTo(double height) {
    targetHeight = height;
    setFraming(true);
}

void GoblinVine::frame(double dt) {
    currentHeight = moveToward(currentHeight, targetHeight, GROWTH_SPEED * dt);
    rope->setVisible(currentHeight > 0);
    rope->regionSize = {ROPE_WIDTH, currentHeight};
    bool standsOnHead = GoblinNavigator::down() < 0;
    rope->flipY = standsOnHead;
    rope->offset.y = standsOnHead ? float(-currentHeight) : 0;
    if (currentHeight == targetHeight) setFraming(false);
}

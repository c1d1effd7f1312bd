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

void GoblinVine::extend_to(int cells) {
    double height = cells > 0 ? cells * TILE_SIZE + LENGTH_IN_HOLE : 0;
    if (height <= target_height) return;
    rope->setTexture(Texture::load("content/tarrow/tarrow4/goblins/vine_" +
                                   std::to_string(std::min(cells, LONGEST_PICTURE_CELLS))));
    grow_to(height);
    child<Sound>("VineGrowSound")->startSound();
}
void GoblinVine::grow_to(double height) {
    target_height = height;
    setFraming(true);
}

void GoblinVine::frame(double dt) {
    current_height = moveToward(current_height, target_height, GROWTH_SPEED * dt);
    rope->setVisible(current_height > 0);
    rope->regionSize = {ROPE_WIDTH, current_height};
    bool standsOnHead = GoblinNavigator::down() < 0;
    rope->flipY = standsOnHead;
    rope->offset.y = standsOnHead ? float(-current_height) : 0;
    if (current_height == target_height) setFraming(false);
}

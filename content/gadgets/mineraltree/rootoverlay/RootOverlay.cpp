#include "content/gadgets/mineraltree/rootoverlay/RootOverlay.h"
#include "content/map/tile/Tile.h"
#include "engine/math/Hash.h"
#include "engine/math/Random.h"
#include "engine/render/Sprite.h"
#include "systems/style/Style.h"

REGISTER(RootOverlay, c) {}

// The cell decides how the root is mirrored, so that it looks the same on all peers and after loading.
void RootOverlay::onReady() {
    Style->init(this);
    auto tile = as<Tile>(parent());
    Random dice(tile ? hashOf(tile->coord) : 0);
    auto sprite = child<Sprite>();
    sprite->flipX = dice.chance(0.5);
    sprite->flipY = dice.chance(0.5);
}

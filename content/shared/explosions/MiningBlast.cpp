/*
 * Sets up a blast once and then lets it run by itself. `bangType` becomes a size from 0 to 4,
 * which picks the pictures, the sound, the reach of the light and the number of chips, so it has
 * to be set before the node is ready. After that the node waits for the ends of the dust and of
 * the sound, in whichever order they come, and the second one frees it.
 */
#include "content/shared/explosions/MiningBlast.h"
#include "content/effects/explosions/ExplosionSprite.h"
#include "content/map/Map.h"
#include "content/map/tile/TileBreak.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(MiningBlast, c) { c.field("bangType", &MiningBlast::bangType); }

namespace {
// The position is the size and the number in the names of the sheets; the text is the ending of
// the sound node's name.
constexpr std::string_view SIZES[] = {"", "Upgrade1", "Upgrade2", "Upgrade3", "Tech"};
constexpr double CHIP_DISTANCE_PER_SIZE = 9;                              // from the middle of the blast
constexpr double SMALLEST_LIGHT_SCALE = 0.7, LIGHT_SCALE_PER_SIZE = 0.25; // at 1 light reaches 64 pixels
} // namespace

void MiningBlast::onReady() {
    auto found = std::ranges::find(SIZES, bangType);
    // An unknown type counts as the smallest size.
    auto size = found == std::end(SIZES) ? 0 : found - SIZES;
    auto dust = child<AnimatedSprite>("Dust"), heart = child<AnimatedSprite>("Heart");
    for (auto [part, name] : {std::pair(dust, "dust"), std::pair(heart, "heart")}) {
        part->setFrames(
            Sheet::load("content/shared/explosions/mining_" + std::string(name) + std::to_string(size)));
        part->restart();
    }
    Style->init(this);
    child<Node2D>("LightNode")
        ->setScale(Vec2::ONE * (SMALLEST_LIGHT_SCALE + LIGHT_SCALE_PER_SIZE * double(size)));
    ExplosionSprite::lightUp(*this);
    // Without a map the blast goes without tint and chips; the rest still runs.
    if (Map* map = Level->map) {
        Vec2i cell = map->getTileCoord(globalPosition());
        dust->setTint(litRock(map->getBiomeColorByCoord(cell)));
        // One chip more than the size, evenly around the circle: size 4 throws five, 72 degrees
        // apart, from 36 pixels out. Size 0 throws one from the very middle.
        for (int i = 0; i <= size; ++i) {
            Vec2 way = Vec2::fromAngle(TAU * double(i) / double(size + 1));
            TileBreakParticles::spawn(*map, cell,
                                      globalPosition() + way * CHIP_DISTANCE_PER_SIZE * double(size), way,
                                      "default", false, true);
        }
    }
    auto bang = child<Sound>("Bang" + std::string(SIZES[size]));
    bang->startSound();
    dust->finished.connect(this, &MiningBlast::finished);
    bang->soundDurationElapsed.connect(this, &MiningBlast::finished);
    InputSystem->shake(200, 0.5, 8, globalPosition());
}

void MiningBlast::finished() {
    // The flash isn't counted, because it has fewer frames than the dust and plays them faster.
    if (--partsLeft == 0) free();
}

/*
 * Throws three kinds of debris from a blow on rock. A `Chips` value describes the throw, and
 * `launch` turns it into one body with a random direction and force; `sparks` and `dirt` then each
 * put their bodies into the world in their own way. `throwSplinters` combines both with a particle
 * effect and scales all amounts by the hardness of the tile.
 */
#include "content/tarrow/Chips.h"
#include "content/map/Map.h"
#include "content/map/tile/TileBreak.h"
#include "content/tarrow/Spark.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/data/Content.h"
#include "systems/options/Options.h"

namespace {
// The new body isn't in the scene yet: the caller has to insert it. Null means that the scene
// couldn't be made, and callers skip that one.
template <class Thrown> Thrown* launch(const Chips& chips, std::string_view scene) {
    auto thrown = makeScene<Thrown>(scene);
    if (!thrown) return nullptr;
    Random& dice = Program::current->random;
    double angle = chips.angle + dice.real(-chips.spread, chips.spread);
    double force = dice.real(chips.weakest, chips.strongest);
    thrown->setPosition(chips.from);
    thrown->impulse(Vec2::fromAngle(angle) * force);
    return thrown;
}
// Multiplies the scale instead of setting it, so that differences in size between chips remain.
void shrink(const Node& thrown, double size) {
    if (auto sprite = thrown.child<Node2D>("Sprite")) sprite->setScale(sprite->scale() * size);
}
} // namespace

void Chips::sparks(const Node2D& thrower, int count) const {
    while (count-- > 0)
        if (auto spark = launch<Spark>(*this, content::TARROW_SPARK)) {
            thrower.parent()->insert(thrower.index(), spark);
            // This follows the insertion because `Spark::onReady` sets its sprite's scale
            // outright.
            shrink(*spark, size);
        }
}

// The colour comes from the cell's biome, not from its tile, and is looked up once for all chunks.
void Chips::dirt(int count, Vec2i cell, const std::string& type) const {
    Colour colour = Level->map->getBiomeColorByCoord(cell);
    while (count-- > 0)
        if (auto chunk = launch<DirtParticle>(*this, content::TILE_DIRT_PARTICLE)) {
            chunk->type = type;
            chunk->setLayerColour(colour);
            chunk->fallInto(*Level->map);
            shrink(*chunk, size);
        }
}

void throwSplinters(const Node2D& thrower, Particles& splinters, Vec2 from, double angle, double hitsNeeded,
                    Vec2i cell, const std::string& type) {
    constexpr double FEWEST_HITS = 1, MOST_HITS = 8;
    // 0 for a tile that breaks at one blow, 1 from eight blows on. At 4.5 blows the share is 0.5,
    // which gives 35 splinters.
    double share = inverseLerp(FEWEST_HITS, MOST_HITS, clamp(hitsNeeded, FEWEST_HITS, MOST_HITS));
    auto amount = [share](double weak, double hard) { return roundHalfAway(lerp(weak, hard, share)); };
    splinters.amount = amount(60, 10);
    splinters.setGlobalPosition(from);
    splinters.setRotation(angle);
    splinters.restart();

    Random& dice = Program::current->random;
    int sparks = amount(20, 3);
    // With reduced particles the softest tile gives 5 sparks instead of at least 20, and the
    // hardest 2.
    sparks = Options->reducedParticles ? clamp(sparks - 1, 2, 5) : sparks + dice.whole(0, 2);
    Chips{from, angle, 0.4, 30, 150}.sparks(thrower, sparks);
    Chips{from, angle, 0.7, 60, 130}.dirt(amount(5, 0) + dice.whole(0, 1), cell, type);
}

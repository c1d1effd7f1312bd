#include "content/map/decorations/OnRevealDecorator.h"
#include "content/map/decorations/BorderDecoration.h"
#include "content/map/decorations/BorderDecorations.h"
#include "game/Level.h"

REGISTER(OnRevealDecorator, c) {}

// On average this many plants are visible at first. Others may appear some waves later.
static constexpr double PLANTS_PER_CELL = 0.75;

// Called when the first cell is revealed. Plants are added later, when the flood fill has ended and all walls
// exist.
void OnRevealDecorator::tileRevealed(Vec2i coord) {
    if (!cells.empty()) later([this, coord] { decorate(coord); });
}
void OnRevealDecorator::decorate(Vec2i coord) {
    if (!isInTree()) return; // the mine has been replaced in the meantime
    size_t count = cells.size();
    auto placed = ancestor<BorderDecorations>()->applyDecoratives(std::exchange(cells, {}));
    double rate = double(count) * PLANTS_PER_CELL / std::max<double>(1, double(placed.size()));
    Random dice{uint64_t(Level->levelSeed) + hashOf(coord)};
    for (auto plant : placed)
        if (dice.real() < rate) plant->makeVisible();
}

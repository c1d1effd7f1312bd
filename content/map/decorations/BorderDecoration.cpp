#include "content/map/decorations/BorderDecoration.h"
#include "content/map/decorations/Dissolve.h"
#include "engine/scene/Scene.h"
#include <cmath>

REGISTER(BorderDecoration, c) {
    c.field("randomFlipH", &BorderDecoration::randomFlipH)
        .field("randX", &BorderDecoration::randX)
        .field("randY", &BorderDecoration::randY);
}

namespace {
constexpr double FIRST_VISIBILITY = 0.3, FULL_VISIBILITY = 1.2, GROWTH_PER_WAVE = 0.125;
constexpr double MOST_NEEDED_VISIBILITY = 1.3; // above FULL_VISIBILITY: some plants never appear
} // namespace

// Chooses the plant's look. All peers draw the same random numbers, so their plants look alike.
void BorderDecoration::init(Random& dice) {
    if (randomFlipH) flipX = dice.real() > 0.5;
    if (randX != Vec2()) offset.x = roundHalfAway(offset.x + randX.x + dice.real() * randX.y);
    if (randY != Vec2()) offset.y = roundHalfAway(offset.y + randY.x + dice.real() * randY.y);
    setFrame(int(dice.whole() % uint32_t(std::max(grid.x, 1))));
    visibleAt = dice.real() * MOST_NEEDED_VISIBILITY;
    hide();
    join("growing_decorations");
    join("decoration"); // for stages without waves, which choose by themselves what is visible
}

void BorderDecoration::flipH() {
    offset.x = -offset.x;
    flipX = !flipX;
}
bool BorderDecoration::isGrown() const {
    return FULL_VISIBILITY - (FULL_VISIBILITY - FIRST_VISIBILITY) * std::pow(1 - GROWTH_PER_WAVE, waves) >
           visibleAt;
}

void BorderDecoration::makeVisible() {
    show();
    quit("growing_decorations");
}

void BorderDecoration::dissolve() {
    free();
    auto dust = texture() && isVisible() ? makeScene<Dissolve>("content/map/decorations/Dissolve") : nullptr;
    if (!dust) return;
    dust->setPosition(position() + offset);
    dust->setRotation(globalRotation());
    dust->setTexture(texture(), flipX, grid.x, shownFrame());
    parent()->add(dust);
}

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
constexpr double FIRST_VISIBILITY = 0.3, FULL_VISIBILITY = 1.2, GROWTH = 0.125;
constexpr double LATEST_GROWTH = 1.3; // above 1, so that some plants never appear by growing alone
} // namespace

// Chooses the plant's look. All peers draw the same random numbers, so their plants look alike.
void BorderDecoration::init(Random& dice) {
    if (randomFlipH) flipX = dice.real() > 0.5;
    if (randX != Vec2()) offset.x = roundHalfAway(offset.x + randX.x + dice.real() * randX.y);
    if (randY != Vec2()) offset.y = roundHalfAway(offset.y + randY.x + dice.real() * randY.y);
    setFrame(int(dice.whole() % uint32_t(std::max(grid.x, 1))));
    visibleAt = dice.real() * LATEST_GROWTH;
    hide();
    join("growing_decorations");
    join("decoration"); // for scenes that exist only briefly, and show all plants of this group at once
}

void BorderDecoration::flipH() {
    offset.x = -offset.x;
    flipX = !flipX;
}
bool BorderDecoration::isGrown() const {
    return FULL_VISIBILITY - (FULL_VISIBILITY - FIRST_VISIBILITY) * std::pow(1 - GROWTH, waves) > visibleAt;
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
    dust->set_texture(texture(), flipX, grid.x, shownFrame());
    parent()->add(dust);
}

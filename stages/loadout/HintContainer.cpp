#include "stages/loadout/HintContainer.h"
#include "engine/ui/Label.h"
#include "stages/loadout/LoadoutChoice.h"

REGISTER(HintContainer, c) {}

void HintContainer::follow(LoadoutChoice* followed, const std::string& hint) {
    choice = followed;
    child<Label>("LabelDesc")->setText(hint);
    hide();
}

void HintContainer::frame(double dt) {
    constexpr double GROWTH_PER_SECOND = 10, LEAST_VISIBLE_SIZE = 0.01, ALMOST_FULL_SIZE = 0.97, OVERLAP = 5;
    if (!choice) return free();
    double glow = choice->isVisibleInTree() ? choice->glow() : 0;
    grown += ((glow >= 1 ? 1 : 0) - grown) * std::min(1.0, GROWTH_PER_SECOND * dt);
    if (glow >= 1 && grown > ALMOST_FULL_SIZE) grown = 1;
    setVisible(glow > 0 && grown > LEAST_VISIBLE_SIZE);
    if (!isVisible()) return;
    setOpacity(glow);
    setScale({grown, grown});
    // the hint grows out of the side of its choice
    Vec2 side = choice->toGlobal({choice->size().x - OVERLAP, choice->size().y / 2});
    setPosition(static_cast<Node2D*>(parent())->toLocal(side) - Vec2(0, size().y / 2));
}

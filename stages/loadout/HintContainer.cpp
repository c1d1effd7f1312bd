#include "stages/loadout/HintContainer.h"
#include "engine/ui/Label.h"
#include "engine/ui/PanelBox.h"
#include "stages/loadout/LoadoutChoice.h"

REGISTER(HintContainer, c) {}

void HintContainer::follow(LoadoutChoice* followed, const std::string& hint) {
    choice = followed;
    slate = child<PanelBox>("Slate");
    slate->child<Label>("LabelDesc")->setText(hint);
    hide();
}

void HintContainer::frame(double dt) {
    constexpr double GROWTH_PER_SECOND = 10, LEAST_VISIBLE_SIZE = 0.01, ALMOST_FULL_SIZE = 0.97;
    if (!choice) return free();
    double glow = choice->isVisibleInTree() ? choice->glow() : 0;
    grown += ((glow >= 1 ? 1 : 0) - grown) * std::min(1.0, GROWTH_PER_SECOND * dt);
    if (glow >= 1 && grown > ALMOST_FULL_SIZE) grown = 1;
    setVisible(grown > LEAST_VISIBLE_SIZE);
    if (!isVisible()) return;
    Vec2 whole(choice->size().x, slate->leastSize(choice->size().x).y);
    setMinSize({0, whole.y * grown});
    slate->setMinSize({whole.x, 0});
    slate->setOpacity(grown);
    slate->setScale({1, grown});
}

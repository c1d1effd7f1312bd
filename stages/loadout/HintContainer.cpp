/*
 * Fades and scales a text in beside its parent panel while that panel glows fully, and out again
 * otherwise.
 */
#include "stages/loadout/HintContainer.h"
#include "engine/ui/Label.h"
#include "engine/ui/PanelBox.h"
#include "stages/loadout/LoadoutChoice.h"

REGISTER(HintContainer, c) {}

void HintContainer::onBuilt() { slate = child<PanelBox>("Slate"); }
void HintContainer::tell(const std::string& hint) { slate->child<Label>("LabelDesc")->setText(hint); }

void HintContainer::frame(double dt) {
    constexpr double GROWTH_PER_SECOND = 10, LEAST_VISIBLE_SIZE = 0.01, ALMOST_FULL_SIZE = 0.97, OVERLAP = 5;
    auto choice = as<LoadoutChoice>(parent());
    bool isWanted = choice->isVisibleInTree() && choice->glow() >= 1;
    grown += ((isWanted ? 1 : 0) - grown) * std::min(1.0, GROWTH_PER_SECOND * dt);
    // Short steps only creep towards 1. This applies only while wanted: otherwise a frame of 0.002
    // s, from 1 to 0.98, would snap back and the text would never fade.
    if (isWanted && grown > ALMOST_FULL_SIZE) grown = 1;
    setVisible(grown > LEAST_VISIBLE_SIZE);
    setPosition({choice->size().x - OVERLAP, choice->size().y / 2});
    slate->setPosition({0, -slate->size().y / 2});
    setOpacity(grown);
    setScale(Vec2::ONE * grown);
}

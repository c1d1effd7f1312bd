/*
 * Two followed values drive numbered nodes: showUpTo("Slot", 2) shows Slot1 and Slot2 and hides
 * Slot3, and more than one use doubles the height passed to resize.
 */
#include "content/gadgets/droneyard/DroneYardHud.h"

REGISTER(DroneYardHud, c) {}

void DroneYardHud::init() {
    Data->follow(this, teamId + ".droneyard.remainingbattleabilityuses", &DroneYardHud::showUpTo, "Charge");
    Data->follow(this, teamId + ".droneyard.battleabilityuses", &DroneYardHud::setUses);
}
void DroneYardHud::showUpTo(std::string part, int count) {
    constexpr int SLOTS = 3;
    for (int i = 1; i <= SLOTS; ++i) descendant<Node2D>(part + std::to_string(i))->setVisible(i <= count);
}
void DroneYardHud::setUses(int uses) {
    showUpTo("Slot", uses);
    resize({2, uses > 1 ? 2.0 : 1.0});
}

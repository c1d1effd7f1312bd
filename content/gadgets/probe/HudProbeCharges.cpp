/*
 * Shows the team's number of charges as slots and the player's remaining ones as filled charges,
 * both through showUpTo(), which finds the nodes by name and number.
 */
#include "content/gadgets/probe/HudProbeCharges.h"

REGISTER(HudProbeCharges, c) {}

static constexpr int HEIGHTS[] = {2, 3, 5, 6}; // in cells of the HUD, for 1 to 4 charges

void HudProbeCharges::init() {
    Data->follow(this, teamId + ".probe.charges", &HudProbeCharges::setSlots);
    Data->follow(this, playerId + ".probe.chargesremaining", &HudProbeCharges::showUpTo, "Charge");
}
void HudProbeCharges::showUpTo(std::string part, int count) {
    for (int i = 1; i <= int(std::size(HEIGHTS)); ++i)
        descendant<Node2D>(part + std::to_string(i))->setVisible(i <= count);
}
void HudProbeCharges::setSlots(int count) {
    showUpTo("Slot", count);
    // Three charges take HEIGHTS[2], which is 5 cells. A count outside 1 to 4 leaves the height as
    // it was.
    if (count >= 1 && count <= int(std::size(HEIGHTS))) resize({elementSize.x, double(HEIGHTS[count - 1])});
}

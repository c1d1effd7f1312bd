/*
 * Draws a player's charges as one frame of a ring. A change of the team's maximum or of the
 * player's own charges runs the same showCharges.
 */
#include "content/gadgets/ressourcepacker/ResourcePackerHud.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"

REGISTER(ResourcePackerHud, c) {}

void ResourcePackerHud::init() {
    Data->follow(this, teamId + ".resourcepacker.charges", &ResourcePackerHud::showCharges);
    Data->follow(this, playerId + ".resourcepacker.chargesremaining", &ResourcePackerHud::showCharges);
}
void ResourcePackerHud::showCharges() {
    auto ring = child<AnimatedSprite>("Ring");
    // There are rings for 2 to 5 charges, so a maximum of 7 is shown as 5.
    int64_t most = clamp(Data->ofOr(teamId, ".resourcepacker.charges", 2).whole(), 2, 5);
    ring->setAnimation(std::to_string(most));
    ring->stop(); // each frame stands for a number of charges
    ring->setFrame(int(clamp(Data->ofOr(playerId, ".resourcepacker.chargesremaining", 0).whole(), 0, most)));
    child<Sound>("ResourcepackerSound")->startSound();
}

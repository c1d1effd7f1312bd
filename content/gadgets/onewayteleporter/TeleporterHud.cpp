/*
 * Turns the two teleporter properties of a player into animations of one sprite: the cooldown
 * picks a single frame, and its end plays a flash that leads to the ready state.
 */
#include "content/gadgets/onewayteleporter/TeleporterHud.h"
#include "content/gadgets/onewayteleporter/OneWayTeleporter.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/audio/Sound.h"

REGISTER(TeleporterHud, c) {}

void TeleporterHud::onBuilt() {
    eye = child<AnimatedSprite>("Eye");
    eye->finished.connect(this, &TeleporterHud::onAnimationEnd);
}
void TeleporterHud::init() {
    Data->follow(this, playerId + ".tarrow.onewayteleporterportalpresent", &TeleporterHud::setPlaced);
    Data->follow(this, playerId + ".tarrow.onewayteleportercooldown", &TeleporterHud::setCooldown);
}

void TeleporterHud::setCooldown(double left, double before) {
    if (left > 0) {
        double most = OneWayTeleporter::restOf(playerId, teamId);
        eye->stop();
        eye->setAnimation("cooldown");
        // With 25 frames, 5 of 20 seconds left give 24 * 0.75, frame 18. A `left` above the usual
        // cooldown counts as the full length and shows frame 0.
        eye->setFrame(int((eye->frameCount() - 1) * clamp(1 - left / std::max(most, left), 0, 1)));
    } else if (before > 0) {
        // `before` keeps a cooldown that was 0 all along from sounding as if it had just ended.
        child<Sound>("ReadySound")->startSound();
        eye->play("cooldown_finished");
    }
}
void TeleporterHud::setPlaced(bool isPlaced) {
    if (isPlaced)
        eye->play("portal_placed");
    else if (eye->animation() == "portal_placed")
        eye->play("ready_to_use");
}
void TeleporterHud::onAnimationEnd() {
    if (eye->animation() == "cooldown_finished") eye->play("ready_to_use");
}

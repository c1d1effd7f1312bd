/*
 * Starts the flash and frees the node when its animation has finished.
 */
#include "content/gadgets/teleporter/TeleportEffect.h"
#include "systems/style/Style.h"

REGISTER(TeleportEffect, c) {}

void TeleportEffect::onReady() {
    Style->init(this);
    finished.connect(this, &TeleportEffect::free);
    restart("default");
}

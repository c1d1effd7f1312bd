/*
 * Ties an eye to its player through a group name, restores that tie from saves, and removes the
 * eye after use.
 */
#include "content/gadgets/onewayteleporter/TeleporterEye.h"
#include "engine/scene/Tween.h"
#include "systems/style/Style.h"

REGISTER(TeleporterEye, c) {}

void TeleporterEye::onReady() { Style->init(this); }

void TeleporterEye::serve(const std::string& player) {
    playerId = player;
    join(groupOf(playerId));
}
void TeleporterEye::onUsed() {
    // Leaving both groups at once keeps the eye from being found or saved while it shrinks.
    quit(groupOf(playerId));
    quit("saveable");
    tween().to(child("Sprite"), "scale", Vec2::ZERO, 1).ease(Easing::Quad, Way::In).call([this] { free(); });
}

void TeleporterEye::keep(SaveRecord& save) {
    save.as("generic", 200)("playerId", playerId);
    // Group membership is not in the record, so it is renewed from the id.
    if (save.isReading()) serve(playerId);
}

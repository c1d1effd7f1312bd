/*
 * Keeps a stage's flags; pausing and the menu react only to changes.
 */
#include "game/stage/Stage.h"
#include "game/Tarrows.h"

REGISTER(Stage, c) { c.field("fadeInTime", &Stage::fadeInTime).field("fadeOutTime", &Stage::fadeOutTime); }

void Stage::beforeEnd() { stageEnding = true; }

void Stage::setPauseMenuOpen(bool open) {
    if (std::exchange(pauseMenuOpen, open) != open) pauseMenuOpenChanged();
}

void Stage::pause() {
    // With several players `paused` stays false, so unpause has no effect either.
    if (!Tarrows->isMultiplayer() && !std::exchange(paused, true)) setStill(true);
}
void Stage::unpause() {
    if (std::exchange(paused, false)) setStill(false);
}

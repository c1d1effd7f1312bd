/*
 * Emits `closePanel` when ui_cancel or escape is pressed, and returns false for other events.
 */
#include "stages/title/TitleInputProcessor.h"

REGISTER(TitleInputProcessor, c) {}

bool TitleInputProcessor::buttonEvent(const InputEvent& event) {
    if (!justPressed(event, "ui_cancel") && !justPressed(event, "escape")) return false;
    closePanel();
    return true;
}

#include "content/pause/PauseInputProcessor.h"
#include "content/pause/PauseMenu.h"
#include "engine/scene/Tween.h"
#include "systems/audio/Audio.h"

REGISTER(PauseInputProcessor, c) {}

void PauseInputProcessor::handleStart() {
    if (menu) menu->focusFirst();
}
void PauseInputProcessor::handleStop() {
    Audio->sound("gui_pause_stop");
    if (!menu) return;
    menu->quit("pauseMenu");
    menu->tween().to(menu.get(), "opacity", 0, 0.3).call([menu = menu] { menu->free(); });
}
bool PauseInputProcessor::buttonEvent(const InputEvent& event) {
    if (!justPressed(event, "ui_cancel") && !justPressed(event, "escape")) return Super::buttonEvent(event);
    if (menu) menu->closed();
    return true;
}

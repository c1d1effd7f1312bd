/*
 * Switches between two phases by the flag done: while it is true, frames add up idle time, and at
 * the limit the popup appears and counts down instead. Input resets the idle time and ends a
 * countdown.
 */
#include "stages/level/AbandonedPopup.h"
#include "content/shared/Overlay.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(AbandonedPopup, c) {}

void AbandonedPopup::onBuilt() { labelTime = descendant<Label>("LabelTime"); }
void AbandonedPopup::onReady() {
    Style->init(this);
    hide();
    input().arrived.connect(this, &AbandonedPopup::hear);
}

void AbandonedPopup::hear(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    // Mouse movement doesn't count, nor does a stick within its dead zone, so a slightly drifting
    // stick can't hold off the countdown.
    bool isTouch = event.kind == Kind::Key || event.kind == Kind::MouseButton ||
                   event.kind == Kind::PadButton ||
                   (event.kind == Kind::PadAxis && std::abs(event.value) >= Options->gamepadStickDeadZone);
    if (!isTouch) return;
    idle = 0;
    fadeOut();
}

void AbandonedPopup::fadeIn() {
    show();
    cooldown = 10.49; // half a second more, so that the first number also shows for a second
    done = false;
    tree().each<Overlay>("level_canvas_overlay", [](Overlay& overlay) { overlay.showOverlay(); });
    Audio->sound("gui_pause_start");
    Audio->muteSounds();
}
void AbandonedPopup::fadeOut() {
    // Runs on each accepted input, so without this check ordinary play would keep sounding the
    // popup's closing and unmuting.
    if (!isVisible()) return;
    hide();
    done = true;
    tree().each<Overlay>("level_canvas_overlay", [](Overlay& overlay) { overlay.hideOverlay(); });
    Audio->sound("gui_pause_stop");
    Audio->unmuteSounds();
}

void AbandonedPopup::frame(double dt) {
    constexpr double IDLE_SECONDS = 45;
    if (done) {
        // After a countdown has run out, idle is still at the limit, so no second one starts
        // before the next input.
        if (GameWorld->paused || idle >= IDLE_SECONDS) return;
        if ((idle += dt) >= IDLE_SECONDS) fadeIn();
        return;
    }
    cooldown -= dt;
    // Rounds to the nearest second: 10.49 shows 10 and 9.4 shows 9.
    std::string left = std::to_string(std::abs(std::lround(cooldown)));
    if (left != labelTime->text()) Audio->sound("alarm");
    labelTime->setText(left);
    if (cooldown > 0) return;
    done = true;
    SaveGame->deleteAutosave(); // the next visitor begins anew
    StageManager->startStage("stages/title/title");
}
